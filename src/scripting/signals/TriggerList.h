#pragma once

#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Layers.h"

#include <vector>

/// Counts the objects in a trigger volume. One with several colliders counts once, and is out with the first of them
/// that leaves, or when it is switched off or destroyed.
class TriggerList : public Component {
public:
    int triggeredObjects() const { return int(_triggeringObjects.size()); }
    /// Where they are on the whole; zero without any.
    Vector3 AveragePosition() const;

    // All tell how many there are now.
    Event<int> OnTriggeredObjectsChanged;
    Event<int> OnTriggeredObjectsAdded;
    Event<int> OnTriggeredObjectsRemoved;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisable() override;

private:
    friend struct Description<TriggerList>;

    template <class Leaves>
    void Drop(Leaves leaves);

    LayerMask _triggerLayers;
    std::vector<Ref<SceneObject>> _triggeringObjects;
};
