#pragma once

#include "core/bus/Messenger.h"

/// The kinds of devices that the player can hold.
enum class ControllerType : int { None, Mouse, Keyboard, Gamepad, Touch };

/// Whether it goes straight to a control; the others lead from one to the next.
constexpr bool IsPointer(ControllerType type)
{
    return type == ControllerType::Mouse || type == ControllerType::Touch;
}

/// The player took up a device of another kind.
struct NInputDeviceChanged : IMessage {
    ControllerType controlType{};
    ControllerType prevControlType{};
};

/// The frame in which that happened is over.
struct NInputDeviceReady : IMessage {
    ControllerType controlType{};
};
