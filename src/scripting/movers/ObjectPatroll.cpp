/*
 * Moves an object along a list of points, one step a frame, and feeds the same motion to an
 * animation. `OnUpdate` takes the point at `_pathIndex`, the speed from `GetSpeed` and the step
 * from the virtual `GetNextPosition`, and on reaching the point lets `Arrive` choose the next
 * index. `_stopped` halts all this, and is set both by the trigger and by the end of a `Stop`
 * patrol. The colliding kind replaces just the step, while speed modifiers are multiplied into the
 * speed. Index, direction and pose are saved, but the speed gained downhill is not.
 */
#include "scripting/movers/ObjectPatroll.h"

#include "core/messages/PlayerMessages.h"
#include "core/utils/ListUtils.h"
#include "core/utils/VectorExtender.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/navigation/Path.h"

COMPONENT(PatrolSpeedModifier).field("speedModifier", &PatrolSpeedModifier::_speedModifier);

COMPONENT(ObjectPatroll)
    .base<Saver>()
    .field("stopTrigger", &ObjectPatroll::_stopTrigger)
    .needs("movingObject", &ObjectPatroll::_movingObject)
    .field("rotateToPath", &ObjectPatroll::_rotateToPath)
    .field("rotationSpeed", &ObjectPatroll::_rotationSpeed)
    .field("fullRotation", &ObjectPatroll::_fullRotation)
    .field("useFakeGravity", &ObjectPatroll::_useFakeGravity)
    .field("endBehaviour", &ObjectPatroll::_endBehaviour)
    .field("changeDirectionWhenResume", &ObjectPatroll::_changeDirectionWhenResume)
    .field("speed", &ObjectPatroll::_speed)
    .field("speedModifiers", &ObjectPatroll::_speedModifiers)
    .field("patrollPoints", &ObjectPatroll::_patrollPoints)
    .field("path", &ObjectPatroll::_path)
    .field("requirements", &ObjectPatroll::_requirements)
    .field("anim", &ObjectPatroll::_anim)
    .field("pathIndex", &ObjectPatroll::_pathIndex)
    .field("isMovingForward", &ObjectPatroll::_isMovingForward);

// Gained in each frame downhill, and lost in each uphill.
static constexpr float dropGain = 0.09f, dropLoss = 0.18f, mostDrop = 100;

const std::vector<Ref<SceneObject>>& ObjectPatroll::patrollPoints() const
{
    // A path that is set wins even when it has no points.
    return _path ? _path->waypoints() : _patrollPoints;
}

float ObjectPatroll::normalizedPathPoint() const
{
    return _path && _movingObject ? _path->GetClosestProgress(_movingObject->transform().position(), true)
                                  : 0;
}

float ObjectPatroll::GetSpeed() const
{
    float speed = _speed;
    // The factors multiply, and the downhill speed is added after them, unscaled: 3 with factors 2
    // and 0.5 and a drop of 1.8 gives 4.8. Empty entries are skipped.
    for (const Ref<PatrolSpeedModifier>& each : _speedModifiers)
        if (each)
            speed *= each->GetSpeedModifier();
    return speed + _dropModifier;
}

// ---- Each frame ----

void ObjectPatroll::OnUpdate()
{
    if (_stopped || !_movingObject || GameManager::ShuldBePaused(true))
        return;
    if (!_requirements.IsAllSatisfied())
        return Rest(false);
    const SceneObject* point = PointAt(_pathIndex);
    if (!point)
        return;

    Transform& moved = _movingObject->transform();
    Vector3 target = point->transform().position();
    // Updated before `GetSpeed`, so that it counts in this frame. Twenty frames downhill gain 1.8,
    // and ten on the level or uphill lose it again, as only a target below the object counts as
    // downhill.
    if (_useFakeGravity)
        _dropModifier =
            Math::Clamp(_dropModifier + (target.y < moved.position().y ? dropGain : -dropLoss), 0, mostDrop);
    float speed = GetSpeed();
    Vector3 next = GetNextPosition(target, speed * Time::delta());
    // `Turn` measures from the old position, so it comes before `SetPosition`.
    if (_rotateToPath)
        Turn(target);
    _motion.Begin(moved.position());
    _motion.Follow(_anim, next, speed);
    moved.SetPosition(next);
    if (Math::Same(next, target))
        Arrive();
}

