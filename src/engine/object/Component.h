#pragma once

#include "engine/object/Ref.h"
#include "engine/object/Type.h"
#include "engine/run/Routine.h"

#include <vector>

class Camera;
class Collider;
class SceneObject;
class Transform;
struct Collision;

/// A piece of behaviour of a scene object: where nearly all code of the game begins. Override the hooks that it
/// needs; all of them may create, destroy and deactivate anything, also the component itself. Its .cpp describes
/// what designers can set, see Describe.h.
class Component : public Object {
public:
    ~Component() override;

    SceneObject& object() const { return *_object; }
    Transform& transform() const;
    const std::string& name() const; // the object's
    const Type& type() const { return *_type; }

    bool enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// Enabled, and its object and all above it active.
    bool isActiveAndEnabled() const;
    bool destroyRequested() const override;

    /// The first of that class or contract on the same object; none when there is none.
    template <class T>
    T* Get() const;
    template <class T>
    T* GetInParents(bool inactiveToo = false) const;
    template <class T>
    T* GetInChildren(bool inactiveToo = false) const;

    /// Runs a routine that ends with this component, or when its object is deactivated.
    RoutineHandle Start(Routine routine);
    void StopRoutines();

    virtual void OnCreate() {} // once, when the object is first active
    virtual void OnEnable() {}
    virtual void OnStart() {} // once, before the first update
    virtual void OnUpdate() {}
    virtual void OnPhysicsStep() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // only after OnCreate

    /// The object or one above it has another parent or another place among its siblings. Told of sleepers too.
    virtual void OnParentChanged() {}

    virtual void OnTriggerEnter(Collider&) {} // told for each collider
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnCollisionEnter(const Collision&) {}
    virtual void OnCollisionExit(const Collision&) {}
    virtual void OnParticleHit(SceneObject& /*other*/) {} // told to the particles' object and to what they hit
    virtual void OnWillRender(Camera&) {}
    virtual void OnApplicationFocus(bool /*hasFocus*/) {}
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationQuit() {}

private:
    friend class SceneObject;
    friend class ComponentLists;

    /// Brings the hooks in line with the object's and the component's own activity.
    void Refresh();
    void End();

    SceneObject* _object = nullptr;
    const Type* _type = nullptr;
    bool _enabled = true;
    bool _created = false;
    bool _isRunning = false; // between OnEnable and OnDisable
    bool _started = false;
    bool _hasRoutines = false;
    bool _hasEnded = false; // no hook comes after OnDestroy
};
