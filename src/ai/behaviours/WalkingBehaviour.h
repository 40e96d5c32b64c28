#pragma once

#include "ai/minds/MindContracts.h"
#include "ai/minds/OwnPart.h"
#include "engine/object/Component.h"
#include "movement/mover/CharacterMover.h"

/// Walks to a place, which may move. The creature is the nearest character above it.
class WalkingBehaviour : public Component, public IAIBehaviour, public ITargetOverrider {
public:
    float triggerDistance() const override { return 0.2f; }

    void Initialize(AIController&) override { OwnPart(*this, _mover); }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent* triggeredEvent) override
    {
        if (_mover && Aim(triggeredEvent))
            _mover->SetTargetOverrider(this);
    }
    void OnExitState(AIController&) override
    {
        if (_mover)
            _mover->RemoveTargetOverrider(this);
    }

protected:
    /// Before it sets out. False when there is nowhere to go.
    virtual bool Aim(IAIEvent* triggeredEvent) = 0;

    Ref<CharacterMover> _mover;
};
