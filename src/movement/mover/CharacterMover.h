#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "movement/blocking/OwnerStack.h"
#include "movement/mover/MoverContracts.h"

#include <functional>
#include <optional>

class CharacterAnimation;

/// A fixed factor for the walking speed.
class BasicSpeedModifier : public Object, public IMovementSpeedModifier {
public:
    float speedModifier() const override { return _speedModifier; }
    bool blockSprint() const override { return false; }

private:
    friend struct Description<BasicSpeedModifier>;

    float _speedModifier = 1;
};

/// Moves a character: by a direction that is asked for each frame, to a walk target, or to the goal of
/// whoever took the target over. The last one pushed on a stack has the character.
class CharacterMover : public RegistryComponent<CharacterMover>,
                       public IMovementSpeedModifiable,
                       public ICharacterMoverProvider {
public:
    using InputUpdateFunction = std::function<Vector2()>;

    // ---- Where it is ----

    virtual Vector3 position() const = 0;
    virtual Vector3 forward() const = 0;
    virtual Quaternion rotation() const = 0;

    /// Puts it there at once; it can forget where it was going.
    virtual void SetPosition(Vector3 position, Quaternion rotation, bool doNullTarget) = 0;
    virtual void SetRotation(Quaternion rotation) = 0;
    virtual void SetForward(Vector3 forward) = 0;
    /// Whether it may stand near a position, and where exactly.
    virtual bool CanMoveToPosition(Vector3 releasePosition, Vector3& actualPosition,
                                   float checkDistance) const = 0;

    /// It looks there wherever it walks; none ends that.
    void SetLookAtOverride(IPositionProvider* target) { _overrideLookAtTarget = target; }

    CharacterAnimation* anim() const { return _anim; }
    SceneObject& sceneObject() override { return object(); }
    CharacterMover* mover() override { return this; }

    // ---- Where it goes ----

    /// Directions from the player or a script, x to the right and y forward, up to length 1.
    void SetInput(Vector2 input) { _input = input; }
    Vector3 movement() const { return _movement; } // that way, now
    /// Asks each frame as long as `owner` exists.
    void SetInput(Object* owner, InputUpdateFunction method);
    static Vector3 AdjustInputToCamera(Vector2 input) { return {input.x, 0, input.y}; }

    /// Walks there. Ignored while others have its position or its target.
    void SetTarget(Vector3 position, float stopDistance = 0);
    /// Forgets its walk target and everybody else's.
    void SetNullTarget();
    /// Ends the present walk at once.
    virtual void Stop() = 0;

    bool hasTarget() const { return _target.has_value(); }
    Vector3 targetPos() const { return _target.value_or(Math::zero); }
    float distanceToTarget() const;
    float stopDistance() const;
    bool isAtTarget() const { return distanceToTarget() < stopDistance() + 0.1f; }

    // ---- Who else has it ----

    /// Nothing when it has the target already.
    virtual void SetTargetOverrider(ITargetOverrider* overrider);
    void RemoveTargetOverrider(ITargetOverrider* overrider);
    void ClearTargetOverriders() { _targetOverriderStack.Clear(); }
    ITargetOverrider* targetOverrider() const { return _targetOverriderStack.top(); }
    bool hasTargetOverrider() const { return targetOverrider(); }

    virtual void SetPositionOverrider(IPositionOverrider* overrider);
    /// When none is left the character is put down at `position`, or where it is.
    virtual void RemovePositionOverrider(IPositionOverrider* overrider, std::optional<Vector3> position = {});
    void RemoveAllPositionOverriders(std::optional<Vector3> position = {});
    IPositionOverrider* positionOverrider() const { return _positionOverriderStack.top(); }
    bool hasPositionOverrider() const { return positionOverrider(); }

    virtual void SetMovementBlocker(IMovementBlocker* blocker);
    virtual void RemoveMovementBlocker(IMovementBlocker* blocker);
    IMovementBlocker* movementBlocker() const { return _movementBlockerStack.top(); }
    bool hasMovementBlocker() const { return movementBlocker(); }

    // ---- How fast ----

    void AddSpeedModifier(IMovementSpeedModifier* modifier) override;
    void RemoveSpeedModifier(IMovementSpeedModifier* modifier) override;
    bool HasSpeedModifier(IMovementSpeedModifier* modifier) const
    {
        return _movementSpeedModifiers.Has(modifier);
    }
    /// A factor beside all modifiers.
    void SetSpeedModifier(float percent);
    virtual void SetSprinting(bool isSprinting);
    bool isSprinting() const { return _trySprinting && _canSprint; }
    float currentMoveSpeed() const; // units a second

    void OnCreate() override { UpdateSpeed(); }
    void OnUpdate() override;
    void OnDisable() override;

protected:
    friend struct Description<CharacterMover>;

    virtual Vector3 DefaultUpdateMovement(Vector2 input, Vector3 movement);
    /// A walk target is about to be set.
    virtual void OnSetTarget(Vector3 /*position*/, float /*stopDistance*/) {}

    float _walkMoveSpeed = 7;
    BasicSpeedModifier _sprintSpeedModifier;
    Ref<CharacterAnimation> _anim;
    Ref<SceneObject> _rotationObject; // the part that turns

    Vector2 _input{0};
    Vector3 _movement{0};
    Ref<IPositionProvider> _overrideLookAtTarget;
    std::optional<Vector3> _target;

private:
    void UpdateSpeed();

    Ref<Object> _inputOwner;
    InputUpdateFunction _inputMethod;
    float _targetStopDistance = 0;

    OwnerStack<ITargetOverrider> _targetOverriderStack;
    OwnerStack<IPositionOverrider> _positionOverriderStack;
    OwnerStack<IMovementBlocker> _movementBlockerStack;

    OwnerStack<IMovementSpeedModifier> _movementSpeedModifiers; // all of them count
    float _genericSpeedModifier = 1;
    bool _trySprinting = false;
    bool _canSprint = true;
    float _currentMoveSpeed = 0;
};
