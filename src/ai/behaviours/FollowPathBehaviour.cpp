/*
 * Leads a walker along waypoints and lets others react to what is found there. Aim() takes the way
 * from the triggering event or from the behaviour's own settings and settles where to begin.
 * position() then gives the current waypoint, and OnHitTarget() notes its data and moves on to the
 * next. PatrolZoneEvent supplies such a way from a zone, and WaypointEvent passes on the noted
 * data. The walk never reports itself complete.
 */
#include "ai/behaviours/WalkingBehaviour.h"
#include "ai/minds/MindPage.h"
#include "ai/minds/OwnPart.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/navigation/PathFollowController.h"
#include "movement/navigation/PathNodeData.h"

/// Hands a way to whoever walks on.
class IPathFollowControllerProvider {
public:
    virtual ~IPathFollowControllerProvider() = default;

    struct Way {
        Ref<IPathFollowController> pathFollower;
        float moveSpeedModifier = 1;
    };
    virtual Way GetFollower() const = 0;
};

/// It stands in a zone that has a way.
class PatrolZoneEvent : public Component, public IAIEvent, public IPathFollowControllerProvider {
public:
    bool isTriggered() const override { return zone() && zone()->count(); }
    Way GetFollower() const override
    {
        // Where several zones are present only the first counts. With none the way is empty, and
        // the walk falls back on its own.
        const PatrolZone* patrolled = zone() ? zone()->first() : nullptr;
        return patrolled ? Way{patrolled->pathFollower(), patrolled->speedModifier()} : Way{};
    }

private:
    friend struct Description<PatrolZoneEvent>;

    PatrolZoneDetector* zone() const { return OwnPart(*this, _zone); }

    mutable Ref<PatrolZoneDetector> _zone; // the creature's own unless set
};
COMPONENT(PatrolZoneEvent).field("zone", &PatrolZoneEvent::_zone);

enum class StartBehaviour { FromBeginning, FromNearest, FromLast };

ENUM_NAMES(StartBehaviour, {StartBehaviour::FromBeginning, "FromBeginning"},
           {StartBehaviour::FromNearest, "FromNearest"}, {StartBehaviour::FromLast, "FromLast"})

/// Walks from waypoint to waypoint. A `WaypointEvent` tells of those that have something to say to who arrives.
class FollowPathBehaviour : public WalkingBehaviour,
                            public IMovementSpeedModifier,
                            public IAIEvent,
                            public IPathNodeDataProvider {
public:
    bool isComplete() const override { return false; }
    void OnEnterState(AIController& controller, IAIBehaviour* lastStateBehaviour,
                      IAIEvent* triggeredEvent) override
    {
        // Cleared before the base does its work, so that a waypoint reached on an earlier visit
        // doesn't trigger again.
        _isTriggered = false;
        WalkingBehaviour::OnEnterState(controller, lastStateBehaviour, triggeredEvent);
    }
    void OnExitState(AIController& controller) override
    {
        // Takes back what Aim() added; otherwise the speed of this way would go on applying in
        // other states.
        if (_mover)
            _mover->RemoveSpeedModifier(this);
        WalkingBehaviour::OnExitState(controller);
    }

    Vector3 position() const override
    {
        const Ref<IPathFollowController>& way = _way.pathFollower;
        return way ? way->GetCurentTarget().transform().position() : transform().position();
    }
    void OnHitTarget(CharacterMover&) override
    {
        if (!_way.pathFollower)
            return;
        // Read before SetNextTarget(), which changes the current waypoint. One without data clears
        // the flag, unless _triggerOnReachedAllWaypoints is on: then each waypoint triggers.
        _triggeredPathNodeData = _way.pathFollower->GetCurentTarget().Get<IPathNodeData>();
        _isTriggered = _triggeredPathNodeData || _triggerOnReachedAllWaypoints;
        _way.pathFollower->SetNextTarget();
    }

    float speedModifier() const override { return _way.moveSpeedModifier; }
    bool blockSprint() const override { return false; }

    bool isTriggered() const override { return _isTriggered; }
    IPathNodeData* pathNodeData() const override { return _triggeredPathNodeData; }

private:
    friend struct Description<FollowPathBehaviour>;

    /// The way that it was given last stays its own.
    bool Aim(IAIEvent* triggeredEvent) override
    {
        // An event that offers a way replaces the old one, and if the offer is empty the next step
        // takes the behaviour's own. Any other event leaves _way alone, so a way given earlier is
        // walked on.
        if (auto* provider = dynamic_cast<IPathFollowControllerProvider*>(triggeredEvent))
            _way = provider->GetFollower();
        if (!_way.pathFollower)
            _way = {_pathFollower, _moveSpeedModifier};
        if (!_way.pathFollower)
            return false;
        // FromLast changes nothing on a way that has started, so the walk resumes at its current
        // waypoint. One that hasn't started begins at the nearest instead.
        if (_enterStateBehaviour == StartBehaviour::FromBeginning)
            _way.pathFollower->StartFromBeginning();
        else if (_enterStateBehaviour == StartBehaviour::FromNearest || !_way.pathFollower->hasStarted())
            StartFromNearest();
        _mover->AddSpeedModifier(this);
        return true;
    }

    /// As it would have to walk there.
    void StartFromNearest()
    {
        DistanceFunction onFoot;
        // Measured by the walker's path, not the straight line: a waypoint 2 away behind a wall
        // can lose to one 5 away in the open. One without a path gets the largest float and so
        // ranks last. For other movers the function stays empty.
        if (auto* walker = dynamic_cast<CharacterMoverNavmesh*>(_mover.get()))
            onFoot = [walker](Vector3, Vector3 waypoint) {
                float length = 0;
                return walker->HasPathTo(waypoint, length) ? length : std::numeric_limits<float>::max();
            };
        _way.pathFollower->StartFromNearest(_mover->position(), onFoot);
    }

    Ref<IPathFollowController> _pathFollower;
    StartBehaviour _enterStateBehaviour = StartBehaviour::FromBeginning;
    float _moveSpeedModifier = 1;
    bool _triggerOnReachedAllWaypoints = false;

    IPathFollowControllerProvider::Way _way;
    Ref<IPathNodeData> _triggeredPathNodeData;
    bool _isTriggered = false;
};
COMPONENT(FollowPathBehaviour)
    .field("pathFollower", &FollowPathBehaviour::_pathFollower)
    .field("enterStateBehaviour", &FollowPathBehaviour::_enterStateBehaviour)
    .field("moveSpeedModifier", &FollowPathBehaviour::_moveSpeedModifier)
    .field("triggerOnReachedAllWaypoints", &FollowPathBehaviour::_triggerOnReachedAllWaypoints);

/// The walk that the state is about has come to such a waypoint; what follows reads there how long to wait.
class WaypointEvent : public Component, public IAIEvent, public IPathNodeDataProvider {
public:
    bool isTriggered() const override { return walk() && walk()->isTriggered(); }
    IPathNodeData* pathNodeData() const override { return walk() ? walk()->pathNodeData() : nullptr; }

private:
    // Searched for among the parents; without a walk there the event never triggers and gives no
    // data.
    FollowPathBehaviour* walk() const { return GetInParents<FollowPathBehaviour>(true); }
};
COMPONENT(WaypointEvent);

static const MindWords words[] = {
    {"follows his path", "FollowPathBehaviour"},
    {"he comes to a stop", "WaypointEvent"},
    {"he comes to another path", "PatrolZoneEvent"},
};
