#include "engine/camera/VirtualCamera.h"

#include "engine/camera/TargetGroup.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

#include <algorithm>

RECORD(Lens)
    .field("fieldOfView", &Lens::fieldOfView)
    .field("orthographicSize", &Lens::orthographicSize)
    .field("nearClip", &Lens::nearClip)
    .field("farClip", &Lens::farClip)
    .field("shift", &Lens::shift);

COMPONENT(RigCamera).field("priority", &RigCamera::priority);

COMPONENT(VirtualCamera)
    .base<RigCamera>()
    .field("follow", &VirtualCamera::follow)
    .field("lookAt", &VirtualCamera::lookAt)
    .field("lens", &VirtualCamera::lens);

COMPONENT(MixingCamera).base<RigCamera>().field("weights", &MixingCamera::_weights);

static PerRun<std::vector<RigCamera*>> enabledCameras; // in the order of enabling

void RigCamera::OnEnable()
{
    _isPlaced = false;
    enabledCameras->push_back(this);
}

void RigCamera::OnDisable()
{
    std::erase(*enabledCameras, this);
}

const std::vector<RigCamera*>& RigCamera::enabledOnes()
{
    return *enabledCameras;
}

RigCamera* RigCamera::Best()
{
    RigCamera* best = nullptr;
    for (RigCamera* each : *enabledCameras)
        if (!each->isPart() && (!best || each->priority >= best->priority))
            best = each;
    return best;
}

bool RigCamera::isPart() const
{
    const SceneObject* parent = object().parent();
    return parent && parent->Get<MixingCamera>();
}

void RigCamera::Step(float delta)
{
    _state = Compute(_isPlaced ? delta : -1);
    _isPlaced = true;
}

CameraState VirtualCamera::Compute(float delta)
{
    if (follow)
        if (auto* group = follow->Get<TargetGroup>())
            group->Gather();

    CameraState state;
    state.position = transform().position();
    state.rotation = transform().rotation();
    state.lens = lens;
    state.lookAt = subject() ? subject()->transform().position() : state.position + transform().forward();

    using Order = CameraStage::Order;
    for (Order order : {Order::Body, Order::Aim, Order::Framing, Order::Final})
        for (Component* each : object().components())
            if (auto* stage = dynamic_cast<CameraStage*>(each);
                stage && stage->enabled() && stage->when() == order)
                stage->Apply(*this, state, delta);

    transform().SetPose(state.position, state.rotation);
    return state;
}

void MixingCamera::SetWeight(size_t child, float weight)
{
    if (child >= _weights.size())
        _weights.resize(child + 1, 0);
    _weights[child] = weight;
}

CameraState MixingCamera::Compute(float delta)
{
    CameraState mixed;
    mixed.position = transform().position();
    mixed.rotation = transform().rotation();
    float sum = 0;
    size_t index = 0;
    for (SceneObject* child : object().children()) {
        auto* camera = child->Get<RigCamera>();
        if (!camera)
            continue;
        float part = std::max(weight(index++), 0.f);
        if (!camera->isActiveAndEnabled())
            continue;
        camera->Step(delta);
        sum += part;
        if (part > 0)
            mixed = CameraState::Mix(mixed, camera->state(), part / sum);
    }
    return mixed;
}
