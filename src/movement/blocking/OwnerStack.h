#pragma once

#include "engine/object/Ref.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

/// Several owners may take a thing over; the one that came last has it. Whoever pushes itself removes itself
/// again, and a destroyed owner is off at once. Owners are objects, and may change the stack while it calls
/// them.
template <class T>
class OwnerStack {
public:
    /// The same may stand there more than once. None is an error.
    void Push(T* owner) { _owners.emplace_back(Checked(owner)); }

    /// Takes off the first occurrence; an absent one is no error.
    void Remove(T* owner)
    {
        auto found = std::find(_owners.begin(), _owners.end(), Checked(owner));
        if (found != _owners.end())
            _owners.erase(found);
    }

    /// None when the stack is empty.
    T* top() const
    {
        while (!_owners.empty() && !_owners.back())
            _owners.pop_back();
        return _owners.empty() ? nullptr : _owners.back().get();
    }

    bool Has(T* owner) const
    {
        return std::find(_owners.begin(), _owners.end(), Checked(owner)) != _owners.end();
    }
    void Clear() { _owners.clear(); }

    /// Whether some owner was destroyed since the last call.
    bool Prune()
    {
        return std::erase_if(_owners, [](const Ref<T>& each) { return !each; });
    }

    // The first that was pushed comes first.
    auto begin() const { return _owners.begin(); }
    auto end() const { return _owners.end(); }

private:
    static T* Checked(T* owner)
    {
        if (!owner)
            throw std::invalid_argument("none can't own anything");
        return owner;
    }

    mutable std::vector<Ref<T>> _owners;
};
