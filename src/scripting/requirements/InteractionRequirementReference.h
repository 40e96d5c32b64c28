#pragma once

#include "core/bus/Messenger.h"
#include "core/contracts/Contracts.h"
#include "core/save/Guid.h"

/// A condition that is decided in one scene and known in all others, also after that scene has gone: it is kept in the
/// save.
class InteractionRequirementReference : public GuidAsset, public INotifyingInteractionRequirement {
public:
    /// False until somebody has set it.
    bool isSatisfied() const override;
    /// Also tells when nothing changed.
    void SetStatus(bool newStatus);
    Event<>& onChanged() override { return _onChanged; }

private:
    Event<> _onChanged;
};

/// The one of a GUID was set.
struct NInteractionRequirementReferenceChanged : IMessageTo<std::string> {
    InteractionRequirementReference* reference = nullptr;
    bool status = false;
};
