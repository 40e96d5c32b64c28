/*
 * Answers where a point lies on a wall of triangles and how far a move along it gets.
 * TriangleSurface does the geometry and asks its subclasses for two things: the position of a
 * vertex and what lies beyond an edge. ClimbMesh reads its vertices live from objects, while
 * ClimbMesh2 joins its features into an outline and triangulates it once, at creation, which has
 * to happen before it has a surface.
 */
#include "interactables/climbing/ClimbMesh.h"

#include "engine/math/Triangulator.h"
#include "engine/object/Describe.h"
#include "interactables/climbing/ClimbEdges.h"

COMPONENT(ClimbMesh)
    .field("vertecies", &ClimbMesh::_vertecies)
    .field("triangles", &ClimbMesh::_triangles)
    .field("edgeConnectors", &ClimbMesh::_edgeConnectors);

COMPONENT(ClimbMesh2).field("features", &ClimbMesh2::_features).check(&ClimbMesh2::Check);

MeshPoint TriangleSurface::GetClosestPointOnMesh(Vector3 point, bool& inTriangle) const
{
    MeshPoint closest{point};
    float least = std::numeric_limits<float>::infinity();
    inTriangle = false;
    // Indices left over at the end are ignored: with seven of them, two triangles are tested.
    for (size_t i = 0; i + 3 <= _triangles.size(); i += 3) {
        std::optional<Vector3> p1 = Vertex(_triangles[i]), p2 = Vertex(_triangles[i + 1]),
                               p3 = Vertex(_triangles[i + 2]);
        if (!p1 || !p2 || !p3)
            continue;
        Triangle triangle{*p1, *p2, *p3};
        float distance;
        bool isInside;
        Vector3 position = triangle.ClosestPoint(point, distance, isInside);
        // On a tie the earlier triangle wins, so its normal and its inside flag count along a
        // shared edge.
        if (distance >= least)
            continue;
        least = distance;
        inTriangle = isInside;
        closest = {position, triangle.normal()};
    }
    return closest;
}

void TriangleSurface::GetMovementOnMesh(Vector3 origPoint, Vector3 movement, Vector3& newPosition,
                                        float& speed, IEdgeConnectable*& connection) const
{
    bool isInside;
    MeshPoint start = GetClosestPointOnMesh(origPoint, isInside);
    // The move is flattened onto the plane of the triangle he is on, then the goal is brought back
    // to the surface. With a border at x = 2, going 0.3 to the right from 1.9 aims at 2.2, ends at
    // 2 and reports a speed of 0.1. That is a distance for this one call, not a rate.
    Vector3 goal = start.position + Math::ProjectOnPlane(movement, start.normal);
    newPosition = GetClosestPointOnMesh(goal, isInside).position;
    speed = glm::distance(start.position, newPosition);
    // Edges are looked up only when the goal missed the surface, so moving along a border without
    // crossing it leads nowhere.
    connection = isInside ? nullptr : FindConnection(newPosition);
}

bool TriangleSurface::IsOnEdge(Vector3 point, const Line& edge)
{
    float distance;
    edge.ClosestPoint(point, distance);
    // The tolerance absorbs rounding, since a computed border point seldom lies exactly on the
    // line.
    return distance <= 1e-4f;
}

// ---- Of single vertices ----

std::optional<Vector3> ClimbMesh::Vertex(int index) const
{
    // An index out of range and an unset object count the same: triangles and edges that use them
    // are skipped.
    if (index < 0 || index >= int(_vertecies.size()) || !_vertecies[index])
        return {};
    return _vertecies[index]->transform().position();
}

IEdgeConnectable* ClimbMesh::FindConnection(Vector3 point) const
{
    for (const Ref<EdgeConnection>& each : _edgeConnectors) {
        if (!each)
            continue;
        std::optional<Vector3> p1 = Vertex(each->startVertex()), p2 = Vertex(each->endVertex());
        // The first edge through the point decides, even if its connection is unset.
        if (p1 && p2 && IsOnEdge(point, {*p1, *p2}))
            return each->connection();
    }
    return nullptr;
}

// ---- Of an outline ----

void ClimbMesh2::OnCreate()
{
    _vertecies = Outline();
    // Needs the finished outline, because the triangle indices are looked up in that same list.
    _triangles = Triangulator::TriangulateConcavePolygon(_vertecies, transform().forward());
}

std::vector<Vector3> ClimbMesh2::Outline() const
{
    std::vector<Vector3> outline;
    for (const Ref<IMeshPointSource>& feature : _features)
        if (feature)
            for (Vector3 point : feature->points())
                outline.push_back(point);
    return outline;
}

void ClimbMesh2::Check(FieldReader& reader) const
{
    // Builds the outline afresh, as the stored one is filled only by OnCreate.
    if (Triangulator::TriangulateConcavePolygon(Outline(), transform().forward()).empty())
        reader.Problem(
            "its features make no surface; they have to go clockwise around it, seen along its forward axis");
}

std::optional<Vector3> ClimbMesh2::Vertex(int index) const
{
    if (index < 0 || index >= int(_vertecies.size()))
        return {};
    return _vertecies[index];
}

IEdgeConnectable* ClimbMesh2::FindConnection(Vector3 point) const
{
    // Plain points and unset features fail the cast and are passed over, as only edges lead
    // anywhere.
    for (const Ref<IMeshPointSource>& feature : _features)
        if (auto* edge = dynamic_cast<OutlineEdge*>(feature.get()); edge && IsOnEdge(point, edge->line()))
            return edge->beyond();
    return nullptr;
}
