#include "engine/camera/CameraStages.h"

#include "engine/camera/TargetGroup.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"

#include <algorithm>
#include <cmath>
#include <utility>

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

COMPONENT(CameraTilt)
    .base<CameraStage>()
    .field("angle", &CameraTilt::angle)
    .field("steepest", &CameraTilt::steepest)
    .field("clearance", &CameraTilt::clearance)
    .field("height", &CameraTilt::height)
    .field("damping", &CameraTilt::damping)
    .field("ground", &CameraTilt::ground)
    .field("smallestLand", &CameraTilt::smallestLand);

COMPONENT(CameraFraming)
    .base<CameraStage>()
    .field("offset", &CameraFraming::offset)
    .field("distance", &CameraFraming::distance)
    .field("damping", &CameraFraming::damping)
    .field("place", &CameraFraming::place)
    .field("deadZone", &CameraFraming::deadZone)
    .field("softZone", &CameraFraming::softZone)
    .field("unlimitedSoftZone", &CameraFraming::unlimitedSoftZone)
    .field("centerOnActivate", &CameraFraming::centerOnActivate)
    .field("deadZoneDepth", &CameraFraming::deadZoneDepth)
    .field("bias", &CameraFraming::bias)
    .field("followsTurns", &CameraFraming::followsTurns)
    .field("lookaheadTime", &CameraFraming::lookaheadTime)
    .field("lookaheadSmoothing", &CameraFraming::lookaheadSmoothing)
    .field("lookaheadIgnoresHeight", &CameraFraming::lookaheadIgnoresHeight)
    .field("groupFit", &CameraFraming::groupFit)
    .field("adjustment", &CameraFraming::adjustment)
    .field("groupSize", &CameraFraming::groupSize)
    .field("maxDollyIn", &CameraFraming::maxDollyIn)
    .field("maxDollyOut", &CameraFraming::maxDollyOut)
    .field("distanceRange", &CameraFraming::distanceRange)
    .field("fieldOfViewRange", &CameraFraming::fieldOfViewRange)
    .field("orthographicSizeRange", &CameraFraming::orthographicSizeRange);

COMPONENT(CameraLimits)
    .base<CameraStage>()
    .field("least", &CameraLimits::least)
    .field("most", &CameraLimits::most)
    .field("holdsPicture", &CameraLimits::holdsPicture)
    .field("outside", &CameraLimits::outside);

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

/// What is smaller grows pale where it is in the way.
bool CameraTilt::IsLand(const Collider& collider) const
{
    Vector3 size = collider.bounds().extents * 2.f;
    return std::max(size.x, size.z) > smallestLand;
}

float CameraTilt::FindFreeAngle(Vector3 seen, float heading, float distance) const
{
    constexpr float step = 4;
    for (float tried = angle; tried < steepest; tried += step) {
        Vector3 back = Math::Euler({tried, heading, 0}) * -Math::forward;
        Hit hits[16];
        int count = Physics::CapsuleCastAll(hits, seen, seen, clearance, back, distance, ground);
        if (std::none_of(hits, hits + count, [&](const Hit& hit) { return IsLand(*hit.collider); }))
            return tried;
    }
    return steepest;
}

void CameraTilt::Apply(VirtualCamera& camera, CameraState& state, float delta)
{
    if (!camera.follow)
        return;
    auto* framing = camera.Get<CameraFraming>();
    float distance =
        framing ? framing->distance : glm::distance(state.position, camera.follow->transform().position());
    Vector3 euler = Math::ToEuler(state.rotation);
    float wanted =
        FindFreeAngle(camera.follow->transform().position() + Math::up * height, euler.y, distance);
    float way = Math::DeltaAngle(euler.x, wanted);
    state.rotation = Math::Euler({euler.x + (delta < 0 ? way : Damped(way, damping, delta)), euler.y, 0});
}

static float Tangent(float fieldOfView)
{
    return std::tan(glm::radians(fieldOfView / 2));
}

