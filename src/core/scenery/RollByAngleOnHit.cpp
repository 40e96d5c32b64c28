#include "core/scenery/RollByAngleOnHit.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/RigidBody.h"

COMPONENT(RollByAngleOnHit)
    .field("angleToRotateBy", &RollByAngleOnHit::_angleToRotateBy)
    .field("rollSpeed", &RollByAngleOnHit::_rollSpeed)
    .field("rotationDirection", &RollByAngleOnHit::_rotationDirection)
    .field("hitLayers", &RollByAngleOnHit::_hitLayers)
    .field("soundHit", &RollByAngleOnHit::_soundHit);

void RollByAngleOnHit::OnEnable()
{
    if (_isComplete)
        transform().SetRotation(_endRot);
}

void RollByAngleOnHit::OnStart()
{
    _angleLeft = float(_angleToRotateBy);
    _lastAngle = transform().euler().z;
    _rb = Get<RigidBody>();
}

void RollByAngleOnHit::OnCollisionEnter(const Collision& collision)
{
    if (_canTurn || _isComplete || !_hitLayers.Has(collision.collider.object().layer()))
        return;
    AudioUtils::PlaySoundInstance(_soundHit);
    _canTurn = true;
}

/// Counts each step's turn, since the angle itself starts again at 360.
void RollByAngleOnHit::MeasureTurn()
{
    float angle = transform().euler().z;
    float turned = Math::DeltaAngle(std::exchange(_lastAngle, angle), angle);
    _angleLeft -= _rotationDirection == RotationDirection::Left ? turned : -turned;
}

void RollByAngleOnHit::OnPhysicsStep()
{
    if (!_canTurn)
        return;
    MeasureTurn();
    if (_angleLeft > 0) {
        if (_rb)
            _rb->AddForce((_rotationDirection == RotationDirection::Left ? -Math::right : Math::right) *
                          _rollSpeed);
        return;
    }
    if (_rb) {
        _rb->SetVelocity(Math::zero);
        _rb->SetAngularVelocity(Math::zero);
        _rb->SetGravity(false);
        _rb->SetKinematic(true);
    }
    _endRot = transform().rotation();
    _canTurn = false;
    _isComplete = true;
}
