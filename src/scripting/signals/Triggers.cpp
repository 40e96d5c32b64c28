#include "engine/animation/AnimationNames.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/run/Time.h"
#include "scripting/signals/PulseElements.h"
#include "scripting/signals/TriggerList.h"
#include "scripting/signals/ValueElements.h"

// What makes signals out of things that happen in the world. Code knows them by their contracts only.

// ---- Time ----

/// Goes off and on, each state for its own time.
struct TimedTrigger : ToggleTwoStateTrigger {
    /// Any value but a live change begins the round anew.
    void SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback) override
    {
        ToggleTwoStateTrigger::SetValue(value, isAnimating, registerChange, triggerCallback);
        if (isAnimating)
            return;
        _index = 0;
        _timer = 0;
    }

    void OnUpdate() override
    {
        if (_intervals.empty() || (_timer += Time::delta()) < _intervals[_index])
            return;
        _timer -= _intervals[_index];
        _index = (_index + 1) % _intervals.size();
        Toggle(true, true, true);
    }

    std::vector<float> _intervals{2, 1, 2, 4}; // seconds
    size_t _index = 0;
    float _timer = 0;
};

COMPONENT(TimedTrigger).base<BaseTrigger>().field("intervals", &TimedTrigger::_intervals);

/// Takes one value after another, each for its own time, over and over.
struct SequenceTrigger : ToggleTwoStateTrigger {
    struct SequenceElement {
        float time = 0; // seconds
        float value = 0;
    };

    float StartValue() override
    {
        return _sequence.empty() ? ToggleTwoStateTrigger::StartValue() : _sequence[_sequenceIndex].value;
    }

    void OnUpdate() override
    {
        if (_sequence.empty() || (_sequenceStepTime += Time::delta()) < _sequence[_sequenceIndex].time)
            return;
        _sequenceStepTime -= _sequence[_sequenceIndex].time;
        _sequenceIndex = (_sequenceIndex + 1) % _sequence.size();
        Change(_sequence[_sequenceIndex].value);
    }

    std::vector<SequenceElement> _sequence;
    float _sequenceStepTime = 0;
    size_t _sequenceIndex = 0;
};

RECORD(SequenceTrigger::SequenceElement)
    .field("time", &SequenceTrigger::SequenceElement::time)
    .field("value", &SequenceTrigger::SequenceElement::value);
COMPONENT(SequenceTrigger).base<BaseTrigger>().field("sequence", &SequenceTrigger::_sequence);

/// A pulse again and again; at most one in each frame.
struct PulseTrigger : SimpleTrigger {
    void OnUpdate() override
    {
        if ((_t += Time::delta()) < _pulseDelay)
            return;
        _t -= _pulseDelay;
        Trigger();
    }

    float _pulseDelay = 0.2f; // seconds
    float _t = 0;
};

COMPONENT(PulseTrigger).field("pulseDelay", &PulseTrigger::_pulseDelay);

// ---- Who is there ----

/// On while enough objects are in a volume.
struct ProximityToggleTrigger : ToggleTwoStateTrigger {
    void OnStart() override
    {
        _triggerList->OnTriggeredObjectsChanged.Add(
            this, [this](int count) { Change(count < _activationCount ? 0 : 1); });
    }

    Ref<TriggerList> _triggerList;
    int _activationCount = 1;
};

COMPONENT(ProximityToggleTrigger)
    .base<BaseTrigger>()
    .needs("triggerList", &ProximityToggleTrigger::_triggerList)
    .field("activationCount", &ProximityToggleTrigger::_activationCount);

/// A pulse for each object that comes into a volume.
struct ProximityTrigger : SimpleTrigger {
    void OnStart() override
    {
        _triggerList->OnTriggeredObjectsAdded.Add(this, [this](int) { Trigger(); });
    }

    Ref<TriggerList> _triggerList;
};

COMPONENT(ProximityTrigger).needs("triggerList", &ProximityTrigger::_triggerList);

/// How far those in a volume are from one point to another, 0 to 1.
struct AreaProgressTrigger : SliderTrigger {
    void OnUpdate() override
    {
        if (!_triggerList || !_triggerList->triggeredObjects() || !_startPos || !_endPos)
            return;
        Vector3 start = _startPos->transform().position();
        Vector3 way = _endPos->transform().position() - start;
        float length = glm::dot(way, way);
        float gone = glm::dot(way, _triggerList->AveragePosition() - start);
        Change(length > 0 ? std::clamp(gone / length, 0.0f, 1.0f) : 0);
    }

    Ref<TriggerList> _triggerList;
    Ref<SceneObject> _startPos;
    Ref<SceneObject> _endPos;
};

COMPONENT(AreaProgressTrigger)
    .base<BaseTrigger>()
    .needs("triggerList", &AreaProgressTrigger::_triggerList)
    .needs("startPos", &AreaProgressTrigger::_startPos)
    .needs("endPos", &AreaProgressTrigger::_endPos);

// ---- Blows ----

/// A pulse when something bumps into its object.
struct CollisionTrigger : SimpleTrigger {
    void OnCollisionEnter(const Collision& collision) override
    {
        if (_triggerLayers.Has(collision.collider.object().layer()))
            Trigger();
    }

    LayerMask _triggerLayers;
};

COMPONENT(CollisionTrigger).field("triggerLayers", &CollisionTrigger::_triggerLayers);

/// The same, when it is fast enough.
struct ImpactCollisionTrigger : SimpleTrigger {
    void OnCollisionEnter(const Collision& collision) override
    {
        if (!_triggerLayers.Has(collision.collider.object().layer()))
            return;
        _sqrCollisionVelocity = glm::dot(collision.velocity, collision.velocity);
        if (_sqrCollisionVelocity >= _minSqrForceToTrigger)
            Trigger();
    }