Vector3 ObjectPatroll::GetNextPosition(Vector3 target, float delta) const
{
    return Math::MoveTowards(_movingObject->transform().position(), target, delta);
}

void ObjectPatroll::Turn(Vector3 target)
{
    Transform& moved = _movingObject->transform();
    if (!_fullRotation) {
        // Yaw alone, by the shorter way and at most `_rotationSpeed` degrees a second: 10 allows
        // 0.2 degrees in a frame of 0.02 s.
        float heading = Math::SignedAngle(Math::forward, target - moved.position(), Math::up);
        float yaw = moved.euler().y;
        return SetYaw(yaw +
                      Math::MoveTowards(0, Math::DeltaAngle(yaw, heading), _rotationSpeed * Time::delta()));
    }
    const SceneObject* from = PointAt(_pathIndex - 1);
    const SceneObject* to = PointAt(_pathIndex);
    if (!from || !to)
        return;
    Vector3 start = from->transform().position();
    float way = glm::distance(start, to->transform().position());
    // The rotation follows the distance covered, not the time: 4 units into a way of 10 give 0.4.
    // Two points in one place would divide by zero, so the share is then 1.
    float share = way > 0 ? glm::distance(start, moved.position()) / way : 1;
    moved.SetRotation(Math::Slerp(from->transform().rotation(), to->transform().rotation(), share));
}

void ObjectPatroll::SetYaw(float degrees)
{
    Vector3 angles = _movingObject->transform().euler();
    _movingObject->transform().SetEuler({angles.x, degrees, angles.z});
}

void ObjectPatroll::Arrive()
{
    int count = int(patrollPoints().size());
    _pathIndex += _isMovingForward ? 1 : -1;
    if (_pathIndex >= 0 && _pathIndex < count)
        return;
    switch (_endBehaviour) {
    case EndBehaviour::Loop:
        _pathIndex = 0;
        break;
    case EndBehaviour::Teleport:
        ReturnToBeginning();
        break;
    case EndBehaviour::Stop:
        // The index stays outside the list, where there is no point to head for. Clearing
        // `_stopped` alone does not set it going again; `ReturnToBeginning` resets both.
        _stopped = true;
        Rest(false);
        break;
    case EndBehaviour::Pingpong:
        // It stands on the end point already, so the goal is the one next to it: with 4 points, 4
        // becomes 2 and -1 becomes 1. With a single point the clamp leaves 0.
        _pathIndex = std::clamp(_pathIndex < 0 ? 1 : count - 2, 0, count - 1);
        _isMovingForward = !_isMovingForward;
        break;
    }
}

void ObjectPatroll::ReturnToBeginning()
{
    const SceneObject* first = PointAt(0);
    if (!first || !_movingObject)
        return;
    Vector3 start = first->transform().position();
    _movingObject->transform().SetPosition(start);
    if (const SceneObject* second = PointAt(1); second && _rotateToPath)
        SetYaw(Math::SignedAngle(Math::forward, second->transform().position() - start, Math::up));
    // It already stands on this point, so the next step arrives at once and `Arrive` picks what
    // follows.
    _pathIndex = 0;
    _stopped = false;
}

const SceneObject* ObjectPatroll::PointAt(int index) const
{
    const SceneObject* point;
    ListUtils::TryGetAt(patrollPoints(), index, point);
    return point;
}

void ObjectPatroll::Rest(bool forceSpeed)
{
    _motion.Rest(_anim, Math::zero, forceSpeed);
}

// ---- Stopping and going on ----

Routine ObjectPatroll::ManualAwake()
{
    if (_stopTrigger)
        _stopTrigger->OnCompleteChanged().Add(this, &ObjectPatroll::OnStopTriggerChanged);
    co_return;
}

