/*
 * Keeps a walking character on the navigation mesh and gives it over to whoever holds its
 * position, its target or its movement. A start routine first finds ground; until then a frame
 * does no more than the base update. After that each frame asks in a fixed order: position
 * overrider, held rider, movement blocker, and last free movement, where a target overrider comes
 * before input and input before a walk target. The transform is the real position, while the agent
 * only finds paths and has to be enabled, warped and aimed to match. UpdateAgent and Release bring
 * the two together whenever the owner changes.
 */
#include "movement/mover/CharacterMoverNavmesh.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/DistanceCollisionChecker.h"

COMPONENT(CharacterMoverNavmesh)
    .base<CharacterMover>()
    .field("extraCheck", &CharacterMoverNavmesh::_extraCheck)
    .field("minimumInitialMovementNavmeshDistance",
           &CharacterMoverNavmesh::_minimumInitialMovementNavmeshDistance)
    .field("targetOverriderOffMeshMaxSnapDistance",
           &CharacterMoverNavmesh::_targetOverriderOffMeshMaxSnapDistance)
    .field("navMeshTransportLayers", &CharacterMoverNavmesh::_navMeshTransportLayers)
    .field("navMeshJumpLayers", &CharacterMoverNavmesh::_navMeshJumpLayers)
    .field("interactionBlocker", &CharacterMoverNavmesh::_interactionBlocker)
    .field("shouldAvoidBetter", &CharacterMoverNavmesh::_shouldAvoidBetter)
    .field("shouldAvoidPlayer", &CharacterMoverNavmesh::_shouldAvoidPlayer)
    .field("agentAvoidanceLayer", &CharacterMoverNavmesh::_agentAvoidanceLayer)
    .field("debug", &CharacterMoverNavmesh::_debug)
    .field("jumps", &CharacterMoverNavmesh::_jumps);

// ---- Coming to the ground ----

void CharacterMoverNavmesh::OnCreate()
{
    CharacterMover::OnCreate();
    // Stays off until Initialize has found ground; UpdateAgent can't enable it before _started is
    // set.
    if (agent())
        agent()->SetEnabled(false);
}

void CharacterMoverNavmesh::OnEnable()
{
    CharacterMover::OnEnable();
    // OnDisable stops the routine, so a character switched off before it came to the ground begins
    // its search again here.
    if (!_started)
        _initializeRoutine.Start(this, Initialize());
    else
        UpdateAgent();
}

void CharacterMoverNavmesh::OnStart()
{
    _distanceCollideChecker = GetInChildren<DistanceCollisionChecker>();
    if (_interactionBlocker)
        _interactionBlocker->onAllowedChanged.Add(this, &CharacterMoverNavmesh::OnAllowedInteractionsChanged);
    onIsJumpingChanged().Add(&_rider, &PlatformRider::OnJumpingChanged);
}

void CharacterMoverNavmesh::OnDisable()
{
    CharacterMover::OnDisable();
    _initializeRoutine.Stop();
    _rider.Forget();
}

void CharacterMoverNavmesh::OnDestroy()
{
    Tween::KillAll(this);
    KillRotationTween();
}

// Tries once a frame to find ground, strictly while stuck is 0 to 30 and by force from 31 on. If a
// forced try finds nothing either, it goes on trying. A position overrider ends the search without
// a move, since the place is then its to choose, and Release looks for ground later.
Routine CharacterMoverNavmesh::Initialize()
{
    co_await NextFrame{};
    constexpr int patience = 30; // frames; then any ground nearby will do
    Vector3 start;
    for (int stuck = 0; !hasPositionOverrider(); ++stuck) {
        if (TryGetStartPosition(stuck > patience, start)) {
            transform().SetPosition(start);
            break;
        }
        co_await NextFrame{};
    }
    _started = true;
    if (agent()) {
        agent()->speed = 0; // it is only asked
        agent()->avoidsOthers = false;
    }
    UpdateAgent();
    ForgetPath();
    // A target given during the wait is set once more, so that OnSetTarget hands it to the agent
    // after UpdateAgent has run.
    if (_target)
        CharacterMover::SetTarget(*_target, stopDistance());
}

