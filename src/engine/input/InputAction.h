#pragma once

#include "engine/assets/Asset.h"
#include "engine/event/Event.h"
#include "engine/json/Json.h"
#include "engine/math/Math.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Input that the player does, apart from the controls that it is done with.

class InputAction;
class InputActions;
class InputControl;
class InputDevice;

/// Which control works an action. A composite binding is followed by its parts.
struct InputBinding {
    std::string name; // of the composite or the part
    std::string id;
    std::string path; // of a composite: its kind
    std::string interactions;
    std::string processors;
    std::string groups; // of control schemes, separated by ";"
    bool isComposite = false;
    bool isPartOfComposite = false;

    // What the player changed; none where the authored value holds.
    std::optional<std::string> overridePath;
    std::optional<std::string> overrideInteractions;
    std::optional<std::string> overrideProcessors;

    const std::string& effectivePath() const { return overridePath ? *overridePath : path; }
    const std::string& effectiveInteractions() const
    {
        return overrideInteractions ? *overrideInteractions : interactions;
    }
    bool isOverridden() const { return overridePath || overrideInteractions || overrideProcessors; }
    bool IsInGroup(std::string_view group) const;
};

/// Picks bindings by a group and an authored path, whatever their case; an empty one fits all.
struct BindingMask {
    std::string group;
    std::string path;

    bool Fits(const InputBinding& binding) const;
};

enum class InputPhase { Started, Performed, Canceled };

/// What a handler learns about the phase that an action has reached.
struct ActionEvent {
    InputAction& action;
    InputPhase phase;
    InputControl& control; // that caused it

    InputDevice& device() const;
};

/// Something that the player can do, whatever control is bound to it.
///
/// A button starts and performs when it goes down and is canceled when it comes up. A value starts and
/// performs when it leaves zero, performs with each change, and is canceled at zero. Pass-through performs
/// with every change of any control. "Hold(duration=2)" on a binding performs after that real time,
/// "MultiTap(tapCount=5)" with the last tap of a quick series; both start with the first press, and are
/// canceled when it comes to nothing.
class InputAction final : public Object {
public:
    enum class Type { Button, Value, PassThrough };

    /// One that belongs to no map, such as `{"any", "/*/<button>"}`.
    InputAction(std::string name, std::string path);

    const std::string& name() const { return _name; }
    const std::string& id() const { return _id; }
    Type type() const { return _type; }
    const std::string& mapName() const { return _mapName; }

    bool enabled() const { return _enabled; }
    void Enable();
    /// Cancels what it is doing; it reads as zero.
    void Disable();

    Event<const ActionEvent&> started;
    Event<const ActionEvent&> performed;
    Event<const ActionEvent&> canceled;

    Vector2 Read() const { return _value; }
    bool isPressed() const { return _isPressed; }
    bool WasPressedThisFrame() const;
    bool WasReleasedThisFrame() const;

    const std::vector<InputBinding>& bindings() const { return _bindings; }
    /// The first that fits; -1 when there is none.
    int FindBinding(const BindingMask& mask) const;
    void OverrideBinding(int index, std::string path);
    void RemoveOverrides();

private:
    friend class Input;
    friend class InputActions;

    /// A binding that is no part of another, matched with the connected controls.
    struct Source {
        enum class Kind { Plain, Directions, Modifiers };
        enum class Interaction { None, Hold, MultiTap };
        struct Part {
            std::string name;
            std::vector<InputControl*> controls;
        };

        int binding = 0;
        Kind kind = Kind::Plain;
        std::vector<Part> parts; // a plain binding is one without a name
        Interaction interaction = Interaction::None;
        float duration = 0; // of a hold
        int tapCount = 0;
        bool wasPressed = false;

        bool Has(const InputControl& control) const;
        bool IsPressed(std::string_view part) const;
        bool isPressed() const;
    };
    struct Reading {
        Vector2 value{0};
        float strength = 0;
        InputControl* control = nullptr;
    };

    InputAction() = default;

