#pragma once

#include "engine/event/Listening.h"
#include "engine/input/InputAction.h"
#include "engine/object/Component.h"

/// The player's devices: those of the control scheme in use. A press on a device of another scheme changes to
/// that one; moving a mouse or touching a stick doesn't, unless the last device in use has gone.
class InputUser : public Component {
public:
    /// "Gamepad", "Keyboard&Mouse" and so on; empty while there is no device.
    const std::string& currentControlScheme() const;
    /// Those that are connected, in the order in which they came.
    std::vector<InputDevice*> devices() const;

    Event<> onDeviceLost;
    /// One came for the scheme whose device was lost.
    Event<> onDeviceRegained;

    void OnEnable() override;
    void OnDisable() override { _whileEnabled.End(); }

private:
    friend struct Description<InputUser>;

    void OnControl(InputControl& control);
    void OnAdded(InputDevice& device);
    void OnRemoved(InputDevice& device);
    const ControlScheme* SchemeOf(const InputDevice& device) const;

    Ref<InputActions> _actions;
    const ControlScheme* _scheme = nullptr;
    bool _hasLost = false;
    Listening _whileEnabled;
};
