#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "movement/navigation/Waypoints.h"

class GroupedPatrolController;
class Path;

/// Leads somebody from one place to the next: who walks heads for the current target and says when he is there.
class IPathFollowController {
public:
    virtual ~IPathFollowController() = default;

    virtual bool hasStarted() const = 0;
    /// Without a function the straight distance counts.
    virtual void StartFromNearest(Vector3 position, const DistanceFunction& distFunc = {}) = 0;
    virtual void StartFromBeginning() = 0;
    virtual SceneObject& GetCurentTarget() const = 0;
    virtual void SetNextTarget() = 0;
    /// A step along the way for what has no feet of its own.
    virtual Vector3 GetNextPosition(Vector3 oldPosition, float delta) = 0;
};

/// Leads along a path. Several in a group go on only together.
class PathFollowController : public Component, public IPathFollowController {
public:
    int pathIndex() const;

    bool hasStarted() const override;
    void StartFromNearest(Vector3 position, const DistanceFunction& distFunc = {}) override;
    void StartFromBeginning() override { _index = 0; }
    SceneObject& GetCurentTarget() const override;
    void SetNextTarget() override;
    Vector3 GetNextPosition(Vector3 oldPosition, float delta) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<PathFollowController>;

    Ref<Path> _path;
    Ref<GroupedPatrolController> _groupController;
    bool _randomiseNextPoint = false;
    int _groupPathOffset = 0; // waypoints ahead of the group
    int _index = -1;
};

/// Lets its followers go on when all of them have arrived.
class GroupedPatrolController : public Component {
public:
    int pathIndex() const { return _index; }
    void AddPathFollower(PathFollowController& follower);
    /// Nobody waits for who is switched off.
    void RemovePathFollower(PathFollowController& follower);
    void SetReady(PathFollowController& follower);

private:
    void GoOnTogether();

    struct Member {
        Ref<PathFollowController> follower;
        bool isReady = false;
    };

    int _index = 0;
    std::vector<Member> _readyStates;
};

/// Whoever comes in walks its way.
class PatrolZone : public Component {
public:
    IPathFollowController* pathFollower() const { return _pathFollower; }
    float speedModifier() const { return _moveSpeedModifier; }

private:
    friend struct Description<PatrolZone>;

    Ref<IPathFollowController> _pathFollower;
    float _moveSpeedModifier = 1;
};

/// On a character: the patrol zones that it is in.
class PatrolZoneDetector : public ComponentSetTrigger<PatrolZone> {};
