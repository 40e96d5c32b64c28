#pragma once

#include "engine/math/Math.h"

#include <cstdint>
#include <span>
#include <vector>

/// A surface of triangles. Seen from outside, the corners of each go clockwise.
struct Triangles {
    std::vector<Vector3> points;
    std::vector<uint32_t> corners; // three for each triangle

    /// Takes triangles in through `place`, which may mirror them.
    void Add(const Matrix4& place, std::span<const Vector3> points, std::span<const uint32_t> corners);
    void AddBox(const Matrix4& place, Vector3 center, Vector3 size);
    /// Upright in `place`; a ball when it is no higher than wide.
    void AddCapsule(const Matrix4& place, Vector3 center, float radius, float height);
};

/// What navigation surfaces take in as ground and obstruction when they stand above it in the hierarchy.
class INavigationGeometry {
public:
    virtual ~INavigationGeometry() = default;

    virtual void AddTriangles(Triangles& world) const = 0;
};
