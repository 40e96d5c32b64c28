#pragma once

#include "engine/object/Component.h"
#include "engine/object/Transform.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Scene;

/// A thing in a scene: a name, a place, its components and the objects below it.
class SceneObject final : public Object {
public:
    /// A new object below `parent`, or at the top of the active scene. It is active at once, unless the program is
    /// ending: then nothing comes to life any more.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);

    ~SceneObject() override;

    const std::string& name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    int layer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }
    const std::string& tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }

    Transform& transform() { return _transform; }
    const Transform& transform() const { return _transform; }

    bool activeSelf() const { return _activeSelf; }
    bool activeInHierarchy() const { return _isActive; }
    void SetActive(bool active);
    bool destroyRequested() const override;

    // ---- Place in the hierarchy ----

    SceneObject* parent() const { return _parent; }
    const std::vector<SceneObject*>& children() const { return _children; }
    /// The root's scene; none for templates.
    Scene* scene() const;
    SceneObject& root();
    void SetParent(SceneObject* parent, bool keepWorldPose = true);
    int siblingIndex() const;
    void SetSiblingIndex(int index);              // clamped; the last with a large one
    bool IsBelow(const SceneObject& other) const; // or the same
    /// By names: "Hat/Feather". None when there is no such object.
    SceneObject* Find(std::string_view path) const;
    /// All names from the root, for people to read.
    std::string path() const;

    // ---- Components ----

    template <class T>
    T& Add()
    {
        return static_cast<T&>(Add(Type::Of<T>()));
    }
    Component& Add(const Type& type);
    const std::vector<Component*>& components() const { return _components; }

    /// The first of that class or contract; none when there is none.
    template <class T>
    T* Get() const
    {
        for (Component* each : _components)
            if (T* found = dynamic_cast<T*>(each))
                return found;
        return nullptr;
    }

    template <class T>
    std::vector<T*> GetAll() const
    {
        std::vector<T*> found;
        for (Component* each : _components)
            if (T* component = dynamic_cast<T*>(each))
                found.push_back(component);
        return found;
    }

    /// Here or in the nearest object above.
    template <class T>
    T* GetInParents(bool inactiveToo = false) const
    {
        for (const SceneObject* each = this; each; each = each->_parent)
            if (each->_isActive || inactiveToo)
                if (T* found = each->Get<T>())
                    return found;
        return nullptr;
    }

    /// Here or below, in hierarchy order.
    template <class T>
    T* GetInChildren(bool inactiveToo = false) const
    {
        if (!_isActive && !inactiveToo)
            return nullptr;
        if (T* found = Get<T>())
            return found;
        for (SceneObject* child : _children)
            if (T* found = child->GetInChildren<T>(inactiveToo))
                return found;
        return nullptr;
    }

    template <class T>
    std::vector<T*> GetAllInChildren(bool inactiveToo = false) const
    {
        std::vector<T*> found;
        Collect(found, inactiveToo);
        return found;
    }

    template <class T>
    void Collect(std::vector<T*>& found, bool inactiveToo) const
    {
        if (!_isActive && !inactiveToo)
            return;
        for (Component* each : _components)
            if (T* component = dynamic_cast<T*>(each))
                found.push_back(component);
        for (SceneObject* child : _children)
            child->Collect(found, inactiveToo);
    }

    // ---- Copies ----

    /// A copy that sleeps: none of its hooks has run, so it can be set up first. `Awaken` brings it to life.
    SceneObject& CopyAsleep(SceneObject* parent = nullptr) const;
    /// An object that sleeps, outside every scene until `Awaken` or `SetParent`.
    static SceneObject& CreateAsleep(std::string name, SceneObject* parent = nullptr);
    void Awaken();
    bool isAsleep() const { return _isAsleep; }

private:
    friend class Component;
    friend class Scene;
    friend void DestroyNow(Object*);

    explicit SceneObject(std::string name) : _name(std::move(name)), _transform(*this) {}

    void Attach(SceneObject* parent, Scene* scene);
    void Detach();
    void RefreshActive();
    void TellParentChanged();
    void Remove(Component& component);
    void End();

    std::string _name;
    std::string _tag;
    int _layer = 0;
    bool _activeSelf = true;
    bool _isAsleep = false;
    bool _isActive = false;
    SceneObject* _parent = nullptr;
    Scene* _scene = nullptr; // of roots
    std::vector<SceneObject*> _children;
    std::vector<Component*> _components;
    Transform _transform;
};

/// A copy of an object or a template, alive at once, named after the original with "(Clone)".
SceneObject& Clone(const SceneObject& original, SceneObject* parent = nullptr);
SceneObject& Clone(const SceneObject& original, Vector3 position, Quaternion rotation,
                   SceneObject* parent = nullptr);
/// The same for the object of a component; answers the component's copy.
template <class T>
T& Clone(const T& original, SceneObject* parent = nullptr);

/// Destroys a scene object with all below it, or one component, at the end of the frame. None is fine.
void Destroy(Object* object);
/// The same at once: hooks have run and references read as none when it returns. The memory lives until the end
/// of the frame, so that a call in progress can finish.
void DestroyNow(Object* object);
/// The end of the frame: what was to be destroyed goes, and its memory is freed.
void DestroyRequested();

/// Fits an object to the type of a reference: itself, or the component on it that is one.
template <class T>
T* ObjectAs(Object* object)
{
    if (T* direct = dynamic_cast<T*>(object))
        return direct;
    auto* sceneObject = dynamic_cast<SceneObject*>(object);
    return sceneObject ? sceneObject->Get<T>() : nullptr;
}

template <class T>
T* Component::Get() const
{
    return _object->Get<T>();
}

template <class T>
T* Component::GetInParents(bool inactiveToo) const
{
    return _object->GetInParents<T>(inactiveToo);
}

template <class T>
T* Component::GetInChildren(bool inactiveToo) const
{
    return _object->GetInChildren<T>(inactiveToo);
}

template <class T>
T& Clone(const T& original, SceneObject* parent)
{
    const std::vector<Component*>& components = original.object().components();
    size_t index = 0;
    while (components[index] != &original)
        ++index;
    return *dynamic_cast<T*>(Clone(original.object(), parent).components()[index]);
}
