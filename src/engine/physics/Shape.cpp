#include "engine/physics/Shape.h"

#include "engine/physics/BulletMath.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

#include <algorithm>
#include <limits>

static constexpr float touching = 1e-4f; // a cast ends this near

// ---- Forms ----

Vector3 RoundBox::reach() const
{
    return glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z + radius;
}

TriangleMesh::TriangleMesh(std::vector<Vector3> points, std::vector<uint32_t> indices)
    : _points(std::move(points)), _indices(std::move(indices))
{
    if (_indices.empty())
        return;
    Vector3 min = _points[0], max = _points[0];
    for (Vector3 point : _points) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    _center = (min + max) / 2.0f;
    _half = (max - min) / 2.0f;
    for (Vector3& point : _points)
        point -= _center;
    _triangles = std::make_unique<btTriangleIndexVertexArray>(
        int(_indices.size() / 3), reinterpret_cast<int*>(_indices.data()), int(3 * sizeof(uint32_t)),
        int(_points.size()), &_points.data()->x, int(sizeof(Vector3)));
    _tree = std::make_unique<btBvhTriangleMeshShape>(_triangles.get(), true);
}

TriangleMesh::~TriangleMesh() = default;

bool PhysicsShape::HasSizeOf(const PhysicsShape& other) const
{
    // A turning object's scale trembles a little.
    Vector3 difference = glm::abs(box.half - other.box.half);
    return mesh == other.mesh && std::max({difference.x, difference.y, difference.z}) < 1e-4f &&
           std::abs(box.radius - other.box.radius) < 1e-4f;
}

namespace {
struct Triangle {
    Vector3 a, b, c;
};
} // namespace

/// Visits the mesh's triangles that a box meets on a straight way.
template <class Visit>
static void ForTriangles(const PhysicsShape& shape, Vector3 from, Vector3 to, Vector3 reach, Visit visit)
{
    btBvhTriangleMeshShape* tree = shape.mesh->tree();
    if (!tree)
        return;
    struct Callback : btTriangleCallback {
        const RoundBox& place;
        Visit& visit;
        Callback(const RoundBox& place, Visit& visit) : place(place), visit(visit) {}
        void processTriangle(btVector3* corners, int, int) override
        {
            auto toWorld = [&](int i) { return place.center + place.axes * FromBullet(corners[i]); };
            visit(Triangle{toWorld(0), toWorld(1), toWorld(2)});
        }
    } callback(shape.box, visit);

    auto toMesh = [&](Vector3 point) { return ToBullet((point - shape.box.center) * shape.box.axes); };
    btVector3 around =
        ToBullet(RoundBox{.axes = glm::transpose(shape.box.axes), .half = reach}.reach() + touching);
    if (from == to)
        tree->processAllTriangles(&callback, toMesh(from) - around, toMesh(from) + around);
    else
        tree->performConvexcast(&callback, toMesh(from), toMesh(to), -around, around);
}

// ---- Distances ----

/// The space between two forms, from the first to the second; 0 and less when they overlap.
struct Gap {
    float distance;
    Vector3 normal{0};
    Vector3 point; // on the second
};

static Vector3 Nearest(const RoundBox& box, Vector3 point)
{
    Vector3 local = (point - box.center) * box.axes;
    return box.center + box.axes * glm::clamp(local, -box.half, box.half);
}

static Vector3 Nearest(const Triangle& triangle, Vector3 point)
{
    const auto& [a, b, c] = triangle;
    Vector3 ab = b - a, ac = c - a, normal = glm::cross(ab, ac);
    auto isInside = [&](Vector3 from, Vector3 edge) {
        return glm::dot(glm::cross(edge, point - from), normal) >= 0;
    };
    float area = glm::dot(normal, normal);
    if (area > 0 && isInside(a, ab) && isInside(b, c - b) && isInside(c, a - c))
        return point - normal * (glm::dot(point - a, normal) / area);

    auto onEdge = [&](Vector3 from, Vector3 edge) {
        float length = glm::dot(edge, edge);
        return from +
               edge * (length > 0 ? glm::clamp(glm::dot(point - from, edge) / length, 0.0f, 1.0f) : 0.0f);
    };
    Vector3 nearest = onEdge(a, ab);
    for (Vector3 other : {onEdge(b, c - b), onEdge(c, a - c)})
        if (glm::distance(other, point) < glm::distance(nearest, point))
            nearest = other;
    return nearest;
}