/// Answers the distance at which the group is to be seen, and sets the lens.
float CameraFraming::FitGroup(const TargetGroup& group, CameraState& state, bool isOrthographic, float aspect,
                              float delta)
{
    auto zoom = [&](float& seen, float wanted, Vector2 range) {
        wanted = Math::Clamp(wanted, range.x, range.y);
        return seen += delta < 0 ? wanted - seen : Damped(wanted - seen, damping.z, delta);
    };
    Vector3 extents = group.ExtentsSeen(state.rotation);
    float half = std::max(groupFit == GroupFit::Vertical ? 0 : extents.x / aspect,
                          groupFit == GroupFit::Horizontal ? 0 : extents.y);
    half = std::max(half / std::max(groupSize, 0.001f), 0.005f);

    if (isOrthographic) {
        state.lens.orthographicSize = zoom(_orthographicSize, half, orthographicSizeRange);
        return distance;
    }
    float away = distance;
    if (adjustment != Adjustment::ZoomOnly) {
        away = half / Tangent(state.lens.fieldOfView) + extents.z;
        away = Math::Clamp(away, distance - maxDollyIn, distance + maxDollyOut);
        away = Math::Clamp(away, distanceRange.x, distanceRange.y);
    }
    if (adjustment != Adjustment::DollyOnly) {
        float wanted = 2 * glm::degrees(std::atan(half / std::max(away - extents.z, 0.01f)));
        state.lens.fieldOfView = zoom(_fieldOfView, wanted, fieldOfViewRange);
    }
    return away;
}

Vector3 CameraFraming::LookAhead(Vector3 point, float delta)
{
    Vector3 way = point - std::exchange(_lastPoint, point);
    constexpr float settling = 1; // nobody's pace can be told from so long a step
    if (lookaheadTime <= 0.0001f || delta < 0 || delta >= settling)
        _pace = Math::zero;
    else if (delta > 0)
        _pace += Damped(way / delta - _pace, Vector3(lookaheadSmoothing), delta);
    Vector3 ahead = _pace * lookaheadTime;
    return point + (lookaheadIgnoresHeight ? Vector3(ahead.x, 0, ahead.z) : ahead);
}

void CameraFraming::Apply(VirtualCamera& camera, CameraState& state, float delta)
{
    if (!camera.follow)
        return;
    const Transform& target = camera.follow->transform();
    bool isSameTarget = std::exchange(_target, camera.follow) == camera.follow;
    Vector3 point = target.position() + target.DirectionToWorld(offset);
    point = _trackedPoint = LookAhead(point, isSameTarget ? delta : -1);
    state.lookAt = camera.lookAt ? state.lookAt : point;

    Quaternion turn = state.rotation * glm::inverse(std::exchange(_lastRotation, state.rotation));
    if (followsTurns && delta >= 0)
        state.position = point + turn * (state.position - point);

    // All in the camera's own space from here; the picture is measured at the target.
    Camera* shown = Camera::main();
    float aspect = shown ? shown->aspect() : 16 / 9.f;
    bool isOrthographic = shown && shown->orthographic;
    auto* group = groupFit == GroupFit::None ? nullptr : camera.follow->Get<TargetGroup>();
    bool fitsGroup = group && !group->empty();
    if (!fitsGroup || delta < 0) { // where a zoom would begin
        _fieldOfView = state.lens.fieldOfView;
        _orthographicSize = state.lens.orthographicSize;
    }
    float away = fitsGroup ? FitGroup(*group, state, isOrthographic, aspect, delta) : distance;
    away = std::max(away, 0.01f);
    float height =
        2 * (isOrthographic ? state.lens.orthographicSize : away * Tangent(state.lens.fieldOfView));
    Vector3 size{height * aspect, height, 0};
    Vector3 wanted{(place.x - 0.5f) * size.x, (place.y - 0.5f) * size.y, away};
    Vector3 way = glm::inverse(state.rotation) * (point - state.position) - wanted;

    Vector3 dead = Vector3(deadZone, 0) * size / 2.f + Vector3(0, 0, deadZoneDepth / 2);
    Vector3 outside = way - glm::clamp(way, -dead, dead);
    if (delta >= 0) {
        Vector3 left = way - Damped(outside, damping, delta);
        if (!unlimitedSoftZone) {
            Vector3 soft = glm::max(Vector3(softZone, 0) * size / 2.f, dead);
            Vector3 shift = Vector3(bias, 0) * 2.f * (soft - dead);
            left.x = Math::Clamp(left.x, shift.x - soft.x, shift.x + soft.x);
            left.y = Math::Clamp(left.y, shift.y - soft.y, shift.y + soft.y);
        }
        way -= left;
    } else if (!centerOnActivate) {
        way = outside;
    }
    state.position += state.rotation * way;
}

void CameraLimits::Apply(VirtualCamera& camera, CameraState& state, float)
{
    Vector3 low = least, high = most;
    Camera* shown = Camera::main();
    if (holdsPicture && camera.follow && shown) {
        float away = std::abs(camera.follow->transform().position().z - state.position.z);
        float half = away * Tangent(state.lens.fieldOfView) * shown->aspect() * (1 - 2 * outside);
        half = std::min(half, (most.x - least.x) / 2);
        low.x += half;
        high.x -= half;
    }
    state.position = glm::clamp(state.position, low, high);
}
