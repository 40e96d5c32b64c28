#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

#include <algorithm>

/// What can tell how many things it notices.
class IDetectionRadius {
public:
    virtual ~IDetectionRadius() = default;
    virtual int count() const = 0;
};

/// A trigger volume that keeps the components of one class, or of a contract, that are inside it: those on
/// the objects whose colliders are there. A component arrives once, however many colliders it has, and leaves
/// with the last of them, or when its object is disabled or destroyed.
template <class T>
class ComponentSetTrigger : public Component, public IDetectionRadius {
public:
    /// Something has arrived, with this collider.
    Event<T&, Collider&> onAdd;

    int count() const override { return int(elements().size()); }

    /// In the order in which they came.
    std::vector<T*> elements() const
    {
        std::vector<T*> inside;
        for (const Ref<T>& each : _components)
            if (each)
                inside.push_back(each);
        return inside;
    }

    /// None when nothing is inside.
    T* first() const
    {
        for (const Ref<T>& each : _components)
            if (each)
                return each;
        return nullptr;
    }

    void OnTriggerEnter(Collider& other) override
    {
        if ((ignoreParents() && object().IsBelow(other.object())) || !Filter(other))
            return;
        for (const Entry& entry : _entries)
            if (entry.collider == &other) // it was switched off and on again inside
                return;
        RigidBody* body = checkRigidbody() ? other.body() : nullptr;
        if (!AddFrom(other.object(), other) && body)
            AddFrom(body->object(), other);
    }

    void OnTriggerExit(Collider& other) override
    {
        bool isThere = other.isActiveAndEnabled();
        if (removeOnExitTrigger() || !isThere)
            Drop([&](const Entry& entry) { return entry.collider == &other; }, isThere ? &other : nullptr);
    }

    void OnDisable() override
    {
        Drop([](const Entry&) { return true; }, nullptr);
    }

protected:
    // What subclasses may decide.
    /// A volume carried by somebody doesn't notice its bearer.
    virtual bool ignoreParents() const { return true; }
    /// Also looks on the object of the collider's body.
    virtual bool checkRigidbody() const { return false; }
    virtual bool removeOnExitTrigger() const { return true; }
    virtual bool Filter(Collider&) const { return true; }
    virtual bool Filter(T&) const { return true; }

    virtual void OnAddInternal(T&, Collider&) {}
    /// Without a collider when something was disabled.
    virtual void OnRemoveInternal(T&, Collider*) {}

    /// To walk over a copy of them in each frame. Some may have been destroyed.
    const std::vector<Ref<T>>& components() const { return _components; }

    /// Takes in who is known to be inside, without a word.
    void Include(T& component)
    {
        Collider* collider = component.object().template Get<Collider>();
        if (!collider || Has(&component))
            return;
        _entries.push_back({collider, &component});
        _components.emplace_back(&component);
    }
    /// Takes out who doesn't count any more, wherever it is.
    void Exclude(const T& component)
    {
        Drop([&](const Entry& entry) { return entry.component == &component; }, nullptr);
    }

private:
    /// What a collider brought in, so that it takes out exactly that.
    struct Entry {
        Ref<Collider> collider;
        Ref<T> component;
    };

    bool Has(const T* component) const
    {
        return std::any_of(_entries.begin(), _entries.end(),
                           [&](const Entry& each) { return each.component == component; });
    }

    bool AddFrom(const SceneObject& from, Collider& collider)
    {
        std::vector<Ref<T>> arrived;
        for (T* component : from.GetAll<T>()) {
            if (!Filter(*component))
                continue;
            if (!Has(component))
                arrived.push_back(component);
            _entries.push_back({&collider, component});
        }
        _components.insert(_components.end(), arrived.begin(), arrived.end());
        for (const Ref<T>& component : arrived) {
            if (component)
                OnAddInternal(*component, collider);
            if (component)
                onAdd(*component, collider);
        }
        return !arrived.empty();
    }

    /// Takes out entries, and with them those whose collider was destroyed.
    template <class Leaves>
    void Drop(Leaves leaves, Collider* collider)
    {
        std::vector<Ref<T>> left;
        std::erase_if(_entries, [&](const Entry& entry) {
            bool goes = !entry.collider || leaves(entry);
            if (goes && entry.component && std::find(left.begin(), left.end(), entry.component) == left.end())
                left.push_back(entry.component);
            return goes;
        });
        std::erase_if(_components, [&](const Ref<T>& each) {
            return !each || (std::find(left.begin(), left.end(), each) != left.end() && !Has(each));
        });
        for (const Ref<T>& component : left)
            if (component && !Has(component))
                OnRemoveInternal(*component, collider);
    }

    std::vector<Entry> _entries;
    std::vector<Ref<T>> _components; // each once, in the order in which they came
};
