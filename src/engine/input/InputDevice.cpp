/*
 * Keeps each device's state as raw bytes and works out from them what its controls are worth and
 * whether they are pressed. A layout lists controls with their offsets; SetUp copies that list
 * into a device, where controls refer to each other by index. Input arrives through Write, which
 * breaks a derived control down to stored ones, refreshes the press state of what changed and what
 * is derived from it, and then tells Input. Connected devices are owned by one list, and removed
 * ones are kept until FreeRemoved.
 */
#include "engine/input/InputDevice.h"

#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <cstring>

static constexpr float pressPoint = 0.5f;
static constexpr float releasePoint = 0.375f; // lower, so that a trembling finger doesn't press twice

// ---- Controls ----

std::string InputControl::path() const
{
    // A pad of a known make is bound as any other pad.
    const DeviceLayout* layout = &_device->layout();
    // Climbs to the furthest base that still has controls. A layout based on "Gamepad" thus gives
    // "<Gamepad>/dpad/up", while a base without controls is not climbed to.
    while (layout->base() && !layout->base()->controls().empty())
        layout = layout->base();
    return "<" + layout->name() + ">/" + _name;
}

Vector2 InputControl::Stored() const
{
    const std::byte* place = _device->_state.data() + _offset;
    if (_kind == Kind::Button) {
        uint32_t bits;
        std::memcpy(&bits, place, sizeof bits);
        // Buttons can share a word: with bits 0110 and `_bit` 2, the shift gives 01 and the mask
        // leaves 1.
        return {float(bits >> _bit & 1), 0};
    }
    Vector2 value{0};
    // A trigger owns only four bytes, so only x is read and y stays 0. Reading more would take in
    // its neighbour.
    std::memcpy(&value, place, _kind == Kind::Trigger ? sizeof(float) : sizeof(Vector2));
    return value;
}

void InputControl::Store(Vector2 value)
{
    std::byte* place = _device->_state.data() + _offset;
    if (_kind == Kind::Button) {
        uint32_t bits;
        std::memcpy(&bits, place, sizeof bits);
        // Clears this button's bit and sets it again from 0.5 upward; the other 31 bits may belong
        // to other buttons and stay as they are.
        bits = (bits & ~(1u << _bit)) | uint32_t(value.x >= pressPoint) << _bit;
        std::memcpy(place, &bits, sizeof bits);
    } else {
        std::memcpy(place, &value, _kind == Kind::Trigger ? sizeof(float) : sizeof(Vector2));
    }
}

// Derived controls have no bytes of their own; their value is computed from their sources at each
// call. If a stick gives (-0.6, 0.3) after its dead zone, its left half is 0.6, its up half 0.3,
// and the other two are cut to 0.
Vector2 InputControl::value() const
{
    auto source = [&](int index) { return _device->_controls[_sources[index]].value(); };
    switch (_derived) {
    case Derived::Half:
        return {std::max(0.0f, glm::dot(source(0), _direction)), 0};
    case Derived::Directions:
        // The sources stand in the order up, down, left, right, so opposite buttons cancel out. Up
        // and right give (1, 1), normalized to about (0.71, 0.71).
        return Math::Normalize(Vector2(source(3).x - source(2).x, source(0).x - source(1).x));
    case Derived::EitherOf:
        return {std::max(source(0).x, source(1).x), 0};
    case Derived::No:
        break;
    }
    return _kind == Kind::Stick ? StickDeadzone(Stored()) : Stored();
}

// The limit depends on the earlier state: 0.45 keeps a pressed control down but doesn't press one
// that is up. Positions and movements never count as pressed. A further change while the control
// is held clears `_isNewlyPressed`.
void InputControl::Refresh()
{
    bool was = _isPressed;
    if (_kind != Kind::Position && _kind != Kind::Movement)
        _isPressed = glm::length(value()) >= (was ? releasePoint : pressPoint);
    _isNewlyPressed = _isPressed && !was;
}

