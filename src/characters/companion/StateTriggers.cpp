#include "characters/companion/CompanionMessages.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "movement/mover/MoverContracts.h"

// How levels lead the companion. Code never asks for these components, so they have no header.

/// The companion comes here as the hero does, once in a game.
struct QuellipSpawnPoint : HeroVolume<Saver> {
    SceneObject& place() const { return _spawnPoint ? *_spawnPoint : object(); }

    virtual void TriggerSpawnPoint()
    {
        _isTriggered = true;
        Messenger::Dispatch(CQuellipSpawnPosition{.position = place().transform().position()});
    }

    void OnHeroEnter() override
    {
        if (!_isTriggered)
            TriggerSpawnPoint();
    }

    Ref<SceneObject> _spawnPoint; // itself unless set
    bool _isTriggered = false;
};
COMPONENT(QuellipSpawnPoint)
    .base<Saver>()
    .field("spawnPoint", &QuellipSpawnPoint::_spawnPoint)
    .saved("isTriggered", &QuellipSpawnPoint::_isTriggered);

/// He waits while the level begins, and whenever the hero comes here.
struct QuellipSpawnPointQuest : QuellipSpawnPoint, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        TriggerSpawnPoint();
        co_return;
    }

    void TriggerSpawnPoint() override
    {
        Messenger::Dispatch(CQuellipTriggerState{.state = QuellipStates::WaitAtPark, .source = &place()});
    }
};
COMPONENT(QuellipSpawnPointQuest).base<QuellipSpawnPoint>();

/// Where the hero comes, once in a game, the companion does something else.
struct QuellipSetStateInteractable : HeroVolume<Saver>, IMovementBlocker {
    void OnHeroEnter() override
    {
        if (std::exchange(_isTriggered, true))
            return;
        Messenger::Dispatch(
            CQuellipTriggerState{.state = _newState,
                                 .source = _source ? _source.get() : &object(),
                                 .sourceMovementBlocker = _isStoppingPlayerInput ? this : nullptr});
    }

    Vector3 GetForward(Vector3, Vector3, Vector2) override { return Math::right; }

    QuellipStates _newState = QuellipStates::Nothing;
    bool _isStoppingPlayerInput = true;
    Ref<SceneObject> _source; // itself unless set
    bool _isTriggered = false;
};
COMPONENT(QuellipSetStateInteractable)
    .base<Saver>()
    .field("newState", &QuellipSetStateInteractable::_newState)
    .field("isStoppingPlayerInput", &QuellipSetStateInteractable::_isStoppingPlayerInput)
    .field("source", &QuellipSetStateInteractable::_source)
    .saved("isTriggered", &QuellipSetStateInteractable::_isTriggered);

/// Here he sits while he waits in his own quest: as soon as it is shown, he comes.
struct QuellipWaitingPlace : Component {
    void OnEnable() override { Start(Call()); }

    Routine Call()
    {
        co_await NextFrame{}; // its scene may be on the way to its place
        Messenger::Dispatch(CQuellipGetQuestMoveToPosition{.position = transform().position()});
    }
};
COMPONENT(QuellipWaitingPlace);

/// For levels to try things in: the companion is with the hero from the start.
struct QuellipDemoSpawn : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        Messenger::Dispatch(CQuellipUnlock{});
        Messenger::Dispatch(CQuellipTriggerState{.state = QuellipStates::FollowPlayer});
        co_return;
    }
};
COMPONENT(QuellipDemoSpawn);
