#pragma once

#include "engine/event/Event.h"
#include "engine/input/InputAction.h"
#include "engine/input/InputDevice.h"

#include <functional>
#include <string>

// Game code hears actions (InputAction.h), which a .controls file binds to controls. Tests and journeys press those
// controls through InputFeed.h, as the real devices do.

/// Where devices and actions meet. Everything that the devices said since the last frame is heard in one step
/// at the frame's start, in order; all handlers run inside it.
class Input {
public:
    /// Hears every phase of every action.
    static Event<const ActionEvent&>& onAction();
    /// Text that the player typed, in UTF-8.
    static Event<const std::string&>& onText();
    /// A control has a new value. For those who need the devices themselves, before actions hear of it.
    static Event<InputControl&>& onControl();

    /// Asked about every newly pressed control before the actions are. When it answers true, no action hears
    /// of that press. Replaces the one before; an empty one ends it.
    static void Capture(std::function<bool(InputControl&)> wants);
    /// While the player writes, no action hears the keyboard.
    static void SetWriting(bool isWriting);

    /// Says a control's new value, to be heard in order.
    static void Send(InputControl& control, Vector2 value);
    static void SendText(std::string text);

    /// The frame's part.
    static void Step();

    // ---- For this room ----

    /// A control of a device has just changed.
    static void Tell(InputControl& control);
    static void Join(InputAction& action);
    /// Bindings are to be matched with the controls anew.
    static void Rebind();

private:
    static void BindActions();
};