// Takes the ground within 0.5 of what a ray hits below the character. Without force that ground
// must be less than 1 away: a floor 1.5 below is refused and the caller asks again in the next
// frame. With force the distance no longer counts, and if the ray led to no ground, the nearest
// within farthestStart will do. `found` is written on failure too, so only the result tells
// whether it can be used.
bool CharacterMoverNavmesh::TryGetStartPosition(bool force, Vector3& found) const
{
    constexpr float hitDistance = 0.5f, farthest = 1;
    AreaMask areas = agent() ? agent()->areaMask : AreaMask();
    NavigationPoint ground;
    if (std::optional<Hit> hit = Physics::RayCast({position() + Math::up * 0.3f, -Math::up}, 3))
        ground = Navigation::Nearest(hit->point, hitDistance, areas);
    if (ground && !force && glm::distance(ground.position, position()) >= farthest)
        return false;
    if (!ground && force)
        ground = Navigation::Nearest(position(), farthestStart, areas);
    found = ground.position;
    return bool(ground);
}

/// Off the ground it would never walk again.
void CharacterMoverNavmesh::ReturnToGround()
{
    // The wide search runs only when the narrow one finds nothing. Without ground within 5 the
    // character stays where it is.
    for (float radius : {1.0f, 5.0f})
        if (NavigationPoint ground = Sample(position(), radius))
            return Move(ground.position - position());
}

// ---- Where it is ----

NavigationAgent* CharacterMoverNavmesh::agent() const
{
    // Looked up until one is found, then kept. There may be none, so callers test the result.
    if (!_na)
        _na = Get<NavigationAgent>();
    return _na;
}

Vector3 CharacterMoverNavmesh::position() const
{
    return transform().position();
}

Quaternion CharacterMoverNavmesh::rotation() const
{
    return _rotationObject ? _rotationObject->transform().rotation() : transform().rotation();
}

Vector3 CharacterMoverNavmesh::forward() const
{
    if (!_overrideLookAtTarget)
        return rotation() * Math::forward;
    Vector3 way = _overrideLookAtTarget->position() - position();
    return {way.x, 0, way.z};
}

Vector3 CharacterMoverNavmesh::right() const
{
    return rotation() * Math::right;
}

void CharacterMoverNavmesh::SetPosition(Vector3 position, Quaternion rotation, bool doNullTarget)
{
    SetRotation(rotation);
    transform().SetPosition(position);
    if (agent())
        agent()->Warp(position);
    // The corners of the old path lead on from the place it has just left.
    ForgetPath();
    if (doNullTarget)
        SetNullTarget();
}

// A tween still running on the turning part would write its own angles over the new ones, so it is
// ended first.
void CharacterMoverNavmesh::SetRotation(Quaternion rotation)
{
    KillRotationTween();
    (_rotationObject ? _rotationObject->transform() : transform()).SetRotation(rotation);
}

void CharacterMoverNavmesh::SetForward(Vector3 forward)
{
    KillRotationTween();
    // Height is dropped to keep the character upright. A direction with no length left gives no
    // rotation and is ignored: (0, 1, 0) becomes zero and the character keeps its facing.
    forward.y = 0;
    if (_rotationObject && glm::dot(forward, forward) > 1e-10f)
        _rotationObject->transform().SetRotation(Math::LookRotation(forward));
}

Tween CharacterMoverNavmesh::TweenRotation(Vector3 rotation, float duration, bool fast)
{
    KillRotationTween();
    Transform& turned = _rotationObject ? _rotationObject->transform() : transform();
    return Tween::Rotate(turned, rotation, duration, fast ? Tween::Turn::Short : Tween::Turn::Full);
}

void CharacterMoverNavmesh::KillRotationTween()
{
    if (_rotationObject)
        Tween::KillAll(_rotationObject->transform());
}

Vector3 CharacterMoverNavmesh::safeSavePosition() const
{
    // While somebody has the position it may be in the air, so the ground noted by
    // SetPositionOverrider is given instead.
    return hasPositionOverrider() ? _lastSafeSavePosition : position();
}

