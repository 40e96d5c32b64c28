/*
 * Tracks which kind of device the player is using and announces a change of kind. Performed
 * actions arrive in `OnAction`, and `SetControllerType` turns their device into a kind and stores
 * it. A change sends `NInputDeviceChanged` at once and `NInputDeviceReady` at the end of the
 * frame. The kinds live in state shared by the whole run, which the static getters read without an
 * instance.
 */
#include "input/navigation/InputDeviceDetector.h"

#include "engine/input/Input.h"
#include "engine/input/InputUser.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

COMPONENT(InputDeviceDetector);

struct DeviceKinds {
    ControllerType current = ControllerType::Mouse;
    ControllerType previous = ControllerType::Mouse;
};

static PerRun<DeviceKinds> kinds;

ControllerType InputDeviceDetector::currentType()
{
    return kinds->current;
}

ControllerType InputDeviceDetector::prevType()
{
    return kinds->previous;
}

/// A gamepad that the system makes of other things, and calls "uinput", is none in the player's hands.
static bool HasRealGamepad()
{
    const InputDevice* pad = InputDevices::Current("Gamepad");
    return pad && pad->displayName().find("uinput") == std::string::npos;
}

bool InputDeviceDetector::isByTouchAlone()
{
    return currentType() == ControllerType::Touch && !HasRealGamepad();
}

void InputDeviceDetector::OnCreate()
{
    Input::onAction().Add(this, &InputDeviceDetector::OnAction);
    _playerInput = Get<InputUser>();
    // A gamepad that is present at the start counts as in use before any button is pressed. The
    // first one found ends the search.
    for (const auto& device : InputDevices::all())
        if (device->Is("Gamepad"))
            return SetControllerType(*device);
}

void InputDeviceDetector::OnAction(const ActionEvent& event)
{
    // The other phases of an action are ignored, so a press counts once it is performed.
    if (event.phase != InputPhase::Performed)
        return;
    // A mouse that is touched by chance takes nothing away from a gamepad player.
    if (_playerInput && event.device().Is("Mouse") && _playerInput->currentControlScheme() == "Gamepad" &&
        currentType() == ControllerType::Gamepad)
        return;
    SetControllerType(event.device());
}

static ControllerType KindOf(const InputDevice& device)
{
    static constexpr std::pair<const char*, ControllerType> layouts[] = {
        {"Mouse", ControllerType::Mouse},
        {"Keyboard", ControllerType::Keyboard},
        {"Gamepad", ControllerType::Gamepad},
        {"Touchscreen", ControllerType::Touch},
    };
    for (const auto& [layout, kind] : layouts)
        if (device.Is(layout))
            return kind;
    // A device of no listed layout keeps the current kind, which makes `SetControllerType` return
    // without a message.
    return kinds->current;
}

void InputDeviceDetector::SetControllerType(const InputDevice& device)
{
    ControllerType kind = KindOf(device);
    if (kind == kinds->current)
        return;
    // Stored before the dispatch, so listeners that call `currentType` already get the new kind.
    // From mouse to gamepad, `previous` becomes mouse and `current` gamepad.
    kinds->previous = std::exchange(kinds->current, kind);
    Messenger::Dispatch(
        NInputDeviceChanged{.controlType = kinds->current, .prevControlType = kinds->previous});
    // Drops a wait that is still running, so two changes within one frame end in a single ready
    // message, which carries the last kind.
    StopRoutines();
    Start(WaitForReady());
}

Routine InputDeviceDetector::WaitForReady()
{
    co_await EndOfFrame{};
    Messenger::Dispatch(NInputDeviceReady{.controlType = currentType()});
}
