/*
 * Flips a state on each accepted click, announces it and animates a mark. OnClick runs the base
 * click first, which locks the button, and ToggleGraphic then shows the new state by fading,
 * scaling, both or plain switching. ReEnable lifts the lock again.
 */
#include "ui/buttons/StandardToggleButton.h"

#include "core/messages/ScreenMessages.h"
#include "core/utils/ColourExtender.h"
#include "engine/canvas/Graphic.h"
#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"
#include "input/navigation/CustomSelectable.h"

COMPONENT(StandardToggleButton)
    .base<StandardButton>()
    .field("isOn", &StandardToggleButton::_isOn)
    .field("graphic", &StandardToggleButton::_graphic)
    .field("shouldFade", &StandardToggleButton::_shouldFade)
    .field("shouldScale", &StandardToggleButton::_shouldScale)
    .field("transitionDuration", &StandardToggleButton::_transitionDuration);

void StandardToggleButton::Initialise()
{
    if (isInitialised())
        return;
    StandardButton::Initialise();
    if (_graphic) {
        // Read before the scale is set to 0 below; ToggleGraphic grows the mark back to it.
        _oriScale = _graphic->transform().localScale();
        if (!_isOn)
            _graphic->object().SetActive(false);
        if (!_isOn && _shouldFade)
            ColourExtender::SetAlpha(*_graphic, 0);
        if (_shouldScale)
            _graphic->transform().SetLocalScale(Vector3(0));
    }
    SetSelected(isSelected());
}

void StandardToggleButton::OnClick()
{
    // The base also refuses a locked button, but the code after it would still flip the state.
    if (!selectable().interactable())
        return;
    StandardButton::OnClick();
    if (Messenger::Ask<QConsoleType>().controllerType == ControllerType::Gamepad)
        SetSelected(true);
    // Flipped before the message, so a receiver that asks isOn() gets the new value.
    _isOn = !_isOn;
    Messenger::Dispatch(NCheckBoxToggle{.isToggled = _isOn});
    ToggleGraphic(_isOn);
}

/// Moves in real time: the settings are also open while the game is paused.
void StandardToggleButton::ToggleGraphic(bool isOn)
{
    _isOn = isOn;
    if (!_graphic)
        return ReEnable();
    // An animated mark has to be active before it can appear, and must stay active while it
    // disappears. OnScaled switches it off after shrinking; one that only fades stays active at
    // alpha 0.
    if (isOn || !(_shouldFade || _shouldScale))
        _graphic->object().SetActive(isOn);
    if (_shouldFade)
        _fadeTween = Tween::Fade(*_graphic, isOn ? 1 : 0, _transitionDuration).SetRealTime();
    if (_shouldScale) {
        _scaleTween = Tween::Scale(_graphic->transform(), isOn ? _oriScale.x : 0, _transitionDuration)
                          .SetEase(isOn ? Ease::OutBack : Ease::InBack)
                          .SetRealTime();
        _scaleTween->OnComplete(this, &StandardToggleButton::OnScaled);
    } else if (!_shouldFade) {
        // Only scaling holds back the unlock until it ends. A fade alone doesn't.
        ReEnable();
    }
}

void StandardToggleButton::OnScaled()
{
    // Asks for the state as it is now, which may have changed since the tween began.
    if (!_isOn)
        _graphic->object().SetActive(false);
    ReEnable();
}

void StandardToggleButton::ReEnable()
{
    if (_isAutoEnablingAfterClick)
        selectable().SetInteractable(true);
}
