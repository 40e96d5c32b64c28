#pragma once

#include "movement/navigation/Waypoints.h"

/// Places joined by ways that lead in both directions, for those who wander from one to the next. A place is called
/// by its number in the list.
class PatrollNodeGraph : public Component {
public:
    struct Edge {
        int index1 = 0, index2 = 0;
    };

    bool TryGetPoint(int index, SceneObject*& node) const;
    /// Whether both ends are there.
    bool TryGetEdgePoints(const Edge& edge, SceneObject*& point1, SceneObject*& point2) const;
    bool TryGetEdgePoints(const Edge& edge, int& point1, int& point2) const;

    /// Where one can go from a node. Unless `allowReturn`, ways that touch `origin` are left out.
    std::vector<int> GetConnections(int node, bool allowReturn, int origin) const;
    std::vector<SceneObject*> GetConnections(SceneObject* node, bool allowReturn, SceneObject* origin) const;
    /// Chooses where somebody goes on who has come from one node to another; back again where nothing leads farther.
    void ChooseNext(int& origin, int& goal, bool allowReturn) const;

    /// -1 when there is none.
    int GetClosestPoint(Vector3 position, const DistanceFunction& distFunc = {}) const;

private:
    friend struct Description<PatrollNodeGraph>;

    template <class Node>
    std::vector<Node> Connections(Node node, bool allowReturn, Node origin) const;

    Waypoints _nodes;
    std::vector<Edge> _edges;
};
