#include "engine/object/SceneObject.h"

#include "engine/object/ComponentLists.h"
#include "engine/object/Describe.h"
#include "engine/object/Needs.h"
#include "engine/object/OtherParts.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

// ---- Making and destroying ----

SceneObject& SceneObject::Create(std::string name, SceneObject* parent)
{
    SceneObject& object = CreateAsleep(std::move(name), parent);
    object.Awaken();
    return object;
}

SceneObject& SceneObject::CreateAsleep(std::string name, SceneObject* parent)
{
    auto* object = new SceneObject(std::move(name));
    object->_isAsleep = true;
    object->Attach(parent, nullptr);
    return *object;
}

SceneObject::~SceneObject()
{
    _transform.ForgetMove();
    while (!_children.empty()) // put here after it was destroyed
        _children.back()->End();
}

/// What was destroyed and waits for the end of the frame, when no call can be inside it any more.
struct DestroyedThings {
    std::vector<Ref<Object>> requested;
    std::vector<std::unique_ptr<Object>> ended;

    ~DestroyedThings()
    {
        while (!ended.empty())
            std::exchange(ended, {}).clear();
    }
};

static PerRun<DestroyedThings> leaving;

void Destroy(Object* object)
{
    struct Request : Object { // opens the flag to this function
        static void Of(Object& object) { static_cast<Request&>(object)._destroyRequested = true; }
    };
    if (!object || object->destroyRequested())
        return;
    Request::Of(*object);
    leaving->requested.push_back(object);
}

void DestroyNow(Object* object)
{
    if (auto* component = dynamic_cast<Component*>(object))
        component->object().Remove(*component);
    else if (auto* sceneObject = dynamic_cast<SceneObject*>(object))
        sceneObject->End();
}

void DestroyRequested()
{
    while (!leaving->requested.empty())
        for (const Ref<Object>& each : std::exchange(leaving->requested, {}))
            DestroyNow(each);
    std::exchange(leaving->ended, {}).clear();
}

void SceneObject::Remove(Component& component)
{
    component.End();
    if (life()->object && std::erase(_components, &component))
        leaving->ended.emplace_back(&component);
}

void SceneObject::End()
{
    if (!life()->object)
        return;
    _destroyRequested = true;
    _activeSelf = false;
    RefreshActive(); // first everything below is disabled, then destroyed
    for (Component* each : std::vector(_components))
        each->End();
    while (!_children.empty())
        _children.back()->End();
    if (!life()->object) // a hook has destroyed it meanwhile
        return;
    Detach();
    EndLife();
    for (Component* component : _components)
        leaving->ended.emplace_back(component);
    leaving->ended.emplace_back(this);
}

bool SceneObject::destroyRequested() const
{
    return _destroyRequested || (_parent && _parent->destroyRequested());
}

// ---- Hierarchy ----

void SceneObject::Attach(SceneObject* parent, Scene* scene)
{
    if (!life()->object) // nothing may hold what is about to be freed
        return;
    _parent = parent;
    _scene = parent ? nullptr : scene;
    if (parent)
        parent->_children.push_back(this);
    else if (scene)
        scene->_roots.push_back(this);
    _transform.Changed();
}

void SceneObject::Detach()
{
    if (_parent)
        std::erase(_parent->_children, this);
    else if (_scene)
        std::erase(_scene->_roots, this);
    _parent = nullptr;
    _scene = nullptr;
}

Scene* SceneObject::scene() const
{
    const SceneObject* top = this;
    while (top->_parent)
        top = top->_parent;
    return top->_scene;
}

SceneObject& SceneObject::root()
{
    return _parent ? _parent->root() : *this;
}

bool SceneObject::IsBelow(const SceneObject& other) const
{
    for (const SceneObject* each = this; each; each = each->_parent)
        if (each == &other)
            return true;
    return false;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPose)
{
    if (parent == _parent || (parent && parent->IsBelow(*this)))
        return;
    Vector3 position = _transform.position(), scale = _transform.lossyScale();
    Quaternion rotation = _transform.rotation();

    Scene* scene = this->scene() ? this->scene() : &Scenes::active();
    Detach();
    Attach(parent, scene);
    TellParentChanged();
    if (keepWorldPose) {
        _transform.SetPose(position, rotation);
        Vector3 above = parent ? parent->transform().lossyScale() : Math::one;
        for (int i = 0; i < 3; ++i)
            scale[i] = above[i] == 0 ? _transform.localScale()[i] : scale[i] / above[i];
        _transform.SetLocalScale(scale);
    }
    RefreshActive();
}

int SceneObject::siblingIndex() const
{
    const std::vector<SceneObject*>* siblings = _parent  ? &_parent->_children
                                                : _scene ? &_scene->_roots
                                                         : nullptr;
    return siblings ? int(std::find(siblings->begin(), siblings->end(), this) - siblings->begin()) : 0;
}

void SceneObject::SetSiblingIndex(int index)
{
    std::vector<SceneObject*>* siblings = _parent ? &_parent->_children : _scene ? &_scene->_roots : nullptr;
    if (!siblings)
        return;
    std::erase(*siblings, this);
    siblings->insert(siblings->begin() + std::clamp(index, 0, int(siblings->size())), this);
    TellParentChanged();
}

void SceneObject::TellParentChanged()
{
    for (Component* each : std::vector(_components))
        ComponentLists::Guard(*each, "OnParentChanged", [&] { each->OnParentChanged(); });
    for (SceneObject* each : std::vector(_children))
        each->TellParentChanged();
}

