#pragma once

#include "engine/math/Math.h"

// The world as a map shows it: heights don't count.

namespace Math {
inline Vector3 Flat(Vector3 v)
{
    return {v.x, 0, v.z};
}
inline float FlatDistance(Vector3 a, Vector3 b)
{
    return glm::length(Flat(b - a));
}
} // namespace Math
