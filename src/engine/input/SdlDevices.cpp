/*
 * Receives SDL's events and turns them into values on the engine's own devices, with places
 * counted from the lower left. FromWindow hands each event to Hear, which picks the device and
 * control and sends the value through Input; fingers go by way of InputFeed. The mouse and
 * keyboard are added at construction, while pads come and go with SDL's events and are kept in
 * _pads by instance id, together with the handle that must be closed.
 */
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/input/Touchscreen.h"
#include "engine/run/PerRun.h"
#include "engine/window/Screen.h"

#include <SDL.h>

#include <algorithm>
#include <unordered_map>

// Translates the window system's devices into ours.

namespace {
// Keys outside the runs that KeyName works out. The two zeros are here because SDL numbers them
// after the nine, not before the one.
const std::unordered_map<int, const char*> namedKeys = {
    {SDL_SCANCODE_SPACE, "space"},
    {SDL_SCANCODE_RETURN, "enter"},
    {SDL_SCANCODE_ESCAPE, "escape"},
    {SDL_SCANCODE_TAB, "tab"},
    {SDL_SCANCODE_BACKSPACE, "backspace"},
    {SDL_SCANCODE_UP, "upArrow"},
    {SDL_SCANCODE_DOWN, "downArrow"},
    {SDL_SCANCODE_LEFT, "leftArrow"},
    {SDL_SCANCODE_RIGHT, "rightArrow"},
    {SDL_SCANCODE_HOME, "home"},
    {SDL_SCANCODE_END, "end"},
    {SDL_SCANCODE_PAGEUP, "pageUp"},
    {SDL_SCANCODE_PAGEDOWN, "pageDown"},
    {SDL_SCANCODE_INSERT, "insert"},
    {SDL_SCANCODE_DELETE, "delete"},
    {SDL_SCANCODE_LSHIFT, "leftShift"},
    {SDL_SCANCODE_RSHIFT, "rightShift"},
    {SDL_SCANCODE_LCTRL, "leftCtrl"},
    {SDL_SCANCODE_RCTRL, "rightCtrl"},
    {SDL_SCANCODE_LALT, "leftAlt"},
    {SDL_SCANCODE_RALT, "rightAlt"},
    {SDL_SCANCODE_LGUI, "leftMeta"},
    {SDL_SCANCODE_RGUI, "rightMeta"},
    {SDL_SCANCODE_CAPSLOCK, "capsLock"},
    {SDL_SCANCODE_NUMLOCKCLEAR, "numLock"},
    {SDL_SCANCODE_SCROLLLOCK, "scrollLock"},
    {SDL_SCANCODE_PRINTSCREEN, "printScreen"},
    {SDL_SCANCODE_PAUSE, "pause"},
    {SDL_SCANCODE_APPLICATION, "contextMenu"},
    {SDL_SCANCODE_KP_0, "numpad0"},
    {SDL_SCANCODE_KP_ENTER, "numpadEnter"},
    {SDL_SCANCODE_KP_PLUS, "numpadPlus"},
    {SDL_SCANCODE_KP_MINUS, "numpadMinus"},
    {SDL_SCANCODE_KP_MULTIPLY, "numpadMultiply"},
    {SDL_SCANCODE_KP_DIVIDE, "numpadDivide"},
    {SDL_SCANCODE_KP_PERIOD, "numpadPeriod"},
    {SDL_SCANCODE_GRAVE, "backquote"},
    {SDL_SCANCODE_MINUS, "minus"},
    {SDL_SCANCODE_EQUALS, "equals"},
    {SDL_SCANCODE_LEFTBRACKET, "leftBracket"},
    {SDL_SCANCODE_RIGHTBRACKET, "rightBracket"},
    {SDL_SCANCODE_BACKSLASH, "backslash"},
    {SDL_SCANCODE_SEMICOLON, "semicolon"},
    {SDL_SCANCODE_APOSTROPHE, "quote"},
    {SDL_SCANCODE_COMMA, "comma"},
    {SDL_SCANCODE_PERIOD, "period"},
    {SDL_SCANCODE_SLASH, "slash"},
    {SDL_SCANCODE_0, "0"},
};

const char* const mouseButtons[] = {nullptr,       "leftButton", "middleButton",
                                    "rightButton", "backButton", "forwardButton"}; // SDL counts from 1

/// By SDL's numbers; none for those that we don't know.
const char* const padButtons[] = {"buttonSouth",     "buttonEast",   "buttonWest",    "buttonNorth",
                                  "select",          nullptr,        "start",         "leftStickPress",
                                  "rightStickPress", "leftShoulder", "rightShoulder", "dpad/up",
                                  "dpad/down",       "dpad/left",    "dpad/right"};

// Letters, digits, function keys and the number pad follow one another in SDL's numbering, so
// their names come from the distance to the first: SDL_SCANCODE_A + 2 gives "c" and
// SDL_SCANCODE_F1 + 4 gives "f5". These are places on the keyboard, not what the player's layout
// writes there.
std::string KeyName(int code)
{
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z)
        return {char('a' + code - SDL_SCANCODE_A)};
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9)
        return {char('1' + code - SDL_SCANCODE_1)};
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12)
        return "f" + std::to_string(code - SDL_SCANCODE_F1 + 1);
    if (code >= SDL_SCANCODE_KP_1 && code <= SDL_SCANCODE_KP_9)
        return "numpad" + std::to_string(code - SDL_SCANCODE_KP_1 + 1);
    auto found = namedKeys.find(code);
    return found == namedKeys.end() ? "" : found->second;
}

