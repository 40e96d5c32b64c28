#pragma once

#include "core/contracts/Contracts.h"
#include "engine/object/SceneObject.h"

// The end of the game leaves a slot that can be played on from shortly before it.

/// Before the end: remembers the state to come back to, then goes on with the next effect.
class CompleteReturnSaveStateGenerator : public Component, public ITriggerEffect {
public:
    void Trigger() override;

private:
    friend struct Description<CompleteReturnSaveStateGenerator>;

    Ref<ITriggerEffect> _nextEffect;
};

/// At the end: nothing is saved any more, and the slot becomes the state that was remembered.
class TriggerGameCompleteState : public Component, public IResettableTriggerEffect {
public:
    void Trigger() override;
    void ResetToState(bool) override {}
};