void ObjectPatroll::OnStopTriggerChanged()
{
    _stopped = _stopTrigger->isComplete();
    _stopTrigger->SetReacting(!_stopped);
    if (_stopped)
        return Rest(true);
    if (_endBehaviour != EndBehaviour::Pingpong || !_changeDirectionWhenResume)
        return;
    // Back to the point it came from: on the way from 2 to 3, the goal 3 becomes 2. On the first
    // way to point 0 this gives -1, which `KeepIndex` lifts to 0.
    _pathIndex += _isMovingForward ? -1 : 1;
    _isMovingForward = !_isMovingForward;
    KeepIndex();
}

/// Heads for a point that there is.
void ObjectPatroll::KeepIndex()
{
    // The inner `max` keeps the upper bound at 0 for an empty list, since `std::clamp` is
    // undefined when that bound lies below the lower one.
    _pathIndex = std::clamp(_pathIndex, 0, std::max(int(patrollPoints().size()) - 1, 0));
}

// ---- Saving ----

void ObjectPatroll::Save(SaveData& data)
{
    data.SetBool("complete", _stopped);
    data.SetInt("pathIndex", _pathIndex);
    data.SetBool("forward", _isMovingForward);
    if (!_movingObject)
        return;
    data.SetVector3("position", _movingObject->transform().position());
    data.SetQuaternion("rotation", _movingObject->transform().rotation());
}

void ObjectPatroll::Load(const SaveData& data)
{
    _stopped = data.GetBool("complete");
    if (_stopped && _stopTrigger)
        _stopTrigger->SetComplete(false, nullptr);
    _pathIndex = data.GetInt("pathIndex");
    _isMovingForward = data.GetBool("forward", true);
    KeepIndex(); // the way may be shorter than when it was saved
    Transform& moved = _movingObject->transform();
    // A save made without a moving object has no pose, and the goal point stands in for it.
    if (data.HasKey("position"))
        return moved.SetPose(data.GetVector3("position"), data.GetQuaternion("rotation"));
    if (const SceneObject* point = PointAt(_pathIndex))
        moved.SetPosition(point->transform().position());
}

// ---- Kinds ----

COMPONENT(ObjectPatrollColliding)
    .base<ObjectPatroll>()
    .needs("collisionBody", &ObjectPatrollColliding::_collisionBody);

/// Kept between the object and what it meets.
static constexpr float gap = 0.1f;

Vector3 ObjectPatrollColliding::GetNextPosition(Vector3 target, float delta) const
{
    Vector3 way = Math::Normalize(target - _movingObject->transform().position());
    Hit hits[8];
    // The sweep reaches `gap` further than the step. A step of 0.2 sweeps 0.3, and a hit at 0.25
    // cuts the step to 0.15; a hit at 0.04 gives -0.06, which backs away.
    if (_collisionBody && way != Math::zero && Physics::SweepAll(hits, *_collisionBody, way, delta + gap) > 0)
        delta = hits[0].distance - gap;
    return ObjectPatroll::GetNextPosition(target, delta);
}

/// Makes a patrol faster or slower while the hero is near.
class PlayerRadiusPatrolSpeedModifier : public PatrolSpeedModifier {
public:
    float GetSpeedModifier() const override
    {
        QPlayerPosition query;
        // Nobody answered, so there is no position to measure from; 1 leaves the speed alone.
        if (Messenger::Dispatch(query) == 0)
            return 1;
        float distance = VectorExtender::Distance(transform().position(), query.position,
                                                  _ignoreY ? Vector3Axis::y : Vector3Axis::Nothing);
        return _radius > distance ? _speedModifier : 1;
    }

private:
    friend struct Description<PlayerRadiusPatrolSpeedModifier>;

    float _radius = 3;
    bool _ignoreY = true;
};

COMPONENT(PlayerRadiusPatrolSpeedModifier)
    .base<PatrolSpeedModifier>()
    .field("radius", &PlayerRadiusPatrolSpeedModifier::_radius)
    .field("ignoreY", &PlayerRadiusPatrolSpeedModifier::_ignoreY);
