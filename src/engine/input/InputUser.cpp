/*
 * Follows which control scheme the player is using by listening to controls and to devices coming
 * and going. The first device that fits a scheme chooses it, and OnControl may change it later.
 * The loss of a device keeps the scheme but sets _hasLost, which stays until a device of that
 * scheme comes or another scheme takes over.
 */
#include "engine/input/InputUser.h"

#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"

#include <algorithm>

COMPONENT(InputUser).field("actions", &InputUser::_actions);

static bool Uses(const ControlScheme& scheme, const InputDevice& device)
{
    return std::any_of(scheme.devices.begin(), scheme.devices.end(),
                       [&](const auto& each) { return device.Is(ControlPath::Layout(each.path)); });
}

const std::string& InputUser::currentControlScheme() const
{
    static const std::string none;
    return _scheme ? _scheme->name : none;
}

std::vector<InputDevice*> InputUser::devices() const
{
    std::vector<InputDevice*> paired;
    for (const auto& device : InputDevices::all())
        if (_scheme && Uses(*_scheme, *device))
            paired.push_back(device.get());
    return paired;
}

const ControlScheme* InputUser::SchemeOf(const InputDevice& device) const
{
    if (!_actions)
        return nullptr;
    // The earliest scheme that lists the device wins when several do.
    const std::vector<ControlScheme>& schemes = _actions->schemes();
    auto found =
        std::find_if(schemes.begin(), schemes.end(), [&](const auto& each) { return Uses(each, device); });
    return found == schemes.end() ? nullptr : &*found;
}

void InputUser::OnEnable()
{
    _whileEnabled.To(Input::onControl(), this, &InputUser::OnControl);
    _whileEnabled.To(InputDevices::onAdded(), this, &InputUser::OnAdded);
    _whileEnabled.To(InputDevices::onRemoved(), this, &InputUser::OnRemoved);
    // Those connected before now are taken in like new ones, so a scheme can be chosen at once.
    for (const auto& device : InputDevices::all())
        OnAdded(*device);
}

void InputUser::OnControl(InputControl& control)
{
    bool isPress = control.isNewlyPressed() && control.kind() != InputControl::Kind::Stick;
    // With no device of the scheme left, moving a mouse or a stick is enough to change.
    bool isEmptyHanded = _hasLost && devices().empty();
    if (!isPress && !isEmptyHanded)
        return;
    const ControlScheme* scheme = SchemeOf(control.device());
    if (!scheme || scheme == _scheme)
        return;
    _scheme = scheme;
    _hasLost = false;
}

void InputUser::OnAdded(InputDevice& device)
{
    const ControlScheme* scheme = SchemeOf(device);
    if (!_scheme)
        _scheme = scheme;
    // The exchange comes last in the condition, so a device of another scheme leaves the loss
    // standing.
    if (scheme && scheme == _scheme && std::exchange(_hasLost, false))
        onDeviceRegained();
}

void InputUser::OnRemoved(InputDevice& device)
{
    if (!_scheme || !Uses(*_scheme, device))
        return;
    _hasLost = true;
    onDeviceLost();
}