float CharacterMoverNavmesh::idleTime() const
{
    return float(Time::now() - _lastFullMovement);
}

// ---- The ground around it ----

AreaMask CharacterMoverNavmesh::NavigationLayers() const
{
    // The answer changes with the target overrider, and so do Sample and all that is built on it,
    // such as SnapToNavmesh. TryGetStartPosition and HasPathTo use the agent's whole mask instead.
    AreaMask areas = agent() ? agent()->areaMask : AreaMask();
    areas = areas.Without(_navMeshJumpLayers);
    return hasTargetOverrider() ? areas : areas.Without(_navMeshTransportLayers);
}

NavigationPoint CharacterMoverNavmesh::Sample(Vector3 point, float radius) const
{
    return Navigation::Nearest(point, radius, NavigationLayers());
}

Vector3 CharacterMoverNavmesh::SnapToNavmesh(Vector3 target, float snapDistance) const
{
    // Anything up to 0.2 off counts as standing on the ground. With a snapDistance of 2, a point
    // 0.1 off stays as it is, one 1.5 off becomes the ground nearest to it, and one 3 off stays as
    // well.
    constexpr float onGround = 0.2f;
    NavigationPoint ground = Sample(target, std::max(snapDistance, onGround));
    return ground && ground.distance > onGround ? ground.position : target;
}

bool CharacterMoverNavmesh::CanMoveToPosition(Vector3 releasePosition, Vector3& actualPosition,
                                              float checkDistance) const
{
    NavigationPoint ground = Sample(releasePosition, checkDistance);
    // Filled either way, with the asked position when there is no ground, so the result has to be
    // looked at.
    actualPosition = ground ? ground.position : releasePosition;
    return bool(ground);
}

bool CharacterMoverNavmesh::HasPathTo(Vector3 position, float& pathLength) const
{
    // One path serves all movers and calls: its content lasts until the next call, and calls must
    // not overlap. A partial path counts as none and gives length 0.
    static NavigationPath path;
    Navigation::FindPath(this->position(), position, agent() ? agent()->areaMask : AreaMask(), path);
    bool isComplete = path.status == PathStatus::Complete;
    pathLength = isComplete ? path.length() : 0;
    return isComplete;
}

// ---- Who has the character ----

/// The agent only knows the ground while the character stands on it by itself.
void CharacterMoverNavmesh::UpdateAgent()
{
    // Acts only when this differs from the agent's present state, so it can be called every frame
    // and after each change of owner. An agent that comes back gets its destination again, unless
    // Stop has set isStopped; OnSetTarget clears that.
    bool isFree = _started && !hasPositionOverrider() && !hasMovementBlocker();
    if (!agent() || agent()->enabled() == isFree)
        return;
    agent()->SetEnabled(isFree);
    if (isFree && _target && !agent()->isStopped)
        agent()->SetDestination(*_target);
}

void CharacterMoverNavmesh::SetMovementBlocker(IMovementBlocker* blocker)
{
    CharacterMover::SetMovementBlocker(blocker);
    UpdateAgent();
}

void CharacterMoverNavmesh::RemoveMovementBlocker(IMovementBlocker* blocker)
{
    CharacterMover::RemoveMovementBlocker(blocker);
    UpdateAgent();
}

void CharacterMoverNavmesh::SetPositionOverrider(IPositionOverrider* overrider)
{
    // Another owner ends a running jump. The jumper itself is let through, as it would otherwise
    // end its own jump.
    if (overrider && overrider != &_jumps.jumper())
        _jumps.jumper().EndJump();
    // Must come before the push, while the character still stands by itself. A second overrider on
    // top of the first leaves the noted place alone.
    if (!hasPositionOverrider() && Sample(position(), 0.5f))
        _lastSafeSavePosition = position();
    CharacterMover::SetPositionOverrider(overrider);
    if (_distanceCollideChecker)
        _distanceCollideChecker->SetEnabled(false);
    _isOverridden = true;
    Stop();
    UpdateAgent();
    // Asked once with no input and a reach of 0, so that the character takes its new place now and
    // not only in the next frame.
    float speed = 0;
    Vector3 facing = forward();
    transform().SetPosition(overrider->GetNewPosition(position(), {}, 0, speed, facing));
}

