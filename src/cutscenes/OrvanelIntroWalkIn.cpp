#include "audio/SoundEventEmitter.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/FindHero.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "figures/life/CharacterTargetOverrider.h"
#include "levels/LevelManager.h"
#include "movement/blocking/InteractionBlocking.h"

/// Opens a level, once in a game: the hero, who begins near it, walks in to a first spot, and somebody speaks there.
/// Whoever leaves before the end of that sees it again.
struct OrvanelIntroWalkIn : Component, IOrvanelBehaviour, ISaveable, IMovementBlocker, IInteractionBlocker {
    Routine ManualAwake() override
    {
        if (!_isTriggered)
            Start(WalkIn());
        co_return;
    }

    Routine WalkIn()
    {
        if (!LevelManager::isReady()) {
            Messenger::Dispatch(CPlayerSetMovementBlocker{.movementBlocker = this});
            co_await Until{[] { return LevelManager::isReady(); }};
        }
        if (_playMusic)
            _playMusic->Play();
        Messenger::Dispatch(CPlayerRemoveMovementBlocker{.movementBlocker = this});
        if (glm::distance(transform().position(), HeroPosition()) > _startSequenceRadius)
            co_return;

        Answer<> arrived;
        _spotOneTarget->onHitTarget.Add(arrived);
        Messenger::Dispatch(
            CPlayerToggleTargetOverrider{.isSetting = true, .targetOverrider = _spotOneTarget});
        co_await arrived;
        Messenger::Dispatch(
            CPlayerToggleTargetOverrider{.isSetting = false, .targetOverrider = _spotOneTarget});

        Answer<DialogueEnding> said = DialogueManager::Say(_spotOneDialogue, &object(), {.isForced = true});
        _isTriggered = (co_await said).isSettled();
    }

    /// He looks where he will go.
    Vector3 GetForward(Vector3 oldPosition, Vector3, Vector2) override
    {
        return Math::Normalize(transform().position() - oldPosition);
    }

    PlayerInteraction blockedInteractions() const override { return PlayerInteraction::All; }
    std::string identifier() const override { return GuidOf(object()); }

    Ref<CharacterTargetOverrider> _spotOneTarget;
    DialogueReference _spotOneDialogue;
    float _startSequenceRadius = 10; // the hero must be as near as that
    Ref<SoundEventEmitter> _playMusic;
    bool _isTriggered = false; // and over
};

COMPONENT(OrvanelIntroWalkIn)
    .needs("spotOneTarget", &OrvanelIntroWalkIn::_spotOneTarget)
    .field("spotOneDialogue", &OrvanelIntroWalkIn::_spotOneDialogue)
    .field("startSequenceRadius", &OrvanelIntroWalkIn::_startSequenceRadius)
    .field("playMusic", &OrvanelIntroWalkIn::_playMusic)
    .saved("isTriggered", &OrvanelIntroWalkIn::_isTriggered);