SceneObject* SceneObject::Find(std::string_view path) const
{
    std::string_view first = path.substr(0, path.find('/'));
    for (SceneObject* child : _children)
        if (child->_name == first)
            if (SceneObject* found =
                    first.size() == path.size() ? child : child->Find(path.substr(first.size() + 1)))
                return found;
    return nullptr;
}

std::string SceneObject::path() const
{
    return _parent ? _parent->path() + "/" + _name : _name;
}

// ---- Activity ----

void SceneObject::SetActive(bool active)
{
    _activeSelf = active;
    RefreshActive();
}

/// Code uses what it needs without asking, so nothing incomplete may wake, whoever made it.
static bool ReportMissing(Component& component, const Field& field)
{
    Log::Content(component.object().path() + ", " + component.type().name + "." + field.name, "is needed");
    return false;
}

void SceneObject::Awaken()
{
    bool wakes = std::exchange(_isAsleep, _isAsleep && Scenes::isQuitting());
    if (wakes && !root().isAsleep())
        RemoveIncomplete(*this, ReportMissing);
    if (!_parent && !_scene)
        Attach(nullptr, &Scenes::active());
    RefreshActive();
}

void SceneObject::RefreshActive()
{
    bool isActive = _activeSelf && !_isAsleep && (_parent ? _parent->_isActive : _scene != nullptr);
    if (isActive == _isActive)
        return;
    _isActive = isActive;

    // Hooks may change the lists and even turn the object the other way; that inner turn is then the last word.
    for (Component* each : std::vector(_components)) {
        if (_isActive != isActive)
            return;
        if (!isActive)
            each->StopRoutines();
        each->Refresh();
    }
    for (SceneObject* each : std::vector(_children))
        if (_isActive == isActive && each->_parent == this)
            each->RefreshActive();
}

// ---- Components ----

Component& SceneObject::Add(const Type& type)
{
    auto* component = static_cast<Component*>(type.create());
    component->_object = this;
    component->_type = &type;
    _components.push_back(component);
    if (!life()->object)
        leaving->ended.emplace_back(component); // it goes with its object
    component->Refresh();
    return *component;
}

// ---- Copies ----

namespace {

/// One copy of an object with all below it.
class TreeCopy {
public:
    explicit TreeCopy(const OtherParts& others) : _others(others) {}

    /// Makes the objects and notes which copy belongs to which original.
    SceneObject& Make(const SceneObject& original, SceneObject* parent)
    {
        SceneObject& copy = SceneObject::CreateAsleep(original.name(), parent);
        _copies.Add(original, copy);
        copy.SetActive(original.activeSelf());
        copy.SetLayer(original.layer());
        copy.SetTag(original.tag());
        Place(copy, original);
        for (const Component* component : original.components())
            _copies.Add(*component, copy.Add(component->type()));
        for (const SceneObject* child : original.children()) {
            auto other = _others.find(child);
            if (other == _others.end()) {
                Make(*child, &copy);
                continue;
            }
            SceneObject& made = other->second->CopyAsleep(&copy);
            made.SetName(child->name());
            Place(made, *child);
            Replace(*child, made, made);
        }
        return copy;
    }

    void CopyFields(const SceneObject& original, SceneObject& copy) const
    {
        for (size_t i = 0; i < copy.components().size(); ++i) {
            Component& from = *original.components()[i];
            Component& to = *copy.components()[i];
            to.SetEnabled(from.enabled());
            for (const Type* type = &from.type(); type; type = type->base)
                for (const Field& field : type->fields)
                    field.copy(static_cast<Object*>(&from), static_cast<Object*>(&to), _copies);
        }
        for (size_t i = 0; i < copy.children().size(); ++i) {
            if (!_others.count(original.children()[i]))
                CopyFields(*original.children()[i], *copy.children()[i]);
            copy.children()[i]->Awaken(); // nothing happens before the root wakes
        }
    }

private:
    static void Place(SceneObject& copy, const SceneObject& original)
    {
        copy.transform().SetLocalPosition(original.transform().localPosition());
        copy.transform().SetLocalRotation(original.transform().localRotation());
        copy.transform().SetLocalScale(original.transform().localScale());
    }

    /// What the other part lacks is answered by the part itself, which no reference to a component takes.
    void Replace(const SceneObject& part, SceneObject& other, SceneObject& like)
    {
        _copies.Add(part, like);
        for (const Component* component : part.components()) {
            Object* found = &other;
            for (Component* each : like.components())
                if (found == &other && &each->type() == &component->type())
                    found = each;
            _copies.Add(*component, *found);
        }
        for (const SceneObject* child : part.children()) {
            SceneObject* found = like.Find(child->name());
            Replace(*child, other, found ? *found : other);
        }
    }

    const OtherParts& _others;
    CopyMap _copies;
};

} // namespace

SceneObject& SceneObject::CopyAsleep(SceneObject* parent) const
{
    static const OtherParts none;
    TreeCopy tree(none);
    SceneObject& copy = tree.Make(*this, nullptr);
    copy.Attach(parent, nullptr); // only now: the parent may stand inside the original
    tree.CopyFields(*this, copy);
    copy.SetName(_name + "(Clone)");
    return copy;
}

SceneObject& CopyWithOtherParts(const SceneObject& original, SceneObject* parent, const OtherParts& others)
{
    TreeCopy tree(others);
    SceneObject& copy = tree.Make(original, parent);
    tree.CopyFields(original, copy);
    return copy;
}

SceneObject& Clone(const SceneObject& original, SceneObject* parent)
{
    SceneObject& copy = original.CopyAsleep(parent);
    copy.Awaken();
    return copy;
}

SceneObject& Clone(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent)
{
    SceneObject& copy = original.CopyAsleep(parent);
    copy.transform().SetPose(position, rotation);
    copy.Awaken();
    return copy;
}
