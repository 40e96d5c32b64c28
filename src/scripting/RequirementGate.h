#pragma once

#include "core/contracts/Contracts.h"
#include "engine/object/Ref.h"

#include <algorithm>
#include <optional>
#include <vector>

/// Follows a designer's list of requirements for its owner: tells at once whether all are satisfied, and again
/// whenever that has changed. An entry that is not set, or was destroyed, is never satisfied.
///
///     _gate.Follow(this, _requirements, [this](bool satisfied) { _effect->SetReacting(satisfied); });
class RequirementGate {
public:
    using Requirements = std::vector<Ref<INotifyingInteractionRequirement>>;

    template <class Owner, class F>
    void Follow(Owner* owner, const Requirements& requirements, F tell)
    {
        auto check = [this, &requirements, tell] {
            bool isSatisfied = std::all_of(requirements.begin(), requirements.end(),
                                           [](const auto& each) { return each && each->isSatisfied(); });
            if (_isSatisfied == isSatisfied)
                return;
            _isSatisfied = isSatisfied;
            tell(isSatisfied);
        };
        for (const auto& requirement : requirements)
            if (requirement)
                requirement->onChanged().Add(owner, check);
        check();
    }

    bool isSatisfied() const { return _isSatisfied.value_or(false); }

private:
    std::optional<bool> _isSatisfied; // none until it has been asked
};
