#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"

/// What the owner of a collection decides and hears.
template <class T>
class IComponentCollectionFilter {
public:
    virtual ~IComponentCollectionFilter() = default;
    virtual bool Filter(T&) { return true; }
    virtual void CustomOnAdd(T&) {}
    virtual void CustomOnRemove(T&) {}
};

/// The components of one class, or contract, on the objects inside a trigger volume. An object with two colliders
/// comes in twice, and its components stay until both have gone. Destroyed ones don't count.
template <class T>
class ObjectComponentCollection {
public:
    /// Told once for each component, when it comes and when it has gone.
    Event<T&> OnAdd;
    Event<T&> OnRemove;

    /// Whether something joined.
    bool CheckAndAdd(const SceneObject& object, IComponentCollectionFilter<T>* filter = nullptr)
    {
        bool joined = false;
        for (T* component : object.GetAll<T>())
            if (!filter || filter->Filter(*component))
                joined |= Add(*component, filter);
        return joined;
    }

    void CheckAndRemove(const SceneObject& object, IComponentCollectionFilter<T>* filter = nullptr)
    {
        for (T* component : object.GetAll<T>()) {
            auto entry = Find(*component);
            if (entry == _entries.end() || --entry->count > 0)
                continue;
            _entries.erase(entry);
            Left(*component, filter);
        }
    }

    void Clear(IComponentCollectionFilter<T>* filter = nullptr)
    {
        for (const Entry& entry : std::exchange(_entries, {}))
            if (entry.component)
                Left(*entry.component, filter);
    }

    int Count() const { return int(elements().size()); }

    /// The first to come is the first here.
    std::vector<T*> elements() const
    {
        std::vector<T*> all;
        for (const Entry& entry : _entries)
            if (entry.component)
                all.push_back(entry.component);
        return all;
    }

private:
    struct Entry {
        Ref<T> component;
        int count = 1;
    };

    auto Find(T& component)
    {
        return std::find_if(_entries.begin(), _entries.end(),
                            [&](const Entry& each) { return each.component == &component; });
    }

    bool Add(T& component, IComponentCollectionFilter<T>* filter)
    {
        if (auto entry = Find(component); entry != _entries.end()) {
            ++entry->count;
            return false;
        }
        std::erase_if(_entries, [](const Entry& each) { return !each.component; });
        _entries.push_back({&component});
        if (filter)
            filter->CustomOnAdd(component);
        OnAdd(component);
        return true;
    }

    void Left(T& component, IComponentCollectionFilter<T>* filter)
    {
        if (filter)
            filter->CustomOnRemove(component);
        OnRemove(component);
    }

    std::vector<Entry> _entries;
};
