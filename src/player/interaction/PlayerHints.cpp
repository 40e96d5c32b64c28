#include "player/interaction/PlayerHints.h"

#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "interactables/collectables/Collectable.h"
#include "interactables/pickups/PickupPile.h"
#include "interactables/pickups/SignPickup.h"
#include "interactables/spots/InteractSpots.h"
#include "levels/GameManager.h"
#include "player/PlayerJumping.h"
#include "player/interaction/OrvanelInteractor3D.h"

using enum MobileInteractTypes;

COMPONENT(PlayerHints)
    .order(20) // when all of that is known
    .needs("interactor", &PlayerHints::_interactor)
    .needs("jumping", &PlayerHints::_jumping);

void PlayerHints::OnLateUpdate()
{
    if (GameManager::ShuldBePaused(true))
        return;
    NPlayerUpdateInteractablesNearby hint;
    hint.hasInteractable = _interactor->currentPickup() || _interactor->currentInteractable();
    bool canClimb = _interactor->currentJumpInteractSpot();
    if (canClimb || _jumping->isJumpShown()) {
        hint.iconType = canClimb ? Climb : Jump;
        Messenger::Dispatch(hint);
    }
    hint.iconType = hint.hasInteractable ? InteractIcon() : None;
    Messenger::Dispatch(hint);
}

MobileInteractTypes PlayerHints::InteractIcon() const
{
    IInteractionObject* chosen = _interactor->currentInteractable();
    if (!chosen)
        return Drop;
    if (dynamic_cast<IGrabable*>(chosen))
        return Hold;
    if (dynamic_cast<BaseSignPickup*>(chosen))
        return Sign;
    if (dynamic_cast<PickupPile*>(chosen) || dynamic_cast<SavingInteractSpot*>(chosen) ||
        dynamic_cast<Collectable*>(chosen) || dynamic_cast<IPickupInteractionSpot*>(chosen) ||
        dynamic_cast<IPickupable*>(chosen))
        return PickUp;
    return _interactor->currentPickup() || dynamic_cast<IDropTarget*>(chosen) ? Drop : Talk;
}
