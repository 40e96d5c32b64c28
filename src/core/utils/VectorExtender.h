#pragma once

#include "engine/math/Math.h"

/// Axes that don't count; several can be joined.
enum class Vector3Axis { Nothing = 0, x = 2, y = 8, z = 16 };

constexpr Vector3Axis operator|(Vector3Axis a, Vector3Axis b)
{
    return Vector3Axis(int(a) | int(b));
}

namespace VectorExtender {
inline float Distance(Vector3 value, Vector3 target, Vector3Axis axisToIgnore = Vector3Axis::Nothing)
{
    auto counts = [axisToIgnore](Vector3Axis axis) { return (int(axisToIgnore) & int(axis)) == 0; };
    Vector3 way = target - value;
    return glm::length(way * Vector3(counts(Vector3Axis::x), counts(Vector3Axis::y), counts(Vector3Axis::z)));
}

/// Whether they differ by no more than that on any axis.
inline bool Compare(Vector3 value, Vector3 target, float allowedDiff = 0.01f)
{
    Vector3 way = glm::abs(target - value);
    return way.x <= allowedDiff && way.y <= allowedDiff && way.z <= allowedDiff;
}
} // namespace VectorExtender

/// Between the world and its ground seen from above.
namespace Vector2Extensions {
inline Vector3 ToVector3XZ(Vector2 v, float y)
{
    return {v.x, y, v.y};
}
inline Vector2 ToVector2XZ(Vector3 v)
{
    return {v.x, v.z};
}
} // namespace Vector2Extensions
