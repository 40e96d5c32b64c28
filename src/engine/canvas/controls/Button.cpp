/*
 * Turns clicks and submits into the button's event or a flip of the toggle, as long as the control
 * is usable; SetIsOn does not ask for that.
 */
#include "engine/canvas/controls/Button.h"

#include "engine/object/Describe.h"

COMPONENT(Button).base<Selectable>().field("onClick", &Button::onClick).call("Click", &Button::Click);

COMPONENT(Toggle).base<Selectable>().field("isOn", &Toggle::_isOn).field("mark", &Toggle::_mark);

void Button::Click()
{
    if (isUsable())
        onClick();
}

void Button::OnPointerClick(const PointerEvent& event)
{
    if (event.isMain())
        Click();
}

void Toggle::OnCreate()
{
    ShowMark();
}

void Toggle::ShowMark()
{
    if (_mark)
        _mark->SetEnabled(_isOn);
}

void Toggle::SetIsOn(bool isOn)
{
    if (isOn == _isOn)
        return;
    // Value and mark are changed before listeners are told, so they read the new state, and
    // setting the same value again ends there.
    _isOn = isOn;
    ShowMark();
    onValueChanged(isOn);
}

void Toggle::OnPointerClick(const PointerEvent& event)
{
    if (event.isMain())
        OnSubmit();
}

void Toggle::OnSubmit()
{
    if (isUsable())
        SetIsOn(!_isOn);
}
