#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

class BoxCollider;
class VirtualCamera;
struct NPlayerPositionChange;

/// Goes where the hero goes, but never so near to the edge that the picture would show what lies beyond a box. A
/// virtual camera that follows it shows the park while that is active.
class ParkCamera : public Component {
public:
    VirtualCamera* camera() const { return _camera; }

    void Activate();
    void Deactivate();

    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<ParkCamera>;

    void OnPlayerPositionChanged(NPlayerPositionChange& message);

    Ref<BoxCollider> _boundaryCollider;
    Ref<VirtualCamera> _camera;
    Vector3 _targetPos{0}; // where the hero is
};