static float Radius(const RoundBox& box)
{
    return box.radius;
}

static float Radius(const Triangle&)
{
    return 0;
}

/// The gap between forms whose inner boxes or triangles are nearest at these points.
static Gap GapFrom(Vector3 onA, Vector3 onB, float radiusA, float radiusB)
{
    Vector3 across = onB - onA;
    float distance = glm::length(across);
    Vector3 normal = distance > 0 ? across / distance : Math::zero;
    return {distance - radiusA - radiusB, normal, onB - normal * radiusB};
}

static btTransform PlaceOf(const RoundBox& box)
{
    const glm::mat3& m = box.axes;
    return btTransform(btMatrix3x3(m[0].x, m[1].x, m[2].x, m[0].y, m[1].y, m[2].y, m[0].z, m[1].z, m[2].z),
                       ToBullet(box.center));
}

static btBoxShape FormOf(const RoundBox& box)
{
    btBoxShape shape(ToBullet(box.half));
    shape.setMargin(0);
    shape.setImplicitShapeDimensions(ToBullet(box.half));
    return shape;
}

static btTransform PlaceOf(const Triangle& triangle)
{
    return btTransform(btQuaternion::getIdentity(), ToBullet(triangle.a));
}

static btTriangleShape FormOf(const Triangle& triangle)
{
    btTriangleShape shape(btVector3(0, 0, 0), ToBullet(triangle.b - triangle.a),
                          ToBullet(triangle.c - triangle.a));
    shape.setMargin(0);
    return shape;
}

/// Nothing keeps the boxes apart. The search for a gap isn't sure of that: now and then it finds a tiny one between
/// boxes that overlap.
static bool ShareRoom(const RoundBox& a, const RoundBox& b)
{
    constexpr float rounding = 1e-6f;
    Vector3 between = b.center - a.center;
    auto isApartAlong = [&](Vector3 axis) {
        float reach = glm::dot(glm::abs(axis * a.axes), a.half) + glm::dot(glm::abs(axis * b.axes), b.half);
        return std::abs(glm::dot(between, axis)) > reach + rounding;
    };
    for (int i = 0; i < 3; ++i)
        if (isApartAlong(a.axes[i]) || isApartAlong(b.axes[i]))
            return false;
    for (int i = 0; i < 3; ++i)
        for (int k = 0; k < 3; ++k)
            if (isApartAlong(glm::cross(a.axes[i], b.axes[k])))
                return false;
    return true;
}

template <class Other>
static Gap GapBetween(const RoundBox& a, const Other& b)
{
    if (a.half == Math::zero)
        return GapFrom(a.center, Nearest(b, a.center), a.radius, Radius(b));
    if constexpr (std::is_same_v<Other, RoundBox>) {
        if (b.half == Math::zero)
            return GapFrom(Nearest(a, b.center), b.center, a.radius, b.radius);
        if (a.radius + b.radius == 0 &&
            ShareRoom(a, b)) // round ones overlap in any case when their gap is tiny
            return {-1, Math::zero, a.center};
    }

    auto formA = FormOf(a);
    auto formB = FormOf(b);
    btVoronoiSimplexSolver simplex;
    btGjkPairDetector detector(&formA, &formB, &simplex, nullptr);
    detector.setIgnoreMargin(true);
    btGjkPairDetector::ClosestPointInput input;
    input.m_transformA = PlaceOf(a);
    input.m_transformB = PlaceOf(b);
    btPointCollector result;
    detector.getClosestPoints(input, result, nullptr);
    if (!result.m_hasResult || result.m_distance <= 0)
        return {-1, Math::zero, a.center};
    Vector3 onB = FromBullet(result.m_pointInWorld);
    return GapFrom(onB + FromBullet(result.m_normalOnBInWorld) * result.m_distance, onB, a.radius, Radius(b));
}

