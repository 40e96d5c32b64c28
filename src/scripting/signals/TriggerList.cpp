/*
 * Keeps a list of the objects inside a trigger volume and tells listeners when it grows or
 * shrinks. Entering adds to the list, while leaving and being switched off both go through Drop.
 * The list changes before the events are called, so a listener that asks for the count gets the
 * new one.
 */
#include "scripting/signals/TriggerList.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"

#include <algorithm>

COMPONENT(TriggerList).field("triggerLayers", &TriggerList::_triggerLayers);

Vector3 TriggerList::AveragePosition() const
{
    Vector3 sum{0};
    int count = 0;
    for (const Ref<SceneObject>& each : _triggeringObjects)
        if (each) {
            sum += each->transform().position();
            ++count;
        }
    // Empty references are not in the divisor, so it can be smaller than triggeredObjects().
    return count ? sum / float(count) : sum;
}

void TriggerList::OnTriggerEnter(Collider& other)
{
    SceneObject& object = other.object();
    bool isKnown =
        std::find(_triggeringObjects.begin(), _triggeringObjects.end(), &object) != _triggeringObjects.end();
    if (isKnown || !_triggerLayers.Has(object.layer()))
        return;
    _triggeringObjects.push_back(&object);
    int count = triggeredObjects();
    OnTriggeredObjectsChanged(count);
    OnTriggeredObjectsAdded(count);
}

void TriggerList::OnTriggerExit(Collider& other)
{
    // Empty references match too, so any exit clears them out.
    Drop([&](const Ref<SceneObject>& each) { return !each || each == &other.object(); });
}

void TriggerList::OnDisable()
{
    // The volume of an active object still tells who comes and goes, and never again who is there.
    if (object().activeInHierarchy() && !destroyRequested())
        return;
    Drop([](const Ref<SceneObject>&) { return true; });
}

template <class Leaves>
void TriggerList::Drop(Leaves leaves)
{
    // The search starts afresh after each removal, because a listener may change the list and
    // invalidate an iterator. Three objects dropped together are told as 2, 1, 0.
    for (;;) {
        auto left = std::find_if(_triggeringObjects.begin(), _triggeringObjects.end(), leaves);
        if (left == _triggeringObjects.end())
            return;
        _triggeringObjects.erase(left);
        int count = triggeredObjects();
        OnTriggeredObjectsChanged(count);
        OnTriggeredObjectsRemoved(count);
    }
}
