#pragma once

#include "engine/object/Component.h"
#include "input/navigation/ControllerType.h"

class InputDevice;
class InputUser;
struct ActionEvent;

/// Knows the kind of device that the player used last. One in a scene serves the whole game.
class InputDeviceDetector : public Component {
public:
    static ControllerType currentType(); // a mouse at first
    static ControllerType prevType();
    /// Nothing but fingers on the screen: no gamepad lies beside it either.
    static bool isByTouchAlone();

    void OnCreate() override;

private:
    void OnAction(const ActionEvent& event);
    void SetControllerType(const InputDevice& device);
    Routine WaitForReady();

    Ref<InputUser> _playerInput;
};
