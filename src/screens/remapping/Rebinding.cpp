/*
 * Lists the controls that can be replaced and exchanges one binding of an action for the next
 * control pressed. Start disables the action and captures input; Hear filters what arrives and
 * hands the first fitting path to Decide, which binds it, refuses it or reports that another
 * action has it. In that last case `_place` and `_other` stay set until Swap or Cancel. Each way
 * out goes through Cancel, which gives the action back as it was.
 */
#include "screens/remapping/Rebinding.h"

#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "input/NewControls.h"

#include <algorithm>

static constexpr RemappableControl remappable[] = {
    {"Roaming/Jump"},
    {"Roaming/Interact"},
    {"Harmonica/Play"},
    {"Harmonica/Next Instrument"},
    {"Roaming/Sprint"},
    {"UI/Inventory"},
    {"UI/Quest log"},
    {"UI/Map"},
    {"Roaming/Movement", "<Keyboard>/upArrow", "<Gamepad>/leftStick"},
    {"Roaming/Movement", "<Keyboard>/downArrow", "<Gamepad>/leftStick"},
    {"Roaming/Movement", "<Keyboard>/leftArrow", "<Gamepad>/leftStick"},
    {"Roaming/Movement", "<Keyboard>/rightArrow", "<Gamepad>/leftStick"},
};

std::span<const RemappableControl> RemappableControls()
{
    return remappable;
}

ActionMap::Place RemappableControl::Find(const InputActions& controls, bool isKey) const
{
    InputAction* found = controls.FindAction(action);
    return {found, found->FindBinding(isKey ? BindingMask{"Keyboard&Mouse", keyPath}
                                            : BindingMask{"Gamepad", padPath})};
}

std::string FindProblemOfControls()
{
    try {
        NewControls controls;
        for (const RemappableControl& each : remappable)
            for (bool isKey : {true, false}) {
                std::string path = isKey ? each.keyPath : each.padPath;
                if (path.empty())
                    path = isKey ? "Keyboard&Mouse" : "Gamepad";
                if (each.Find(controls.asset, isKey).index < 0)
                    return "\"" + std::string(each.action) + "\" needs a binding for " + path;
            }
    } catch (const std::exception& problem) {
        return problem.what();
    }
    return {};
}

static bool IsRemappable(const InputAction& action)
{
    return std::any_of(std::begin(remappable), std::end(remappable), [&](const RemappableControl& each) {
        return each.action == action.mapName() + "/" + action.name();
    });
}

/// Menus and tools need these.
static bool IsReserved(const std::string& path)
{
    // The digit tells function keys from the letter: "<Keyboard>/f5" has '5' behind the prefix,
    // while "<Keyboard>/f" has the string's terminating null there and stays free.
    static constexpr std::string_view functionKey = "<Keyboard>/f";
    return path == "<Gamepad>/buttonEast" || path == "<Gamepad>/dpad" || path == "<Keyboard>/enter" ||
           (path.starts_with(functionKey) && std::isdigit(uint8_t(path[functionKey.size()])));
}

void Rebinding::Start(ActionMap::Place place)
{
    // Must come before enabled() is read: if this same action were still being replaced, it would
    // be disabled now, and that would be remembered as its former state.
    Cancel();
    _place = place;
    _wasEnabled = place.action->enabled();
    place.action->Disable();
    Input::Capture([this](InputControl& control) { return Hear(control); });
}

void Rebinding::Cancel()
{
    if (!_place)
        return;
    // With `_other` set, Decide has already given up the capture, so there is none of its own left
    // to end.
    if (!_other)
        Input::Capture({});
    _decision.Stop();
    if (_wasEnabled)
        _place->action->Enable();
    _place.reset();
    _other.reset();
}

void Rebinding::End(Result result)
{
    // Cancel comes first, so that listeners find nothing running and may start the next
    // replacement at once.
    Cancel();
    onResult(result);
}

bool Rebinding::Hear(const InputControl& control)
{
    std::string path = control.path();
    if (path == "<Keyboard>/escape") {
        End(Result::Cancelled);
        return true;
    }
    // A stick stands for a stick, a key for a key.
    const InputBinding& binding = _place->binding();
    // A part of a composite takes a button even though its action has a value, so a single
    // direction accepts a key and not a stick.
    bool isStick = _place->action->type() == InputAction::Type::Value && !binding.isPartOfComposite;
    if (!control.device().Is(ControlPath::Layout(binding.path)) ||
        (control.kind() == InputControl::Kind::Stick) != isStick)
        return false;
    // Further presses during the delay in Decide are still captured, but the first one counts.
    if (!_decision.running())
        _decision = Routines::Start(this, Decide(path));
    return true;
}

Routine Rebinding::Decide(std::string path)
{
    co_await RealSeconds{0.1f}; // what is pressed together with it is not meant for the game either
    // Either shift key becomes the common one before the comparisons below, which match whole
    // paths.
    if (path == "<Keyboard>/leftShift" || path == "<Keyboard>/rightShift")
        path = "<Keyboard>/shift";
    if (IsReserved(path))
        co_return End(Result::Refused);

    std::optional<ActionMap::Place> other = FindOther(path);
    if (!other) {
        _place->action->OverrideBinding(_place->index, path);
        co_return End(Result::Bound);
    }
    // These can't be swapped. Keys are given up only by actions in the table above; other gamepad
    // buttons are offered for a swap whoever has them.
    if (path == "<Gamepad>/start" || (path.starts_with("<Keyboard>") && !IsRemappable(*other->action)))
        co_return End(Result::Refused);

    // Gives input back for the player's answer, though the action stays disabled and isRunning()
    // stays true until then.
    Input::Capture({});
    _taken = path;
    _other = other;
    onResult(Result::Taken);
}

std::optional<ActionMap::Place> Rebinding::FindOther(const std::string& path) const
{
    // Menus may share controls with the world, apart from what opens them.
    static constexpr std::string_view openers[] = {"Quest log", "Inventory", "Map", "TriggerPause"};
    for (const ActionMap::Place& each : _controls.bindings()) {
        bool isShared = each.action->mapName() == "UI" && std::find(std::begin(openers), std::end(openers),
                                                                    each.action->name()) == std::end(openers);
        // Pressing the control that is already bound is no conflict, but another binding of the
        // same action is.
        bool isSame = each.action == _place->action && each.index == _place->index;
        if (!isShared && !isSame && each.binding().effectivePath() == path)
            return each;
    }
    return {};
}

void Rebinding::Swap()
{
    if (!_other)
        return;
    // Read before the override below, after which the effective path would be `_taken`.
    std::string old = _place->binding().effectivePath();
    bool isUnset = old.ends_with('/');
    if (!isUnset || _other->action->name() != "Movement") { // who walks needs all directions
        _place->action->OverrideBinding(_place->index, _taken);
        _other->action->OverrideBinding(_other->index, old);
    }
    Cancel();
}
