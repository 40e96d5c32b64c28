#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"

// Sounds for things that are active, complete or make progress. Code never asks for these components, so they have no
// header. Every sound may be left out.

// ---- Two states ----

/// What is heard when a state begins, while it lasts, when it ends, and until it begins again.
struct StateSounds : Component {
    void Follow(bool state)
    {
        AudioUtils::PlaySound(state ? _begins : _ends);
        AudioUtils::SetPlayingState(_lasts, state);
        AudioUtils::SetPlayingState(_otherwise, !state);
    }

    Ref<SoundEventEmitter> _begins;
    Ref<SoundEventEmitter> _lasts;
    Ref<SoundEventEmitter> _ends;
    Ref<SoundEventEmitter> _otherwise;
};

struct ActiveStateSoundController : StateSounds, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        Refresh();
        _stateProvider->OnActiveChanged().Add(this, &ActiveStateSoundController::Refresh);
        co_return;
    }

    /// Once more, for states that only hold when everything has awoken.
    Routine ManualStart() override
    {
        Refresh();
        co_return;
    }

    void Refresh() { Follow(_stateProvider && _stateProvider->isActive()); }

    Ref<IActiveStateProvider> _stateProvider;
};

COMPONENT(ActiveStateSoundController)
    .needs("stateProvider", &ActiveStateSoundController::_stateProvider)
    .field("activatedSound", &ActiveStateSoundController::_begins)
    .field("activeLoopSound", &ActiveStateSoundController::_lasts)
    .field("deactivatedSound", &ActiveStateSoundController::_ends)
    .field("inactiveLoopSound", &ActiveStateSoundController::_otherwise);

struct CompleteStateSoundController : StateSounds, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _stateProvider->OnCompleteChanged().Add(this, &CompleteStateSoundController::Refresh);
        Refresh();
        co_return;
    }

    void Refresh() { Follow(_stateProvider && _stateProvider->isComplete()); }

    Ref<ICompleteStateProvider> _stateProvider;
};

COMPONENT(CompleteStateSoundController)
    .needs("stateProvider", &CompleteStateSoundController::_stateProvider)
    .field("completedSound", &CompleteStateSoundController::_begins)
    .field("completeLoopSound", &CompleteStateSoundController::_lasts)
    .field("uncompletedSound", &CompleteStateSoundController::_ends);

// ---- Progress ----

/// One loop while progress grows, another while it goes back.
struct ProgresSoundController : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _progressProvider->OnProgressChanged().Add(this, &ProgresSoundController::OnProgressChanged);
        co_return;
    }

    void OnProgressChanged(float, float delta)
    {
        if (!isActiveAndEnabled()) // nobody would end the loop
            return;
        _lastChangedTime = Time::now();
        SetDirection((delta > 0) - (delta < 0));
    }

    void OnUpdate() override
    {
        if (!GameManager::ShuldBePaused() && Time::now() - _lastChangedTime >= _idleTime)
            SetDirection(0);
    }

    /// What disappears when it is full isn't heard any longer.
    void OnDisable() override { SetDirection(0); }

    void SetDirection(int direction)
    {
        if (std::exchange(_curentDirection, direction) == direction)
            return;
        AudioUtils::SetPlayingState(_fillingProgressSound, direction > 0);
        AudioUtils::SetPlayingState(_drainingProgressSound, direction < 0);
    }

    Ref<IProgressProvider> _progressProvider;
    Ref<SoundEventEmitter> _fillingProgressSound;
    Ref<SoundEventEmitter> _drainingProgressSound;
    float _idleTime = 0.2f; // seconds without a change after which progress stands

    double _lastChangedTime = 0;
    int _curentDirection = 0; // -1, 0 or 1
};

COMPONENT(ProgresSoundController)
    .needs("progressProvider", &ProgresSoundController::_progressProvider)
    .field("fillingProgressSound", &ProgresSoundController::_fillingProgressSound)
    .field("drainingProgressSound", &ProgresSoundController::_drainingProgressSound)
    .field("idleTime", &ProgresSoundController::_idleTime);
