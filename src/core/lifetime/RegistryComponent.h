#pragma once

#include "engine/object/SceneObject.h"
#include "engine/run/PerRun.h"

#include <unordered_map>

/// A component that is found from its scene object without a search: `class Park : public
/// RegistryComponent<Park>`. It is registered while it is enabled. Whoever overrides the hooks calls these
/// first.
template <class T>
class RegistryComponent : public Component {
public:
    /// None when nothing is registered there.
    static T* FetchComponent(const SceneObject* object)
    {
        auto found = _registry->find(object->instanceId());
        return found == _registry->end() ? nullptr : found->second.get();
    }

    static bool HasComponent(const SceneObject* object) { return FetchComponent(object); }

    /// Also for other objects by which it is to be found, as long as it exists.
    static void Register(const SceneObject* object, T* component)
    {
        if (object != &component->object())
            std::erase_if(*_registry, [](const auto& entry) { return !entry.second; });
        (*_registry)[object->instanceId()] = component;
    }
    static void Unregister(const SceneObject* object) { _registry->erase(object->instanceId()); }
    /// By whatever it is found.
    static void UnregisterAll(const T* component)
    {
        std::erase_if(*_registry, [&](const auto& entry) { return entry.second == component; });
    }

    /// In no particular order.
    static std::vector<T*> GetAll()
    {
        std::vector<T*> all;
        for (const auto& [object, component] : *_registry)
            if (component)
                all.push_back(component);
        return all;
    }

    void OnEnable() override { Register(&object(), static_cast<T*>(this)); }
    void OnDisable() override { Unregister(&object()); }

private:
    struct Registry : std::unordered_map<int64_t, Ref<T>> { // by the object's instance id
        Registry() { this->reserve(256); }
    };

    static inline PerRun<Registry> _registry;
};
