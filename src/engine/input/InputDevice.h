#pragma once

#include "engine/event/Event.h"
#include "engine/math/Math.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class InputAction;
class InputDevice;

/// Something on a device that can be pressed, pushed or moved.
class InputControl {
public:
    enum class Kind : uint8_t {
        Button,
        Trigger,  // a button that knows how far it is pressed
        Stick,    // -1 to 1 in both directions, with a dead zone
        Position, // on the screen, in pixels
        Movement  // since the last frame
    };

    /// "buttonSouth", or "dpad/up" for a part of another control.
    const std::string& name() const { return _name; }
    const std::string& displayName() const { return _displayName; }
    const std::string& shortDisplayName() const { return _shortDisplayName; }
    void SetDisplayName(std::string name) { _displayName = std::move(name); }
    Kind kind() const { return _kind; }
    InputDevice& device() const { return *_device; }
    /// How a binding names it: "<Gamepad>/dpad/up".
    std::string path() const;

    /// Buttons and triggers have their value in x.
    Vector2 value() const;
    /// Half way down, or a stick half way out.
    bool isPressed() const { return _isPressed; }
    /// Made of other controls of its device, or a part of one.
    bool isDerived() const { return !_sources.empty(); }
    /// It went down with the change that is being heard.
    bool isNewlyPressed() const { return _isNewlyPressed; }
    /// Its press was captured: for actions it is up until it is released.
    bool isSwallowed() const { return _isSwallowed; }

private:
    friend class DeviceLayout;
    friend class InputDevice;
    friend class Input;

    enum class Derived : uint8_t { No, Half, Directions, EitherOf };

    /// Takes a new value over into `_isPressed`.
    void Refresh();
    Vector2 Stored() const;
    void Store(Vector2 value);

    std::string _name;
    std::string _displayName;
    std::string _shortDisplayName;
    Kind _kind = Kind::Button;
    Derived _derived = Derived::No;
    bool _isPressed = false;
    bool _isNewlyPressed = false;
    bool _isSwallowed = false;
    uint8_t _bit = 0;
    uint16_t _offset = 0;  // in the device's state
    Vector2 _direction{0}; // of a half
    InputDevice* _device = nullptr;
    std::vector<int> _sources;              // what it is derived from, and
    std::vector<int> _derivations;          // what is derived from it: places among the device's controls
    std::vector<Ref<InputAction>> _actions; // that are bound to it
};

/// The value of a stick without its trembling rest, and full before its very edge.
Vector2 StickDeadzone(Vector2 value);

/// A kind of device: its controls, and where each of them stands in the device's state.
class DeviceLayout {
public:
    /// Adds a kind, once in the program's life. `name` is what paths call it; its devices get the display
    /// name. One that is based on another has all its controls.
    static DeviceLayout& Define(std::string name, std::string displayName, std::string_view base = {});
    DeviceLayout(const DeviceLayout&) = delete;

    /// The code and size of the state record, for devices that have an agreed one.
    DeviceLayout& Record(std::string_view format, size_t size);
    /// The class of its devices, where it isn't the plain one.
    template <class T>
    DeviceLayout& Class()
    {
        _create = [] { return std::unique_ptr<InputDevice>(new T); };
        return *this;
    }

    // Controls take the next free place in the state unless one is given. An empty display name is made from
    // the name.
    DeviceLayout& Button(std::string name, std::string displayName = {}, std::string shortName = {},
                         int bit = -1);
    DeviceLayout& Trigger(std::string name);
    DeviceLayout& Stick(std::string name, std::string displayName = {}, std::string shortName = {},
                        int offset = -1);
    DeviceLayout& Position(std::string name);
    DeviceLayout& Movement(std::string name);
    /// Four buttons "up", "down", "left" and "right", and their common direction.
    DeviceLayout& DirectionPad(std::string name, std::string displayName);
    /// Pressed while one of two buttons is.
    DeviceLayout& EitherOf(std::string name, const char* one, const char* other);

    const std::string& name() const { return _name; }
    const std::string& displayName() const { return _displayName; }
    const DeviceLayout* base() const { return _base; }
    /// "ORVN" packed with its first letter in the highest byte; 0 without an agreed record.
    uint32_t format() const { return _format; }
    /// Whether it is the layout of that name or based on it. Case doesn't matter.
    bool Is(std::string_view name) const;
    const std::vector<InputControl>& controls() const { return _controls; }

    static const DeviceLayout* Named(std::string_view name);

private:
    friend class InputDevice;
    friend class InputDevices;

    DeviceLayout() = default;

    InputControl& Add(std::string name, std::string displayName, InputControl::Kind kind, int offset,
                      size_t size);
    int Find(std::string_view name) const;
    /// Of the control added last.
    void Derive(InputControl::Derived how, std::vector<int> sources);

    std::string _name;
    std::string _displayName;
    const DeviceLayout* _base = nullptr;
    uint32_t _format = 0;
    size_t _size = 0;
    std::vector<InputControl> _controls;
    std::unique_ptr<InputDevice> (*_create)();
};

/// One connected device.
class InputDevice : public Object {
public:
    const DeviceLayout& layout() const { return *_layout; }
    /// Of a kind, or of one based on it: `Is("Gamepad")`.
    bool Is(std::string_view layout) const { return _layout->Is(layout); }
    /// For people: "Mouse", "Keyboard", "Touchscreen", "GamePad", or the device's own.
    const std::string& displayName() const { return _displayName; }

    /// A disabled device is silent; what was pressed on it is released.
    bool enabled() const { return _enabled; }
    void SetEnabled(bool enabled);

    std::vector<InputControl>& controls() { return _controls; }
    /// By name, whatever its case; none when there is no such control.
    InputControl* Find(std::string_view name);
    /// It is being disabled or removed: what is released now was not let go by the player.
    bool isLeaving() const { return _isLeaving; }
    /// The raw record of all its controls.
    const std::vector<std::byte>& state() const { return _state; }

    /// The latest of its kind that spoke.
    virtual void MakeCurrent();
    virtual void OnAdded() { MakeCurrent(); }

protected:
    /// All controls are there.
    virtual void FinishSetup() {}
    /// A control got a new value; actions have not heard of it yet.
    virtual void OnWritten(InputControl&) {}
    virtual void OnNewFrame() {}

    /// Takes a value over and tells the actions.
    void Write(InputControl& control, Vector2 value);

private:
    friend class InputControl;
    friend class InputDevices;
    friend class Input;

    void SetUp(const DeviceLayout& layout);
    void BeginFrame();
    void ReleaseAll();

    const DeviceLayout* _layout = nullptr;
    std::string _displayName;
    bool _enabled = true;
    bool _isLeaving = false;
    int64_t _lastUse = 0;
    std::vector<InputControl> _controls;
    std::vector<std::byte> _state;
};

/// The connected devices, in the order in which they came.
class InputDevices {
public:
    static const std::vector<std::unique_ptr<InputDevice>>& all();
    /// None when there is no such layout.
    static InputDevice* Add(std::string_view layout);
    /// What was pressed on it is released first.
    static void Remove(InputDevice& device);

    /// The one of that kind that was used last; none when there is none.
    static InputDevice* Current(std::string_view layout);

    static Event<InputDevice&>& onAdded();
    static Event<InputDevice&>& onRemoved();

private:
    friend class Input;

    static void FreeRemoved();
};
