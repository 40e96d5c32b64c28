#pragma once

#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

class RigidBody;
class SoundEventEmitter;

/// Rolls by a set angle about its z axis when it is hit, once.
class RollByAngleOnHit : public Component {
public:
    enum class RotationDirection { Left, Right };

    void OnEnable() override;
    void OnStart() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnPhysicsStep() override;

private:
    friend struct Description<RollByAngleOnHit>;

    bool IsRollDone() const;

    int _angleToRotateBy = 0; // degrees
    float _rollSpeed = 10;    // the force of each physics step
    RotationDirection _rotationDirection = RotationDirection::Left;
    LayerMask _hitLayers;
    Ref<SoundEventEmitter> _soundHit;

    float _endAngle = 0;
    bool _canTurn = false; // rolls now
    bool _isComplete = false;
    Quaternion _endRot = Math::identity;
    Ref<RigidBody> _rb;
};

ENUM_NAMES(RollByAngleOnHit::RotationDirection, {RollByAngleOnHit::RotationDirection::Left, "Left"},
           {RollByAngleOnHit::RotationDirection::Right, "Right"})