Vector2 StickDeadzone(Vector2 value)
{
    constexpr float low = 0.125f, high = 0.925f;
    float length = glm::length(value);
    if (!(length > low)) // also for what is no number
        return {0, 0};
    // Keeps the direction and stretches the length between the two limits to 0 to 1: 0.525 becomes
    // 0.4 / 0.8 = 0.5, and from 0.925 on it is 1.
    return value / length * std::min(1.0f, (length - low) / (high - low));
}

// ---- Layouts ----

static std::vector<std::unique_ptr<DeviceLayout>>& Layouts()
{
    // Created at the first call, so layouts can be defined from static initializers in any file.
    // The pointers keep each layout's address fixed while the list grows; devices and based
    // layouts refer to it.
    static std::vector<std::unique_ptr<DeviceLayout>> layouts;
    return layouts;
}

DeviceLayout& DeviceLayout::Define(std::string name, std::string displayName, std::string_view base)
{
    DeviceLayout& layout = *Layouts().emplace_back(new DeviceLayout);
    layout._name = std::move(name);
    layout._displayName = std::move(displayName);
    layout._create = [] { return std::make_unique<InputDevice>(); };
    // The base has to be defined, with its controls, before this call: they are copied now, and
    // later additions to it don't arrive here. The record format isn't taken over. An unknown base
    // leaves an empty layout of plain devices.
    if ((layout._base = Named(base))) {
        layout._size = layout._base->_size;
        layout._controls = layout._base->_controls;
        layout._create = layout._base->_create;
    }
    return layout;
}

const DeviceLayout* DeviceLayout::Named(std::string_view name)
{
    for (const auto& each : Layouts())
        if (ControlPath::SameName(each->name(), name))
            return each.get();
    return nullptr;
}

bool DeviceLayout::Is(std::string_view name) const
{
    return ControlPath::SameName(_name, name) || (_base && _base->Is(name));
}

DeviceLayout& DeviceLayout::Record(std::string_view format, size_t size)
{
    for (char letter : format)
        _format = _format << 8 | uint8_t(letter);
    // Overwrites the size, so this belongs before the controls: those without an offset then land
    // behind the agreed record.
    _size = size;
    return *this;
}

int DeviceLayout::Find(std::string_view name) const
{
    for (size_t i = 0; i < _controls.size(); ++i)
        if (ControlPath::SameName(_controls[i].name(), name))
            return int(i);
    return -1;
}

InputControl& DeviceLayout::Add(std::string name, std::string displayName, InputControl::Kind kind,
                                int offset, size_t size)
{
    InputControl& control = _controls.emplace_back();
    // Has to come before `name` is moved away below.
    control._displayName = displayName.empty() ? ControlPath::ReadableName(name) : std::move(displayName);
    control._shortDisplayName = control._displayName;
    control._name = std::move(name);
    control._kind = kind;
    // With 8 bytes in use, a four-byte control without an offset lands at 8 and the size grows to
    // 12. One placed at 4 leaves it at 8. The returned reference holds only until the next Add,
    // which may move the list.
    control._offset = uint16_t(offset >= 0 ? size_t(offset) : _size);
    _size = std::max(_size, control._offset + size);
    return control;
}

// Links both ways by index, not by pointer, so that the links stay right when the list is copied
// into a based layout or a device.
void DeviceLayout::Derive(InputControl::Derived how, std::vector<int> sources)
{
    int derived = int(_controls.size()) - 1;
    for (int source : sources)
        _controls[source]._derivations.push_back(derived);
    _controls[derived]._derived = how;
    _controls[derived]._sources = std::move(sources);
}

