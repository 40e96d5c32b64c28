#pragma once

#include "engine/object/Component.h"

class Scene;

/// The enabled components that have a per-frame hook, in the order in which they are called: by their class's
/// order, then by the time of enabling.
class ComponentLists {
public:
    /// Those that have not started yet: all, or those of one scene. The next ones begin with it, so nobody is called
    /// before its start.
    static void Start(const Scene* scene = nullptr);
    // Components that are enabled during one of these are first called in the next.
    static void Update();
    static void PhysicsStep();
    static void LateUpdate();

    // What happens to the program is told to all active components; its end to the inactive ones as well.
    static void ApplicationFocus(bool hasFocus);
    static void ApplicationPause(bool paused);
    static void ApplicationQuit();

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

    template <class Call>
    static void TellAll(const char* hook, bool inactiveToo, Call call);
    static void Add(Component& component);
    static void Remove(Component& component);
    static void Report(const Component& component, const char* hook, const std::exception& error);
};
