#pragma once

#include "movement/navigation/PathFollowController.h"

class PatrollNodeGraph;

/// Leads from node to node of a graph, at each one by a way chosen by chance.
class PatrollNodeGraphFollowController : public Component, public IPathFollowController {
public:
    /// Begins anew there.
    void SetGraph(PatrollNodeGraph* graph);

    bool hasStarted() const override { return _originIndex >= 0; }
    void StartFromNearest(Vector3 position, const DistanceFunction& distFunc = {}) override;
    void StartFromBeginning() override;
    SceneObject& GetCurentTarget() const override;
    void SetNextTarget() override;
    Vector3 GetNextPosition(Vector3 oldPosition, float delta) override;

private:
    friend struct Description<PatrollNodeGraphFollowController>;

    bool _allowReturnToSameNode = false;
    Ref<PatrollNodeGraph> _patrollGraph;
    int _originIndex = -1;
    int _goalIndex = -1;
};
