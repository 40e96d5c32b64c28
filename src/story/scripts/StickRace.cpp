#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/PlayerMessages.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "scripting/movers/ObjectPatroll.h"
#include "ui/effects/FadeController.h"

/// Two sticks race down a stream, each along its own path. The hero wins when the small one is at its end before the big one
/// is. Between races they wait at their start. A condition that holds while he may race: until he has won.
struct StickGameController : Component, IOrvanelBehaviour, IResettableTriggerEffect, IInteractionRequirement {
    /// The sticks of a game that was saved during a race are somewhere on their way.
    Routine ManualStart() override
    {
        HoldAtStart();
        co_return;
    }

    void Trigger() override
    {
        if (!isSatisfied())
            return;
        _runing = true;
        for (ObjectPatrollColliding* stick : {_bigStick.get(), _smallStick.get()})
            stick->SetEnabled(true);
    }
    void ResetToState(bool) override {}
    bool isSatisfied() const override { return !_runing && !_complete && !_ending.running(); }

    void OnUpdate() override
    {
        if (!_runing)
            return;
        _complete = HasArrived(*_smallStick); // also when both have
        _runing = !_complete && !HasArrived(*_bigStick);
        if (!_runing)
            _ending = Start(EndRace());
    }

    static bool HasArrived(const ObjectPatrollColliding& stick)
    {
        constexpr float end = 0.9999f; // in a turned level it never measures quite 1
        return stick.normalizedPathPoint() >= end;
    }

    Routine EndRace()
    {
        co_await Seconds{2};
        FadeController::FadeToBlack(0.5f, {this, &StickGameController::PutBack}, 0, true);
        co_await Seconds{1};
        DialogueManager::TryTriggerDialogue(_complete ? _winDialogue : _looseDialogue, &object());
    }

    /// While nobody sees it.
    void PutBack()
    {
        Messenger::Dispatch(CTeleportPlayer{.position = _playerTeleportLocation->transform().position()});
        HoldAtStart();
        for (ObjectPatrollColliding* stick : {_bigStick.get(), _smallStick.get()})
            stick->object().SetActive(!_complete);
    }

    void HoldAtStart()
    {
        for (ObjectPatrollColliding* stick : {_bigStick.get(), _smallStick.get()}) {
            stick->ReturnToBeginning();
            stick->SetEnabled(false);
        }
    }

    Ref<ObjectPatrollColliding> _bigStick;
    Ref<ObjectPatrollColliding> _smallStick; // the hero's
    Ref<SceneObject> _playerTeleportLocation;
    DialogueReference _looseDialogue;
    DialogueReference _winDialogue;

    bool _runing = false;
    bool _complete = false;
    RoutineHandle _ending;
};

COMPONENT(StickGameController)
    .needs("bigStick", &StickGameController::_bigStick)
    .needs("smallStick", &StickGameController::_smallStick)
    .needs("playerTeleportLocation", &StickGameController::_playerTeleportLocation)
    .field("looseDialogue", &StickGameController::_looseDialogue)
    .field("winDialogue", &StickGameController::_winDialogue);
