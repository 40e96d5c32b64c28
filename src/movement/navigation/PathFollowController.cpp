/*
 * Leads a follower from waypoint to waypoint, by its own index or by one that a group shares. In a
 * group, SetNextTarget only reports an arrival; the shared index moves on when the last member has
 * reported. Followers join the group when enabled and leave it when disabled.
 */
#include "movement/navigation/PathFollowController.h"

#include "engine/object/Describe.h"
#include "movement/navigation/Path.h"

COMPONENT(PathFollowController)
    .field("path", &PathFollowController::_path)
    .field("groupController", &PathFollowController::_groupController)
    .field("randomiseNextPoint", &PathFollowController::_randomiseNextPoint)
    .field("groupPathOffset", &PathFollowController::_groupPathOffset);
COMPONENT(GroupedPatrolController);
COMPONENT(PatrolZone)
    .needs("pathFollower", &PatrolZone::_pathFollower)
    .field("moveSpeedModifier", &PatrolZone::_moveSpeedModifier);
COMPONENT(PatrolZoneDetector);

void PathFollowController::OnEnable()
{
    if (_groupController)
        _groupController->AddPathFollower(*this);
}

void PathFollowController::OnDisable()
{
    if (_groupController)
        _groupController->RemovePathFollower(*this);
}

int PathFollowController::pathIndex() const
{
    return _groupController ? _groupController->pathIndex() + _groupPathOffset : _index;
}

bool PathFollowController::hasStarted() const
{
    // The group's index begins at 0, so its members needn't be started.
    return _groupController || pathIndex() >= 0;
}

void PathFollowController::StartFromNearest(Vector3 position, const DistanceFunction& distFunc)
{
    if (_path)
        _index = _path->GetClosestPoint(position, distFunc);
}

SceneObject& PathFollowController::GetCurentTarget() const
{
    SceneObject* waypoint = _path && pathIndex() >= 0 ? _path->GetWaypoint(pathIndex()) : nullptr;
    // Before the start, or without a waypoint, the follower is its own target, so callers get an
    // object in any case.
    return waypoint ? *waypoint : object();
}

void PathFollowController::SetNextTarget()
{
    if (!_path)
        return;
    if (_groupController)
        _groupController->SetReady(*this);
    else if (_randomiseNextPoint)
        _path->GetRandomWaypoint(_index, pathIndex());
    else
        _path->GetNextWaypoint(_index);
}

Vector3 PathFollowController::GetNextPosition(Vector3 oldPosition, float delta)
{
    if (!_path)
        return oldPosition;
    // Once round is enough where all lie in one place.
    for (int passed = 0; passed <= _path->count(); ++passed) {
        Vector3 target = GetCurentTarget().transform().position();
        Vector3 position = Math::MoveTowards(oldPosition, target, delta);
        if (!Math::Same(position, target))
            return position;
        SetNextTarget();
        // The others may still be on their way and the target unchanged, so the rest of the step
        // is dropped.
        if (_groupController)
            return position;
        // What is left leads on towards the next target: of a step of 5, a waypoint 2 away leaves
        // 3.
        delta -= glm::distance(oldPosition, position);
        oldPosition = position;
    }
    return oldPosition;
}

// ---- Together ----

void GroupedPatrolController::AddPathFollower(PathFollowController& follower)
{
    // A follower is listed once, however often it is added. A newcomer isn't ready, so the group
    // waits for it too.
    bool isKnown = std::any_of(_readyStates.begin(), _readyStates.end(),
                               [&](const Member& each) { return each.follower == &follower; });
    if (!isKnown)
        _readyStates.push_back({&follower});
}

void GroupedPatrolController::RemovePathFollower(PathFollowController& follower)
{
    std::erase_if(_readyStates,
                  [&](const Member& each) { return !each.follower || each.follower == &follower; });
    // The one who left may have been the last awaited.
    GoOnTogether();
}

void GroupedPatrolController::SetReady(PathFollowController& follower)
{
    for (Member& each : _readyStates)
        if (each.follower == &follower)
            each.isReady = true;
    GoOnTogether();
}

void GroupedPatrolController::GoOnTogether()
{
    // For an empty list all_of is true, so without the first check the index would go on with
    // nobody there.
    if (_readyStates.empty() || !std::all_of(_readyStates.begin(), _readyStates.end(),
                                             [](const Member& each) { return each.isReady; }))
        return;
    // Grows without wrapping; GetWaypoint folds it into the path.
    ++_index;
    for (Member& each : _readyStates)
        each.isReady = false;
}
