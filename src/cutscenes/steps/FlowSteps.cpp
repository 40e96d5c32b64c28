#include "core/contracts/Contracts.h"
#include "core/save/Guid.h"
#include "cutscenes/IngameCutsceneController.h"
#include "engine/object/Describe.h"

// Steps that give a cutscene its course. Code never asks for these components, so they have no header.

/// Several steps at once. It is over with the last of them.
struct CutsceneCombineStep : CutsceneStep {
    void RunStep(IngameCutsceneController& controller) override
    {
        std::vector<Ref<CutsceneStep>> steps = _steps;
        std::erase(steps, nullptr);
        _activeStates = int(steps.size()) + 1; // nothing is over before all have begun
        for (const Ref<CutsceneStep>& each : steps)
            if (each)
                each->RunStep(controller, {this, &CutsceneCombineStep::OnStateComplete});
            else // one before it has destroyed it
                OnStateComplete();
        OnStateComplete();
    }

    void OnStateComplete()
    {
        if (--_activeStates == 0)
            Complete();
    }

    std::vector<Ref<CutsceneStep>> _steps;
    int _activeStates = 0; // how many still run
};

COMPONENT(CutsceneCombineStep).base<CutsceneStep>().field("steps", &CutsceneCombineStep::_steps);

/// Steps that follow each other, as one of those that run at once.
struct CutsceneSubSequenceStep : CutsceneStep {
    void RunStep(IngameCutsceneController& controller) override
    {
        _ingameCutsceneController = &controller;
        _stepIndex = -1;
        TriggerNextStep();
    }

    void TriggerNextStep()
    {
        if (!_ingameCutsceneController || !_ingameCutsceneController->isRunning())
            return;
        Delegate<> next(this, &CutsceneSubSequenceStep::TriggerNextStep);
        if (!RunNextStep(_steps, _stepIndex, *_ingameCutsceneController, next))
            Complete();
    }

    std::vector<Ref<CutsceneStep>> _steps;
    int _stepIndex = -1;
    Ref<IngameCutsceneController> _ingameCutsceneController;
};

COMPONENT(CutsceneSubSequenceStep).base<CutsceneStep>().field("steps", &CutsceneSubSequenceStep::_steps);

struct CutsceneDelay : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override { co_await RealSeconds{_delay}; }

    float _delay = 2; // real seconds
};

COMPONENT(CutsceneDelay).base<CutsceneStep>().field("delay", &CutsceneDelay::_delay);

/// A requirement that is satisfied for good once the cutscene has come this far.
struct CutsceneInteractionRequirementStep : InstantCutsceneStep, INotifyingInteractionRequirement, ISaveable {
    void Act(IngameCutsceneController&) override
    {
        _isSatisfied = true;
        _onChanged();
    }

    bool isSatisfied() const override { return _isSatisfied; }
    Event<>& onChanged() override { return _onChanged; }
    std::string identifier() const override { return GuidOf(object()); }

    bool _isSatisfied = false;
    Event<> _onChanged;
};

COMPONENT(CutsceneInteractionRequirementStep)
    .base<CutsceneStep>()
    .saved("isSatisfied", &CutsceneInteractionRequirementStep::_isSatisfied);
