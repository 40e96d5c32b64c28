/*
 * Two behaviours that never report themselves complete. The graph walker offers its goal through
 * position() and chooses another node each time it arrives. The runner sets targets on the mover
 * itself, and does so only when it stands at the old one and the zone, if there is one, is
 * satisfied.
 */
#include "ai/behaviours/WalkingBehaviour.h"
#include "ai/minds/MindPage.h"
#include "core/contracts/Contracts.h"
#include "engine/object/Describe.h"
#include "movement/navigation/Path.h"
#include "movement/navigation/PatrollNodeGraph.h"

// Walking without end.

/// Wanders over a graph by chance, and turns back where it leads no farther.
class CharacterMoverGraphPatrollBehaviour : public WalkingBehaviour {
public:
    bool isComplete() const override { return false; }

    Vector3 position() const override
    {
        SceneObject* node = nullptr;
        // With no graph or no node for the index, the mover's own place is the goal, so it has
        // nowhere to go.
        return _patrollGraph && _patrollGraph->TryGetPoint(_goalIndex, node) ? node->transform().position()
                                                                             : _mover->position();
    }

    void OnHitTarget(CharacterMover&) override
    {
        if (_patrollGraph)
            _patrollGraph->ChooseNext(_originIndex, _goalIndex, _allowReturnToSameNode);
    }

private:
    friend struct Description<CharacterMoverGraphPatrollBehaviour>;

    bool Aim(IAIEvent*) override
    {
        // Begins at the node closest to the mover. Without a graph the index is -1, and a negative
        // index makes Aim() report failure.
        _goalIndex = _patrollGraph ? _patrollGraph->GetClosestPoint(_mover->position()) : -1;
        return _goalIndex >= 0;
    }

    bool _allowReturnToSameNode = false;
    Ref<PatrollNodeGraph> _patrollGraph;
    int _originIndex = -1;
    int _goalIndex = -1;
};
COMPONENT(CharacterMoverGraphPatrollBehaviour)
    .field("mover", &CharacterMoverGraphPatrollBehaviour::_mover)
    .field("allowReturnToSameNode", &CharacterMoverGraphPatrollBehaviour::_allowReturnToSameNode)
    .field("patrollGraph", &CharacterMoverGraphPatrollBehaviour::_patrollGraph);

/// Waits at a waypoint until the hero comes near, then runs on to the next.
class RunFromPlayerBehaviour : public Component, public IAIBehaviour {
public:
    bool isComplete() const override { return false; }
    void Initialize(AIController&) override { _mover = GetInParents<CharacterMover>(true); }
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent*) override {}
    void OnExitState(AIController&) override {}

    void UpdateBehaviour(AIController&) override
    {
        // Asked at each update, but a run under way is never redirected: the mover must be at its
        // target first. If the zone is still satisfied on arrival, the next run begins at once;
        // otherwise it stays until the hero comes.
        if (!_mover || !_path || !_mover->isAtTarget() || (_playerZone && !_playerZone->isSatisfied()))
            return;
        constexpr float stopDistance = 0.5f;
        SceneObject* next = _runToRandomPoint ? _path->GetRandomWaypoint(_curentWaypointIndex)
                                              : _path->GetNextWaypoint(_curentWaypointIndex);
        // A path that gives no waypoint leaves the target as it was, and the next update may ask
        // again.
        if (next)
            _mover->SetTarget(next->transform().position(), stopDistance);
    }

private:
    friend struct Description<RunFromPlayerBehaviour>;

    Ref<Path> _path;
    bool _runToRandomPoint = false;
    Ref<IInteractionRequirement> _playerZone; // without one it never rests

    int _curentWaypointIndex = -1;
    Ref<CharacterMover> _mover;
};
COMPONENT(RunFromPlayerBehaviour)
    .field("path", &RunFromPlayerBehaviour::_path)
    .field("runToRandomPoint", &RunFromPlayerBehaviour::_runToRandomPoint)
    .field("playerZone", &RunFromPlayerBehaviour::_playerZone);

static const MindWords words[] = {
    {"wanders about", "CharacterMoverGraphPatrollBehaviour"},
    {"runs from the hero", "RunFromPlayerBehaviour"},
};
