#pragma once

#include "core/save/Guid.h"
#include "scripting/contracts/Contracts.h"

/// A saved flag that scenes share.
class SavedBoolReference : public GuidAsset,
                           public INotifyingInteractionRequirement,
                           public IResettableTriggerEffect {
public:
    bool value() const;
    void SetValue(bool value);

    bool isSatisfied() const override { return value(); }
    Event<>& onChanged() override { return _onChanged; }
    void Trigger() override { SetValue(true); }
    void ResetToState(bool complete) override { SetValue(complete); }

private:
    Event<> _onChanged;
};
