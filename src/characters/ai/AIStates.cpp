#include "ai/DettectionZones.h"
#include "ai/agents/AgentSpawner.h"
#include "characters/ai/CharacterAI.h"
#include "dialogue/DialogueManager.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "movement/mover/CharacterMover.h"
#include "movement/navigation/Path.h"
#include "player/PlayerCharacter.h"
#include "tunes/TuneContracts.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneRelay.h"

// What characters with a simple mind do. Code never asks for these components, so they have no header.

/// Stands there.
struct AIDistracted : AIBehaviour {
    std::string GetStateIconText() const override { return "?"; }

    void OnBegin() override
    {
        if (_mover)
            _mover->Stop();
    }
};

COMPONENT(AIDistracted).base<AIBehaviour>();

/// Waits until all that it watches is satisfied.
struct AINotifierState : AIBehaviour, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return _active; }
    Event<>& onChanged() override { return _onChanged; }

    void OnBegin() override
    {
        _active = true;
        _onChanged();
        for (const Ref<IChangeNotifier>& each : _nextStateNotifiers)
            if (each)
                _whileActive.To(each->onChanged(), this, &AINotifierState::OnNotifiedChange);
        // It may be so already; what only tells of changes is waited for.
        auto onlyRings = [](const auto& each) {
            return each && !dynamic_cast<IInteractionRequirement*>(each.get());
        };
        if (!_nextStateNotifiers.empty() &&
            std::none_of(_nextStateNotifiers.begin(), _nextStateNotifiers.end(), onlyRings))
            OnNotifiedChange();
    }

    void OnEnd() override
    {
        _active = false;
        _whileActive.End();
    }

    void OnNotifiedChange()
    {
        auto isMet = [](const Ref<IChangeNotifier>& each) {
            auto* requirement = dynamic_cast<IInteractionRequirement*>(each.get());
            return !requirement || requirement->isSatisfied();
        };
        if (isCurrent() && std::all_of(_nextStateNotifiers.begin(), _nextStateNotifiers.end(), isMet))
            SetNewState(_nextState);
    }

    std::vector<Ref<IChangeNotifier>> _nextStateNotifiers;
    Ref<AIBehaviour> _nextState;
    bool _active = false;
    Event<> _onChanged;
    Listening _whileActive;
};

COMPONENT(AINotifierState)
    .base<AIBehaviour>()
    .field("nextStateNotifiers", &AINotifierState::_nextStateNotifiers)
    .field("nextState", &AINotifierState::_nextState);

/// Lets an agent come, and goes on.
struct AISpawnAgentState : AIBehaviour, ISaveable, IOrvanelBehaviour {
    void OnBegin() override
    {
        _activated = true;
        _spawner->Spawn();
        SetNewState(_nextState);
    }

    /// The agent may have been lost before it was complete.
    Routine ManualStart() override
    {
        if (_activated)
            _spawner->Spawn();
        co_return;
    }

    std::string identifier() const override { return GuidOf(object()); }

    Ref<AgentSpawner> _spawner;
    Ref<AIBehaviour> _nextState;
    bool _activated = false;
};

COMPONENT(AISpawnAgentState)
    .base<AIBehaviour>()
    .needs("spawner", &AISpawnAgentState::_spawner)
    .field("nextState", &AISpawnAgentState::_nextState)
    .saved("Spawned", &AISpawnAgentState::_activated);

/// Speaks when the hero comes near, and goes on when all is said.
struct AITriggerEnterDialogue : AIBehaviour {
    void OnBegin() override
    {
        _whileWaiting.To(_playerZone->onChanged(), this, &AITriggerEnterDialogue::OnZoneChanged);
        OnZoneChanged();
    }

    void OnEnd() override
    {
        _whileWaiting.End();
        _talking.Stop();
    }

    void OnZoneChanged()
    {
        if (!isCurrent() || !_playerZone->isSatisfied())
            return;
        _whileWaiting.End();
        _talking.Start(this, Talk());
    }

    /// What nobody heard to its end is said again the next time he comes.
    Routine Talk()
    {
        Answer<DialogueEnding> said = DialogueManager::Say(_dialogueReference, &object());
        if ((co_await said).isSettled())
            SetNewState(_dialogueCompleteState);
        else
            _whileWaiting.To(_playerZone->onChanged(), this, &AITriggerEnterDialogue::OnZoneChanged);
    }

    Ref<PlayerZone> _playerZone;
    DialogueReference _dialogueReference;
    Ref<AIBehaviour> _dialogueCompleteState;
    Listening _whileWaiting;
    RoutineSlot _talking;
};

