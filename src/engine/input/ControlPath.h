#pragma once

#include <string>
#include <string_view>
#include <vector>

class InputControl;

/// The texts by which bindings name controls: "<Gamepad>/leftStick/up" by kind of device, "/*/<button>" for
/// every button, "touch*/press" for several, "<Keyboard>/#(S)" by what is printed on the key. Case doesn't
/// matter, and a path may name nothing.
namespace ControlPath {
/// All connected controls that it names.
std::vector<InputControl*> Find(std::string_view path);

/// The device's layout: "Keyboard" of "<Keyboard>/s".
std::string Layout(std::string_view path);
/// The control for people to read, without its device: "Left Shift".
std::string Readable(std::string_view path);

bool SameName(std::string_view a, std::string_view b);
/// "upArrow" as "Up Arrow".
std::string ReadableName(std::string_view name);
} // namespace ControlPath
