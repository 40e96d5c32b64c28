#pragma once

#include "core/contracts/Contracts.h"
#include "engine/object/Ref.h"

#include <algorithm>
#include <vector>

// Questions to lists of requirements. Entries that are not set don't count.

template <class T>
bool HasAny(const std::vector<Ref<T>>& list)
{
    return std::any_of(list.begin(), list.end(), [](const Ref<T>& each) { return bool(each); });
}

template <class T>
bool IsAllSatisfied(const std::vector<Ref<T>>& list)
{
    return std::all_of(list.begin(), list.end(),
                       [](const Ref<T>& each) { return !each || each->isSatisfied(); });
}

template <class T>
bool IsAnySatisfied(const std::vector<Ref<T>>& list)
{
    return std::any_of(list.begin(), list.end(),
                       [](const Ref<T>& each) { return each && each->isSatisfied(); });
}

template <class T>
bool IsNoneSatisfied(const std::vector<Ref<T>>& list)
{
    return !IsAnySatisfied(list);
}

template <class T>
struct Description;

/// A designer's list in which an entry that is not set, or was destroyed, is never satisfied.
class RequirementsList {
public:
    bool IsAllSatisfied() const
    {
        return std::all_of(_rq.begin(), _rq.end(),
                           [](const auto& each) { return each && each->isSatisfied(); });
    }
    bool IsAnySatisfied() const { return ::IsAnySatisfied(_rq); }

private:
    friend struct Description<RequirementsList>;

    std::vector<Ref<IInteractionRequirement>> _rq;
};

/// A designer's list whose changes can be followed. Entries that are not set don't count.
class NotifyingRequirementsList {
public:
    bool IsAllSatisfied() const { return ::IsAllSatisfied(_rq); }
    bool IsAnySatisfied() const { return ::IsAnySatisfied(_rq); }

    template <class Action>
    void ForEachValue(Action action) const
    {
        for (const auto& each : _rq)
            if (each)
                action(*each);
    }

private:
    friend struct Description<NotifyingRequirementsList>;

    std::vector<Ref<INotifyingInteractionRequirement>> _rq;
};
