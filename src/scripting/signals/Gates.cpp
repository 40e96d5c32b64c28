#include "engine/object/Describe.h"
#include "scripting/signals/PulseElements.h"
#include "scripting/signals/ValueElements.h"

#include <cmath>

// What stands between sources and receivers. Code knows them by their contracts only.

// ---- Gates: a value out of others ----

/// Reckons its value anew whenever it is read, so all that hear of a change see the same; and tells of it when the
/// result has become another.
struct LogicGate : Component, IValueTrigger {
    float value() override
    {
        if (_isResolving) // it is its own source, and goes by what it last said
            return _value;
        _isResolving = true;
        float result = Resolve();
        _isResolving = false;
        return result;
    }
    ValueEvent& onValueChanged() override { return _onValueChanged; }

    void ApplyStartValue() override
    {
        if (!std::exchange(_isStartValueSet, true))
            _value = value();
    }

    void OnStart() override
    {
        ApplyStartValue();
        _onValueChanged(*this, _value, false, false);
    }

    void OnValueChanged(IValueTrigger&, float, bool isAnimating, bool registerChange)
    {
        bool isFirst = !std::exchange(_isStartValueSet, true); // nobody was told of any value yet
        float result = value();
        if (std::exchange(_value, result) != result || isFirst)
            _onValueChanged(*this, result, isAnimating, registerChange);
    }

    virtual float Resolve() = 0;

    float _value = 0; // last told
    bool _isStartValueSet = false;
    bool _isResolving = false;
    ValueEvent _onValueChanged;
};

struct MultiInputLogicGate : LogicGate {
    void OnCreate() override
    {
        for (const IValueTriggerField& each : _triggers)
            each.Init(this, &MultiInputLogicGate::OnValueChanged);
    }

    std::vector<IValueTriggerField> _triggers;
};

COMPONENT(MultiInputLogicGate).field("triggers", &MultiInputLogicGate::_triggers);

/// Takes in one input after another, beginning with a number.
template <int begin, float (*add)(float, float)>
struct GateOf : MultiInputLogicGate {
    float Resolve() override
    {
        float result = begin;
        for (const IValueTriggerField& each : _triggers)
            result = add(result, each.value());
        return result;
    }
};

static float Least(float a, float b)
{
    return std::min(a, b);
}
static float Greatest(float a, float b)
{
    return std::max(a, b);
}
static float Product(float a, float b)
{
    return a * b;
}
static float Sum(float a, float b)
{
    return a + b;
}

using AndGate = GateOf<1, Least>;
using OrGate = GateOf<0, Greatest>;
using MultiplyGate = GateOf<1, Product>;
struct XorGate : GateOf<0, Sum> {
    float Resolve() override { return std::fmod(GateOf::Resolve(), 2.0f); }
};

COMPONENT(AndGate).base<MultiInputLogicGate>();
COMPONENT(OrGate).base<MultiInputLogicGate>();
COMPONENT(MultiplyGate).base<MultiInputLogicGate>();
COMPONENT(XorGate).base<MultiInputLogicGate>();

struct SingleInputLogicGate : LogicGate {
    void OnCreate() override { _trigger.Init(this, &SingleInputLogicGate::OnValueChanged); }

    IValueTriggerField _trigger;
};

COMPONENT(SingleInputLogicGate).field("trigger", &SingleInputLogicGate::_trigger);

struct NotGate : SingleInputLogicGate {
    float Resolve() override { return 1 - _trigger.value(); }
};

COMPONENT(NotGate).base<SingleInputLogicGate>();

/// Stretches one span of values to another, also beyond its ends.
struct ValueMapper : SingleInputLogicGate {
    float Resolve() override { return Map(_trigger.value()); }
    float Map(float value) const { return Map(value, minInput, maxInput, minOutput, maxOutput); }
    static float Map(float value, float fromSource, float toSource, float fromTarget, float toTarget)
    {
        return (value - fromSource) / (toSource - fromSource) * (toTarget - fromTarget) + fromTarget;
    }

    void Check(FieldReader& reader) const
    {
        if (minInput == maxInput)
            reader.Problem("needs a minInput and a maxInput that differ");
    }

    float minInput = 0, maxInput = 1;
    float minOutput = 0, maxOutput = 1;
};

COMPONENT(ValueMapper)
    .base<SingleInputLogicGate>()
    .field("minInput", &ValueMapper::minInput)
    .field("maxInput", &ValueMapper::maxInput)
    .field("minOutput", &ValueMapper::minOutput)
    .field("maxOutput", &ValueMapper::maxOutput)
    .check(&ValueMapper::Check);

/// On from some value upwards.
struct ValueTrigger : SingleInputLogicGate {
    float Resolve() override { return _trigger.value() >= _triggerValue ? 1 : 0; }

    float _triggerValue = 0;
};

COMPONENT(ValueTrigger).base<SingleInputLogicGate>().field("triggerValue", &ValueTrigger::_triggerValue);

// ---- Pulses that become a value ----

