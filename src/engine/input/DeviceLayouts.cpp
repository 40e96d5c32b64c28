/*
 * Defines the layouts of keyboard, pointers, gamepads and joystick, once, while the program's
 * static objects are set up. Each function chains calls that add controls to a layout, and the
 * names given here are those that the paths of bindings are matched with. Renaming a control
 * therefore silences the bindings that use its old name.
 */
#include "engine/input/Touchscreen.h"

// The kinds of devices that every game has, and their controls.

static void DefineKeyboard()
{
    DeviceLayout& keyboard = DeviceLayout::Define("Keyboard", "Keyboard");
    // The braces make a string of the one letter.
    for (char letter = 'a'; letter <= 'z'; ++letter)
        keyboard.Button({letter});
    // Each digit gives two controls, such as "5" and "numpad5", so that bindings can tell the two
    // keys apart.
    for (char digit = '0'; digit <= '9'; ++digit)
        keyboard.Button({digit}).Button(std::string("numpad") + digit);
    for (int i = 1; i <= 12; ++i)
        keyboard.Button("f" + std::to_string(i));
    for (const char* key :
         {"space",      "enter",       "escape",         "tab",          "backspace",   "upArrow",
          "downArrow",  "leftArrow",   "rightArrow",     "home",         "end",         "pageUp",
          "pageDown",   "insert",      "delete",         "leftShift",    "rightShift",  "leftCtrl",
          "rightCtrl",  "leftAlt",     "rightAlt",       "leftMeta",     "rightMeta",   "capsLock",
          "numLock",    "scrollLock",  "printScreen",    "pause",        "contextMenu", "numpadEnter",
          "numpadPlus", "numpadMinus", "numpadMultiply", "numpadDivide", "numpadPeriod"})
        keyboard.Button(key);
    // Keys whose sign is no fit name for them get both: the word for paths, the sign as the text
    // on the key.
    for (auto [name, sign] :
         {std::pair("backquote", "`"), std::pair("minus", "-"), std::pair("equals", "="),
          std::pair("leftBracket", "["), std::pair("rightBracket", "]"), std::pair("backslash", "\\"),
          std::pair("semicolon", ";"), std::pair("quote", "'"), std::pair("comma", ","),
          std::pair("period", "."), std::pair("slash", "/")})
        keyboard.Button(name, sign);
    // One name for both sides, so that a binding to "shift" needn't list two keys. The names of
    // the sides must be those added above.
    keyboard.EitherOf("shift", "leftShift", "rightShift")
        .EitherOf("ctrl", "leftCtrl", "rightCtrl")
        .EitherOf("alt", "leftAlt", "rightAlt");
}

static void DefinePointers()
{
    // Has no controls of its own here. Mouse and Touchscreen name it as their third argument, and
    // both call their place "position".
    DeviceLayout::Define("Pointer", "Pointer");
    DeviceLayout::Define("Mouse", "Mouse", "Pointer")
        .Position("position")
        .Movement("scroll")
        .Button("leftButton")
        .Button("rightButton")
        .Button("middleButton")
        .Button("backButton")
        .Button("forwardButton");

    DeviceLayout& touchscreen =
        DeviceLayout::Define("Touchscreen", "Touchscreen", "Pointer").Class<Touchscreen>();
    for (int i = 0; i < Touchscreen::maximumTouches; ++i) {
        std::string touch = "touch" + std::to_string(i);
        touchscreen.Position(touch + "/position").Button(touch + "/press").Button(touch + "/tap");
    }
    touchscreen.Position("primaryTouch/position").Button("primaryTouch/press").Button("primaryTouch/tap");
    touchscreen.Position("position").Button("press");
}

static void DefineGamepads()
{
    DeviceLayout::Define("Gamepad", "GamePad")
        .Button("buttonSouth")
        .Button("buttonEast")
        .Button("buttonWest")
        .Button("buttonNorth")
        .Button("leftShoulder")
        .Button("rightShoulder")
        .Button("select")
        .Button("start")
        .Button("leftStickPress")
        .Button("rightStickPress")
        .DirectionPad("dpad", "D-Pad")
        .Trigger("leftTrigger")
        .Trigger("rightTrigger")
        .Stick("leftStick")
        .Stick("rightStick");
    // These add no controls and name "Gamepad" as their third argument; their own names let a path
    // ask for one kind of pad.
    DeviceLayout::Define("XInputController", "GamePad", "Gamepad");
    DeviceLayout::Define("DualShockGamepad", "GamePad", "Gamepad");
    DeviceLayout::Define("Joystick", "Joystick").Button("trigger").Stick("stick");
}

// The comma operator runs the three in this order, and the value just gives the initializer
// something to keep. Static objects of other source files may be set up earlier, so their
// constructors can't count on the layouts.
[[maybe_unused]] static const bool areDefined = (DefineKeyboard(), DefinePointers(), DefineGamepads(), true);
