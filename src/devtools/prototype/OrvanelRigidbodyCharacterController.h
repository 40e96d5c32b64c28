#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/object/SceneObject.h"

class RigidBody;
struct ActionEvent;

// An early way to move the hero, kept to try things out: a rigid body that does several things at once. Each of them
// says in every physics step how it changes the body's velocity, and none knows of the others.

class BaseAction : public Component {
public:
    virtual void Initialise(RigidBody& rigidbody);
    /// By how much the velocity changes in this step.
    virtual Vector3 CalculateVelocity(float deltaTime);

protected:
    RigidBody& rigidbody() const { return *_rigidbody; }

private:
    Ref<RigidBody> _rigidbody;
    Vector3 _prevPosition{0};
};

/// Falling is faster than rising.
class Gravity : public BaseAction {
public:
    Vector3 CalculateVelocity(float deltaTime) override;

private:
    friend struct Description<Gravity>;
    float _gravityMultiplier = 2.5f;
};

/// Goes up without gravity for as long as the button counts as held.
class Jump : public BaseAction {
public:
    void OnEnable() override;
    void OnJump(const ActionEvent& event);
    Vector3 CalculateVelocity(float deltaTime) override;

private:
    friend struct Description<Jump>;
    float _jumpHeightMin = 1;
    float _jumpPressDurationMax = 0.5f; // seconds

    bool _isJumping = false;
    bool _isTriggeringInitialJump = false;
    double _jumpStartTime = 0;
};

/// Runs where a stick, a mouse or a finger points, and brakes to turn around.
class Move : public BaseAction {
public:
    void OnEnable() override;
    void OnUpdate() override;
    void OnMove(const ActionEvent& event);
    /// A place on the screen stands for the direction from its middle.
    void SetScreenPosition(float x, float y);
    Vector3 CalculateVelocity(float deltaTime) override;

    float DecreaseSpeed(float speed, float deltaTime) const;
    /// When a rising curve reaches a value; the nearer end where it never does.
    static float GetTime(const Curve& curve, float value, float startTime, float endTime, float precision);

private:
    friend struct Description<Move>;
    float _speedMax = 5;
    float _acceleration = 20;
    Curve _decelerationCurve = Curve::Line(0, 0, 1, 1); // share of the full speed, run backwards
    float _decelerationDuration = 0.6f;                 // seconds for all of it
    float _rotationMin = 5;                             // degrees; below, it goes straight where it is told
    float _rotationMax = 15;                            // in one step
    float _rotationNoTurn = 140;                        // beyond, it brakes instead

    Vector2 _input{0};
    Vector3 _targetVector{0};
};

class OrvanelRigidbodyCharacterController : public Component {
public:
    void OnCreate() override;
    void OnPhysicsStep() override;

private:
    friend struct Description<OrvanelRigidbodyCharacterController>;
    std::vector<Ref<BaseAction>> _actions;
};
