#pragma once

#include "core/contracts/Contracts.h"
#include "core/contracts/IAIEvent.h"
#include "core/save/Guid.h"

/// A saved flag that scenes share.
class SavedBoolReference : public GuidAsset,
                           public INotifyingInteractionRequirement,
                           public IResettableTriggerEffect,
                           public IAIEvent {
public:
    bool value() const;
    void SetValue(bool value);

    bool isSatisfied() const override { return value(); }
    Event<>& onChanged() override { return _onChanged; }
    void Trigger() override { SetValue(true); }
    void ResetToState(bool complete) override { SetValue(complete); }
    const std::string& name() const override { return GuidAsset::name(); }
    bool isTriggered() const override { return value(); }

private:
    Event<> _onChanged;
};
