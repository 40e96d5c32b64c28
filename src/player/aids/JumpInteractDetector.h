#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "player/interaction/InteractionContracts.h"

/// Knows what can be climbed around the hero.
class JumpInteractDetector : public ComponentSetTrigger<IJumpInteractSpot>, public IInteractionRequirement {
public:
    /// The one that a jump would climb: what lies ahead before what lies behind, and what is near to that way.
    IJumpInteractSpot* GetJumpInteractable(Vector3 direction) const;

    bool isSatisfied() const override { return float(count()) >= _requiredCount; }

protected:
    bool checkRigidbody() const override { return true; }

private:
    friend struct Description<JumpInteractDetector>;

    float _requiredCount = 1;
};
