/*
 * Takes over a character's movement for a time, by blocking it, by supplying its positions, or by
 * giving it a target first and a position afterwards. The holds that have a Start call End there
 * first, so that a restart doesn't leave them registered with the mover they had before. They work
 * through callbacks that return the facing or the place, and a pickup also uses its callback to
 * notice that its time is up.
 */
#include "movement/overriders/MovementHolds.h"

#include "core/messages/CharacterMessages.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

RECORD(PickupMovementOverrider).field("pauseTime", &PickupMovementOverrider::_pauseTime);

void PauseMovementOverrider::Start(CharacterMover* mover)
{
    End();
    isActive = true;
    _mover = mover;
    if (_mover)
        _mover->SetMovementBlocker(this);
}

void PauseMovementOverrider::End()
{
    isActive = false;
    if (_mover)
        _mover->RemoveMovementBlocker(this);
    _mover = nullptr;
}

// ---- Picking up ----

void PickupMovementOverrider::Start(CharacterAnimation& anim, CharacterMover& mover,
                                    std::function<void()> onAction)
{
    End();
    _mover = &mover;
    _onAction = std::move(onAction);
    _toggeled = false;
    _isActive = true;
    _startTime = Time::now();
    _whileActive.To<NAnimationEvent, &PickupMovementOverrider::OnAnimationEvent>(this, &anim.object());
    mover.SetMovementBlocker(this);
}

void PickupMovementOverrider::OnAnimationEvent(NAnimationEvent& message)
{
    if (message.eventName == "PICKUP_VISIBILITY_TOGGLE")
        TogglePickup();
}

void PickupMovementOverrider::TogglePickup()
{
    // Set before the action runs, because an action that calls Start or End comes back to End,
    // which would otherwise run it again. The copy below keeps the running function alive while
    // Start replaces the member.
    _toggeled = true;
    if (auto action = _onAction) // it may start the next one
        action();
}

Vector3 PickupMovementOverrider::GetForward(Vector3, Vector3 oldForward, Vector2)
{
    // Nothing else here watches the time, so the hold ends at the first call after the pause has
    // passed.
    if (Time::now() - _startTime > _pauseTime)
        End();
    return oldForward;
}

void PickupMovementOverrider::End()
{
    // The flag is cleared at once, so an End called again from inside the action stops here. It
    // also makes End do nothing before the first Start.
    if (!std::exchange(_isActive, false))
        return;
    isPickingUp = false;
    _whileActive.End();
    if (_mover)
        _mover->RemoveMovementBlocker(this);
    // When the animation event hasn't come, the action still runs, also if a new Start cuts this
    // one short. It comes last, when the blocker is gone and the action may set a new one.
    if (!_toggeled)
        TogglePickup();
}

// ---- Sliding ----

void SlideMovementOverrider::Start(CharacterMover* mover)
{
    End();
    _mover = mover;
    if (!_mover)
        return;
    bool isWalkingToTarget = _mover->hasTarget() && !_mover->isAtTarget();
    // Read only once; from here on GetNewPosition carries the slide from one call to the next.
    _slide = isWalkingToTarget ? _mover->forward() : _mover->movement();
    _mover->SetPositionOverrider(this);
}

void SlideMovementOverrider::End()
{
    if (_mover)
        _mover->RemovePositionOverrider(this);
    _mover = nullptr;
}

Vector3 SlideMovementOverrider::GetNewPosition(Vector3 oldPosition, Vector2, float delta, float& speed,
                                               Vector3& forward)
{
    constexpr float friction = 0.15f, fastest = 2, reach = 0.3f;
    speed = 0;
    Vector3 place;
    // A delta of 0 would be divided by below. A refused step leaves the slide as it was, so the
    // next call tries it again.
    if (delta <= 0 || !_mover->CanMoveToPosition(oldPosition + _slide * delta, place, reach))
        return oldPosition;
    Vector3 way = place - oldPosition;
    float length = glm::length(way);
    if (length < 1e-4f)
        return oldPosition;

    // Measured on the way really made, so an obstacle that turns or shortens it changes the slide
    // too. At a pace of 1 and a delta of 0.1, level ground leaves 1 - 0.015 = 0.985, while a way
    // that drops by 0.3 of its length gives 1.015.
    float pace = length / delta, fall = -way.y / length;
    speed = pace * _mover->currentMoveSpeed();
    forward = Math::Normalize(Math::Flat(way));
    _slide = way / length * std::clamp(pace + (fall - friction) * delta, 0.0f, fastest);
    return place;
}

// ---- Held at a spot ----

Vector3 TargetAndPositionOverrider::position() const
{
    if (_targetPosition)
        _lastPosition = _targetPosition->transform().position();
    return _lastPosition;
}

// On arrival it swaps roles: it stops being the target and supplies the position instead.
void TargetAndPositionOverrider::OnHitTarget(CharacterMover& mover)
{
    mover.RemoveTargetOverrider(this);
    mover.SetPositionOverrider(this);
}

Vector3 TargetAndPositionOverrider::GetNewPosition(Vector3, Vector2, float, float& speed, Vector3& forward)
{
    speed = 0;
    forward = Math::right;
    // Read anew on each call, which is how the character follows an object that moves.
    return position();
}
