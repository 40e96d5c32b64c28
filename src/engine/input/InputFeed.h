#pragma once

#include "engine/math/Math.h"

#include <cstdint>
#include <string_view>

union SDL_Event;

/// The one road by which devices speak, real ones and scripted ones alike. The next frame's input step hears
/// it all, in order. Places on the screen are in pixels from the lower left.
namespace InputFeed {
/// The window hands on every event that it gets; those of other things than devices are ignored.
void FromWindow(const SDL_Event& event);

// ---- For scripts. A device that isn't there is connected first. ----

/// By path: "<Keyboard>/space", "<Mouse>/leftButton", "<Gamepad>/buttonSouth", "<Gamepad>/leftStick/up".
/// False, like the next ones, when there is no such control. Who looks only once a frame sees a press that
/// lasts over one at least.
bool Press(std::string_view path);
bool Release(std::string_view path);
/// Sticks and the mouse wheel; triggers take the x alone.
bool Set(std::string_view path, Vector2 value);

/// Moves the mouse.
void PointAt(Vector2 position);

/// Puts a finger down, or moves it when it is down.
void TouchAt(int64_t finger, Vector2 position);
void LiftTouch(int64_t finger);

/// Text as the keyboard would write it, in UTF-8.
void Type(std::string_view text);

/// "Mouse", "Keyboard", "Touchscreen", "Gamepad", "XInputController", "DualShockGamepad", "Joystick".
bool Connect(std::string_view layout);
void Disconnect(std::string_view layout);
} // namespace InputFeed
