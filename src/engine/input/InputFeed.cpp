/*
 * Turns paths and plain calls into input for devices, connecting a device of the wanted layout
 * when none is current. For a path, the layout picks the device and what follows the first slash
 * names the control on it; a press is a value with x at 1 and a release one at 0. Fingers go to
 * the touchscreen's slots, and text goes to Input without a device.
 */
#include "engine/input/InputFeed.h"

#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "engine/input/Touchscreen.h"

/// A pad is of some make, as real ones are.
static InputDevice* Add(std::string_view layout)
{
    return InputDevices::Add(layout == "Gamepad" ? "XInputController" : layout);
}

static InputDevice* CurrentOrNew(std::string_view layout)
{
    InputDevice* device = InputDevices::Current(layout);
    return device ? device : Add(layout);
}

bool InputFeed::Set(std::string_view path, Vector2 value)
{
    InputDevice* device = CurrentOrNew(ControlPath::Layout(path));
    // "<Gamepad>/leftStick/up" looks for "leftStick/up". Without a slash, npos + 1 wraps to 0 and
    // the whole path is looked up.
    InputControl* control =
        device ? device->Find(path.substr(std::min(path.find('/') + 1, path.size()))) : nullptr;
    if (control)
        Input::Send(*control, value);
    return control;
}

bool InputFeed::Press(std::string_view path)
{
    return Set(path, {1, 0});
}

bool InputFeed::Release(std::string_view path)
{
    return Set(path, {0, 0});
}

void InputFeed::PointAt(Vector2 position)
{
    Set("<Mouse>/position", position);
}

void InputFeed::TouchAt(int64_t finger, Vector2 position)
{
    static_cast<Touchscreen*>(CurrentOrNew("Touchscreen"))->PutDown(finger, position);
}

void InputFeed::LiftTouch(int64_t finger)
{
    static_cast<Touchscreen*>(CurrentOrNew("Touchscreen"))->Lift(finger);
}

void InputFeed::Type(std::string_view text)
{
    Input::SendText(std::string(text));
}

bool InputFeed::Connect(std::string_view layout)
{
    return Add(layout);
}

void InputFeed::Disconnect(std::string_view layout)
{
    if (InputDevice* device = InputDevices::Current(layout))
        InputDevices::Remove(*device);
}
