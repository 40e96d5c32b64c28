#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/input/OnScreenControl.h"

/// A button of the touch HUD: pressed while a finger is on it, and until that lifts when it has slid off.
class OrvanelOnScreenButton : public OnScreenControl, public IPointerDownHandler, public IPointerUpHandler {
public:
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    bool _isPressed = false;
};

/// A control that designers press by wiring events to it.
class OrvanelVirtualButton : public OnScreenControl {
public:
    /// Down for one frame.
    void Click();
    void Press();
    void Release();

private:
    Routine PressForOneFrame();
};

/// The same for controls that only know taps.
class OrvanelVirtualClick : public OrvanelVirtualButton {};
