#pragma once

#include "engine/object/Component.h"
#include "scripting/signals/Signals.h"

/// The base of what makes pulses.
class SimpleTrigger : public Component, public ITrigger {
public:
    PulseEvent& onTrigger() override { return _onTrigger; }
    void Trigger() { _onTrigger(*this); }

private:
    PulseEvent _onTrigger;
};

/// Follows pulses and passes them on, so that these, too, can stand in a row.
class SimpleOneStateReceiver : public Component, public ITrigger {
public:
    PulseEvent& onTrigger() override { return _onTrigger; }
    virtual void Trigger(ITriggerBase& /*trigger*/) { _onTrigger(*this); }

    void OnCreate() override { _trigger.Init(this, &SimpleOneStateReceiver::Trigger); }

private:
    friend struct Description<SimpleOneStateReceiver>;

    ITriggerField _trigger;
    PulseEvent _onTrigger;
};

/// One pulse switches it on, another off.
class SimpleTwoStateTriggeredReceiver : public Component {
public:
    void SetState(bool state);
    /// The same without a show, and also when nothing changes.
    void ResetState(bool state);

    void OnStart() override;

protected:
    virtual void TriggerOn() = 0;
    virtual void TriggerOff() = 0;
    virtual void ResetOn() { TriggerOn(); }
    virtual void ResetOff() { TriggerOff(); }

private:
    friend struct Description<SimpleTwoStateTriggeredReceiver>;

    ITriggerField _triggerOn;
    ITriggerField _triggerOff;
    bool _startState = false;
    bool _state = false;
};

/// Hears values without one of its own.
class SimpleBaseValueReceiver : public Component, public IValueReceiver {
public:
    void OnCreate() override { _trigger.Init(this, &SimpleBaseValueReceiver::OnValueChanged); }

protected:
    friend struct Description<SimpleBaseValueReceiver>;

    IValueTriggerField _trigger;
};
