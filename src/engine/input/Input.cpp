/*
 * Collects what devices report and plays it to the actions once a frame. Send and SendText queue
 * messages; Step takes the queue and writes each value to its device, and Tell passes a changed
 * control to listeners, to the capture and then to the actions bound to it. Matching actions with
 * controls is put off: Rebind clears a flag, and BindActions does the work before the next message
 * or timed step.
 */
#include "engine/input/Input.h"

#include "engine/run/PerRun.h"

#include <algorithm>

namespace {
/// A control's new value, or text when there is no control.
struct Message {
    // Guards the bare pointer below, which is used only after this is found to be still there.
    Ref<InputDevice> device;
    InputControl* control = nullptr;
    Vector2 value{0};
    std::string text;
};

struct State {
    std::vector<Message> messages;
    std::vector<Ref<InputAction>> actions; // in order of making
    bool isBound = false;
    bool isWriting = false;
    std::function<bool(InputControl&)> capture;
    Event<const ActionEvent&> onAction;
    Event<const std::string&> onText;
    Event<InputControl&> onControl;
};
PerRun<State> state;
} // namespace

Event<const ActionEvent&>& Input::onAction()
{
    return state->onAction;
}

Event<const std::string&>& Input::onText()
{
    return state->onText;
}

Event<InputControl&>& Input::onControl()
{
    return state->onControl;
}

void Input::Capture(std::function<bool(InputControl&)> wants)
{
    state->capture = std::move(wants);
}

void Input::SetWriting(bool isWriting)
{
    state->isWriting = isWriting;
}

void Input::Send(InputControl& control, Vector2 value)
{
    state->messages.push_back({&control.device(), &control, value, {}});
}

void Input::SendText(std::string text)
{
    state->messages.push_back({{}, nullptr, {}, std::move(text)});
}

void Input::Step()
{
    // Actions keep bare pointers to controls, so a matching that is due comes before removed
    // devices are freed.
    BindActions();
    InputDevices::FreeRemoved();
    for (size_t i = 0; i < InputDevices::all().size(); ++i)
        InputDevices::all()[i]->BeginFrame();

    // Takes the queue away first: what a handler sends meanwhile lands in a new one and is heard
    // in the next step.
    for (const Message& message : std::exchange(state->messages, {})) {
        // A handler of the message before may have changed bindings.
        BindActions();
        if (!message.control) {
            state->onText(message.text);
        } else if (message.device && message.device->enabled()) {
            message.device->MakeCurrent();
            message.device->Write(*message.control, message.value);
        }
    }

    BindActions();
    for (size_t i = 0; i < state->actions.size(); ++i)
        if (InputAction* action = state->actions[i])
            action->Step();
}

void Input::Tell(InputControl& control)
{
    // Also the key that ends the writing.
    bool isForText = state->isWriting && control.isNewlyPressed() && control.device().Is("Keyboard");
    state->onControl(control);

    // A press that somebody captures is silent in all its forms: the left shift key and "shift" as well.
    std::vector<InputControl>& controls = control.device()._controls;
    auto isCaptured = [&](InputControl& each) {
        // Calls a copy, because the callback may replace or end the capture while it runs.
        return each.isNewlyPressed() && state->capture && std::function(state->capture)(each);
    };
    bool swallows = isForText || isCaptured(control);
    for (int derived : control._derivations)
        swallows = swallows || isCaptured(controls[derived]);

    auto tell = [&](InputControl& each) {
        // The mark stays from the press until the control is up, so the release of a swallowed
        // press is silent too. `isSilent` keeps the answer for this call when the mark is cleared
        // below.
        bool isSilent = each._isSwallowed = swallows || each._isSwallowed;
        if (!each.isPressed())
            each._isSwallowed = false;
        for (size_t i = 0; i < each._actions.size() && !isSilent; ++i)
            if (InputAction* action = each._actions[i])
                action->Hear(each);
    };
    tell(control);
    for (int derived : control._derivations)
        tell(controls[derived]);
}

void Input::Join(InputAction& action)
{
    state->actions.push_back(&action);
    Rebind();
}

void Input::Rebind()
{
    // Only a mark, so the lists that Tell may be walking stay whole.
    state->isBound = false;
}

void Input::BindActions()
{
    // Set before the work, so that a Rebind during it isn't lost.
    if (std::exchange(state->isBound, true))
        return;

    for (const auto& device : InputDevices::all())
        for (InputControl& control : device->_controls)
            control._actions.clear();

    std::erase_if(state->actions, [](const Ref<InputAction>& action) { return !action; });
    for (InputAction* action : state->actions)
        for (InputControl* control : action->Bind())
            control->_actions.push_back(action);
}
