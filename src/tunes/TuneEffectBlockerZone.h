/*
 * A trigger volume that adds itself to each target inside as a requirement that is never
 * satisfied, and takes itself back when the target leaves.
 */
#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "tunes/TuneTarget.h"

/// No tune reaches the targets that are inside.
class TuneEffectBlockerZone : public ComponentSetTrigger<TuneTarget>, public IInteractionRequirement {
public:
    bool isSatisfied() const override { return false; }

protected:
    void OnAddInternal(TuneTarget& target, Collider&) override { target.AddRequirement(*this); }
    void OnRemoveInternal(TuneTarget& target, Collider*) override { target.RemoveRequirement(*this); }
};
