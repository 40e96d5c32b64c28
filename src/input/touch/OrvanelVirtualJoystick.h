#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/input/OnScreenControl.h"

#include <vector>

/// An area of the screen in which a finger steers a stick: how far it is from where it came down, as a share
/// of the screen. The first finger steers; others only keep the control pressed.
class OrvanelVirtualTouch : public OnScreenControl,
                            public IPointerDownHandler,
                            public IPointerUpHandler,
                            public IPointerMoveHandler {
public:
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerMove(const PointerEvent& event) override;
    /// Lets go as if the finger had lifted; for designers' events.
    void OnPointerExit(const PointerEvent& event);

    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

protected:
    virtual bool Accepts(const PointerEvent&) const { return true; }
    bool isPressed() const { return !_activePointers.empty(); }

    Vector2 _axis{0};

private:
    friend struct Description<OrvanelVirtualTouch>;

    float _sensitivity = 4;
    std::vector<int> _activePointers;
    int _activePointer = -100; // the one that steers
    Vector2 _pointerDownPosition{0};
};

/// The same, always beginning at rest; a mouse steers it with its left button only.
class OrvanelVirtualJoystick : public OrvanelVirtualTouch {
public:
    void OnPointerDown(const PointerEvent& event) override;

protected:
    bool Accepts(const PointerEvent& event) const override { return event.isMain(); }
};