void CharacterMoverNavmesh::RemovePositionOverrider(IPositionOverrider* overrider,
                                                    std::optional<Vector3> position)
{
    // Worked out before Forget and the removal, which can change the answer. The event goes out
    // last, so listeners find the character already released, if nobody else has it.
    bool endsJump = overrider == &_jumps.jumper() && isJumping();
    if (endsJump)
        _jumps.jumper().Forget();
    CharacterMover::RemovePositionOverrider(overrider, position);
    if (!hasPositionOverrider())
        Release(position.value_or(this->position()));
    if (endsJump)
        onIsJumpingChanged()(false);
}

/// Nobody has its position any more.
void CharacterMoverNavmesh::Release(Vector3 where)
{
    // The order matters: first the transform goes to ground within 0.5, then the agent is enabled
    // and warped there, and only then the walk target is set again, so that its path begins at the
    // right place. OnUpdate comes here too when an owner vanished without a removal.
    _isOverridden = false;
    if (_distanceCollideChecker)
        _distanceCollideChecker->SetEnabled(true);
    if (NavigationPoint ground = Sample(where, 0.5f))
        transform().SetPosition(ground.position);
    UpdateAgent();
    if (agent())
        agent()->Warp(position());
    _rider.ReCheckMovingPlatform();
    if (_target)
        CharacterMover::SetTarget(*_target, stopDistance());
}

void CharacterMoverNavmesh::SetTargetOverrider(ITargetOverrider* overrider)
{
    CharacterMover::SetTargetOverrider(overrider);
    if (!overrider)
        return;
    // The new owner must not be told of frames in which the character stood still for the one
    // before.
    _notMovedFrameCount = 0;
    _lastMoverPosition = position();
    ForgetPath();
    if (agent())
        agent()->SetDestination(overrider->position());
}

bool CharacterMoverNavmesh::IsAllowing(PlayerInteraction interaction) const
{
    using enum PlayerInteraction;
    // A held rider refuses these three whatever the blocker says. The rest is the blocker's to
    // decide, and without one it is allowed.
    if (_rider.isHeld() && ::IsAllowing(Move | Jump | JumpFromPlatform, interaction))
        return false;
    return !_interactionBlocker || _interactionBlocker->IsAllowed(interaction);
}

void CharacterMoverNavmesh::OnAllowedInteractionsChanged()
{
    if (!IsAllowing(PlayerInteraction::Move))
        Stop();
    if (isSprinting() && !IsAllowing(PlayerInteraction::Sprint))
        SetSprinting(false);
}

void CharacterMoverNavmesh::SetSprinting(bool isSprinting)
{
    // A wish to sprint that isn't allowed reaches the base as false, so it isn't kept for later.
    CharacterMover::SetSprinting(isSprinting && IsAllowing(PlayerInteraction::Sprint));
}

// ---- Walk targets ----

void CharacterMoverNavmesh::SetTarget(Vector3 position, bool snapToNavmesh, float stopDistance)
{
    if (snapToNavmesh)
        position = SnapToNavmesh(position, _targetOverriderOffMeshMaxSnapDistance);
    SetTarget(position, stopDistance);
}

void CharacterMoverNavmesh::OnSetTarget(Vector3 position, float)
{
    // Walking to a target replaces walking by direction, and a new target also ends a side step.
    _movement = {};
    _sideStep.reset();
    if (!agent())
        return;
    agent()->isStopped = false;
    agent()->SetDestination(position);
}

void CharacterMoverNavmesh::Stop()
{
    // `_target` is left alone: SetPositionOverrider calls this, and Release takes the walk up
    // again from it.
    _movement = {};
    _input = {};
    Show(0, forward(), true);
    ForgetPath();
    if (!agent())
        return;
    agent()->Warp(position());
    agent()->ClearPath();
    agent()->isStopped = true;
}

