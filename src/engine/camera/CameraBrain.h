#pragma once

#include "engine/camera/VirtualCamera.h"
#include "engine/event/Event.h"
#include "engine/tween/Ease.h"

class Camera;

// A camera follows nothing by itself. Give it a brain, and place virtual cameras (VirtualCamera.h) with stages that
// say how they move (CameraStages.h) where the picture may be taken from.

/// Beside a camera: places it where the best virtual camera wants it, and goes over smoothly when that
/// changes.
class CameraBrain : public Component {
public:
    /// How the next changes are made; 0 seconds cut.
    float blendTime = 2;
    Ease blendStyle = Ease::InOutSine;

    RigCamera* active() const { return _active; }
    bool isBlending() const { return _blended < _blendTime; }
    /// What the camera shows, without shakes.
    const CameraState& state() const { return _state; }

    /// After each camera update, when the picture's place is known.
    static Event<CameraBrain&>& onUpdated();

    void OnLateUpdate() override;

private:
    void Show(Camera& camera);

    Ref<RigCamera> _active;
    Ref<RigCamera> _before; // goes on living while the blend leaves it
    CameraState _from;
    CameraState _state;
    float _blended = 0;
    float _blendTime = 0;
    Ease _blendStyle = Ease::Linear;
};