DeviceLayout& DeviceLayout::Button(std::string name, std::string displayName, std::string shortName, int bit)
{
    // Without a place of its own it gets a word of its own.
    InputControl& control = Add(std::move(name), std::move(displayName), InputControl::Kind::Button,
                                bit >= 0 ? 0 : -1, sizeof(uint32_t));
    control._bit = uint8_t(std::max(bit, 0));
    if (!shortName.empty())
        control._shortDisplayName = std::move(shortName);
    return *this;
}

DeviceLayout& DeviceLayout::Trigger(std::string name)
{
    Add(std::move(name), {}, InputControl::Kind::Trigger, -1, sizeof(float));
    return *this;
}

DeviceLayout& DeviceLayout::Stick(std::string name, std::string displayName, std::string shortName,
                                  int offset)
{
    InputControl& control =
        Add(name, std::move(displayName), InputControl::Kind::Stick, offset, sizeof(Vector2));
    // Done before the halves are added, since adding them may invalidate `control`.
    if (!shortName.empty())
        control._shortDisplayName = std::move(shortName);

    int stick = int(_controls.size()) - 1;
    for (auto [part, direction] : {std::pair("/up", Vector2(0, 1)), std::pair("/down", Vector2(0, -1)),
                                   std::pair("/left", Vector2(-1, 0)), std::pair("/right", Vector2(1, 0))}) {
        Add(name + part, {}, InputControl::Kind::Trigger, 0, 0)._direction = direction;
        Derive(InputControl::Derived::Half, {stick});
    }
    return *this;
}

DeviceLayout& DeviceLayout::Position(std::string name)
{
    Add(std::move(name), {}, InputControl::Kind::Position, -1, sizeof(Vector2));
    return *this;
}

DeviceLayout& DeviceLayout::Movement(std::string name)
{
    Add(std::move(name), {}, InputControl::Kind::Movement, -1, sizeof(Vector2));
    return *this;
}

DeviceLayout& DeviceLayout::DirectionPad(std::string name, std::string displayName)
{
    // The four buttons must follow in this order, as value() and Write rely on it.
    int first = int(_controls.size());
    Button(name + "/up", displayName + " Up");
    Button(name + "/down", displayName + " Down");
    Button(name + "/left", displayName + " Left");
    Button(name + "/right", displayName + " Right");
    Add(std::move(name), std::move(displayName), InputControl::Kind::Stick, 0, 0);
    Derive(InputControl::Derived::Directions, {first, first + 1, first + 2, first + 3});
    return *this;
}

DeviceLayout& DeviceLayout::EitherOf(std::string name, const char* one, const char* other)
{
    // Both buttons have to be in the layout already.
    std::vector<int> sources{Find(one), Find(other)};
    Add(std::move(name), {}, InputControl::Kind::Button, 0, 0);
    Derive(InputControl::Derived::EitherOf, std::move(sources));
    return *this;
}

// ---- Devices ----

void InputDevice::SetUp(const DeviceLayout& layout)
{
    _layout = &layout;
    _displayName = layout.displayName();
    _controls = layout.controls();
    // New bytes are zero, so everything starts out released.
    _state.resize(layout._size);
    for (InputControl& control : _controls)
        control._device = this;
    FinishSetup();
}

InputControl* InputDevice::Find(std::string_view name)
{
    int index = _layout->Find(name);
    return index < 0 ? nullptr : &_controls[index];
}

void InputDevice::MakeCurrent()
{
    static PerRun<int64_t> uses;
    _lastUse = ++*uses;
}

