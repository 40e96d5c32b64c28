/*
 * Holds the pieces that describe the border of a climbable wall and what lies past it. Points and
 * outline edges hand their world positions to ClimbMesh2, while EdgeConnection picks two vertices
 * of a ClimbMesh by index. Edges and line targets also tell where on their segment a given point
 * comes nearest, which ClimbSpotArea takes as the release position.
 */
#include "interactables/climbing/ClimbEdges.h"

#include "engine/object/Describe.h"
#include "interactables/climbing/ClimbSpotArea.h"

COMPONENT(ClimbMeshPoint);

COMPONENT(OutlineEdge).needs("vertex1", &OutlineEdge::_vertex1).needs("vertex2", &OutlineEdge::_vertex2);

COMPONENT(EdgeConnection2).base<OutlineEdge>().field("connection", &EdgeConnection2::_connection);

COMPONENT(EdgeAreaConnection2)
    .base<OutlineEdge>()
    .field("connectedArea", &EdgeAreaConnection2::_connectedArea);

COMPONENT(EdgeConnection)
    .needs("mesh", &EdgeConnection::_mesh)
    .field("vertex1", &EdgeConnection::_vertex1)
    .field("vertex2", &EdgeConnection::_vertex2)
    .field("connection", &EdgeConnection::_connection);

COMPONENT(LineTarget).needs("point1", &LineTarget::_point1).needs("point2", &LineTarget::_point2);

COMPONENT(ClimbMeshLineTarget)
    .base<LineTarget>()
    .field("targetClimbArea", &ClimbMeshLineTarget::_targetClimbArea);

static Vector3 ClosestPoint(const Line& line, Vector3 point)
{
    float t;
    return line.GetClosestPointOnLineSegment(point, t);
}

std::vector<Vector3> ClimbMeshPoint::points() const
{
    return {transform().position()};
}

float ClimbMeshPoint::Distance(Vector3 position) const
{
    return glm::distance(position, transform().position());
}

Line OutlineEdge::line() const
{
    // Read from the two objects on each call, so the edge follows them when they move. Both have
    // to be set.
    return {_vertex1->transform().position(), _vertex2->transform().position()};
}

std::vector<Vector3> OutlineEdge::points() const
{
    // The first vertex goes first: swapping the two would turn this stretch of the outline around.
    return {line().p1, line().p2};
}

float OutlineEdge::Distance(Vector3 position) const
{
    return glm::distance(position, GetClosestPoint(position));
}

Vector3 OutlineEdge::GetClosestPoint(Vector3 point) const
{
    return ClosestPoint(line(), point);
}

Vector3 EdgeConnection::GetClosestPoint(Vector3 point) const
{
    // An index that the mesh can't resolve comes back as zero, which puts that end of the segment
    // at the world's origin.
    return ClosestPoint({_mesh->GetVertexPosition(_vertex1), _mesh->GetVertexPosition(_vertex2)}, point);
}

Vector3 LineTarget::GetClosestPoint(Vector3 point) const
{
    return ClosestPoint({_point1->transform().position(), _point2->transform().position()}, point);
}
