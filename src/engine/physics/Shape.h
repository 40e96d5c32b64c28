#pragma once

#include "engine/math/Math.h"

#include <cstdint>
#include <memory>
#include <vector>

class btBvhTriangleMeshShape;
class btTriangleIndexVertexArray;

// The geometry of colliders, for this room only.

/// A box with rounded edges. A sphere's box is a point, a capsule's a line.
struct RoundBox {
    Vector3 center{0};
    glm::mat3 axes{1};
    Vector3 half{0}; // of the box without the rounding
    float radius = 0;

    Vector3 reach() const; // from the centre along the world's axes
    Vector3 size() const { return half + radius; }
};

/// Triangles ready for searching, around the centre of the box that holds them.
class TriangleMesh {
public:
    TriangleMesh(std::vector<Vector3> points, std::vector<uint32_t> indices);
    ~TriangleMesh();

    const std::vector<Vector3>& points() const { return _points; }
    Vector3 center() const { return _center; } // from where their origin was
    Vector3 half() const { return _half; }
    btBvhTriangleMeshShape* tree() const { return _tree.get(); } // none without triangles

private:
    std::vector<Vector3> _points;
    std::vector<uint32_t> _indices;
    Vector3 _center{0}, _half{0};
    std::unique_ptr<btTriangleIndexVertexArray> _triangles;
    std::unique_ptr<btBvhTriangleMeshShape> _tree;
};

/// A collider's form, where it is in the world.
struct PhysicsShape {
    RoundBox box; // around the mesh, if there is one
    std::shared_ptr<TriangleMesh> mesh = nullptr;

    /// Whether only the place differs.
    bool HasSizeOf(const PhysicsShape& other) const;
};

struct ShapeHit {
    float distance;
    Vector3 point;
    Vector3 normal;
};

bool Overlap(const PhysicsShape& a, const PhysicsShape& b);
Vector3 ClosestPoint(const PhysicsShape& shape, Vector3 point);
/// Moves `moving` until it touches. False when it doesn't, or when it overlaps from the start.
bool Cast(const RoundBox& moving, Vector3 direction, float length, const PhysicsShape& target, ShapeHit& hit);
/// Whether a box that moves enters another; both along the world's axes. `length` shrinks to the way through
/// it, `enter` tells where that begins.
bool MeetsBox(Vector3 from, Vector3 direction, Vector3 min, Vector3 max, float& enter, float& length);
