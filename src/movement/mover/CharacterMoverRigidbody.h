#pragma once

#include "movement/mover/CharacterMover.h"

class RigidBody;

/// The mover of who has a body of their own and knows no paths: it heads straight for its goal, or circles it.
class CharacterMoverRigidbody : public CharacterMover {
public:
    Vector3 position() const override;
    Vector3 forward() const override;
    Quaternion rotation() const override;
    void SetPosition(Vector3 position, Quaternion rotation, bool doNullTarget) override;
    void SetRotation(Quaternion rotation) override;
    void SetForward(Vector3 forward) override;
    bool CanMoveToPosition(Vector3 releasePosition, Vector3& actualPosition,
                           float checkDistance) const override;
    void Stop() override;

    void SetPositionOverrider(IPositionOverrider* overrider) override;
    void RemovePositionOverrider(IPositionOverrider* overrider,
                                 std::optional<Vector3> position = {}) override;

    void OnPhysicsStep() override;

protected:
    Vector3 DefaultUpdateMovement(Vector2 input, Vector3 movement) override;

private:
    RigidBody& rb() const;
    void Circle(ICirclingTargetOverrider& overrider);
    void Walk();
    void Show(float speed, Vector3 forward);

    mutable Ref<RigidBody> _rb;
};
