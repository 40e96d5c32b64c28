/*
 * Turns fingers and wired events into values of an input control, 1 for down and 0 for up.
 */
#include "input/touch/OnScreenButtons.h"

#include "engine/object/Describe.h"

static constexpr Vector3 pressedScale{0.95f};

COMPONENT(OrvanelOnScreenButton).base<OnScreenControl>();

void OrvanelOnScreenButton::OnPointerDown(const PointerEvent&)
{
    // A second press without a lift first sends 0, so that the control sees a new press.
    if (_isPressed)
        SendValueToControl(0);
    transform().SetLocalScale(pressedScale);
    SendValueToControl(1);
    _isPressed = true;
}

void OrvanelOnScreenButton::OnPointerUp(const PointerEvent&)
{
    // After OnDisable has cleared the flag, a late lift sends nothing.
    if (!_isPressed)
        return;
    SendValueToControl(0);
    _isPressed = false;
    transform().SetLocalScale(Math::one);
}

void OrvanelOnScreenButton::OnEnable()
{
    OnScreenControl::OnEnable();
    transform().SetLocalScale(Math::one);
}

void OrvanelOnScreenButton::OnDisable()
{
    OnScreenControl::OnDisable();
    _isPressed = false;
    transform().SetLocalScale(Math::one);
}

COMPONENT(OrvanelVirtualButton)
    .base<OnScreenControl>()
    .call("Click", &OrvanelVirtualButton::Click)
    .call("Press", &OrvanelVirtualButton::Press)
    .call("Release", &OrvanelVirtualButton::Release);

COMPONENT(OrvanelVirtualClick).base<OrvanelVirtualButton>();

void OrvanelVirtualButton::Click()
{
    // Returns at once; the release follows a frame later.
    Start(PressForOneFrame());
}

void OrvanelVirtualButton::Press()
{
    SendValueToControl(1);
}

void OrvanelVirtualButton::Release()
{
    SendValueToControl(0);
}

Routine OrvanelVirtualButton::PressForOneFrame()
{
    Press();
    // Without this wait, 1 and 0 would be sent within the same frame.
    co_await NextFrame{};
    Release();
}