void InputDevice::Write(InputControl& control, Vector2 value)
{
    if (control._derived == InputControl::Derived::Half) {
        // A stick can't be pushed two ways at once.
        InputControl& stick = _controls[control._sources[0]];
        Vector2 along = glm::abs(control._direction);
        // Replaces only the half's own axis: a stick at (0.3, 0.8) whose left half gets 1 becomes
        // (-1, 0.8). It starts from the stored value, so the dead zone isn't applied twice.
        return Write(stick, stick.Stored() * (Vector2(1) - along) + control._direction * value.x);
    }
    if (control._derived == InputControl::Derived::Directions) {
        // For (-1, 0) only left gets 1. Zero and negative parts are below the press point and
        // release their button.
        float parts[] = {value.y, -value.y, -value.x, value.x};
        for (int i = 0; i < 4; ++i)
            Write(_controls[control._sources[i]], {parts[i], 0});
        return;
    }
    if (control._derived == InputControl::Derived::EitherOf)
        return Write(_controls[control._sources[0]], value);

    Vector2 before = control.Stored();
    control.Store(value);
    // Compares what was stored, not what was passed in: a button that is down and gets 0.7 is
    // still 1, and nobody is told.
    if (control.Stored() == before)
        return;

    control.Refresh();
    // Derived controls are brought up to date before anyone is told, so listeners see a consistent
    // device.
    for (int derived : control._derivations)
        _controls[derived].Refresh();
    OnWritten(control);
    Input::Tell(control);
}

void InputDevice::BeginFrame()
{
    OnNewFrame();
    for (InputControl& control : _controls)
        if (control.kind() == InputControl::Kind::Movement)
            Write(control, {0, 0});
}

void InputDevice::ReleaseAll()
{
    _isLeaving = true;
    // Derived controls follow from the stored ones. A position stays, as there is nothing to
    // release about it.
    for (InputControl& control : _controls)
        if (!control.isDerived() && control.kind() != InputControl::Kind::Position)
            Write(control, {0, 0});
    _isLeaving = false;
}

void InputDevice::SetEnabled(bool enabled)
{
    // Only the change from enabled to disabled releases, and it does so while `_enabled` is still
    // true.
    if (!enabled && _enabled)
        ReleaseAll();
    _enabled = enabled;
}

struct ConnectedDevices {
    std::vector<std::unique_ptr<InputDevice>> all;
    std::vector<std::unique_ptr<InputDevice>> removed; // actions may still know their controls
    Event<InputDevice&> onAdded;
    Event<InputDevice&> onRemoved;
};
static PerRun<ConnectedDevices> devices;

const std::vector<std::unique_ptr<InputDevice>>& InputDevices::all()
{
    return devices->all;
}

Event<InputDevice&>& InputDevices::onAdded()
{
    return devices->onAdded;
}

Event<InputDevice&>& InputDevices::onRemoved()
{
    return devices->onRemoved;
}

InputDevice* InputDevices::Add(std::string_view name)
{
    const DeviceLayout* layout = DeviceLayout::Named(name);
    if (!layout)
        return nullptr;

    InputDevice& device = *devices->all.emplace_back(layout->_create());
    device.SetUp(*layout);
    // The device is listed and has its controls by now, so rebinding can already find them.
    // Listeners hear of it last.
    Input::Rebind();
    device.OnAdded();
    devices->onAdded(device);
    return &device;
}

void InputDevices::Remove(InputDevice& device)
{
    device.ReleaseAll();

    auto place = std::find_if(devices->all.begin(), devices->all.end(),
                              [&](const auto& each) { return each.get() == &device; });
    if (place == devices->all.end())
        return;
    // Moved, not destroyed, so `device` stays valid for the calls below and for whoever still
    // holds its controls.
    devices->removed.push_back(std::move(*place));
    devices->all.erase(place);
    Input::Rebind();
    devices->onRemoved(device);
    device.EndLife();
}

void InputDevices::FreeRemoved()
{
    // Ends the removed devices' memory, so pointers to them or their controls must not be used
    // afterwards.
    devices->removed.clear();
}

InputDevice* InputDevices::Current(std::string_view layout)
{
    InputDevice* current = nullptr;
    // Devices of based layouts count too, and so do disabled ones. On a tie the one that was
    // connected earlier stays.
    for (const auto& each : devices->all)
        if (each->Is(layout) && (!current || each->_lastUse > current->_lastUse))
            current = each.get();
    return current;
}
