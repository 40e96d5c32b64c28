#pragma once

#include "engine/event/Event.h"
#include "engine/object/Ref.h"

// Level logic that designers wire without code: sources give signals, gates combine them, receivers show them. Each
// names where its signal comes from.
//
// A value lasts: 0 is off, 1 is on, -1 is the third state of some, and sliders lie between. A pulse says that
// something happened just now. Whoever waits for a pulse can listen to a value, too, and hears its changes.

class ITriggerBase;
class IValueTrigger;

/// Calls those who listen to a signal. One that feeds itself without end is reported and falls silent, or the game
/// would end with it.
template <class Source, class... Args>
class SignalEvent : public Event<Source&, Args...> {
public:
    void operator()(Source& from, Args... args) const;
};

/// The source, its value, and two facts about the change. `isAnimating`: it happens now, in play, and may be seen to
/// happen; else everything is to be as after it at once. `registerChange`: false for values to start with.
using ValueEvent = SignalEvent<IValueTrigger, float, bool, bool>;
using PulseEvent = SignalEvent<ITriggerBase>;
using TriggerChangedAction = ValueEvent::Handler;
using TriggerAction = PulseEvent::Handler;

/// Any source of signals.
class ITriggerBase {
public:
    virtual ~ITriggerBase() = default;
};

class ITrigger : public ITriggerBase {
public:
    virtual PulseEvent& onTrigger() = 0;
};

class IValueTrigger : public ITriggerBase {
public:
    virtual float value() = 0;
    virtual ValueEvent& onValueChanged() = 0;
    /// Settles the value that it starts with, if it has none yet. Reading does so, too, and asks its own sources in
    /// turn: so a network starts right, whichever part of it is created first.
    virtual void ApplyStartValue() = 0;
};

/// What a source can also call directly.
class IValueReceiver {
public:
    virtual ~IValueReceiver() = default;
    virtual void OnValueChanged(IValueTrigger& trigger, float value, bool isAnimating,
                                bool registerChange) = 0;
};

template <class T>
struct Description;

// ---- How a designer names the source of a signal: "Plate", or with more to say {"component": "Plate", ...} ----

/// For pulses. Of a value it hears the live changes to above 0, and to 0 or below, as is set.
class ITriggerField {
public:
    ITriggerBase* trigger() const { return _component; }

    /// Calls a method of `owner`, or a closure, at each pulse.
    template <class Owner, class F>
    void Init(Owner* owner, F function) const
    {
        Init(*owner, TriggerAction(owner, std::move(function)));
    }

private:
    friend struct Description<ITriggerField>;

    void Init(Object& owner, TriggerAction action) const;

    Ref<ITriggerBase> _component;
    bool _triggerOnHigh = true;
    bool _triggerOnLo = false;
};

/// For values; without a source it has a value of its own.
class IValueTriggerField {
public:
    IValueTrigger* trigger() const { return _component; }
    bool hasTrigger() const { return bool(_component); }
    float value() const { return _component ? _component->value() : _defaultValue; }
    bool boolValue() const { return value() > 0; }

    template <class Owner, class F>
    void Init(Owner* owner, F function) const
    {
        if (_component)
            _component->onValueChanged().Add(owner, std::move(function));
    }

    void ApplyStartValue() const
    {
        if (_component)
            _component->ApplyStartValue();
    }
    void ApplyStartValue(float defaultValue)
    {
        _defaultValue = defaultValue;
        ApplyStartValue();
    }

private:
    friend struct Description<IValueTriggerField>;

    Ref<IValueTrigger> _component;
    float _defaultValue = 0;
};

using IReceiverField = Ref<IValueReceiver>;

// ---- Inside SignalEvent ----

/// One signal on its way, with all that it sets off.
class SignalFlow {
public:
    explicit SignalFlow(ITriggerBase& from);
    ~SignalFlow();
    SignalFlow(const SignalFlow&) = delete;

    /// False while the flow of which it is a part goes round without end.
    bool goesOn() const;
};

template <class Source, class... Args>
void SignalEvent<Source, Args...>::operator()(Source& from, Args... args) const
{
    if (SignalFlow flow(from); flow.goesOn())
        Event<Source&, Args...>::operator()(from, args...);
}
