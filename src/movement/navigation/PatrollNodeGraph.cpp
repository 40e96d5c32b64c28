/*
 * Finds where one can go from a node of a graph and picks the next one by chance. Nodes are named
 * by number or by object; one template serves both, as the matching overload of TryGetEdgePoints
 * yields the ends in the same kind. Edges with a missing end are passed over.
 */
#include "movement/navigation/PatrollNodeGraph.h"

#include "core/utils/ListUtils.h"
#include "engine/object/Describe.h"

RECORD(PatrollNodeGraph::Edge)
    .field("index1", &PatrollNodeGraph::Edge::index1)
    .field("index2", &PatrollNodeGraph::Edge::index2);

COMPONENT(PatrollNodeGraph)
    .needs("nodes", &PatrollNodeGraph::_nodes)
    .field("edges", &PatrollNodeGraph::_edges);

bool PatrollNodeGraph::TryGetPoint(int index, SceneObject*& node) const
{
    return ListUtils::TryGetAt(_nodes, index, node) && node;
}

bool PatrollNodeGraph::TryGetEdgePoints(const Edge& edge, SceneObject*& point1, SceneObject*& point2) const
{
    // The second lookup doesn't run when the first fails, so without this the pointer would stay
    // unset.
    point2 = nullptr;
    return TryGetPoint(edge.index1, point1) && TryGetPoint(edge.index2, point2);
}

bool PatrollNodeGraph::TryGetEdgePoints(const Edge& edge, int& point1, int& point2) const
{
    point1 = edge.index1;
    point2 = edge.index2;
    SceneObject *node1, *node2;
    return TryGetEdgePoints(edge, node1, node2);
}

template <class Node>
std::vector<Node> PatrollNodeGraph::Connections(Node node, bool allowReturn, Node origin) const
{
    std::vector<Node> connections;
    for (const Edge& edge : _edges) {
        Node point1, point2;
        if (!TryGetEdgePoints(edge, point1, point2) || (point1 != node && point2 != node))
            continue;
        // With edges 0-1, 1-2 and 1-3, somebody who came from 0 to 1 and may not return gets 2 and
        // 3.
        if (allowReturn || (point1 != origin && point2 != origin))
            connections.push_back(point1 == node ? point2 : point1);
    }
    return connections;
}

std::vector<int> PatrollNodeGraph::GetConnections(int node, bool allowReturn, int origin) const
{
    return Connections(node, allowReturn, origin);
}

std::vector<SceneObject*> PatrollNodeGraph::GetConnections(SceneObject* node, bool allowReturn,
                                                           SceneObject* origin) const
{
    return Connections(node, allowReturn, origin);
}

void PatrollNodeGraph::ChooseNext(int& origin, int& goal, bool allowReturn) const
{
    std::vector<int> ways = GetConnections(goal, allowReturn, origin);
    // A dead end turns him round: from 0 to 1 becomes from 1 to 0.
    if (ways.empty())
        return std::swap(origin, goal);
    // Has to come before the goal is overwritten.
    origin = goal;
    goal = ListUtils::Random(ways);
}

int PatrollNodeGraph::GetClosestPoint(Vector3 position, const DistanceFunction& distFunc) const
{
    return ClosestWaypoint(_nodes, position, distFunc);
}