COMPONENT(AITriggerEnterDialogue)
    .base<AIBehaviour>()
    .needs("playerZone", &AITriggerEnterDialogue::_playerZone)
    .field("dialogueReference", &AITriggerEnterDialogue::_dialogueReference)
    .field("dialogueCompleteState", &AITriggerEnterDialogue::_dialogueCompleteState);

/// Runs from place to place before the hero, until a tune has won it over.
struct AIRunAwayFromPlayer : AIBehaviour, ISaveable, IOrvanelBehaviour {
    /// Tunes have no effect before its turn.
    Routine ManualAwake() override
    {
        if (!_active)
            _tuneEffect->SetReacting(false);
        co_return;
    }

    void OnBegin() override
    {
        _active = true;
        if (_playerZone)
            _whileActive.To(_playerZone->onChanged(), this, &AIRunAwayFromPlayer::OnFrame);
        if (isChased())
            SetNextWaypoint();
        _tuneEffect->ResetProgress(true);
        _tuneEffect->SetReacting(true);
        _whileActive.To(_tuneEffect->OnComplete(), this, &AIRunAwayFromPlayer::OnTuneComplete);
    }

    void OnFrame() override
    {
        if (_active && isChased() && _mover->isAtTarget())
            SetNextWaypoint();
    }

    void OnEnd() override
    {
        _active = false;
        _whileActive.End();
    }

    bool isChased() const { return !_playerZone || _playerZone->isSatisfied(); }

    void SetNextWaypoint()
    {
        SceneObject* next = _runToRandomPoint ? _path->GetRandomWaypoint(_curentWaypointIndex)
                                              : _path->GetNextWaypoint(_curentWaypointIndex);
        if (next)
            _mover->SetTarget(next->transform().position(), 0.5f);
    }

    void OnTuneComplete()
    {
        _mover->Stop();
        _tuneEffect->SetReacting(false);
        SetNewState(_afterTuneCompleteState);
    }

    std::string identifier() const override { return GuidOf(object()); }

    Ref<Path> _path;
    bool _runToRandomPoint = false;
    Ref<IBaseTuneEffect> _tuneEffect;
    Ref<PlayerZone> _playerZone; // it only runs while he is there
    Ref<AIBehaviour> _afterTuneCompleteState;
    bool _active = false;
    int _curentWaypointIndex = -1;
    Listening _whileActive;
};

COMPONENT(AIRunAwayFromPlayer)
    .base<AIBehaviour>()
    .needs("path", &AIRunAwayFromPlayer::_path)
    .field("runToRandomPoint", &AIRunAwayFromPlayer::_runToRandomPoint)
    .needs("tuneEffect", &AIRunAwayFromPlayer::_tuneEffect)
    .field("playerZone", &AIRunAwayFromPlayer::_playerZone)
    .field("afterTuneCompleteState", &AIRunAwayFromPlayer::_afterTuneCompleteState)
    .saved("WaypointIndex", &AIRunAwayFromPlayer::_curentWaypointIndex);

/// Becomes the character's state, whatever it is about, when the drum is played to it: it stops and looks at the drummer
/// until he rests.
struct AITuneScare : AIBehaviour, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _tuneRelay->OnAddedSource.Add(this, [this](TuneEmitter& source) { _tuneEmitter = &source; });
        _tuneRelay->OnStartTuneEffect.Add(this, [this](Tune tune, int, TuneEmitter&) { OnMusicStart(tune); });
        _tuneRelay->OnStopTuneEffect.Add(this, [this](Tune tune) {
            if (tune == Tune::Scare && isCurrent())
                SetNewState(_before);
        });
        co_return;
    }

    void OnMusicStart(Tune tune)
    {
        if (tune != Tune::Scare ||
            !Messenger::Ask<QCharacterTuneIsAffecting>(_characterAI.get()).isAffecting)
            return;
        if (_characterAI->currentState() == this)
            return OnBegin();
        _before = _characterAI->currentState();
        _characterAI->SetState(this);
    }

    AIBehaviour* lastingState() override { return _before; }

    void OnBegin() override
    {
        if (!_mover)
            return;
        _mover->Stop();
        if (_tuneEmitter)
            _mover->SetForward(_tuneEmitter->transform().position() - _mover->position());
    }

    Ref<CharacterAI> _characterAI;
    Ref<TuneRelay> _tuneRelay;
    Ref<TuneEmitter> _tuneEmitter;
    Ref<AIBehaviour> _before;
};

COMPONENT(AITuneScare)
    .base<AIBehaviour>()
    .needs("characterAI", &AITuneScare::_characterAI)
    .needs("tuneRelay", &AITuneScare::_tuneRelay);
