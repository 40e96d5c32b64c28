/*
 * Reads the interactor and the jumping late in the frame and sends out hints for the buttons. A
 * climb or jump hint goes first if there is one, then the interact hint, which is sent even when
 * it is None.
 */
#include "player/interaction/PlayerHints.h"

#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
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
    // Climbing goes before jumping when both are possible.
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
    // Nothing chosen but something carried means that a press would drop it.
    return chosen ? chosen->interactIcon() : Drop;
}
