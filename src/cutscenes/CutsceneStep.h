#pragma once

#include "engine/event/Delegate.h"
#include "engine/object/SceneObject.h"

class IngameCutsceneController;

/// Goes with the step on whose object, or below it, it stands.
class ICutsceneStepAddon {
public:
    virtual ~ICutsceneStepAddon() = default;
    virtual void RunStep(IngameCutsceneController& controller) = 0; // before the step
    virtual void Cleanup() = 0;                                     // after it
};

/// One thing that happens in a cutscene, and how one sees that it is over. Each kind begins its work in `RunStep` and
/// calls `Complete` once when that is done. Most are one of the two kinds below, which do both for them.
class CutsceneStep : public Component {
public:
    void RunStep(IngameCutsceneController& controller, Delegate<> onComplete);
    void Complete();

    bool isComplete = false; // since its last run

protected:
    virtual void RunStep(IngameCutsceneController& controller) = 0;
    /// Undoes what must not outlive the step.
    virtual void Cleanup() {}

private:
    Delegate<> _onComplete;
    std::vector<Ref<ICutsceneStepAddon>> _addons;
};

/// Runs the one behind `index` of steps that follow each other, passing over empty entries. False when none is left.
bool RunNextStep(const std::vector<Ref<CutsceneStep>>& steps, int& index,
                 IngameCutsceneController& controller, Delegate<> onComplete);

/// Is done at once.
class InstantCutsceneStep : public CutsceneStep {
protected:
    virtual void Act(IngameCutsceneController& controller) = 0;

private:
    void RunStep(IngameCutsceneController& controller) final;
};

/// Takes its time: it is over when its routine ends, also on an object that is switched off.
class WaitingCutsceneStep : public CutsceneStep {
protected:
    virtual Routine Play(IngameCutsceneController& controller) = 0;

private:
    void RunStep(IngameCutsceneController& controller) final;
    Routine PlayToEnd(IngameCutsceneController& controller);
};