// ---- Questions ----

bool Overlap(const PhysicsShape& a, const PhysicsShape& b)
{
    if (!b.mesh && a.mesh)
        return Overlap(b, a);
    if (!b.mesh) // deep inside, the middle alone tells, and the exact gap would be dear
        return glm::distance(Nearest(b.box, a.box.center), a.box.center) <= a.box.radius + b.box.radius ||
               GapBetween(a.box, b.box).distance <= 0;
    bool found = false;
    ForTriangles(b, a.box.center, a.box.center, a.box.reach(), [&](const Triangle& triangle) {
        found = found || GapBetween(a.box, triangle).distance <= 0;
    });
    return found;
}

Vector3 ClosestPoint(const PhysicsShape& shape, Vector3 point)
{
    RoundBox asked{.center = point};
    if (!shape.mesh) {
        Gap gap = GapBetween(asked, shape.box);
        return gap.distance <= 0 ? point : gap.point;
    }
    Gap nearest{std::numeric_limits<float>::max(), Math::zero, point};
    ForTriangles(shape, shape.box.center, shape.box.center, shape.box.reach(), [&](const Triangle& triangle) {
        Gap gap = GapBetween(asked, triangle);
        if (gap.distance < nearest.distance)
            nearest = gap;
    });
    return nearest.point;
}

/// Goes on by the width of the gap until there is none.
template <class Target>
static bool CastOnto(RoundBox moving, Vector3 direction, float length, const Target& target, ShapeHit& hit)
{
    Vector3 start = moving.center;
    Gap gap = GapBetween(moving, target);
    if (gap.distance <= 0)
        return false;
    float travelled = 0;
    for (int i = 0; i < 64; ++i) {
        float closing = glm::dot(direction, gap.normal);
        if (closing < 1e-5f)
            return false;
        travelled += gap.distance / closing;
        if (travelled > length)
            return false;
        moving.center = start + direction * travelled;
        Gap next = GapBetween(moving, target);
        if (next.distance < touching) {
            if (next.normal == Math::zero) { // too near to tell where: a step back shows it
                moving.center -= direction * (10 * touching / closing);
                next = GapBetween(moving, target);
            }
            hit = {travelled, next.normal == Math::zero ? gap.point : next.point, -gap.normal};
            return true;
        }
        gap = next;
    }
    return false; // it only brushes past
}

bool MeetsBox(Vector3 from, Vector3 direction, Vector3 min, Vector3 max, float& enter, float& length)
{
    enter = 0;
    for (int i = 0; i < 3; ++i) {
        if (direction[i] == 0) {
            if (from[i] < min[i] || from[i] > max[i])
                return false;
            continue;
        }
        float a = (min[i] - from[i]) / direction[i], b = (max[i] - from[i]) / direction[i];
        enter = std::max(enter, std::min(a, b));
        length = std::min(length, std::max(a, b));
    }
    return enter <= length;
}

bool Cast(const RoundBox& moving, Vector3 direction, float length, const PhysicsShape& target, ShapeHit& hit)
{
    if (!target.mesh)
        return CastOnto(moving, direction, length, target.box, hit);

    Vector3 reach = moving.reach(), around = target.box.reach() + reach + touching;
    float enter, leave = length;
    if (!MeetsBox(moving.center, direction, target.box.center - around, target.box.center + around, enter,
                  leave))
        return false;
    if (moving.size() != Math::zero && Overlap({.box = moving}, target))
        return false;
    Vector3 from = moving.center + direction * enter, to = moving.center + direction * leave;
    bool found = false;
    ForTriangles(target, from, to, reach, [&](const Triangle& triangle) {
        ShapeHit each;
        if (CastOnto(moving, direction, length, triangle, each)) {
            length = each.distance;
            hit = each;
            found = true;
        }
    });
    return found;
}
