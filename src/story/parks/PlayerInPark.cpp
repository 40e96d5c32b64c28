#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/ParkMessages.h"
#include "engine/object/Describe.h"
#include "input/InputManager.h"
#include "interactables/pickups/Pickupable.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"
#include "player/interaction/OrvanelInteractor3D.h"

/// What parks do to the hero: whoever was caught stands still until the park begins anew, then what he carried is back
/// in its place, and he at the entry. Whoever has completed one stands where the park wants him.
struct PlayerInPark : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NParkGuardCaughtPlayer, &PlayerInPark::OnCaught>(this);
        Messenger::AddPersistentListener<NParkReset, &PlayerInPark::OnParkReset>(this);
        Messenger::AddPersistentListener<NParkStatusChanged, &PlayerInPark::OnParkStatusChanged>(this);
    }

    void OnCaught()
    {
        if (std::exchange(_hasBeenCaught, true))
            return;
        _hero->mover()->Stop();
        _hero->interactor()->Release(true);
        InputManager::instance()->DisablePlayerInput();
        AudioUtils::PlaySoundInstance(_thrownInJailSound);
    }

    void OnParkReset(NParkReset& message)
    {
        if (!std::exchange(_hasBeenCaught, false))
            return;
        PutBack();
        _hero->Teleport(message.park->GetEntryPosition());
        BlockingEventsManager::RemoveAll<EventQueueElement>([](const EventQueueElement&) { return true; });
        InputManager::instance()->EnablePlayerInput();
    }

    void PutBack()
    {
        OrvanelInteractor3D& hands = *_hero->interactor();
        auto* item = dynamic_cast<NonSpawningPickupable*>(hands.currentPickup());
        if (!item)
            return hands.DropItem(true, {}, false);
        hands.DropItem(true, item->startPosition(), true);
        item->object().SetParent(item->startParent());
    }

    void OnParkStatusChanged(NParkStatusChanged& message)
    {
        if (message.status == ParkStatus::Complete)
            _hero->Teleport(message.completePosition->position(), message.completePosition->rotation());
    }

    Ref<PlayerCharacter> _hero;
    Ref<SoundEventEmitter> _thrownInJailSound;
    bool _hasBeenCaught = false; // until the park begins anew
};

COMPONENT(PlayerInPark)
    .needs("hero", &PlayerInPark::_hero)
    .field("thrownInJailSound", &PlayerInPark::_thrownInJailSound);
