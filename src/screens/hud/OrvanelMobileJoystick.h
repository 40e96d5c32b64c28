#pragma once

#include "engine/event/Listening.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/TweenSlot.h"

class CanvasGroup;
class RectTransform;

/// Draws the stick that the player's finger works: a ring where it came down, and a knob where it is.
class OrvanelMobileJoystick : public Component {
public:
    /// Fades in or out, as the player's settings want it.
    void Show();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<OrvanelMobileJoystick>;

    void OnJoystickInputUpdate(Vector2 outer, Vector2 inner);
    void SetVisible(bool isVisible);

    Vector2 _defaultPosition{0}; // of the ring at rest
    Ref<RectTransform> _joystickOuterRect;
    Ref<CanvasGroup> _canvasGroup;
    Ref<SceneObject> _joystickOuter;
    Ref<SceneObject> _joystickInner;
    TweenSlot _joystickTweener;
    Listening _whileEnabled;
};
