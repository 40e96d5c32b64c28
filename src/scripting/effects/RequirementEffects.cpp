#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"

/// Runs effects when conditions come to hold. What held before the level began shows from its first moment on, and what
/// holds no longer is taken back.
struct RequirementEffects : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        for (INotifyingInteractionRequirement* each : _requirements)
            if (each)
                each->onChanged().Add(this, &RequirementEffects::OnChanged);
        _isMet = IsAllSatisfied(_requirements);
        ResetAllTo(_effects, _isMet);
        co_return;
    }

    void OnChanged()
    {
        bool isMet = IsAllSatisfied(_requirements);
        if (std::exchange(_isMet, isMet) == isMet)
            return;
        if (isMet)
            TriggerAll(_effects);
        else
            ResetAllTo(_effects, false);
    }

    std::vector<Ref<INotifyingInteractionRequirement>> _requirements;
    std::vector<Ref<ITriggerEffect>> _effects;
    bool _isMet = false;
};

COMPONENT(RequirementEffects)
    .needs("requirements", &RequirementEffects::_requirements)
    .needs("effects", &RequirementEffects::_effects);
