/*
 * Moves a character by its rigid body in a straight line, without asking for walkable ground.
 * DefaultUpdateMovement picks a direction, and OnPhysicsStep turns the one in `_movement` into a
 * step, unless a position overrider or a movement blocker comes first. Since `_movement` lasts
 * from one step to the next, whatever turns the character has to turn it as well.
 */
#include "movement/mover/CharacterMoverRigidbody.h"

#include "engine/object/Describe.h"
#include "engine/physics/RigidBody.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterAnimation.h"

COMPONENT(CharacterMoverRigidbody).base<CharacterMover>();

// ---- Where it is ----

RigidBody& CharacterMoverRigidbody::rb() const
{
    if (!_rb)
        _rb = Get<RigidBody>();
    // A body that is already there keeps its settings; an added one is kinematic, so that physics
    // doesn't push it about.
    if (!_rb) {
        _rb = &object().Add<RigidBody>();
        _rb->SetKinematic(true);
    }
    return *_rb;
}

Vector3 CharacterMoverRigidbody::position() const
{
    return rb().position();
}

Quaternion CharacterMoverRigidbody::rotation() const
{
    return _rotationObject ? _rotationObject->transform().rotation() : rb().rotation();
}

Vector3 CharacterMoverRigidbody::forward() const
{
    if (!_overrideLookAtTarget)
        return rotation() * Math::forward;
    Vector3 way = _overrideLookAtTarget->position() - position();
    return Math::Normalize({way.x, 0, way.z});
}

// The last argument has no effect here: Walk and Circle pass true at each step and keep their
// target.
void CharacterMoverRigidbody::SetPosition(Vector3 position, Quaternion rotation, bool)
{
    rb().MovePosition(position);
    SetRotation(rotation);
}

void CharacterMoverRigidbody::SetRotation(Quaternion rotation)
{
    if (_rotationObject)
        _rotationObject->transform().SetRotation(rotation);
    else
        rb().MoveRotation(rotation);
    // The walk turns along and keeps its length; a zero movement stays zero.
    _movement = rotation * Math::forward * glm::length(_movement);
}

void CharacterMoverRigidbody::SetForward(Vector3 forward)
{
    SetRotation(Math::LookRotation(forward));
}

bool CharacterMoverRigidbody::CanMoveToPosition(Vector3 releasePosition, Vector3& actualPosition, float) const
{
    actualPosition = releasePosition;
    return true;
}

void CharacterMoverRigidbody::Stop()
{
    // A body that isn't kinematic would otherwise glide on.
    rb().SetVelocity({});
    rb().SetAngularVelocity({});
    _movement = {};
}

// ---- Who has it ----

void CharacterMoverRigidbody::SetPositionOverrider(IPositionOverrider* overrider)
{
    CharacterMover::SetPositionOverrider(overrider);
    Stop();
    float speed = 0;
    Vector3 facing = forward();
    Vector3 place = overrider->GetNewPosition(position(), {}, 0, speed, facing);
    SetPosition(place, Math::LookRotation(facing), false);
}

void CharacterMoverRigidbody::RemovePositionOverrider(IPositionOverrider* overrider,
                                                      std::optional<Vector3> position)
{
    CharacterMover::RemovePositionOverrider(overrider, position);
    // Without a position it stays where the last overrider left it.
    if (!hasPositionOverrider() && position)
        rb().MovePosition(*position);
}

// ---- Where it goes ----

Vector3 CharacterMoverRigidbody::DefaultUpdateMovement(Vector2 input, Vector3 movement)
{
    ITargetOverrider* overrider = targetOverrider();
    // Input of 0.1 or less falls through to the target, so a stick barely off its centre doesn't
    // disturb a walk.
    if (!overrider && glm::length(input) > 0.1f)
        return AdjustInputToCamera(input);
    if (overrider)
        _target = overrider->position();
    if (!_target)
        return movement;
    Vector3 way = *_target - position();
    // A way of length 0 ends here too and never reaches Normalize.
    return glm::length(way) <= stopDistance() ? Math::zero : Math::Normalize(way);
}

void CharacterMoverRigidbody::OnPhysicsStep()
{
    ITargetOverrider* overrider = targetOverrider();
    if (GameManager::ShuldBePaused(!overrider || !overrider->ignoreCameraPanner()))
        return;
    if (IPositionOverrider* owner = positionOverrider()) {
        float speed = 0;
        Vector3 facing = forward();
        float reach = currentMoveSpeed() * Time::physicsStep;
        transform().SetPosition(owner->GetNewPosition(position(), _input, reach, speed, facing));
        return Show(speed, facing);
    }
    if (IMovementBlocker* blocker = movementBlocker())
        return Show(0, blocker->GetForward(position(), forward(), _input));

    if (auto* circling = dynamic_cast<ICirclingTargetOverrider*>(overrider))
        Circle(*circling);
    else if (glm::length(_movement) > 0.1f)
        Walk();

    // Fetched again, because Circle runs the overrider's own code, which may have ended it.
    overrider = targetOverrider();
    if (overrider && _target && overrider->IsWithinTriggerDistance(position(), *_target))
        overrider->OnHitTarget(*this);
}

void CharacterMoverRigidbody::Circle(ICirclingTargetOverrider& overrider)
{
    CirclingStep next =
        overrider.GetNextPositionAndRotation(position(), forward(), currentMoveSpeed() * Time::physicsStep);
    // Measured before SetPosition moves it: 0.1 units in a step of 0.02 seconds would be 5 a
    // second.
    Show(glm::distance(transform().position(), next.position) / Time::physicsStep, forward());
    SetPosition(next.position, Math::LookRotation(next.forward), true);
    _movement = next.forward;
}

void CharacterMoverRigidbody::Walk()
{
    Vector3 velocity = _movement * currentMoveSpeed(), step = velocity * Time::physicsStep;
    float length = glm::length(step);
    // Shortens the last step so that it doesn't overshoot: with a step of 0.14 and 0.07 to go, the
    // factor is 0.5. At speed 0 the test avoids dividing by zero.
    if (_target && length > 0)
        step *= std::min(1.0f, glm::distance(position(), *_target) / length);
    SetPosition(position() + step, Math::LookRotation(_movement), true);
    Show(glm::length(velocity), forward());
}

void CharacterMoverRigidbody::Show(float speed, Vector3 forward)
{
    if (_anim)
        _anim->SetMoveSpeedAndDirection(speed / _walkMoveSpeed, forward, false);
}
