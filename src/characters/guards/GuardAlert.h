#pragma once

#include "characters/guards/ParkGuardBehaviour.h"
#include "core/bus/Messenger.h"
#include "core/lifetime/IOrvanelBehaviour.h"

#include <vector>

class PlayerCharacter;

/// A guard calls the others.
struct NGuardAlert : IMessage {
    ParkGuardNewAI* guard = nullptr;
    PlayerCharacter* player = nullptr;         // whom he has seen; may be none
    std::vector<ParkGuardNewAI*> forcedGuards; // whom he calls by name
};

/// Another guard has called while he was in a state that listens.
class GuardAlertEvent : public Component,
                        public IAIEvent,
                        public IAIStateCallbackReceiver,
                        public IOrvanelBehaviour {
public:
    bool isTriggered() const override { return _alerted; }
    ParkGuardNewAI* alertingGuard() const { return _alertingGuard; }
    PlayerCharacter* alertingPlayer() const { return _alertingPlayer; }

    Routine ManualAwake() override;
    void OnEnterState() override { _alerted = false; }
    void OnExitState() override { _alerted = false; }

private:
    friend struct Description<GuardAlertEvent>;

    void OnGuardAlert(NGuardAlert& message);

    bool _triggerFromOtherParks = false;
    bool _reactToForced = false; // only when he is called by name; else only when he isn't

    Ref<ParkGuardNewAI> _guard;
    bool _alerted = false;
    Ref<ParkGuardNewAI> _alertingGuard;
    Ref<PlayerCharacter> _alertingPlayer;
};

/// He has seen the hero: stands amazed, then calls the others.
class AlertBehaviour : public ParkGuardBehaviour {
public:
    PlayerCharacter* triggeredPlayer() const { return _triggeredPlayer; }

protected:
    void InternalOnEnterState(IAIBehaviour* lastStateBehaviour, IAIEvent* triggeredEvent) override;
    void InternalUpdateBehaviour() override;

private:
    friend struct Description<AlertBehaviour>;

    float _duration = 0.6f;
    float _delayAlertTrigger = 0.3f; // a longer one than the duration, and he calls nobody
    std::vector<Ref<ParkGuardNewAI>> _forcedGuards;

    float _currentDuration = 0; // that is left
    float _currentDelay = 0;
    bool _isToCall = false;
    Ref<PlayerCharacter> _triggeredPlayer;
};
