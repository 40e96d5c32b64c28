/*
 * Places the ring and the knob from the two points that PlayerInput reports, as long as the
 * component is enabled. Apart from that, Show fades the whole stick in or out by the player's
 * setting, and switches its objects on before a fade in and off after a fade out.
 */
#include "screens/hud/OrvanelMobileJoystick.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "player/PlayerInput.h"
#include "text/settings/SettingsManager.h"

COMPONENT(OrvanelMobileJoystick)
    .field("defaultPosition", &OrvanelMobileJoystick::_defaultPosition)
    .needs("joystickOuterRect", &OrvanelMobileJoystick::_joystickOuterRect)
    .needs("canvasGroup", &OrvanelMobileJoystick::_canvasGroup)
    .needs("joystickOuter", &OrvanelMobileJoystick::_joystickOuter)
    .needs("joystickInner", &OrvanelMobileJoystick::_joystickInner);

static constexpr float reach = 140; // pixels that the knob gets away from the ring's middle

void OrvanelMobileJoystick::OnEnable()
{
    _whileEnabled.To(PlayerInput::JoystickInputUpdate(), this, &OrvanelMobileJoystick::OnJoystickInputUpdate);
}

void OrvanelMobileJoystick::OnDisable()
{
    _whileEnabled.End();
    _joystickTweener.Kill();
}

void OrvanelMobileJoystick::OnJoystickInputUpdate(Vector2 outer, Vector2 inner)
{
    Vector2 way = inner - outer;
    float length = glm::length(way);
    // No distance between the points means rest, and it would also divide by zero below. The ring
    // goes home first, because the knob then copies its place.
    if (length < 1e-5f) {
        _joystickOuterRect->SetAnchoredPosition(_defaultPosition);
        _joystickInner->transform().SetPosition(_joystickOuter->transform().position());
        return;
    }
    _joystickOuter->transform().SetPosition(Vector3(outer, 0));
    // The knob follows the finger up to the reach and then stays on the edge. With the finger 280
    // away the factor is 140 / 280 = 0.5, so the knob stands 140 away; at 70 the factor is capped
    // at 1.
    _joystickInner->transform().SetPosition(Vector3(outer + way * std::min(1.0f, reach / length), 0));
}

void OrvanelMobileJoystick::SetVisible(bool isVisible)
{
    for (SceneObject* each : {_joystickOuter.get(), _joystickInner.get()})
        each->SetActive(isVisible);
}

void OrvanelMobileJoystick::Show()
{
    // A fade out still under way would otherwise hide the objects at its end, even after a new
    // fade in.
    _joystickTweener.Kill();
    bool isWanted = SettingsManager::joystickEnabled;
    if (_canvasGroup->alpha() == float(isWanted))
        return;
    _joystickTweener = Tween::Fade(*_canvasGroup, float(isWanted), 0.5f);
    if (isWanted)
        _joystickTweener->OnStart(this, [this] { SetVisible(true); });
    else
        _joystickTweener->OnComplete(this, [this] { SetVisible(false); });
}
