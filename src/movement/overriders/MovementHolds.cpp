#include "movement/overriders/MovementHolds.h"

#include "core/messages/CharacterMessages.h"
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
    _toggeled = true;
    if (auto action = _onAction) // it may start the next one
        action();
}

Vector3 PickupMovementOverrider::GetForward(Vector3, Vector3 oldForward, Vector2)
{
    if (Time::now() - _startTime > _pauseTime)
        End();
    return oldForward;
}

void PickupMovementOverrider::End()
{
    if (!std::exchange(_isActive, false))
        return;
    isPickingUp = false;
    _whileActive.End();
    if (_mover)
        _mover->RemoveMovementBlocker(this);
    if (!_toggeled)
        TogglePickup();
}

// ---- Held at a spot ----

Vector3 TargetAndPositionOverrider::position() const
{
    if (_targetPosition)
        _lastPosition = _targetPosition->transform().position();
    return _lastPosition;
}

void TargetAndPositionOverrider::OnHitTarget(CharacterMover& mover)
{
    mover.RemoveTargetOverrider(this);
    mover.SetPositionOverrider(this);
}

Vector3 TargetAndPositionOverrider::GetNewPosition(Vector3, Vector2, float, float& speed, Vector3& forward)
{
    speed = 0;
    forward = Math::right;
    return position();
}
