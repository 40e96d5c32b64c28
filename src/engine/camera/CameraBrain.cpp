#include "engine/camera/CameraBrain.h"

#include "engine/camera/CameraImpulse.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

COMPONENT(CameraBrain)
    .order(10000) // when everything has moved
    .field("blendTime", &CameraBrain::blendTime)
    .field("blendStyle", &CameraBrain::blendStyle);

Event<CameraBrain&>& CameraBrain::onUpdated()
{
    static PerRun<Event<CameraBrain&>> event;
    return *event;
}

void CameraBrain::OnLateUpdate()
{
    const std::vector<RigCamera*>& cameras = RigCamera::enabledOnes();
    for (size_t i = 0; i < cameras.size(); ++i)
        if (!cameras[i]->isPart())
            cameras[i]->Step(Time::delta());

    RigCamera* best = RigCamera::Best();
    if (best && best != _active) {
        bool isFirst = !_active && !_active.lost();
        // A change during a blend starts from what is seen now.
        _before = isBlending() ? nullptr : _active;
        _from = _state;
        _active = best;
        _blended = 0;
        _blendTime = isFirst ? 0 : blendTime;
        _blendStyle = blendStyle;
    }
    if (!_active)
        return;

    if (_before && _before->isActiveAndEnabled())
        _from = _before->state();
    if (isBlending())
        _blended += Time::delta();
    float share = isBlending() ? Eased(_blendStyle, _blended / _blendTime) : 1;
    _state = share < 1 ? CameraState::Mix(_from, _active->state(), share) : _active->state();

    if (auto* camera = Get<Camera>())
        Show(*camera);
    onUpdated()(*this);
}

void CameraBrain::Show(Camera& camera)
{
    transform().SetPose(_state.position + CameraImpulse::OffsetAt(_state.position), _state.finalRotation());
    camera.fieldOfView = _state.lens.fieldOfView;
    camera.orthographicSize = _state.lens.orthographicSize;
    camera.nearClip = _state.lens.nearClip;
    camera.farClip = _state.lens.farClip;
    camera.lensShift = _state.lens.shift;
}
