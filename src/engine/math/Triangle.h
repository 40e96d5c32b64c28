#pragma once

#include "engine/math/Line.h"

/// A flat piece of a surface. Its normal points at who sees the corners run clockwise.
struct Triangle {
    Vector3 p1{0}, p2{0}, p3{0};

    /// Zero when the corners lie on one line.
    Vector3 normal() const { return Math::Normalize(glm::cross(p2 - p1, p3 - p1)); }

    /// For a point in its plane. The edges belong to it.
    bool IsPointInTriangle(Vector3 point) const
    {
        Vector3 u = p2 - p1, v = p3 - p1, w = point - p1;
        Vector3 vw = glm::cross(v, w), uw = glm::cross(u, w), uv = glm::cross(u, v);
        if (glm::dot(vw, -uv) < 0 || glm::dot(uw, uv) < 0)
            return false;
        float area = glm::length(uv);
        return area > 0 && glm::length(vw) + glm::length(uw) <= area;
    }

    /// The nearest point, how far away it is, and whether the given one lies right above or below the triangle.
    Vector3 ClosestPoint(Vector3 point, float& distance, bool& inTriangle) const
    {
        Vector3 below = point - Math::Project(point - p1, normal());
        inTriangle = IsPointInTriangle(below);
        if (inTriangle) {
            distance = glm::distance(below, point);
            return below;
        }
        float d1, d2, d3;
        Vector3 c1 = Line{p1, p2}.ClosestPoint(point, d1), c2 = Line{p2, p3}.ClosestPoint(point, d2),
                c3 = Line{p3, p1}.ClosestPoint(point, d3);
        if (d1 < d2 && d1 < d3) {
            distance = d1;
            return c1;
        }
        distance = std::min(d2, d3);
        return d2 < d3 ? c2 : c3;
    }
};
