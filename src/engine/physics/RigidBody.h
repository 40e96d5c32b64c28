#pragma once

#include "engine/object/Component.h"

#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"

#include <optional>

struct FallingBody;

/// Makes one body of all colliders on its object and below. Unless it is kinematic it falls, is pushed and
/// tumbles; a kinematic one goes where it is moved and pushes others.
class RigidBody : public Component {
public:
    enum class Freeze {
        None = 0,
        PositionX = 1,
        PositionY = 2,
        PositionZ = 4,
        RotationX = 8,
        RotationY = 16,
        RotationZ = 32
    };
    friend constexpr Freeze operator|(Freeze a, Freeze b) { return Freeze(int(a) | int(b)); }

    /// How what falls speeds up each second.
    static constexpr Vector3 gravity{0, -9.81f, 0};

    float mass() const { return _mass; }
    void SetMass(float mass);
    bool isKinematic() const { return _isKinematic; }
    void SetKinematic(bool isKinematic);
    bool usesGravity() const { return _usesGravity; }
    void SetGravity(bool usesGravity);
    /// The world's axes that it neither moves along nor turns about, any of them together.
    Freeze frozen() const { return _frozen; }
    void SetFrozen(Freeze frozen);

    Vector3 velocity() const { return _velocity; }
    void SetVelocity(Vector3 velocity);
    /// Radians a second about each of the world's axes.
    void SetAngularVelocity(Vector3 velocity);

    /// For the next physics step only; call it in each to go on pushing.
    void AddForce(Vector3 force);

    Vector3 position() const;
    Quaternion rotation() const;
    /// Go there in the next physics step, pushing what is in the way.
    void MovePosition(Vector3 position) { _nextPosition = position; }
    void MoveRotation(Quaternion rotation) { _nextRotation = rotation; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<RigidBody>;
    friend class PhysicsWorld;
    friend class FallingBodies;

    float _mass = 1;
    bool _isKinematic = false;
    bool _usesGravity = true;
    Freeze _frozen = Freeze::None;

    Vector3 _velocity{0}, _angularVelocity{0};
    Vector3 _force{0};
    std::optional<Vector3> _nextPosition;
    std::optional<Quaternion> _nextRotation;
    bool _isWoken = false;
    FallingBody* _falling = nullptr; // while enabled and not kinematic
};

ENUM_NAMES(RigidBody::Freeze, {RigidBody::Freeze::None, "None"}, {RigidBody::Freeze::PositionX, "PositionX"},
           {RigidBody::Freeze::PositionY, "PositionY"}, {RigidBody::Freeze::PositionZ, "PositionZ"},
           {RigidBody::Freeze::RotationX, "RotationX"}, {RigidBody::Freeze::RotationY, "RotationY"},
           {RigidBody::Freeze::RotationZ, "RotationZ"})
