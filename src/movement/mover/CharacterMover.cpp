#include "movement/mover/CharacterMover.h"

#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"

RECORD(BasicSpeedModifier).field("speedModifier", &BasicSpeedModifier::_speedModifier);

COMPONENT(CharacterMover)
    .field("walkMoveSpeed", &CharacterMover::_walkMoveSpeed)
    .field("sprintSpeedModifier", &CharacterMover::_sprintSpeedModifier)
    .field("anim", &CharacterMover::_anim)
    .field("rotationObject", &CharacterMover::_rotationObject);

// ---- What the contracts do unless told otherwise ----

Vector3 ITargetProvider::position() const
{
    return target().position();
}

SceneObject* ICharacterMoverProvider::providedSceneObject()
{
    CharacterMover* provided = mover();
    return provided ? &provided->object() : nullptr;
}

bool ITargetOverrider::IsWithinTriggerDistance(Vector3 target, Vector3 position) const
{
    float distance = Math::FlatDistance(target, position);
    return distance <= triggerDistance() + followDistance();
}

bool IMovementSpeedModifier::isActive() const
{
    auto* component = dynamic_cast<const Component*>(this);
    return !component || component->object().activeInHierarchy();
}

// ---- Each frame ----

void CharacterMover::SetInput(Object* owner, InputUpdateFunction method)
{
    _inputOwner = owner;
    _inputMethod = std::move(method);
    _input = {};
}

void CharacterMover::OnUpdate()
{
    if (_movementSpeedModifiers.Prune())
        UpdateSpeed();
    if (_inputMethod && _inputOwner)
        _input = _inputMethod();
    _movement = DefaultUpdateMovement(_input, _movement);
}

Vector3 CharacterMover::DefaultUpdateMovement(Vector2 input, Vector3)
{
    return AdjustInputToCamera(input);
}

void CharacterMover::OnDisable()
{
    RegistryComponent::OnDisable();
    _target.reset();
}

// ---- Where it goes ----

void CharacterMover::SetTarget(Vector3 position, float stopDistance)
{
    if (hasPositionOverrider() || hasTargetOverrider())
        return;
    OnSetTarget(position, stopDistance);
    _target = position;
    _targetStopDistance = stopDistance;
    _input = {};
}

void CharacterMover::SetNullTarget()
{
    _target.reset();
    ClearTargetOverriders();
}

float CharacterMover::distanceToTarget() const
{
    if (_target)
        return glm::distance(position(), *_target);
    ITargetOverrider* overrider = targetOverrider();
    return overrider ? glm::distance(position(), overrider->position()) : 0;
}

float CharacterMover::stopDistance() const
{
    ITargetOverrider* overrider = targetOverrider();
    return overrider ? overrider->followDistance() : _targetStopDistance;
}

// ---- Who else has it ----

void CharacterMover::SetTargetOverrider(ITargetOverrider* overrider)
{
    if (overrider && !_targetOverriderStack.Has(overrider))
        _targetOverriderStack.Push(overrider);
}

void CharacterMover::RemoveTargetOverrider(ITargetOverrider* overrider)
{
    if (overrider)
        _targetOverriderStack.Remove(overrider);
}

void CharacterMover::SetPositionOverrider(IPositionOverrider* overrider)
{
    _positionOverriderStack.Push(overrider);
}

void CharacterMover::RemovePositionOverrider(IPositionOverrider* overrider, std::optional<Vector3>)
{
    _positionOverriderStack.Remove(overrider);
}

void CharacterMover::RemoveAllPositionOverriders(std::optional<Vector3> position)
{
    while (IPositionOverrider* top = positionOverrider())
        RemovePositionOverrider(top, position);
}

void CharacterMover::SetMovementBlocker(IMovementBlocker* blocker)
{
    _movementBlockerStack.Push(blocker);
}

void CharacterMover::RemoveMovementBlocker(IMovementBlocker* blocker)
{
    _movementBlockerStack.Remove(blocker);
}

// ---- How fast ----

void CharacterMover::AddSpeedModifier(IMovementSpeedModifier* modifier)
{
    _movementSpeedModifiers.Push(modifier);
    if (auto* changing = dynamic_cast<IChangingMovementSpeedModifier*>(modifier))
        changing->OnModifierChanged().Add(this, &CharacterMover::UpdateSpeed);
    UpdateSpeed();
}

void CharacterMover::RemoveSpeedModifier(IMovementSpeedModifier* modifier)
{
    _movementSpeedModifiers.Remove(modifier);
    if (auto* changing = dynamic_cast<IChangingMovementSpeedModifier*>(modifier))
        changing->OnModifierChanged().Remove(this, &CharacterMover::UpdateSpeed);
    UpdateSpeed();
}

void CharacterMover::SetSpeedModifier(float percent)
{
    _genericSpeedModifier = percent;
    UpdateSpeed();
}

void CharacterMover::SetSprinting(bool isSprinting)
{
    _trySprinting = isSprinting;
    UpdateSpeed();
}

void CharacterMover::UpdateSpeed()
{
    _currentMoveSpeed = _walkMoveSpeed * _genericSpeedModifier;
    _canSprint = true;
    for (const Ref<IMovementSpeedModifier>& modifier : _movementSpeedModifiers) {
        if (!modifier || !modifier->isActive())
            continue;
        _currentMoveSpeed *= modifier->speedModifier();
        _canSprint &= !modifier->blockSprint();
    }
    if (isSprinting())
        _currentMoveSpeed *= _sprintSpeedModifier.speedModifier();
}

float CharacterMover::currentMoveSpeed() const
{
    ITargetOverrider* overrider = targetOverrider();
    return overrider ? _currentMoveSpeed * overrider->GetSpeedEase(position()) : _currentMoveSpeed;
}