// SDL's range is -32768 to 32767, so the lowest value would come out just under -1 without the
// limit.
float Axis(int value)
{
    return std::max(-1.0f, float(value) / 32767);
}

/// The size of the picture in pixels, and how many of them one of the event's window's units has.
struct WindowScale {
    // When the id has no window, the one under the mouse is used; with neither, both sizes stay at
    // 1.
    explicit WindowScale(uint32_t windowId)
    {
        SDL_Window* window = SDL_GetWindowFromID(windowId);
        if (!window)
            window = SDL_GetMouseFocus();
        if (!window)
            return;
        int unitsWide = 1, unitsHigh = 1;
        SDL_GetWindowSize(window, &unitsWide, &unitsHigh);
        pixels = Screen::size();
        // A window 800 units wide with a picture of 1600 pixels has 2 pixels to the unit. The
        // lower limit of 1 keeps a window without size from dividing by zero.
        unit = pixels / Vector2(std::max(unitsWide, 1), std::max(unitsHigh, 1));
    }

    // SDL counts y from the top: in a picture 600 high, its row 0 becomes 599 and its row 599
    // becomes 0.
    Vector2 FromTop(Vector2 position) const { return {position.x, pixels.y - 1 - position.y}; }

    Vector2 pixels{1};
    Vector2 unit{1};
};

/// The machine's own devices.
class SystemDevices {
public:
    SystemDevices()
    {
        _mouse = InputDevices::Add("Mouse");
        _keyboard = InputDevices::Add("Keyboard");
        // Needs the keyboard to be there, as it looks up the keys on it.
        NameKeys();
        SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // reports what is connected already as well
    }

    ~SystemDevices()
    {
        // The handles are closed while SDL's subsystem still runs.
        for (auto& [id, pad] : _pads)
            pad.Close();
        SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    }

