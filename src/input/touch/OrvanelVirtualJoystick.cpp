/*
 * Turns touches into stick values. A press puts the finger on the list of held ones, and the first
 * of them fixes the origin; moves of that finger set the axis, and each update sends the axis on,
 * or zero while nothing is held. Lifting or exiting takes a finger off the list again.
 */
#include "input/touch/OrvanelVirtualJoystick.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/window/Screen.h"

#include <algorithm>

// All that designers tell of it: which finger lets go.
RECORD(PointerEvent).field("pointerId", &PointerEvent::pointerId).alone();

COMPONENT(OrvanelVirtualTouch)
    .base<OnScreenControl>()
    .field("sensitivity", &OrvanelVirtualTouch::_sensitivity)
    .call("OnPointerExit", &OrvanelVirtualTouch::OnPointerExit);
COMPONENT(OrvanelVirtualJoystick).base<OrvanelVirtualTouch>();

void OrvanelVirtualTouch::OnPointerDown(const PointerEvent& event)
{
    if (!Accepts(event))
        return;
    Log::Info("Pointer down!!");
    if (std::find(_activePointers.begin(), _activePointers.end(), event.pointerId) != _activePointers.end())
        return;
    if (!isPressed()) {
        _activePointer = event.pointerId;
        _pointerDownPosition = event.pressPosition;
    }
    _activePointers.push_back(event.pointerId);
}

void OrvanelVirtualTouch::OnPointerUp(const PointerEvent& event)
{
    if (!Accepts(event))
        return;
    Log::Info("Pointer up!!");
    std::erase(_activePointers, event.pointerId);
}

void OrvanelVirtualTouch::OnPointerExit(const PointerEvent& event)
{
    if (!Accepts(event))
        return;
    Log::Info("Pointer exit!!");
    std::erase(_activePointers, event.pointerId);
}

void OrvanelVirtualTouch::OnPointerMove(const PointerEvent& event)
{
    // The result isn't clamped here: at the default sensitivity of 4, a drag of 100 pixels across
    // a screen 1000 wide gives 100 / 1000 * 4 = 0.4.
    if (Accepts(event) && event.pointerId == _activePointer)
        _axis = (event.position - _pointerDownPosition) / Screen::size() * _sensitivity;
}

void OrvanelVirtualTouch::OnEnable()
{
    Log::Info("On enable!");
    OnScreenControl::OnEnable();
}

void OrvanelVirtualTouch::OnDisable()
{
    Log::Info("On disable!");
    OnScreenControl::OnDisable();
    // The lifting of these fingers will not be seen.
    _activePointers.clear();
    // The base press handler doesn't reset the axis, so a leftover would be sent on the next
    // press.
    _axis = Vector2(0);
}

void OrvanelVirtualTouch::OnUpdate()
{
    SendValueToControl(isPressed() ? _axis : Vector2(0));
}

void OrvanelVirtualJoystick::OnPointerDown(const PointerEvent& event)
{
    // Has to come before the base call, which lists the finger and so makes isPressed() true. A
    // second finger must not stop the steering of the first.
    if (!isPressed())
        _axis = Vector2(0);
    OrvanelVirtualTouch::OnPointerDown(event);
}
