#pragma once

#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"
#include "engine/run/RoutineSlot.h"
#include "scripting/signals/Signals.h"

#include <limits>
#include <vector>

/// Which values an element can have.
enum class InteractableTypes { None, ToggleTwoState, ToggleThreeState, Slider, LogicGate };
ENUM_NAMES(InteractableTypes, {InteractableTypes::None, "None"},
           {InteractableTypes::ToggleTwoState, "ToggleTwoState"},
           {InteractableTypes::ToggleThreeState, "ToggleThreeState"}, {InteractableTypes::Slider, "Slider"},
           {InteractableTypes::LogicGate, "LogicGate"})

/// An element that holds a value: the base of those that make one, and of those that follow one.
class TriggersRecieversBase : public Component, public IValueTrigger {
public:
    float value() override
    {
        ApplyStartValue();
        return _value;
    }
    ValueEvent& onValueChanged() override { return _onValueChanged; }
    void ApplyStartValue() override;

    /// The one way in which a value changes. With `isAnimating` the same value again is no change; without it, all is
    /// put in order anew. Without `triggerCallback` nobody is told.
    virtual void SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback);

    void OnCreate() override;

protected:
    friend struct Description<TriggersRecieversBase>;

    explicit TriggersRecieversBase(InteractableTypes type) : _stateType(type) {}

    /// A change in play.
    void Change(float value) { SetValue(value, true, true, true); }

    /// Whether designers choose the value that it starts with.
    virtual bool hasStartValue() const { return true; }
    /// What it begins with; `_value` is what it was told so far.
    virtual float StartValue() { return _value; }
    virtual void Announce(bool isAnimating, bool registerChange);
    /// Does what an element does with its value.
    virtual void Follow(bool /*isAnimating*/) {}

    InteractableTypes _stateType;
    float _value = neverSet;

private:
    static constexpr float neverSet = std::numeric_limits<float>::lowest();

    void Check(FieldReader& reader) const;

    ValueEvent _onValueChanged;
    float _startValue = 0;
    bool _isAllowingNegativeValues = false;
};

// ---- Sources ----

/// The base of all that make a value.
class BaseTrigger : public TriggersRecieversBase {
public:
    void SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback) override;

protected:
    friend struct Description<BaseTrigger>;
    using TriggersRecieversBase::TriggersRecieversBase;

    void Announce(bool isAnimating, bool registerChange) override;

private:
    Routine AnnounceLater(float value, bool registerChange);

    std::vector<IReceiverField> _animatorRecievers; // hear at once
    float valueChangeDelay = 0;                     // seconds until the others hear of a live change
    RoutineSlot _setStateRoutine;
};

/// Off or on.
class ToggleTwoStateTrigger : public BaseTrigger {
public:
    bool isOn() { return value() == 1; }
    void SetOn(bool isAnimating, bool registerChange, bool triggerCallback)
    {
        SetValue(1, isAnimating, registerChange, triggerCallback);
    }
    void SetOff(bool isAnimating, bool registerChange, bool triggerCallback)
    {
        SetValue(0, isAnimating, registerChange, triggerCallback);
    }
    void Toggle(bool isAnimating, bool registerChange, bool triggerCallback)
    {
        SetValue(value() > 0 ? 0 : 1, isAnimating, registerChange, triggerCallback);
    }

protected:
    ToggleTwoStateTrigger() : BaseTrigger(InteractableTypes::ToggleTwoState) {}
};

/// Positive, zero or negative.
class ToggleThreeStateTrigger : public BaseTrigger {
protected:
    ToggleThreeStateTrigger() : BaseTrigger(InteractableTypes::ToggleThreeState) {}
};

/// Anything between its ends.
class SliderTrigger : public BaseTrigger {
protected:
    SliderTrigger() : BaseTrigger(InteractableTypes::Slider) {}
};

// ---- Receivers ----

/// The base of all that follow a value. It is a source itself, so they can stand in a row.
class BaseReceiver : public TriggersRecieversBase, public IValueReceiver {
public:
    void OnValueChanged(IValueTrigger& trigger, float value, bool isAnimating, bool registerChange) override;
    void OnCreate() override;

protected:
    friend struct Description<BaseReceiver>;
    using TriggersRecieversBase::TriggersRecieversBase;

    bool hasStartValue() const override { return !_trigger.hasTrigger(); }
    float StartValue() override;

private:
    float Heard(float value) const { return _flipInput ? 1 - value : value; }

    IValueTriggerField _trigger;
    bool _flipInput = false; // 1 minus the value counts
};

/// Fires once in its life, at the first live change to on unless told otherwise.
class OneStateReceiver : public BaseReceiver {
public:
    void SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback) override;

protected:
    friend struct Description<OneStateReceiver>;
    OneStateReceiver() : BaseReceiver(InteractableTypes::ToggleTwoState) {}

    virtual void Trigger() = 0;
    // Puts all in order without a show.
    virtual void ResetOn() {}
    virtual void ResetOff() {}

private:
    void Follow(bool isAnimating) final;

    bool _triggerOnHigh = true;
    bool _triggerOnLo = false;
    bool _oneShot = true;
    bool _triggered = false;
};

class ToggleTwoStateReceiver : public BaseReceiver {
protected:
    ToggleTwoStateReceiver() : BaseReceiver(InteractableTypes::ToggleTwoState) {}

    virtual void SetOn(bool isAnimating) = 0;
    virtual void SetOff(bool isAnimating) = 0;

private:
    void Follow(bool isAnimating) final { _value == 1 ? SetOn(isAnimating) : SetOff(isAnimating); }
};

/// Does nothing at values between its three states.
class ToggleThreeStateReceiver : public BaseReceiver {
protected:
    ToggleThreeStateReceiver() : BaseReceiver(InteractableTypes::ToggleThreeState) {}

    virtual void SetPositive(bool isAnimating) = 0;
    virtual void SetZero(bool isAnimating) = 0;
    virtual void SetNegative(bool isAnimating) = 0;

private:
    void Follow(bool isAnimating) final;
};

class SliderReceiver : public BaseReceiver {
protected:
    SliderReceiver() : BaseReceiver(InteractableTypes::Slider) {}
};
