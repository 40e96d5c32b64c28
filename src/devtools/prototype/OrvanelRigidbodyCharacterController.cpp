#include "devtools/prototype/OrvanelRigidbodyCharacterController.h"

#include "engine/input/Input.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/physics/RigidBody.h"
#include "engine/run/Time.h"
#include "engine/window/Screen.h"

#include <algorithm>
#include <cmath>

COMPONENT(BaseAction);
COMPONENT(Gravity).base<BaseAction>().field("gravityMultiplier", &Gravity::_gravityMultiplier);
COMPONENT(Jump)
    .base<BaseAction>()
    .field("jumpHeightMin", &Jump::_jumpHeightMin)
    .field("jumpPressDurationMax", &Jump::_jumpPressDurationMax);
COMPONENT(Move)
    .base<BaseAction>()
    .field("speedMax", &Move::_speedMax)
    .field("acceleration", &Move::_acceleration)
    .field("decelerationCurve", &Move::_decelerationCurve)
    .field("decelerationDuration", &Move::_decelerationDuration)
    .field("rotationMin", &Move::_rotationMin)
    .field("rotationMax", &Move::_rotationMax)
    .field("rotationNoTurn", &Move::_rotationNoTurn);
COMPONENT(OrvanelRigidbodyCharacterController)
    .field("actions", &OrvanelRigidbodyCharacterController::_actions);

void OrvanelRigidbodyCharacterController::OnCreate()
{
    std::erase_if(_actions, [](const Ref<BaseAction>& each) { return !each; });
    auto* body = Get<RigidBody>();
    if (!body)
        _actions.clear();
    for (const Ref<BaseAction>& each : _actions)
        each->Initialise(*body);
}

void OrvanelRigidbodyCharacterController::OnPhysicsStep()
{
    Vector3 change{0};
    for (const Ref<BaseAction>& each : _actions)
        if (each && each->isActiveAndEnabled())
            change += each->CalculateVelocity(Time::physicsStep);
    if (auto* body = Get<RigidBody>())
        body->SetVelocity(body->velocity() + change);
}

// ---- What it does ----

void BaseAction::Initialise(RigidBody& rigidbody)
{
    _rigidbody = &rigidbody;
    _prevPosition = rigidbody.position();
}

Vector3 BaseAction::CalculateVelocity(float)
{
    _prevPosition = _rigidbody->position();
    return Math::zero;
}

Vector3 Gravity::CalculateVelocity(float deltaTime)
{
    BaseAction::CalculateVelocity(deltaTime);
    bool isFalling = rigidbody().velocity().y < 0;
    return RigidBody::gravity * (isFalling ? _gravityMultiplier : 1) * deltaTime;
}

void Jump::OnEnable()
{
    Input::onAction().Add(this, &Jump::OnJump);
}

void Jump::OnJump(const ActionEvent& event)
{
    if (event.action.name() != "Jump" || event.phase != InputPhase::Performed)
        return;
    _isJumping = event.action.isPressed();
    if (!_isJumping)
        return;
    _isTriggeringInitialJump = true;
    _jumpStartTime = Time::now();
}

Vector3 Jump::CalculateVelocity(float deltaTime)
{
    if (!_isJumping)
        return Math::zero;
    BaseAction::CalculateVelocity(deltaTime);
    float g = RigidBody::gravity.y;
    if (std::exchange(_isTriggeringInitialJump, false)) {
        rigidbody().SetVelocity(Math::Flat(rigidbody().velocity()));
        return {0, std::sqrt(_jumpHeightMin * -2 * g) - g * deltaTime / 2, 0};
    }
    _isJumping = Time::now() - _jumpStartTime <= _jumpPressDurationMax;
    return {0, _isJumping ? -g * deltaTime : 0, 0};
}

// ---- Running ----

void Move::OnEnable()
{
    Input::onAction().Add(this, &Move::OnMove);
}

void Move::OnMove(const ActionEvent& event)
{
    if (event.action.name() == "Movement" && event.phase != InputPhase::Started)
        _input = event.action.Read();
}

void Move::OnUpdate()
{
    _input = Vector2(0);
    InputDevice* pointer = InputDevices::Current("Touchscreen");
    const char* press = "press";
    if (!pointer) {
        pointer = InputDevices::Current("Mouse");
        press = "leftButton";
    }
    if (!pointer || !pointer->Find(press)->isPressed())
        return;
    Vector2 place = pointer->Find("position")->value();
    SetScreenPosition(place.x, place.y);
}

void Move::SetScreenPosition(float x, float y)
{
    Vector2 half = Vector2(Screen::size()) / 2.f;
    _input = Math::Normalize((Vector2(x, y) - half) / half);
}

Vector3 Move::CalculateVelocity(float deltaTime)
{
    BaseAction::CalculateVelocity(deltaTime);
    Vector3 velocity = Math::Flat(rigidbody().velocity());
    float speed = glm::length(velocity);
    Vector3 wanted{_input.x, 0, _input.y};
    if (wanted == Math::zero)
        return Math::Normalize(velocity) * DecreaseSpeed(speed, deltaTime) - velocity;

    float angle = speed * glm::length(wanted) < 1e-15f ? 0 : Math::SignedAngle(velocity, wanted, Math::up);
    if (speed < 0.5f || std::abs(angle) < _rotationMin) {
        float faster = speed + speed * deltaTime + _acceleration * deltaTime / 2;
        return wanted * std::min(faster, _speedMax) - velocity;
    }
    if (std::abs(angle) > _rotationMax)
        speed = DecreaseSpeed(speed, deltaTime);
    if (std::abs(angle) > _rotationNoTurn)
        return Math::Normalize(velocity) * speed - velocity;
    _targetVector = Math::AngleAxis(std::clamp(angle, -_rotationMax, _rotationMax), Math::up) * velocity;
    return Math::Normalize(_targetVector) * speed - velocity;
}

float Move::DecreaseSpeed(float speed, float deltaTime) const
{
    float time = GetTime(_decelerationCurve, speed / _speedMax, 0, 1, 0.0001f);
    return std::max(_decelerationCurve.At(time - deltaTime / _decelerationDuration) * _speedMax, 0.f);
}

float Move::GetTime(const Curve& curve, float value, float startTime, float endTime, float precision)
{
    float middle = (startTime + endTime) / 2;
    for (int halvings = 0; halvings < 24 && std::abs(curve.At(middle) - value) > precision; ++halvings) {
        (curve.At(middle) > value ? endTime : startTime) = middle;
        middle = (startTime + endTime) / 2;
    }
    return middle;
}
