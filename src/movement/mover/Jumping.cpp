/*
 * Runs a jump from start to target in three phases: waiting for lift-off, flying, and waiting for
 * the landing animation. Start fills _jump and hands this object to the mover as its position
 * overrider; GetNewPosition then advances the phases, while animation events can shorten the two
 * waits. Platforms shift either end of the way through MoveStart and MoveTargetTracker. The
 * settings and snap spots for jumps are registered here too.
 */
#include "core/messages/CharacterMessages.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "movement/mover/JumpMovementOverrider.h"
#include "movement/mover/JumpSettings.h"
#include "movement/mover/JumpSpots.h"
#include "movement/navigation/MovingPlatform.h"

ASSET(JumpSettings)
    .field("maxHorisontalJumpDistance", &JumpSettings::_maxHorisontalJumpDistance)
    .field("maxVerticalJumpDistance", &JumpSettings::_maxVerticalJumpDistance)
    .field("linkPointDistancePadding", &JumpSettings::_linkPointDistancePadding);

COMPONENT(JumpSnapRaycastPosition)
    .field("raycastLayers", &JumpSnapRaycastPosition::_raycastLayers)
    .field("maxDistance", &JumpSnapRaycastPosition::_maxDistance)
    .field("localRaycast", &JumpSnapRaycastPosition::_localRaycast);

COMPONENT(JumpDelayModifier)
    .field("jumpWaitTime", &JumpDelayModifier::_jumpWaitTime)
    .field("active", &JumpDelayModifier::active);

RECORD(JumpMovementOverrider)
    .field("lerpTime", &JumpMovementOverrider::_lerpTime)
    .field("jumpInterpolationCurve", &JumpMovementOverrider::_jumpInterpolationCurve)
    .field("waitForAnimationStart", &JumpMovementOverrider::_waitForAnimationStart)
    .field("waitStartTime", &JumpMovementOverrider::_waitStartTime)
    .field("waitForAnimationEnd", &JumpMovementOverrider::_waitForAnimationEnd)
    .field("waitEndTime", &JumpMovementOverrider::_waitEndTime);

// Upper limit for waiting, so that an animation that never sends its event can't hold the
// character forever.
static constexpr float longestAnimationWait = 2; // seconds for each of the two events

const JumpSettings& JumpSettings::current()
{
    static PerRun<JumpSettings> usual;
    static PerRun<bool> isMissing;
    // Once the asset was not found, isMissing stays true and instance() isn't asked again.
    const JumpSettings* authored = *isMissing ? nullptr : instance();
    *isMissing = !authored;
    return authored ? *authored : *usual;
}

Vector3 JumpSnapRaycastPosition::targetPosition() const
{
    Ray ray{transform().position(), _localRaycast ? -transform().up() : -Math::up};
    std::optional<Hit> hit = Physics::RayCast(ray, _maxDistance, _raycastLayers);
    // With nothing in reach the spot's own position is the target.
    return hit ? hit->point : ray.origin;
}

// ---- A jump ----

void JumpMovementOverrider::Start(CharacterAnimation* anim, CharacterMover& mover, Vector3 target)
{
    // A jump that still runs is ended first, at its own target, before its data is replaced.
    EndJump();
    _anim = anim;
    _mover = &mover;
    Vector3 start = mover.position(), way = target - start;
    // Under a centimetre the way gives no usable direction, so the mover keeps the one it has.
    _jump = {.start = start,
             .target = target,
             .direction = glm::length(way) > 0.01f ? Math::Normalize(way) : mover.forward(),
             .startTime = Time::now(),
             .liftOffTime = {},
             .moveEndTime = {}};

    LayerMask ground{Layers::Mask("Ground", "Platform")};
    // Looks from 0.2 above the target to 0.2 below it, so a target slightly inside or over the
    // ground still finds its platform.
    if (std::optional<Hit> hit = Physics::RayCast({target + Math::up * 0.2f, -Math::up}, 0.4f, ground))
        if (MovingPlatform* platform = MovingPlatform::FetchComponent(&hit->collider->object()))
            _whileJumping.To(platform->OnMoved, this, &JumpMovementOverrider::MoveTargetTracker);
    if (anim && _waitForAnimationStart)
        _whileJumping.To<NAnimationEvent, &JumpMovementOverrider::OnAnimationEvent>(this, &anim->object());

    mover.SetPositionOverrider(this);
    if (anim)
        anim->SetTrigger("jump");
    onIsJumpingChanged(true);
}