    LayerMask _triggerLayers;
    float _minSqrForceToTrigger = 1; // the square of metres a second
    float _sqrCollisionVelocity = 0;
};

COMPONENT(ImpactCollisionTrigger)
    .field("triggerLayers", &ImpactCollisionTrigger::_triggerLayers)
    .field("minSqrForceToTrigger", &ImpactCollisionTrigger::_minSqrForceToTrigger);

/// A pulse when particles hit something; it stands at either.
struct ParticleHitTrigger : SimpleTrigger {
    void OnParticleHit(SceneObject& other) override
    {
        if (!_triggerLayers.Has(other.layer()))
            return;
        _lastHit = &other;
        Trigger();
    }

    LayerMask _triggerLayers;
    Ref<SceneObject> _lastHit;
};

COMPONENT(ParticleHitTrigger).field("triggerLayers", &ParticleHitTrigger::_triggerLayers);

// ---- Animations ----

/// What a clip says at a moment: {"time": 0.5, "call": "TriggerEvent", "with": "OPEN"}, or with a number
/// {"stringParameter": "OPEN", "floatParameter": 0.5}.
struct AnimationEvent {
    std::string stringParameter;
    float floatParameter = 0;
};

RECORD(AnimationEvent)
    .field("stringParameter", &AnimationEvent::stringParameter)
    .alone()
    .field("floatParameter", &AnimationEvent::floatParameter);

/// A pulse at a moment of the animation beside it.
struct AnimationEventTrigger : SimpleTrigger {
    void TriggerEvent(const AnimationEvent& event)
    {
        if (event.stringParameter != _eventString)
            return;
        if (std::exchange(_lastFrame, Time::frame()) != Time::frame() || !_limitToOncePerFrame)
            Trigger();
    }

    AnimationMark _eventString;
    bool _limitToOncePerFrame = true;
    int64_t _lastFrame = -1;
};

COMPONENT(AnimationEventTrigger)
    .field("eventString", &AnimationEventTrigger::_eventString)
    .field("limitToOncePerFrame", &AnimationEventTrigger::_limitToOncePerFrame)
    .call("TriggerEvent", &AnimationEventTrigger::TriggerEvent);

/// Takes its value from the animation beside it.
struct AnimationEventValueTrigger : SliderTrigger {
    void TriggerEvent(const AnimationEvent& event)
    {
        if (event.stringParameter == _eventString)
            Change(event.floatParameter);
    }

    AnimationMark _eventString;
};

COMPONENT(AnimationEventValueTrigger)
    .base<BaseTrigger>()
    .field("eventString", &AnimationEventValueTrigger::_eventString)
    .call("TriggerEvent", &AnimationEventValueTrigger::TriggerEvent);

/// A pulse when the signal of a timeline says so.
struct SequencerTrigger : SimpleTrigger {
    void TriggerFromSequencer() { Trigger(); }
};

COMPONENT(SequencerTrigger).call("TriggerFromSequencer", &SequencerTrigger::TriggerFromSequencer);

// ---- Others ----

/// A pulse in the frame after somebody asked for it.
struct SimpleDebugTrigger : SimpleTrigger {
    void DebugTrigger() { _shuldTrigger = true; }

    void OnUpdate() override
    {
        if (std::exchange(_shuldTrigger, false))
            Trigger();
    }

    bool _shuldTrigger = false;
};

COMPONENT(SimpleDebugTrigger).call("DebugTrigger", &SimpleDebugTrigger::DebugTrigger);

/// A speed: that of the first of its triggers that is on, else its own; 0 while its controller is off.
struct TweenPathSpeedController : Component, IValueTrigger {
    struct SpeedTrigger {
        IValueTriggerField trigger;
        float speed = 0;
    };

    TweenPathSpeedController() { _movementController.ApplyStartValue(1); } // without a controller it moves

    float value() override { return GetSpeed(); }
    ValueEvent& onValueChanged() override { return _onValueChanged; }

    void ApplyStartValue() override { _value = GetSpeed(); }

    void OnCreate() override
    {
        ApplyStartValue();
        _movementController.Init(this, &TweenPathSpeedController::UpdateSpeed);
        for (const SpeedTrigger& each : _speedTriggers)
            each.trigger.Init(this, &TweenPathSpeedController::UpdateSpeed);
    }

    void UpdateSpeed(IValueTrigger&, float, bool isAnimating, bool registerChange)
    {
        float speed = GetSpeed();
        if (std::exchange(_value, speed) != speed)
            _onValueChanged(*this, speed, isAnimating, registerChange);
    }

    float GetSpeed() const
    {
        if (!_movementController.boolValue())
            return 0;
        for (const SpeedTrigger& each : _speedTriggers)
            if (each.trigger.boolValue())
                return each.speed;
        return _baseSpeed;
    }

    IValueTriggerField _movementController;
    float _baseSpeed = 1;
    std::vector<SpeedTrigger> _speedTriggers;
    float _value = 0; // last told
    ValueEvent _onValueChanged;
};

RECORD(TweenPathSpeedController::SpeedTrigger)
    .field("trigger", &TweenPathSpeedController::SpeedTrigger::trigger)
    .field("speed", &TweenPathSpeedController::SpeedTrigger::speed);
COMPONENT(TweenPathSpeedController)
    .field("movementController", &TweenPathSpeedController::_movementController)
    .field("baseSpeed", &TweenPathSpeedController::_baseSpeed)
    .field("speedTriggers", &TweenPathSpeedController::_speedTriggers);
