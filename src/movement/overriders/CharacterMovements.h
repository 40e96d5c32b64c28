#pragma once

#include "engine/object/EnumNames.h"
#include "movement/mover/MoverContracts.h"

enum class CircleDirection { Any = 0, CW = 1, CCW = 2 }; // seen from above

ENUM_NAMES(CircleDirection, {CircleDirection::Any, "Any"}, {CircleDirection::CW, "CW"},
           {CircleDirection::CCW, "CCW"})

/// How creatures circle a place.
namespace CharacterMovements {
/// From afar it heads past the circle, near it goes round and comes closer to the radius with each step.
CirclingStep CircleMovement(Vector3 target, float circlingRadius, Vector3 position, Vector3 forward,
                            float desiredMoveDistance, float circlingSpeedModifier,
                            CircleDirection direction);

/// Where the lines through `p` touch a circle; false when it is inside.
bool CircleTangents_2(Vector2 center, float r, Vector2 p, Vector2& tanPosA, Vector2& tanPosB);

/// For `ITargetOverrider::GetSpeedEase`, by those who come near ever more slowly: from `easingDistance` before the place
/// where they stop, down to a fifth there. Heights don't count.
float EaseNear(Vector3 position, Vector3 target, float followDistance, float easingDistance);

// Between the ground seen from above and the world.
inline Vector2 ToVector2(Vector3 v)
{
    return {v.x, v.z};
}
inline Vector3 ToVector3(Vector2 v, float y)
{
    return {v.x, y, v.y};
}
} // namespace CharacterMovements