Vector3 JumpMovementOverrider::GetNewPosition(Vector3 oldPosition, Vector2, float, float& speed,
                                              Vector3& forward)
{
    speed = 0;
    if (!_jump)
        return oldPosition;
    forward = _jump->direction;
    double now = Time::now();

    if (!_jump->liftOffTime) {
        float wait = _waitForAnimationStart && _anim ? longestAnimationWait : _waitStartTime;
        if (now - _jump->startTime <= wait)
            return _jump->start;
        _jump->liftOffTime = now;
    }

    // With a lerp time of 0.5, 0.2 seconds after lift-off give 0.4. A lerp time of zero lands at
    // once.
    float time = _lerpTime > 0 ? Math::Clamp01(float(now - *_jump->liftOffTime) / _lerpTime) : 1;
    // A curve that doesn't end at exactly 1 would leave the character short of the target, so time
    // is used unbent instead.
    bool isCurveWhole = _jumpInterpolationCurve.At(1) == 1;
    _jump->share = Math::Clamp01(isCurveWhole ? _jumpInterpolationCurve.At(time) : time);
    Vector3 position = Math::Lerp(_jump->start, _jump->target, _jump->share);

    // Comparing with exactly 1 works because time is clamped. Only the first such frame counts, or
    // the wait would start over each frame.
    if (time == 1 && !_jump->moveEndTime)
        _jump->moveEndTime = now;
    float wait = _waitForAnimationEnd && _anim ? longestAnimationWait : _waitEndTime;
    if (_jump->moveEndTime && now - *_jump->moveEndTime > wait)
        _jump->isAnimationComplete = true;
    // This can end the jump, so the position is computed before it and _jump isn't read after it.
    CheckEnd();
    return position;
}

void JumpMovementOverrider::OnAnimationEvent(NAnimationEvent& message)
{
    if (!_jump)
        return;
    if (message.eventName == "JUMP_LIFTOFF" && !_jump->liftOffTime)
        _jump->liftOffTime = Time::now();
    if (message.eventName == "JUMP_COMPLETE") {
        // When this comes before the flight is over, CheckEnd does nothing yet and GetNewPosition
        // ends the jump later.
        _jump->isAnimationComplete = true;
        CheckEnd();
    }
}

void JumpMovementOverrider::MoveStart(const MoveFunc& move)
{
    // Needs a running jump. The shift fades with the flight: at a share of 0.75, a start moved by
    // 1 moves the character by 0.25.
    _jump->start = move(_jump->start);
    Place();
}

void JumpMovementOverrider::MoveTargetTracker(const MoveFunc& move)
{
    if (!_jump) // it ended while the platform was telling
        return;
    _jump->target = move(_jump->target);
    Place();
}

void JumpMovementOverrider::Place()
{
    if (_mover)
        _mover->transform().SetPosition(Math::Lerp(_jump->start, _jump->target, _jump->share));
}

void JumpMovementOverrider::CheckEnd()
{
    if (_jump && _jump->moveEndTime && _jump->isAnimationComplete)
        EndJump();
}

void JumpMovementOverrider::EndJump()
{
    // Leaves _jump as it is; clearing it is up to Forget.
    if (_jump && _mover)
        _mover->RemovePositionOverrider(this, _jump->target);
}

void JumpMovementOverrider::Forget()
{
    _jump.reset();
    _whileJumping.End();
}
