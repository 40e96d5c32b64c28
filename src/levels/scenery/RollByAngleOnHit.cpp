/*
 * Rolls an object once by a set angle after it is hit. A collision from a chosen layer sets
 * _canTurn, physics steps then push the body sideways until IsRollDone, and finally the body is
 * frozen and _isComplete bars further hits.
 */
#include "levels/scenery/RollByAngleOnHit.h"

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
    // Brings back the final rotation when the object is enabled again after its roll.
    if (_isComplete)
        transform().SetRotation(_endRot);
}

void RollByAngleOnHit::OnStart()
{
    float angle = float(_angleToRotateBy);
    // Left adds and Right subtracts: from 90 with an angle of 45 the end is 135 or 45. The result
    // isn't wrapped into 0 to 360.
    _endAngle = transform().euler().z + (_rotationDirection == RotationDirection::Left ? angle : -angle);
    _rb = Get<RigidBody>();
}

void RollByAngleOnHit::OnCollisionEnter(const Collision& collision)
{
    if (_canTurn || _isComplete || !_hitLayers.Has(collision.collider.object().layer()))
        return;
    AudioUtils::PlaySoundInstance(_soundHit);
    _canTurn = true;
}

/// Angles run from 0 to 360, so one just past 0 reads as a large one.
bool RollByAngleOnHit::IsRollDone() const
{
    float angle = transform().euler().z;
    // Rolling right towards 2, a step from 3 may land on 359, which isn't below 2; the first test
    // catches it. Rolling left towards 358 and landing on 1 is the mirrored case.
    if (_rotationDirection == RotationDirection::Right)
        return (_endAngle < 45 && angle > 345) || angle <= _endAngle;
    return (_endAngle > 345 && angle < 45) || angle >= _endAngle;
}

void RollByAngleOnHit::OnPhysicsStep()
{
    if (!_canTurn)
        return;
    if (!IsRollDone()) {
        if (_rb)
            _rb->AddForce((_rotationDirection == RotationDirection::Left ? -Math::right : Math::right) *
                          _rollSpeed);
        return;
    }
    if (_rb) {
        // Motion is cleared and the body made kinematic so that it rests where it stopped.
        _rb->SetVelocity(Math::zero);
        _rb->SetAngularVelocity(Math::zero);
        _rb->SetGravity(false);
        _rb->SetKinematic(true);
    }
    _endRot = transform().rotation();
    _canTurn = false;
    _isComplete = true;
}