    void Hear(const SDL_Event& event)
    {
        switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // A held key repeats its down event, which would otherwise be sent again each time.
            if (!event.key.repeat)
                Send(_keyboard, KeyName(event.key.keysym.scancode), {event.type == SDL_KEYDOWN, 0});
            break;
        case SDL_KEYMAPCHANGED:
            NameKeys();
            break;
        case SDL_TEXTINPUT:
            Input::SendText(event.text.text);
            break;

        // Touches come as touches, not as a mouse as well.
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID)
                MoveMouse(event.motion.windowID, event.motion.x, event.motion.y);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button < std::size(mouseButtons)) {
                // The position goes first, so whoever hears of the button finds the mouse where it
                // was clicked.
                MoveMouse(event.button.windowID, event.button.x, event.button.y);
                Send(_mouse, mouseButtons[event.button.button], {event.type == SDL_MOUSEBUTTONDOWN, 0});
            }
            break;
        case SDL_MOUSEWHEEL:
            if (event.wheel.which != SDL_TOUCH_MOUSEID)
                Send(_mouse, "scroll", {event.wheel.preciseX, event.wheel.preciseY});
            break;

        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION: {
            WindowScale scale(event.tfinger.windowID);
            // Finger places are fractions of the window: (0.5, 0.25) in a picture of 1000 by 800
            // is (500, 200) from the top, so (500, 599) here.
            InputFeed::TouchAt(event.tfinger.fingerId,
                               scale.FromTop(Vector2(event.tfinger.x, event.tfinger.y) * scale.pixels));
            break;
        }
        case SDL_FINGERUP:
            InputFeed::LiftTouch(event.tfinger.fingerId);
            break;

        case SDL_CONTROLLERDEVICEADDED:
            // When a device is added, "which" is an index for opening it; in the other pad events
            // it is the instance id that _pads is keyed by.
            AddGamepad(event.cdevice.which);
            break;
        case SDL_JOYDEVICEADDED:
            // SDL reports a gamepad as a joystick too, so those are left to the case above. The
            // removal below serves both kinds.
            if (!SDL_IsGameController(event.jdevice.which))
                AddJoystick(event.jdevice.which);
            break;
        case SDL_JOYDEVICEREMOVED:
            RemovePad(event.jdevice.which);
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            if (event.cbutton.button < std::size(padButtons))
                Send(_pads[event.cbutton.which].device, padButtons[event.cbutton.button],
                     {event.type == SDL_CONTROLLERBUTTONDOWN, 0});
            break;
        case SDL_CONTROLLERAXISMOTION:
            MoveAxis(_pads[event.caxis.which], event.caxis.axis);
            break;
        case SDL_JOYAXISMOTION:
            // Gamepads cause these events too and are skipped here for want of a joystick handle,
            // as the controller events serve them. The event tells of one axis, but the stick is
            // sent as a pair, so both are read; y is turned round because SDL's grows downward.
            if (Pad& pad = _pads[event.jaxis.which]; pad.joystick)
                Send(pad.device, "stick",
                     {Axis(SDL_JoystickGetAxis(pad.joystick, 0)),
                      -Axis(SDL_JoystickGetAxis(pad.joystick, 1))});
            break;
        case SDL_JOYBUTTONDOWN:
        case SDL_JOYBUTTONUP:
            if (Pad& pad = _pads[event.jbutton.which]; pad.joystick && event.jbutton.button == 0)
                Send(pad.device, "trigger", {event.type == SDL_JOYBUTTONDOWN, 0});
            break;
        }
    }

