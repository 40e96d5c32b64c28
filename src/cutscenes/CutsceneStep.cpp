/*
 * Takes a step from its start to its end. Addons begin first, then the step's own work, and
 * Complete cleans up both before it calls back. An instant step completes within the starting
 * call, a waiting one when its routine ends.
 */
#include "cutscenes/CutsceneStep.h"

#include "engine/object/Describe.h"

COMPONENT(CutsceneStep);

void CutsceneStep::RunStep(IngameCutsceneController& controller, Delegate<> onComplete)
{
    std::vector<ICutsceneStepAddon*> addons = object().GetAllInChildren<ICutsceneStepAddon>();
    _addons.assign(addons.begin(), addons.end());
    _onComplete = std::move(onComplete);
    isComplete = false;
    // Goes through a copy, so the loop stays valid if an addon causes `_addons` to be filled anew.
    for (const Ref<ICutsceneStepAddon>& each : std::vector(_addons))
        if (each)
            each->RunStep(controller);
    RunStep(controller);
}

void CutsceneStep::Complete()
{
    isComplete = true;
    Cleanup();
    for (const Ref<ICutsceneStepAddon>& each : std::vector(_addons))
        if (each)
            each->Cleanup();
    _onComplete();
}

bool RunNextStep(const std::vector<Ref<CutsceneStep>>& steps, int& index,
                 IngameCutsceneController& controller, Delegate<> onComplete)
{
    // `index` moves before the step runs, because an instant step can call back from within. From
    // 0 in {A, empty, C} it becomes 2 and C runs.
    while (++index < int(steps.size()))
        if (CutsceneStep* step = steps[index]) {
            step->RunStep(controller, std::move(onComplete));
            return true;
        }
    return false;
}

void InstantCutsceneStep::RunStep(IngameCutsceneController& controller)
{
    Act(controller);
    Complete();
}

void WaitingCutsceneStep::RunStep(IngameCutsceneController& controller)
{
    Routines::Start(this, PlayToEnd(controller));
}

Routine WaitingCutsceneStep::PlayToEnd(IngameCutsceneController& controller)
{
    co_await Play(controller);
    Complete();
}
