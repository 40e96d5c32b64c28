#include "core/collections/TransformSetTrigger.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"

#include <algorithm>

COMPONENT(DisableNotifier);
COMPONENT(TransformSetTrigger);

void DisableNotifier::OnDisable()
{
    RegistryComponent::OnDisable();
    OnDisabled(*this);
}

std::vector<SceneObject*> TransformSetTrigger::elements() const
{
    std::vector<SceneObject*> all(_objects.begin(), _objects.end());
    std::erase(all, nullptr); // destroyed ones don't count
    return all;
}

void TransformSetTrigger::OnTriggerEnter(Collider& other)
{
    SceneObject& entered = other.object();
    if ((ignoreParents() && object().IsBelow(entered)) || !FilterTrigger(other) ||
        std::find(_objects.begin(), _objects.end(), &entered) != _objects.end())
        return;
    std::erase_if(_objects, [](const auto& each) { return !each; });
    _objects.push_back(&entered);
    OnAdd(entered);
    if (DisableNotifier* notifier = DisableNotifier::FetchComponent(&entered))
        notifier->OnDisabled.Add(this, &TransformSetTrigger::OnDisabled);
}

void TransformSetTrigger::OnTriggerExit(Collider& other)
{
    Remove(other.object());
}

void TransformSetTrigger::Remove(SceneObject& object)
{
    if (DisableNotifier* notifier = object.Get<DisableNotifier>())
        notifier->OnDisabled.Remove(this, &TransformSetTrigger::OnDisabled);
    auto found = std::find(_objects.begin(), _objects.end(), &object);
    if (found == _objects.end())
        return;
    _objects.erase(found);
    OnRemove(object);
}
