/*
 * Leads a follower through a graph by two indices: the node he came from and the one he is heading
 * for. The start methods set the goal, and SetNextTarget hands both to the graph, which moves them
 * one node on.
 */
#include "movement/navigation/PatrollNodeGraphFollowController.h"

#include "engine/object/Describe.h"
#include "movement/navigation/PatrollNodeGraph.h"

using Self = PatrollNodeGraphFollowController;

COMPONENT(PatrollNodeGraphFollowController)
    .field("allowReturnToSameNode", &Self::_allowReturnToSameNode)
    .field("patrollGraph", &Self::_patrollGraph);

void Self::SetGraph(PatrollNodeGraph* graph)
{
    _patrollGraph = graph;
    // The indices number nodes of the graph before; with -1 the follower is its own target until
    // it is started again.
    _originIndex = _goalIndex = -1;
}

void Self::StartFromBeginning()
{
    _originIndex = -1;
    _goalIndex = 0;
}

void Self::StartFromNearest(Vector3 position, const DistanceFunction& distFunc)
{
    if (!_patrollGraph)
        return;
    _originIndex = -1;
    _goalIndex = _patrollGraph->GetClosestPoint(position, distFunc);
}

SceneObject& Self::GetCurentTarget() const
{
    SceneObject* node = nullptr;
    return _patrollGraph && _patrollGraph->TryGetPoint(_goalIndex, node) ? *node : object();
}

void Self::SetNextTarget()
{
    if (_patrollGraph)
        _patrollGraph->ChooseNext(_originIndex, _goalIndex, _allowReturnToSameNode);
}

Vector3 Self::GetNextPosition(Vector3 oldPosition, float delta)
{
    constexpr int patience = 100; // nodes passed in one step, should they all lie in one place
    for (int passed = 0; _patrollGraph && passed < patience; ++passed) {
        Vector3 target = GetCurentTarget().transform().position();
        Vector3 position = Math::MoveTowards(oldPosition, target, delta);
        if (!Math::Same(position, target))
            return position;
        SetNextTarget();
        // The rest of the step leads on to the next node. Nodes in one place use up none of it, so
        // only the count of passed nodes ends the loop there.
        delta -= glm::distance(oldPosition, position);
        oldPosition = position;
    }
    return oldPosition;
}