private:
    // A connected pad with its open SDL handle. AddGamepad sets the controller and AddJoystick the
    // joystick, so the other one is null and Close skips it. Copies share the handle, so it may be
    // closed through one of them alone.
    struct Pad {
        Ref<InputDevice> device;
        SDL_GameController* controller = nullptr;
        SDL_Joystick* joystick = nullptr; // of those that aren't known as a gamepad

        void Close()
        {
            if (controller)
                SDL_GameControllerClose(controller);
            if (joystick)
                SDL_JoystickClose(joystick);
        }
    };

    static void Send(InputDevice* device, std::string_view name, Vector2 value)
    {
        if (InputControl* control = device ? device->Find(name) : nullptr)
            Input::Send(*control, value);
    }

    /// Shows on each key what it writes in the player's layout.
    void NameKeys()
    {
        // The run from A to the slash holds the letters, digits and punctuation.
        for (int code = SDL_SCANCODE_A; code <= SDL_SCANCODE_SLASH; ++code) {
            SDL_Keycode key = SDL_GetKeyFromScancode(SDL_Scancode(code));
            InputControl* control = _keyboard ? _keyboard->Find(KeyName(code)) : nullptr;
            // Enter, escape, tab, backspace and space have codes up to SDLK_SPACE, and keys
            // without a character carry the mask; they keep the names that they have. On a French
            // layout the key called "q" shows "A".
            if (control && key > SDLK_SPACE && !(key & SDLK_SCANCODE_MASK))
                control->SetDisplayName(SDL_GetKeyName(key));
        }
    }

    void MoveMouse(uint32_t window, int x, int y)
    {
        WindowScale scale(window);
        Send(_mouse, "position", scale.FromTop(Vector2(x, y) * scale.unit));
    }

    void AddGamepad(int index)
    {
        SDL_GameController* controller = SDL_GameControllerOpen(index);
        if (!controller)
            return;
        // Pads of all other makes, known or not, are mapped to the buttons of the first kind.
        const char* layout = "XInputController";
        SDL_GameControllerType type = SDL_GameControllerGetType(controller);
        if (type == SDL_CONTROLLER_TYPE_PS3 || type == SDL_CONTROLLER_TYPE_PS4 ||
            type == SDL_CONTROLLER_TYPE_PS5)
            layout = "DualShockGamepad";
        SDL_JoystickID id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller));
        // The index can belong to another pad later, so the entry goes under the instance id.
        _pads[id] = {InputDevices::Add(layout), controller, nullptr};
    }

    void AddJoystick(int index)
    {
        if (SDL_Joystick* joystick = SDL_JoystickOpen(index))
            _pads[SDL_JoystickInstanceID(joystick)] = {InputDevices::Add("Joystick"), nullptr, joystick};
    }

    void RemovePad(SDL_JoystickID id)
    {
        auto found = _pads.find(id);
        if (found == _pads.end())
            return;
        // Copied, since erasing ends the entry. It leaves the map before the device is removed, so
        // whatever the removal sets off finds no closed handle there.
        Pad pad = found->second;
        _pads.erase(found);
        pad.Close();
        if (pad.device)
            InputDevices::Remove(*pad.device);
    }

    static void MoveAxis(const Pad& pad, int axis)
    {
        // Read from the controller and not from the event, which has the value of one axis while a
        // stick needs two.
        auto value = [&](SDL_GameControllerAxis of) {
            return Axis(SDL_GameControllerGetAxis(pad.controller, of));
        };
        // Triggers run from 0 to 1 and use x alone. Whatever axis is left after them and the left
        // stick counts as the right stick.
        if (axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT)
            Send(pad.device, "leftTrigger", {value(SDL_CONTROLLER_AXIS_TRIGGERLEFT), 0});
        else if (axis == SDL_CONTROLLER_AXIS_TRIGGERRIGHT)
            Send(pad.device, "rightTrigger", {value(SDL_CONTROLLER_AXIS_TRIGGERRIGHT), 0});
        else if (axis == SDL_CONTROLLER_AXIS_LEFTX || axis == SDL_CONTROLLER_AXIS_LEFTY)
            Send(pad.device, "leftStick",
                 {value(SDL_CONTROLLER_AXIS_LEFTX), -value(SDL_CONTROLLER_AXIS_LEFTY)});
        else
            Send(pad.device, "rightStick",
                 {value(SDL_CONTROLLER_AXIS_RIGHTX), -value(SDL_CONTROLLER_AXIS_RIGHTY)});
    }

    Ref<InputDevice> _mouse;
    Ref<InputDevice> _keyboard;
    std::unordered_map<SDL_JoystickID, Pad> _pads;
};

PerRun<SystemDevices> systemDevices;
} // namespace

void InputFeed::FromWindow(const SDL_Event& event)
{
    systemDevices->Hear(event);
}
