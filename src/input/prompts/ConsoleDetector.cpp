/*
 * Works out the device kind and console family that prompts should show, and announces them with
 * `NControllerUpdate`. Lost or regained devices, performed actions, device messages and queries
 * all lead to `OnDeviceUpdate`. It compares the player's devices with what was stored last, and
 * stores and sends only when something differs. Until `OnInputDeviceReady` has run once, updates
 * are dropped.
 */
#include "input/prompts/ConsoleDetector.h"

#include "core/messages/ScreenMessages.h"
#include "engine/input/Input.h"
#include "engine/input/InputUser.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "engine/window/Window.h"
#include "input/navigation/InputDeviceDetector.h"
#include "input/prompts/ControllerIconMapper.h"

COMPONENT(ConsoleDetector)
    .needs("playerInput", &ConsoleDetector::_playerInput)
    .needs("iconMapper", &ConsoleDetector::_iconMapper)
    .field("hasBeenPCInput", &ConsoleDetector::_hasBeenPCInput);

static PerRun<Ref<ControllerIconMapper>> mapper;

ControllerIconMapper* ConsoleDetector::iconMapper()
{
    return *mapper;
}

void ConsoleDetector::OnCreate()
{
    *mapper = _iconMapper;
    _playerInput->onDeviceLost.Add(this, &ConsoleDetector::Refresh);
    _playerInput->onDeviceRegained.Add(this, &ConsoleDetector::Refresh);
    Input::onAction().Add(this, &ConsoleDetector::OnAction);
    Messenger::AddPersistentListener<QConsoleType, &ConsoleDetector::OnConsoleTypeAsked>(this);
    Messenger::AddPersistentListener<NInputDeviceReady, &ConsoleDetector::OnInputDeviceReady>(this);
    Messenger::AddPersistentListener<NInputDeviceChanged, &ConsoleDetector::OnInputDeviceChanged>(this);
}

void ConsoleDetector::OnStart()
{
    // `InputDeviceDetector` sends nothing while the kind stays the mouse it starts with, so no
    // ready message may have come. An inactive player input leaves it to a later message.
    if (!_isReady && _playerInput->isActiveAndEnabled())
        OnInputDeviceReady();
}

ConsoleType ConsoleDetector::consoleType()
{
    // Looks at the devices first, so merely asking can store a new state and send
    // `NControllerUpdate`.
    Refresh();
    return _consoleType;
}

ControllerType ConsoleDetector::controllerType()
{
    // Passes the detector's kind, so the comparison is by kind here and not by device name as in
    // `Refresh`.
    OnDeviceUpdate(InputDeviceDetector::currentType());
    return _controllerType;
}

void ConsoleDetector::Refresh()
{
    OnDeviceUpdate(ControllerType::None);
}

void ConsoleDetector::OnAction(const ActionEvent& event)
{
    if (event.phase == InputPhase::Performed)
        Refresh();
}

void ConsoleDetector::OnInputDeviceReady()
{
    // Has to be set before `Refresh`, as `OnDeviceUpdate` returns at once without it.
    _isReady = true;
    Refresh();
}

void ConsoleDetector::OnInputDeviceChanged(NInputDeviceChanged& message)
{
    // Comes before the cursor is set, because the test below reads the `_controllerType` that this
    // call may change.
    OnDeviceUpdate(message.controlType);
    Window::ShowCursor(_controllerType == ControllerType::Mouse ||
                       _controllerType == ControllerType::Keyboard);
}

void ConsoleDetector::OnConsoleTypeAsked(QConsoleType& query)
{
    query.consoleType = consoleType();
    query.controllerType = controllerType();
}

bool ConsoleDetector::hasPotentialPCInput() const
{
    // An empty name means that no device has been stored yet. A mouse that is merely present is
    // enough as well, whichever device is in use.
    return _hasBeenPCInput || _deviceName.empty() || _deviceName == "Mouse" || _deviceName == "Keyboard" ||
           InputDevices::Current("Mouse");
}

static ControllerType KindNamed(const std::string& deviceName)
{
    static constexpr std::pair<const char*, ControllerType> kinds[] = {
        {"Touchscreen", ControllerType::Touch},
        {"Mouse", ControllerType::Mouse},
        {"Keyboard", ControllerType::Keyboard},
        {"GamePad", ControllerType::Gamepad},
    };
    // Compares the whole display name; any name outside the table gives `None`.
    for (const auto& [name, kind] : kinds)
        if (deviceName == name)
            return kind;
    return ControllerType::None;
}

void ConsoleDetector::OnDeviceUpdate(ControllerType kind)
{
    if (!_isReady)
        return;
    std::string name;
    ConsoleType console = ConsoleType::None;
    // `hasPotentialPCInput` doesn't depend on the device, so when it holds, the loop stops at the
    // first one. Otherwise it stops at a device named "Mouse", or ends with the name of the last.
    for (const InputDevice* device : _playerInput->devices()) {
        name = device->displayName();
        if (name == "Mouse" || hasPotentialPCInput()) {
            console = ConsoleType::PC;
            break;
        }
    }
    // With no devices the former state stays, and no message goes out.
    if (name.empty())
        return;

    // Without a given kind the device name decides; with one, only the kind does. Two pads with
    // different names are thus the same for a given `Gamepad`, but not for `Refresh`.
    bool isKnown = kind == ControllerType::None ? name == _deviceName : kind == _controllerType;
    if (isKnown)
        return;
    if (kind == ControllerType::None)
        kind = KindNamed(name);

    // A recognised pad overrides the family from the loop: with a mouse and an XInput pad, PC
    // becomes Xbox. Other pads leave it as it was.
    if (const InputDevice* gamepad = InputDevices::Current("Gamepad")) {
        if (gamepad->Is("XInputController"))
            console = ConsoleType::Xbox;
        else if (gamepad->Is("DualShockGamepad") ||
                 gamepad->displayName().find("DualSense") != std::string::npos)
            console = ConsoleType::Playstation;
    }

    // Stored before the dispatch, so a listener that asks back is answered from the new state.
    _deviceName = name;
    _consoleType = console;
    _controllerType = kind;
    Messenger::Dispatch(
        NControllerUpdate{.scheme = _iconMapper, .consoleType = console, .controllerType = kind});
}
