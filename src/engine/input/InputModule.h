#pragma once

#include "engine/event/Listening.h"
#include "engine/input/InputAction.h"
#include "engine/object/Component.h"

#include <functional>

class EventSystem;

/// Brings the devices to the canvas: the mouse and touches as pointers, and the actions "Navigate", "Submit"
/// and "Cancel". Stands beside the event system, which hears of everything at the beginning of the update,
/// when all handlers of actions have run.
class InputModule : public Component {
public:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    friend struct Description<InputModule>;

    void OnControl(InputControl& control);
    void OnAction(const ActionEvent& event);
    void TellTouches(EventSystem& events);

    Ref<InputActions> _actions;
    std::string _map = "UI";
    std::vector<std::function<void(EventSystem&)>> _heard; // since the last update, but for touches
    std::vector<int> _touching;                            // those that are pressed on the canvas
    Listening _whileEnabled;
};