/// One pulse sets it, another resets it; the latest counts. Designers' events can do both, too.
struct SRLatch : ToggleTwoStateTrigger {
    void OnCreate() override
    {
        ToggleTwoStateTrigger::OnCreate();
        _setTrigger.Init(this, [this](ITriggerBase&) { SetOn(); });
        _resetTrigger.Init(this, [this](ITriggerBase&) { SetOff(); });
    }

    void SetOn() { Change(1); }
    void SetOff() { Change(0); }

    ITriggerField _setTrigger;
    ITriggerField _resetTrigger;
};

COMPONENT(SRLatch)
    .base<BaseTrigger>()
    .field("setTrigger", &SRLatch::_setTrigger)
    .field("resetTrigger", &SRLatch::_resetTrigger)
    .call("SetOn", &SRLatch::SetOn)
    .call("SetOff", &SRLatch::SetOff);

/// Each pulse turns it over.
struct ToggleGate : ToggleTwoStateTrigger {
    void OnCreate() override
    {
        ToggleTwoStateTrigger::OnCreate();
        _trigger.Init(this, [this](ITriggerBase&) { Toggle(true, true, true); });
    }

    ITriggerField _trigger;
};

COMPONENT(ToggleGate).base<BaseTrigger>().field("trigger", &ToggleGate::_trigger);

// ---- What passes signals on ----

/// A name of its own for a value, or its opposite.
struct Relay : BaseReceiver {
    Relay() : BaseReceiver(InteractableTypes::None) {}
    using BaseReceiver::_stateType;
};

COMPONENT(Relay).base<BaseReceiver>().field("interactionType", &Relay::_stateType);

/// Passes a value on as if its listeners were listening to the source.
struct SimpleValueRelay : SimpleBaseValueReceiver, IValueTrigger {
    float value() override { return _trigger.value(); }
    ValueEvent& onValueChanged() override { return _onValueChanged; }
    void ApplyStartValue() override { _trigger.ApplyStartValue(); }

    void OnValueChanged(IValueTrigger& source, float value, bool isAnimating, bool registerChange) override
    {
        _onValueChanged(source, value, isAnimating, registerChange);
    }

    ValueEvent _onValueChanged;
};

COMPONENT(SimpleValueRelay).base<SimpleBaseValueReceiver>();

struct SimpleTriggerRelay : SimpleOneStateReceiver {};
COMPONENT(SimpleTriggerRelay).base<SimpleOneStateReceiver>();

/// A pulse for each pulse of any of several.
struct SimpleTriggerCombiner : SimpleTrigger {
    void OnCreate() override
    {
        for (const ITriggerField& each : _triggers)
            each.Init(this, [this](ITriggerBase&) { Trigger(); });
    }

    std::vector<ITriggerField> _triggers;
};

COMPONENT(SimpleTriggerCombiner).field("triggers", &SimpleTriggerCombiner::_triggers);

// ---- Delays ----

/// Follows a value some time later. What it starts with counts at once.
struct Delay : BaseReceiver {
    Delay() : BaseReceiver(InteractableTypes::ToggleTwoState) {}

    void SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback) override
    {
        bool isUnderWay = _delayRoutine.running();
        if (isAnimating && value == _value && !isUnderWay)
            return;
        if (!isAnimating)
            StopRoutines(); // of several under way, none may land after this
        else if (_cancelDelayWhenDeactivated)
            _delayRoutine.Stop();
        if (isAnimating && object().activeInHierarchy())
            _delayRoutine = Start(Follow(value, registerChange, triggerCallback));
        else
            BaseReceiver::SetValue(value, isAnimating, registerChange, triggerCallback);
    }

    Routine Follow(float value, bool registerChange, bool triggerCallback)
    {
        co_await Seconds{_delay};
        BaseReceiver::SetValue(value, true, registerChange, triggerCallback);
    }

    float _delay = 0;                        // seconds
    bool _cancelDelayWhenDeactivated = true; // a new value takes the place of one that is still to come
    RoutineHandle _delayRoutine;
};

COMPONENT(Delay)
    .base<BaseReceiver>()
    .field("delay", &Delay::_delay)
    .field("cancelDelayWhenDeactivated", &Delay::_cancelDelayWhenDeactivated);

/// Each pulse some time later, unless another pulse cancels all that are under way.
struct SimpleDelayTrigger : SimpleOneStateReceiver {
    void OnCreate() override
    {
        SimpleOneStateReceiver::OnCreate();
        _cancelTrigger.Init(this, &SimpleDelayTrigger::Cancel);
    }

    void Trigger(ITriggerBase&) override { Start(PassLater()); }
    void Cancel(ITriggerBase&) { StopRoutines(); }

    Routine PassLater()
    {
        co_await Seconds{_delay};
        SimpleOneStateReceiver::Trigger(*this); // the source may be gone by now
    }

    ITriggerField _cancelTrigger;
    float _delay = 0; // seconds
};

COMPONENT(SimpleDelayTrigger)
    .base<SimpleOneStateReceiver>()
    .field("cancelTrigger", &SimpleDelayTrigger::_cancelTrigger)
    .field("delay", &SimpleDelayTrigger::_delay);
