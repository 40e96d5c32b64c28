#pragma once

#include "engine/math/Math.h"

#include <LinearMath/btVector3.h>

// For this room only.

inline btVector3 ToBullet(Vector3 v)
{
    return {v.x, v.y, v.z};
}

inline Vector3 FromBullet(const btVector3& v)
{
    return {v.x(), v.y(), v.z()};
}
