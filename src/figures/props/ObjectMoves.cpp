/*
 * Moves things directly through their transforms. SimpleWobble draws its random differences once
 * in OnStart; each update then sets the height from a sine and adds a little turn.
 * SimpleMoveObjectAnimation puts an actor at a start and tweens it to an end, then shakes the
 * camera, emits particles and reports to the caller, in that order.
 */
#include "core/contracts/Contracts.h"
#include "core/utils/MathUtilsGloam.h"
#include "engine/camera/CameraImpulse.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"

// Things that move without an animator. Nobody asks for these components, so they have no header.

/// Bobs up and down and turns, each a little apart from the others.
struct SimpleWobble : Component {
    void OnStart() override
    {
        _originalPosition = transform().position();
        // The sign is drawn before the spread is added, so the spread lies around the flipped
        // speed: 45 with a spread of 10 becomes 35 to 55, or -55 to -35.
        if (_randomRotationFlip)
            _rotationSpeed *= float(MathUtilsGloam::GetRandomSign());
        _rotationSpeed += Random::Range(-_rotationSpeedRandom, _rotationSpeedRandom);
        if (_useRandomAxis)
            _rotationAxis = {Random::Range(-1, 1), Random::Range(-1, 1), Random::Range(-1, 1)};
        _randomTimeOffset = float(Random::Range(0, 5));
        // A head start about the world's up axis, whatever _rotationAxis is: an offset of 3 at 45
        // degrees a second gives 135 degrees.
        Turn(_randomTimeOffset * _rotationSpeed, Math::up);
    }

    void OnUpdate() override
    {
        Transform& moved = transform();
        // _wobbleSpeed is in radians a second, so 2 makes a full swing in about 3.1 seconds.
        float swing = std::sin((float(Time::now()) + _randomTimeOffset) * _wobbleSpeed);
        if (_rotationAxis != Math::zero)
            moved.SetLocalRotation(moved.localRotation() *
                                   Math::AngleAxis(_rotationSpeed * Time::delta(), _rotationAxis));
        // Computed from the place kept in OnStart and not from the current one, so errors do not
        // add up. A position set by others is overwritten at the next update.
        moved.SetPosition(_originalPosition + Math::up * _wobbleDistance * swing);
    }

    void Turn(float angle, Vector3 axis)
    {
        transform().SetRotation(Math::AngleAxis(angle, axis) * transform().rotation());
    }

    float _wobbleSpeed = 2;
    float _wobbleDistance = 0.5f;
    float _rotationSpeed = 45; // degrees a second
    float _rotationSpeedRandom = 0;
    Vector3 _rotationAxis{0, 1, 0};
    bool _useRandomAxis = false;
    bool _randomRotationFlip = true;

    Vector3 _originalPosition{0};
    float _randomTimeOffset = 0;
};

COMPONENT(SimpleWobble)
    .field("wobbleSpeed", &SimpleWobble::_wobbleSpeed)
    .field("wobbleDistance", &SimpleWobble::_wobbleDistance)
    .field("rotationSpeed", &SimpleWobble::_rotationSpeed)
    .field("rotationSpeedRandom", &SimpleWobble::_rotationSpeedRandom)
    .field("rotationAxis", &SimpleWobble::_rotationAxis)
    .field("useRandomAxis", &SimpleWobble::_useRandomAxis)
    .field("randomRotationFlip", &SimpleWobble::_randomRotationFlip);

/// Moves whatever it is given from one place to another.
struct SimpleMoveObjectAnimation : Component, IObjectAnimation {
    void Trigger(Transform& actor, std::function<void()> onComplete) override
    {
        // Without both places there is nothing to move, but the caller still gets its answer, at
        // once.
        if (!_startPosition || !_endPosition)
            return onComplete();
        actor.SetPosition(_startPosition->transform().position());
        // The callback keeps its own copy of onComplete, since the parameter is gone once Trigger
        // returns.
        Tween::Move(actor, _endPosition->transform().position(), _animationTime)
            .SetEase(_easeMode)
            .OnComplete(this, [this, onComplete] {
                if (_shake)
                    _shake->Generate();
                if (_particles)
                    _particles->Emit(10);
                onComplete();
            });
    }

    Ref<SceneObject> _startPosition;
    Ref<SceneObject> _endPosition;
    float _animationTime = 1; // seconds
    Ease _easeMode = Ease::OutQuad;
    Ref<ParticleSystem> _particles;
    Ref<CameraImpulse> _shake;
};

COMPONENT(SimpleMoveObjectAnimation)
    .needs("startPosition", &SimpleMoveObjectAnimation::_startPosition)
    .needs("endPosition", &SimpleMoveObjectAnimation::_endPosition)
    .field("animationTime", &SimpleMoveObjectAnimation::_animationTime)
    .field("easeMode", &SimpleMoveObjectAnimation::_easeMode)
    .field("particles", &SimpleMoveObjectAnimation::_particles)
    .field("shake", &SimpleMoveObjectAnimation::_shake);
