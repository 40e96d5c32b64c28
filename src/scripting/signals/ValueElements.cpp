/*
 * Holds the shared behaviour of components that keep a signal value, whether they give or receive
 * it. A change goes through SetValue, which stores it, calls Announce for the listeners and then
 * Follow for the component's own reaction. Sources tell their receivers at once and their
 * listeners perhaps later; receivers feed what they hear into SetValue. Start values take the same
 * path with isAnimating false.
 */
#include "scripting/signals/ValueElements.h"

#include "engine/object/Describe.h"

COMPONENT(TriggersRecieversBase)
    .field("startValue", &TriggersRecieversBase::_startValue)
    .field("isAllowingNegativeValues", &TriggersRecieversBase::_isAllowingNegativeValues)
    .check(&TriggersRecieversBase::Check);

COMPONENT(BaseTrigger)
    .base<TriggersRecieversBase>()
    .field("animatorRecievers", &BaseTrigger::_animatorRecievers)
    .field("valueChangeDelay", &BaseTrigger::valueChangeDelay);

COMPONENT(BaseReceiver)
    .base<TriggersRecieversBase>()
    .field("trigger", &BaseReceiver::_trigger)
    .field("flipInput", &BaseReceiver::_flipInput);

COMPONENT(OneStateReceiver)
    .base<BaseReceiver>()
    .field("triggerOnHigh", &OneStateReceiver::_triggerOnHigh)
    .field("triggerOnLo", &OneStateReceiver::_triggerOnLo)
    .field("oneShot", &OneStateReceiver::_oneShot);

// ---- What holds a value ----

void TriggersRecieversBase::ApplyStartValue()
{
    if (_value != neverSet)
        return;
    // Stored before StartValue asks other sources, so that a call coming back here through a ring
    // of them stops at the check above.
    _value = _startValue; // for one that is its own source
    SetValue(StartValue(), false, false, false);
}

void TriggersRecieversBase::OnCreate()
{
    if (_value == neverSet)
        _value = _startValue;
    SetValue(StartValue(), false, false, true);
}

void TriggersRecieversBase::SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback)
{
    // Only a live repeat ends here; with isAnimating false the same value still reaches Follow.
    if (std::exchange(_value, value) == value && isAnimating)
        return;
    if (triggerCallback)
        Announce(isAnimating, registerChange);
    Follow(isAnimating);
}

void TriggersRecieversBase::Announce(bool isAnimating, bool registerChange)
{
    _onValueChanged(*this, _value, isAnimating, registerChange);
}

void TriggersRecieversBase::Check(FieldReader& reader) const
{
    bool canBeNegative =
        _stateType == InteractableTypes::ToggleThreeState || _stateType == InteractableTypes::Slider;
    // A start value of -0.5 passes for a slider that allows negatives, and is a problem where the
    // least is 0.
    float least = canBeNegative && _isAllowingNegativeValues ? -1 : 0;
    FieldReader::Part part(reader, "startValue");
    if (hasStartValue() && _startValue < least)
        reader.Problem("can't be so low");
}

// ---- Sources ----

void BaseTrigger::SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback)
{
    // What was still to be told is out of date, unless this is the same once more.
    if (value != _value || !isAnimating)
        _setStateRoutine.Stop();
    // With a delay of 2 seconds, a live 1 repeated after one second is still told at 2; a live 0
    // at that moment replaces it and is told at 3.
    TriggersRecieversBase::SetValue(value, isAnimating, registerChange, triggerCallback);
}

void BaseTrigger::Announce(bool isAnimating, bool registerChange)
{
    // The copy gives all receivers and listeners of this round the same value, even if one of them
    // sets the trigger again.
    float value = _value;
    for (const IReceiverField& each : _animatorRecievers)
        if (each)
            each->OnValueChanged(*this, value, isAnimating, registerChange);
    if (isAnimating && valueChangeDelay > 0 && object().activeInHierarchy())
        _setStateRoutine.Start(this, AnnounceLater(value, registerChange));
    else
        onValueChanged()(*this, value, isAnimating, registerChange);
}

Routine BaseTrigger::AnnounceLater(float value, bool registerChange)
{
    co_await Seconds{valueChangeDelay};
    onValueChanged()(*this, value, true, registerChange);
}

// ---- Receivers ----

void BaseReceiver::OnCreate()
{
    // Listening begins before the start value is settled, so a change told in between is not
    // missed.
    _trigger.Init(this, &BaseReceiver::OnValueChanged);
    TriggersRecieversBase::OnCreate();
}

float BaseReceiver::StartValue()
{
    return _trigger.hasTrigger() ? Heard(_trigger.value()) : TriggersRecieversBase::StartValue();
}

void BaseReceiver::OnValueChanged(IValueTrigger&, float value, bool isAnimating, bool registerChange)
{
    SetValue(Heard(value), isAnimating, registerChange, true);
}

void OneStateReceiver::SetValue(float value, bool isAnimating, bool registerChange, bool triggerCallback)
{
    // A one-shot that has triggered drops live changes before they are stored: after firing at 1,
    // a live 0 leaves _value at 1.
    if (!(_triggered && _oneShot && isAnimating))
        BaseReceiver::SetValue(value, isAnimating, registerChange, triggerCallback);
}

void OneStateReceiver::Follow(bool isAnimating)
{
    // Only exactly 1 is on, so a live 0.5 goes by _triggerOnLo.
    bool isOn = _value == 1;
    if (!isAnimating)
        return isOn ? ResetOn() : ResetOff();
    if (!(isOn ? _triggerOnHigh : _triggerOnLo))
        return;
    // Set before Trigger, so that a one-shot whose effects lead back here does not fire twice.
    _triggered = true;
    Trigger();
}

void ToggleThreeStateReceiver::Follow(bool isAnimating)
{
    // A value in between, such as 0.5, is stored and announced but calls none of these.
    if (_value == 1)
        SetPositive(isAnimating);
    else if (_value == 0)
        SetZero(isAnimating);
    else if (_value == -1)
        SetNegative(isAnimating);
}
