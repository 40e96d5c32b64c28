/*
 * Works out single steps for circling a target, and an easing factor for coming near one. Farther
 * off than twice the radius, a step leads straight along a tangent of the circle; nearer, it turns
 * about the target while the gap to the radius shrinks. Nothing is remembered between calls, so
 * the caller has to pass in the position that it reached.
 */
#include "movement/overriders/CharacterMovements.h"

#include "engine/math/Flat.h"

#include <algorithm>
#include <cmath>

bool CharacterMovements::CircleTangents_2(Vector2 center, float r, Vector2 p, Vector2& tanPosA,
                                          Vector2& tanPosB)
{
    Vector2 away = p - center;
    float distance = glm::length(away);
    // On the circle or inside it the outputs stay untouched. This also keeps a distance of 0 from
    // the divisions below.
    if (r >= distance)
        return false;
    Vector2 u = away / distance, w = {-u.y, u.x};
    // With r = 3 and a distance of 5, along is 9 / 5 = 1.8 and aside 3 * 4 / 5 = 2.4; both points
    // are then 3 from the center.
    float along = r * r / distance, aside = r * std::sqrt(distance * distance - r * r) / distance;
    tanPosA = center + u * along + w * aside;
    tanPosB = center + u * along - w * aside;
    return true;
}

using Math::Flat;

/// The tangent by which a circler comes to go round in its direction.
static Vector2 ChooseTangent(Vector2 a, Vector2 b, Vector3 position, Vector3 toTarget, Vector3 forward,
                             CircleDirection direction)
{
    using CharacterMovements::ToVector2;
    auto way = [&](Vector2 tangent) { return tangent - ToVector2(position); };
    if (direction == CircleDirection::Any) {
        Vector2 facing = ToVector2(forward);
        // With no direction asked for, the tangent that needs the smaller turn wins.
        return glm::dot(Math::Normalize(way(a)), facing) > glm::dot(Math::Normalize(way(b)), facing) ? a : b;
    }
    // Who keeps the target on the right goes round it clockwise. The tangents pass it on opposite
    // sides, so when a doesn't suit, b does.
    bool isTargetRight = glm::cross(CharacterMovements::ToVector3(way(a), 0), Flat(toTarget)).y > 0;
    return isTargetRight == (direction == CircleDirection::CW) ? a : b;
}

CirclingStep CharacterMovements::CircleMovement(Vector3 target, float circlingRadius, Vector3 position,
                                                Vector3 forward, float desiredMoveDistance,
                                                float circlingSpeedModifier, CircleDirection direction)
{
    Vector3 toTarget = target - position;
    float distance = glm::length(Flat(toTarget));
    Vector2 a, b;
    if (distance > 2 * circlingRadius &&
        CircleTangents_2(ToVector2(target), circlingRadius, ToVector2(position), a, b)) {
        Vector2 tangent = ChooseTangent(a, b, position, toTarget, forward, direction);
        // The tangent point is put at the target's height, so the way also climbs or drops towards
        // it.
        Vector3 way = Math::Normalize(ToVector3(tangent, target.y) - position);
        return {position + way * desiredMoveDistance, way};
    }

    constexpr float approach = 0.1f; // share of the gap to the radius that each step closes
    // Right on the target there is no direction inwards, so a fixed one stands in and avoids a
    // division by zero.
    Vector3 inwards = distance == 0 ? -Math::right : Flat(toTarget) / distance;
    // With a circle of 6 and a distance of 10, the step ends at 10 - 0.4 = 9.6.
    float radius = distance + (circlingRadius - distance) * approach;
    Vector3 axis = direction == CircleDirection::CW    ? Math::up
                   : direction == CircleDirection::CCW ? -Math::up
                                                       : Math::Normalize(glm::cross(Flat(forward), inwards));
    if (axis == Math::zero) // it looks straight at the target, or away
        axis = Math::up;
    // Arc length over radius is the angle in radians, so the same distance turns it further on a
    // smaller circle.
    float angle = radius > 0 ? glm::degrees(desiredMoveDistance * circlingSpeedModifier / radius) : 0;
    Vector3 arm = Math::AngleAxis(angle, axis) * (-inwards * radius);
    float height = Math::MoveTowards(position.y, target.y, desiredMoveDistance);
    return {{target.x + arm.x, height, target.z + arm.z}, Math::Normalize(glm::cross(axis, arm))};
}

float CharacterMovements::EaseNear(Vector3 position, Vector3 target, float followDistance,
                                   float easingDistance)
{
    if (easingDistance <= 0)
        return 1;
    // With a followDistance of 2 and an easingDistance of 4, it gives 1 at 6 away, 0.6 at 4 and
    // 0.2 at 2.
    return Math::Lerp(0.2f, 1, (Math::FlatDistance(position, target) - followDistance) / easingDistance);
}
