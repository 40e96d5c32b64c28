#pragma once

#include "engine/object/Component.h"

class Scene;

/// The enabled components that have a per-frame hook, in the order in which they are called: by their class's
/// order, then by the time of enabling.
class ComponentLists {
public:
    // Components that are enabled during a walk are first called in the next one.
    static void Start(const Scene* scene = nullptr); // all, or those of one scene
    static void Update();
    static void PhysicsStep();
    static void LateUpdate();

    /// Runs one hook; whatever it throws is logged and ends there.
    template <class Call>
    static void Guard(const Component& component, const char* hook, Call call)
    {
        try {
            call();
        } catch (const std::exception& error) {
            Report(component, hook, error);
        }
    }

private:
    friend class Component;
    friend class SceneObject;

    static void Add(Component& component);
    static void Remove(Component& component);
    static void Report(const Component& component, const char* hook, const std::exception& error);
};
