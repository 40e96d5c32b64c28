/*
 * Matches binding texts with the controls of connected devices and turns such texts into words for
 * people. A path is eaten from the front: NextPart takes the device's part, and what remains is
 * tried on each control of the devices that fit. Names are compared by SameName throughout, so
 * case is ignored in every step. The helpers work on views into the caller's text, which has to
 * outlive the call.
 */
#include "engine/input/ControlPath.h"

#include "engine/input/InputDevice.h"

#include <algorithm>
#include <cctype>

namespace {
char Lower(char letter)
{
    // A char may be negative for bytes beyond ASCII, and std::tolower is undefined for such
    // values, hence the cast.
    return char(std::tolower(uint8_t(letter)));
}

/// Takes the part up to the next "/" off the path.
std::string_view NextPart(std::string_view& path)
{
    // Without a "/" the search gives npos, and the minimum turns that into "all of the rest".
    size_t end = std::min(path.find('/'), path.size());
    std::string_view part = path.substr(0, end);
    // Drops the "/" too, but stops at the end of the text: "<Gamepad>/leftStick/up" leaves
    // "leftStick/up", and "up" leaves nothing.
    path.remove_prefix(std::min(end + 1, path.size()));
    return part;
}

/// A name in which "*" stands for anything.
bool FitsName(std::string_view pattern, std::string_view name)
{
    // The first star is the wild one; a later one is compared as a plain letter.
    size_t star = pattern.find('*');
    if (star == pattern.npos)
        return ControlPath::SameName(pattern, name);
    std::string_view end = pattern.substr(star + 1);
    // The length check keeps start and end from sharing letters and the last subtraction from
    // wrapping: "ab*ba" needs four letters, so "aba" doesn't fit.
    return name.size() >= star + end.size() &&
           ControlPath::SameName(pattern.substr(0, star), name.substr(0, star)) &&
           ControlPath::SameName(end, name.substr(name.size() - end.size()));
}

/// "<Layout>" or a name; what stands between the brackets is in `inside`.
bool IsIn(std::string_view part, std::string_view open, char close, std::string_view& inside)
{
    if (!part.starts_with(open) || !part.ends_with(close) || part.size() <= open.size())
        return false;
    inside = part.substr(open.size(), part.size() - open.size() - 1);
    return true;
}

bool FitsDevice(std::string_view part, const InputDevice& device)
{
    std::string_view layout;
    return IsIn(part, "<", '>', layout) ? device.Is(layout) : FitsName(part, device.layout().name());
}

// Derived controls don't count, so "<button>" finds a key itself and not also what is derived from
// it.
bool IsButton(const InputControl& control)
{
    return !control.isDerived() &&
           (control.kind() == InputControl::Kind::Button || control.kind() == InputControl::Kind::Trigger);
}

bool FitsControl(std::string_view path, const InputControl& control)
{
    std::string_view inside;
    if (IsIn(path, "<", '>', inside))
        return ControlPath::SameName(inside, "button") && IsButton(control);
    // What is printed may itself be a "/", so this is tried on the whole path before it is split
    // into parts.
    if (IsIn(path, "#(", ')', inside))
        return ControlPath::SameName(inside, control.displayName());

    std::string_view name = control.name();
    while (!path.empty() && !name.empty())
        if (!FitsName(NextPart(path), NextPart(name)))
            return false;
    // Both must run out together; "leftStick" doesn't fit "leftStick/up".
    return path.empty() && name.empty();
}
} // namespace

std::vector<InputControl*> ControlPath::Find(std::string_view path)
{
    if (path.starts_with('/'))
        path.remove_prefix(1);
    std::string_view deviceName = NextPart(path);

    std::vector<InputControl*> found;
    for (const auto& device : InputDevices::all()) {
        // A path that names a device and no control finds nothing.
        if (path.empty() || !FitsDevice(deviceName, *device))
            continue;
        for (InputControl& control : device->controls())
            if (FitsControl(path, control))
                found.push_back(&control);
    }
    return found;
}

std::string ControlPath::Layout(std::string_view path)
{
    std::string_view layout;
    return IsIn(NextPart(path), "<", '>', layout) ? std::string(layout) : "";
}

std::string ControlPath::Readable(std::string_view path)
{
    // Asks the defined layout and not a device, so the name can be had while no such device is
    // connected.
    const DeviceLayout* layout = DeviceLayout::Named(Layout(path));
    NextPart(path);
    if (layout)
        for (const InputControl& control : layout->controls())
            if (SameName(control.name(), path))
                return control.displayName();
    return ReadableName(path);
}

bool ControlPath::SameName(std::string_view a, std::string_view b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char left, char right) { return Lower(left) == Lower(right); });
}

std::string ControlPath::ReadableName(std::string_view name)
{
    std::string readable;
    for (char letter : name) {
        // A digit starts a word unless it follows a digit or a single letter: "numpad5" becomes
        // "Numpad 5", but "f12" becomes "F12".
        bool startsWord =
            std::isupper(uint8_t(letter)) ||
            (std::isdigit(uint8_t(letter)) && readable.size() > 1 && !std::isdigit(uint8_t(readable.back())));
        if (startsWord && !readable.empty())
            readable += ' ';
        readable += readable.empty() ? char(std::toupper(uint8_t(letter))) : letter == '/' ? ' ' : letter;
    }
    return readable;
}