// ---- A frame ----

void CharacterMoverNavmesh::OnLateUpdate()
{
    _rider.ReCheckMovingPlatform();
}

void CharacterMoverNavmesh::OnUpdate()
{
    ITargetOverrider* overrider = targetOverrider();
    if (GameManager::ShuldBePaused(!overrider || !overrider->ignoreCameraPanner()) || Time::delta() <= 0)
        return;
    // Read before the base update, which can change `_movement`. `_inputSince` moves along while
    // the character stands and stays fixed from the second walking frame on, so it marks when the
    // present walk began.
    bool wasWalking = _movement != Math::zero;
    CharacterMover::OnUpdate();
    if (!wasWalking)
        _inputSince = Time::now();
    if (!_started)
        return;
    if (_isOverridden && !hasPositionOverrider()) // who had it was destroyed
        Release(position());
    UpdateAgent();

    if (IPositionOverrider* owner = positionOverrider()) {
        float speed = 0;
        Vector3 facing = forward();
        Vector3 next =
            owner->GetNewPosition(position(), _input, currentMoveSpeed() * Time::delta(), speed, facing);
        // The owner can let go inside GetNewPosition, as when a jump ends. RemovePositionOverrider
        // has then put the character down already, so `next` is dropped and the frame goes on
        // without that owner.
        if (hasPositionOverrider()) {
            SetForward(facing);
            transform().SetPosition(next);
            Show(speed, facing);
            _lastFullMovement = Time::now();
            return;
        }
    }
    if (_rider.isHeld())
        return Show(0, forward());
    if (IMovementBlocker* blocker = movementBlocker()) {
        // A blocker prevents steps but still chooses the facing.
        Vector3 facing = blocker->GetForward(position(), forward(), _input);
        SetForward(facing);
        return Show(0, facing);
    }
    MoveFreely();
}

void CharacterMoverNavmesh::MoveFreely()
{
    if (!_rider.surface())
        ReturnToGround();
    ITargetOverrider* overrider = targetOverrider();
    if (overrider && agent()) {
        // The goal can move, so it is passed on each frame, without SetTarget. When the followed
        // path is replaced, the corner index starts over, as it counted the corners of the old
        // one.
        _target = SnapToNavmesh(overrider->position(), _targetOverriderOffMeshMaxSnapDistance);
        agent()->SetDestination(*_target);
        if (_extraCheck && !HasValidPath(_lastMovementPath, true)) {
            _lastMovementPath = agent()->path();
            _prevCornerIndex = 0;
        }
    }

    // An overrider leads the character even when Move isn't allowed; the check concerns input and
    // plain walk targets.
    if (overrider || IsAllowing(PlayerInteraction::Move)) {
        if (_shouldAvoidBetter)
            AvoidObstacles();
        if (!overrider && _movement != Math::zero) {
            MoveByInput();
        } else {
            float speed = 0;
            Vector3 facing{0};
            // Circle or DoNavmeshPath fills in speed and facing. If neither runs, because it waits
            // for others or the overrider won't accept an incomplete path, the speed stays 0 and
            // it is shown standing.
            auto* circling = dynamic_cast<ICirclingTargetOverrider*>(overrider);
            if (circling && IsCirclingNow(*circling))
                Circle(*circling, speed, facing);
            else if (!isWaitingForOthers() && (!overrider || overrider->acceptPartialPath() ||
                                               (agent() && agent()->path().status == PathStatus::Complete)))
                DoNavmeshPath(speed, facing);
            Show(speed, facing);
            if (speed > 0.1f)
                _lastFullMovement = Time::now();
        }
    } else if (IsAllowing(PlayerInteraction::Rotate)) {
        SetForward(_movement);
        Show(0, forward());
    }

    // Asked again, since the steps above may have ended the overrider fetched at the start.
    if (ITargetOverrider* present = targetOverrider())
        CheckArrival(*present);
    else
        _notMovedFrameCount = 0;
}

