#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// Tells how far its object moves, and where it is on a line.
class MoveDistanceNotifier : public Component, public IOrvanelBehaviour {
public:
    /// After each frame in which it moved: how far.
    Event<float> onMoved;

    /// As a share of the line; never negative, also behind the start.
    float positionT() const;

    Routine ManualStart() override;
    void OnUpdate() override;

private:
    friend struct Description<MoveDistanceNotifier>;

    Ref<SceneObject> _startPoint;
    Ref<SceneObject> _endPoint;
    Vector3 _lastPosition{0};
};
