#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/object/Transform.h"
#include "levels/GameManager.h"

// Sounds of objects that something else moves. Code never asks for these components, so they have no header. Every
// sound may be left out.

/// One loop while its object stands, another while it moves. A change counts when it has lasted for some frames, and
/// waits until the last loop has faded out.
struct MovementSoundController : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        _lastPosition = transform().position();
        _started = true;
        co_return;
    }

    void OnUpdate() override
    {
        if (!_started)
            return;
        Vector3 position = transform().position();
        Vector3 way = position - _lastPosition;
        bool movingNow = glm::dot(way, way) >= 1e-10f;
        bool hasDirections = glm::dot(_movementDettectionAxis, _movementDettectionAxis) >= 1e-10f;
        bool newDirection =
            hasDirections && movingNow ? glm::dot(way, _movementDettectionAxis) >= 0 : _direction;

        if (_stabilityFrames <= 0) {
            _lastPosition = position;
            _moving = movingNow;
            _currentEmitter = SoundOf(!movingNow);
            AudioUtils::StopSound(_currentEmitter);
            _didStopSound = true;
        }
        if (_didStopSound && !(_currentEmitter && _currentEmitter->IsHeard())) {
            _direction = newDirection;
            Play(_moving); // a halt of one frame changes nothing
        }
        if (_moving && newDirection != _direction) {
            AudioUtils::StopSound(SoundOf(true));
            _direction = newDirection;
            Play(true);
        }
        if (_moving == movingNow) {
            _lastPosition = position;
            _stabilityFrames = 5;
        } else
            --_stabilityFrames; // a slow start is measured from where it rested
    }

    void OnDisable() override
    {
        AudioUtils::StopSound(_idleSound);
        AudioUtils::StopSound(SoundOf(true));
        _didStopSound = true;
    }

    SoundEventEmitter* SoundOf(bool moving) const
    {
        return !moving ? _idleSound : _direction ? _movingSound : _movingNegativeSound;
    }

    void Play(bool moving)
    {
        if (_stopIdleSound)
            AudioUtils::StopSound(_idleSound);
        AudioUtils::StartSound(SoundOf(moving));
        _didStopSound = false;
    }

    Ref<SoundEventEmitter> _idleSound;
    bool _stopIdleSound = true;                   // when it moves
    Vector3 _movementDettectionAxis = Math::zero; // against it, the negative sound is heard; zero: never
    Ref<SoundEventEmitter> _movingSound;
    Ref<SoundEventEmitter> _movingNegativeSound;

    bool _started = false;
    int _stabilityFrames = 0; // left until a change counts
    Vector3 _lastPosition = Math::zero;
    bool _moving = false;
    bool _direction = true;     // along the axis
    bool _didStopSound = false; // the next loop waits for the end of this one:
    Ref<SoundEventEmitter> _currentEmitter;
};

COMPONENT(MovementSoundController)
    .field("idleSound", &MovementSoundController::_idleSound)
    .field("stopIdleSound", &MovementSoundController::_stopIdleSound)
    .field("movementDettectionAxis", &MovementSoundController::_movementDettectionAxis)
    .field("movingSound", &MovementSoundController::_movingSound)
    .field("movingNegativeSound", &MovementSoundController::_movingNegativeSound);

/// Its object is heard when it has fallen and lies still.
struct VerticalMovementSoundController : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        _lastHeight = transform().position().y;
        _started = true;
        co_return;
    }

    void OnUpdate() override
    {
        if (!_started || GameManager::ShuldBePaused())
            return;
        float height = transform().position().y;
        if (!_falling) {
            _falling = _lastHeight - height >= _minFallingDistance;
            _lastHeight = std::max(_lastHeight, height);
            return;
        }
        if (height == _lastHeight) {
            _falling = false;
            AudioUtils::PlaySound(_fallingStoppedSound);
        }
        _lastHeight = height;
    }

    Ref<SoundEventEmitter> _fallingStoppedSound;
    float _minFallingDistance = 0.3f;

    bool _started = false;
    bool _falling = false;
    float _lastHeight = 0; // the highest place while it doesn't fall
};

COMPONENT(VerticalMovementSoundController)
    .field("fallingStoppedSound", &VerticalMovementSoundController::_fallingStoppedSound)
    .field("minFallingDistance", &VerticalMovementSoundController::_minFallingDistance);