bool CharacterMoverNavmesh::isWaitingForOthers() const
{
    return _distanceCollideChecker && _target && _distanceCollideChecker->isTooCloseToOthers() &&
           _distanceCollideChecker->LetOthersGoFirst(*_target);
}

void CharacterMoverNavmesh::MoveByInput()
{
    // Input ends a walk for good; the old target isn't taken up again afterwards.
    _target.reset();
    _sideStep.reset();
    float speed = 0;
    Vector3 facing{0};
    if (MoveWithNavmeshRaycast(_movement, speed, facing, _jumps.CanAutoJump())) {
        SetForward(_movement);
        // Blocked time counts from the later of the two moments. If it last moved at 10, was told
        // to walk at 14 and it is now 14.5, that makes 0.5 seconds and not 4.5.
        HandleBlockedMovement(float(Time::now() - std::max(_lastFullMovement, _inputSince)));
    } else {
        _lastFullMovement = Time::now();
    }
    // The agent comes along and gets its own place as destination, so it has nowhere else to lead.
    if (agent()) {
        agent()->Warp(position());
        agent()->SetDestination(position());
    }
    Show(speed, facing);
}

void CharacterMoverNavmesh::HandleBlockedMovement(float blockedTime)
{
    if (!hasMovementBlocker() && !_jumps.InitiateJumpFromMovement(blockedTime))
        onNoAvailableMovement(_movement, blockedTime);
}

void CharacterMoverNavmesh::CheckArrival(ITargetOverrider& overrider)
{
    bool isThere = overrider.IsWithinTriggerDistance(targetPos(), position());
    bool isAtPathEnd =
        !agent() || (!agent()->path().corners.empty() && Math::Same(position(), agent()->pathEnd()));
    // Standing still counts as stuck only short of both the goal and the path's end; the overrider
    // then hears 1, 2, 3 and so on. Any other frame sets the count back to 0. OnHitTarget comes
    // last, because the overrider may give the character up in it.
    if (!isThere && !isAtPathEnd && Math::Same(position(), _lastMoverPosition))
        return overrider.OnStuckOnPosition(*this, ++_notMovedFrameCount);
    _notMovedFrameCount = 0;
    _lastMoverPosition = position();
    if (isThere)
        overrider.OnHitTarget(*this);
}

/// Goes a few steps to the left of whoever stands in the way, then on to where it was going.
void CharacterMoverNavmesh::AvoidObstacles()
{
    constexpr float lookAhead = 3, aside = 10, passed = 4;
    const Transform& eyes = _rotationObject ? _rotationObject->transform() : transform();
    // While a side step runs, nothing else is looked for. Once the obstacle is gone or more than 4
    // away, the old target is set again.
    if (_sideStep) {
        Collider* obstacle = _sideStep->obstacle;
        if (obstacle && glm::distance(eyes.position(), obstacle->transform().position()) <= passed)
            return;
        return SetTarget(Vector3(_sideStep->target));
    }
    if (!hasTarget() || hasTargetOverrider())
        return;
    std::optional<Hit> hit =
        Physics::RayCast({eyes.position(), eyes.forward()}, lookAhead, _agentAvoidanceLayer);
    if (!hit || (!_shouldAvoidPlayer && hit->collider->object().root().tag() == "Player"))
        return;
    // The old target has to be read before SetTarget replaces it, and `_sideStep` stored after,
    // because OnSetTarget clears it. A character facing 90 degrees goes aside at 45.
    SideStep sideStep{hit->collider, targetPos()};
    SetTarget(eyes.position() + Math::Euler({0, eyes.euler().y - 45, 0}) * Math::forward * aside);
    _sideStep = sideStep;
}

void CharacterMoverNavmesh::Show(float speed, Vector3 forward, bool forceSpeed)
{
    // The animation gets a share of the walking speed: 3.5 with a `_walkMoveSpeed` of 7 is 0.5,
    // and a sprint can exceed 1.
    if (_anim)
        _anim->SetMoveSpeedAndDirection(speed / _walkMoveSpeed, forward, forceSpeed);
}
