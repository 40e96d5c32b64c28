#include "engine/camera/CameraStages.h"

#include "engine/camera/TargetGroup.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"

#include <cmath>

COMPONENT(CameraStage);

COMPONENT(CameraFollow)
    .base<CameraStage>()
    .field("offset", &CameraFollow::offset)
    .field("damping", &CameraFollow::damping)
    .field("turnsWithTarget", &CameraFollow::turnsWithTarget);

COMPONENT(CameraLookAt)
    .base<CameraStage>()
    .field("offset", &CameraLookAt::offset)
    .field("damping", &CameraLookAt::damping);

COMPONENT(CameraFraming)
    .base<CameraStage>()
    .field("offset", &CameraFraming::offset)
    .field("distance", &CameraFraming::distance)
    .field("damping", &CameraFraming::damping)
    .field("place", &CameraFraming::place)
    .field("deadZone", &CameraFraming::deadZone)
    .field("softZone", &CameraFraming::softZone)
    .field("groupSize", &CameraFraming::groupSize)
    .field("maxGroupDistance", &CameraFraming::maxGroupDistance);

COMPONENT(CameraLimits)
    .base<CameraStage>()
    .field("least", &CameraLimits::least)
    .field("most", &CameraLimits::most);

void CameraFollow::Apply(VirtualCamera& camera, CameraState& state, float delta)
{
    if (!camera.follow)
        return;
    const Transform& target = camera.follow->transform();
    Quaternion frame = turnsWithTarget ? target.rotation() : Math::identity;
    Vector3 way = glm::inverse(frame) * (target.position() - state.position) + offset;
    state.position += frame * (delta < 0 ? way : Damped(way, damping, delta));
}

void CameraLookAt::Apply(VirtualCamera& camera, CameraState& state, float delta)
{
    if (!camera.subject())
        return;
    state.lookAt += offset;
    Vector3 direction = Math::Normalize(state.lookAt - state.position);
    if (direction == Math::zero)
        return;
    Quaternion goal = Math::LookRotation(direction);
    state.rotation = Math::Slerp(state.rotation, goal, delta < 0 ? 1 : Damped(1, damping, delta));
}

float CameraFraming::DistanceFor(const SceneObject& target, const CameraState& state, float aspect) const
{
    auto* group = target.Get<TargetGroup>();
    if (!group || group->empty() || groupSize <= 0)
        return distance;
    Vector3 extents = group->ExtentsSeen(state.rotation);
    float halfHeight = std::max(extents.y, extents.x / aspect) / groupSize;
    float needed = halfHeight / std::tan(glm::radians(state.lens.fieldOfView / 2)) + extents.z;
    return Math::Clamp(needed, distance, std::max(distance, maxGroupDistance));
}

void CameraFraming::Apply(VirtualCamera& camera, CameraState& state, float delta)
{
    if (!camera.follow)
        return;
    const Transform& target = camera.follow->transform();
    Vector3 point = target.position() + target.DirectionToWorld(offset);
    state.lookAt = camera.lookAt ? state.lookAt : point;

    // All in the camera's own space from here; the picture is measured at the target.
    Camera* shown = Camera::main();
    float aspect = shown ? shown->aspect() : 16 / 9.f;
    float away = DistanceFor(*camera.follow, state, aspect);
    float height = 2 * away * std::tan(glm::radians(state.lens.fieldOfView / 2));
    Vector3 size{height * aspect, height, 0};
    Vector3 wanted{(place.x - 0.5f) * size.x, (place.y - 0.5f) * size.y, away};
    Vector3 way = glm::inverse(state.rotation) * (point - state.position) - wanted;

    if (delta >= 0) {
        Vector3 dead = Vector3(deadZone, 0) * size / 2.f;
        Vector3 soft = glm::max(Vector3(softZone, 0) * size / 2.f, dead);
        Vector3 outside = way - glm::clamp(way, -dead, dead);
        Vector3 left = way - Damped(outside, damping, delta);
        left.x = Math::Clamp(left.x, -soft.x, soft.x);
        left.y = Math::Clamp(left.y, -soft.y, soft.y);
        way -= left;
    }
    state.position += state.rotation * way;
}

void CameraLimits::Apply(VirtualCamera&, CameraState& state, float)
{
    state.position = glm::clamp(state.position, least, most);
}
