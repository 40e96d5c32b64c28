#pragma once

#include "engine/math/Math.h"

/// The straight way between two points.
struct Line {
    Vector3 p1{0}, p2{0};

    /// The nearest point; `t` is how far along it lies, 0 to 1.
    Vector3 GetClosestPointOnLineSegment(Vector3 point, float& t) const
    {
        Vector3 way = p2 - p1;
        float square = glm::dot(way, way);
        t = square > 0 ? Math::Clamp01(glm::dot(point - p1, way) / square) : 0;
        return t == 1 ? p2 : p1 + way * t;
    }

    /// The nearest point, and how far away it is.
    Vector3 ClosestPoint(Vector3 point, float& distance) const
    {
        float t;
        Vector3 closest = GetClosestPointOnLineSegment(point, t);
        distance = glm::distance(point, closest);
        return closest;
    }
};