    /// Matches the bindings with the connected controls. Answers each of these once.
    std::vector<InputControl*> Bind();
    bool IsHeard(const InputControl& control) const;
    void ReadInteractions(Source& source);

    void Hear(InputControl& control);
    void HearButton(InputControl& control, bool isNewPress);
    void HearValue(InputControl* changed);
    void HearInteraction(const Source& source, InputControl& control, bool wasPressed);
    /// What time brings: a hold is long enough, a tap comes too late.
    void Step();
    Reading Strongest(const InputControl* changed) const;

    void Complete();
    void StartAnew();
    void SetPressed(bool pressed);
    void Raise(InputPhase phase, InputControl& control);
    void Cancel();

    std::string _name;
    std::string _id;
    std::string _mapName;
    const InputActions* _definition = nullptr;
    Type _type = Type::Button;
    bool _hasStickDeadzone = false;
    bool _checksInitialState = false;
    std::vector<InputBinding> _bindings;
    std::vector<Source> _sources;

    bool _enabled = false;
    bool _isToBeChecked = false; // its controls may have been held before it was enabled
    bool _isActive = false;      // between started and canceled
    bool _isPressed = false;
    Vector2 _value{0};
    int64_t _pressedFrame = -1;
    int64_t _releasedFrame = -1;
    Ref<InputDevice> _device;
    InputControl* _control = nullptr; // of that device, that worked the action last

    int _interacting = -1;        // the binding whose interaction runs
    double _interactingSince = 0; // real time of the last press or release
    int _taps = 0;
};

/// Actions that are switched together.
class ActionMap {
public:
    /// A binding's place: the action, and the index among its bindings.
    struct Place {
        InputAction* action;
        int index;

        const InputBinding& binding() const { return action->bindings()[index]; }
    };

    const std::string& name() const { return _name; }
    const std::vector<std::unique_ptr<InputAction>>& actions() const { return _actions; }
    /// In the order of the file.
    const std::vector<Place>& bindings() const { return _bindings; }

    /// None when it has no such action.
    InputAction* Find(std::string_view action) const;

    void Enable();
    void Disable();
    bool enabled() const; // some action is

private:
    friend class InputActions;

    std::string _name;
    std::vector<std::unique_ptr<InputAction>> _actions;
    std::vector<Place> _bindings;
};

/// Devices that are played with together.
struct ControlScheme {
    struct Device {
        std::string path;
        bool isOptional = false;
    };

    std::string name;
    std::string group;
    std::vector<Device> devices;
};

/// A file of maps, actions, bindings and control schemes; its ending is ".controls".
class InputActions final : public Asset {
public:
    /// None, with the reason in `problem`, when the text is no definition. Bindings of unknown actions are a
    /// problem as well.
    static std::unique_ptr<InputActions> Parse(std::string_view text, std::string& problem);

    const std::vector<ControlScheme>& schemes() const { return _schemes; }
    std::vector<InputAction*> actions() const;
    std::vector<ActionMap::Place> bindings() const;

    ActionMap* FindMap(std::string_view name) const;
    /// By "Map/Action", by name or by id.
    InputAction* FindAction(std::string_view nameOrId) const;

    void Enable();
    void Disable();

    /// Only bindings that fit are heard.
    const std::optional<BindingMask>& bindingMask() const { return _bindingMask; }
    void SetBindingMask(std::optional<BindingMask> mask);
    /// Only these devices are heard.
    const std::optional<std::vector<Ref<InputDevice>>>& devices() const { return _devices; }
    void SetDevices(std::optional<std::vector<Ref<InputDevice>>> devices);

    // ---- What the player changed ----

    void RemoveOverrides();
    /// All overrides as one text; empty when there are none.
    std::string SaveOverrides() const;
    /// In place of all present ones. Entries that can't be read are skipped and logged.
    void LoadOverrides(std::string_view text);

private:
    std::vector<std::unique_ptr<ActionMap>> _maps;
    std::vector<ControlScheme> _schemes;
    std::optional<BindingMask> _bindingMask;
    std::optional<std::vector<Ref<InputDevice>>> _devices;
};
