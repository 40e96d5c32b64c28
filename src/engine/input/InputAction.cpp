/*
 * Turns changes of controls into the phases of actions. Input has Bind match the bindings with
 * controls as sources, then calls Hear for a changed control and Step once a frame. Hear brings
 * each source's pressed state up to date and leads to HearInteraction, or by the action's type to
 * HearButton, HearValue or a direct Performed; phases leave through Raise. Handlers run inside
 * Raise and may disable or rebind the action, so the code looks at `_isActive` and `_enabled`
 * again afterwards.
 */
#include "engine/input/InputAction.h"

#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <cstdlib>

// A tap of a series: how long the finger may stay, and how long the next one may take to come.
static constexpr double longestTap = 0.2;
static constexpr double longestGap = 0.75;

// ---- Bindings ----

bool InputBinding::IsInGroup(std::string_view group) const
{
    // Compares whole names between the semicolons: "Pad" isn't found in "Gamepad;Touch".
    for (std::string_view rest = groups; !rest.empty();) {
        size_t end = std::min(rest.find(';'), rest.size());
        if (ControlPath::SameName(rest.substr(0, end), group))
            return true;
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return false;
}

// Looks at the authored path, so a binding is still found after the player has overridden it.
bool BindingMask::Fits(const InputBinding& binding) const
{
    return (group.empty() || binding.IsInGroup(group)) &&
           (path.empty() || ControlPath::SameName(path, binding.path));
}

InputDevice& ActionEvent::device() const
{
    return control.device();
}

/// As far as actions know.
static bool IsDown(const InputControl* control)
{
    // A swallowed control counts as up, so a captured key can't complete a composite either.
    return control->isPressed() && !control->isSwallowed();
}

bool InputAction::Source::Has(const InputControl& control) const
{
    return std::any_of(parts.begin(), parts.end(), [&](const Part& part) {
        return std::find(part.controls.begin(), part.controls.end(), &control) != part.controls.end();
    });
}

bool InputAction::Source::IsPressed(std::string_view name) const
{
    // Several parts may share a name, such as two keys for "up"; one held control among them is
    // enough.
    for (const Part& part : parts)
        if (ControlPath::SameName(part.name, name))
            if (std::any_of(part.controls.begin(), part.controls.end(), IsDown))
                return true;
    return false;
}

bool InputAction::Source::isPressed() const
{
    switch (kind) {
    case Kind::Directions:
        return IsPressed("up") || IsPressed("down") || IsPressed("left") || IsPressed("right");
    case Kind::Modifiers:
        return IsPressed("modifier1") && IsPressed("modifier2") && IsPressed("binding");
    case Kind::Plain:
        break;
    }
    return IsPressed("");
}

// ---- Actions ----

InputAction::InputAction(std::string name, std::string path) : _name(std::move(name))
{
    _bindings.emplace_back().path = std::move(path);
    // The controls are matched at Input's next step, and the action says nothing until it is
    // enabled.
    Input::Join(*this);
}

int InputAction::FindBinding(const BindingMask& mask) const
{
    auto found =
        std::find_if(_bindings.begin(), _bindings.end(), [&](const auto& each) { return mask.Fits(each); });
    return found == _bindings.end() ? -1 : int(found - _bindings.begin());
}

void InputAction::OverrideBinding(int index, std::string path)
{
    // The index must be one of `bindings()`; the -1 of FindBinding isn't caught here.
    _bindings[index].overridePath = std::move(path);
    StartAnew();
}

void InputAction::RemoveOverrides()
{
    for (InputBinding& binding : _bindings)
        binding.overridePath = binding.overrideInteractions = binding.overrideProcessors = std::nullopt;
    StartAnew();
}

/// The bindings have changed: ends what the old ones were doing.
void InputAction::StartAnew()
{
    // Comes first, while `_control` is still the one that the old binding used, so that Canceled
    // can name it.
    Cancel();
    _isToBeChecked = _enabled && _checksInitialState;
    Input::Rebind();
}

void InputAction::Enable()
{
    // Has to read `_enabled` before the next line sets it: enabling an action twice asks for no
    // second check.
    _isToBeChecked |= !_enabled && _checksInitialState;
    _enabled = true;
}

void InputAction::Disable()
{
    // Set before Cancel, so handlers of Canceled find the action disabled already.
    _enabled = false;
    Cancel();
}

bool InputAction::WasPressedThisFrame() const
{
    // Press and release within one frame make both this and WasReleasedThisFrame true.
    return _pressedFrame == Time::frame();
}

bool InputAction::WasReleasedThisFrame() const
{
    return _releasedFrame == Time::frame();
}

std::vector<InputControl*> InputAction::Bind()
{
    // `_control` points into that device and would dangle once it is gone.
    if (!_device)
        _control = nullptr;

    _sources.clear();
    std::vector<InputControl*> all;
    for (int i = 0; i < int(_bindings.size()); ++i) {
        const InputBinding& binding = _bindings[i];
        // A part joins the source of the composite before it. One that comes first of all opens
        // its own, so that `back()` below has something to give.
        if (!binding.isPartOfComposite || _sources.empty()) {
            Source& source = _sources.emplace_back();
            source.binding = i;
            ReadInteractions(source);
        }
        if (binding.isComposite) {
            _sources.back().kind = ControlPath::SameName(binding.path, "2DVector") ? Source::Kind::Directions
                                                                                   : Source::Kind::Modifiers;
            // The path of a composite tells its kind and names no control.
            continue;
        }
        Source::Part& part = _sources.back().parts.emplace_back();
        part.name = binding.isPartOfComposite ? binding.name : "";
        // The part exists already but stays without controls, so a binding that the mask shuts out
        // counts as not pressed.
        if (_definition && _definition->bindingMask() && !_definition->bindingMask()->Fits(binding))
            continue;
        for (InputControl* control : ControlPath::Find(binding.effectivePath()))
            if (IsHeard(*control)) {
                part.controls.push_back(control);
                // Two bindings may name the same control. Listed twice, it would make the action
                // hear each change twice.
                if (std::find(all.begin(), all.end(), control) == all.end())
                    all.push_back(control);
            }
    }
    // What is held already is no new press.
    for (Source& source : _sources)
        source.wasPressed = source.isPressed();
    return all;
}

bool InputAction::IsHeard(const InputControl& control) const
{
    // No list lets every device through, while an empty list lets none.
    if (!_definition || !_definition->devices())
        return true;
    const auto& devices = *_definition->devices();
    return std::any_of(devices.begin(), devices.end(),
                       [&](InputDevice* each) { return each == &control.device(); });
}

/// "Hold(duration=2)": the number after the last "=".
void InputAction::ReadInteractions(Source& source)
{
    const std::string& text = _bindings[source.binding].effectiveInteractions();
    size_t value = text.rfind('=');
    // Reading stops at the bracket: "MultiTap(tapCount=5)" gives 5. Plain "Hold" has no "=" and
    // gives 0, for which the default of 0.4 seconds is taken below.
    float number = value == text.npos ? 0 : std::strtof(text.c_str() + value + 1, nullptr);
    if (text.starts_with("Hold")) {
        source.interaction = Source::Interaction::Hold;
        source.duration = number > 0 ? number : 0.4f;
    } else if (text.starts_with("MultiTap")) {
        source.interaction = Source::Interaction::MultiTap;
        source.tapCount = number > 0 ? int(number) : 2;
    }
}

void InputAction::Hear(InputControl& control)
{
    bool isNewPress = false;
    bool isPlain = false;
    for (Source& source : _sources) {
        if (!source.Has(control))
            continue;
        // Kept up to date even while disabled, so that a key held since then is no new press after
        // Enable.
        bool wasPressed = std::exchange(source.wasPressed, source.isPressed());
        if (!_enabled)
            continue;
        if (source.interaction != Source::Interaction::None) {
            HearInteraction(source, control, wasPressed);
            continue;
        }
        isPlain = true;
        // Another control of the same binding may be held already.
        isNewPress |=
            source.kind == Source::Kind::Plain ? control.isNewlyPressed() : source.wasPressed && !wasPressed;
    }
    // Asks `_enabled` again because a handler of an interaction may have disabled the action in
    // the loop.
    if (!isPlain || !_enabled)
        return;

    switch (_type) {
    case Type::Button:
        return HearButton(control, isNewPress);
    case Type::Value:
        return HearValue(&control);
    case Type::PassThrough:
        // Passes on the changed control's own value, zero included, without weighing it against
        // the others and without Started.
        _value = control.value();
        _isActive = control.isPressed();
        SetPressed(_isActive);
        return Raise(InputPhase::Performed, control);
    }
}

void InputAction::HearButton(InputControl& control, bool isNewPress)
{
    if (isNewPress) {
        _interacting = -1; // a plain press comes first
        _value = {1, 0};
        // Otherwise SetPressed would see no change and `_pressedFrame` would keep the older press.
        _isPressed = false; // another control may hold it already; this is a press of its own
        SetPressed(true);
        // Another held control or an interaction just given up may have started the action; then
        // only Performed follows.
        if (!std::exchange(_isActive, true))
            Raise(InputPhase::Started, control);
        // A handler of Started may have disabled the action, which has canceled it already.
        if (_isActive)
            Raise(InputPhase::Performed, control);
        return;
    }
    auto isHeld = [](const Source& each) {
        return each.interaction == Source::Interaction::None && each.isPressed();
    };
    // With two keys bound, letting go of one changes nothing while the other is held. A running
    // interaction has its own end, so it isn't canceled here.
    if (_interacting < 0 && std::none_of(_sources.begin(), _sources.end(), isHeld)) {
        // Cancel names `_control` in its event, which should be the one that came up.
        if (_isActive)
            _control = &control;
        Cancel();
    }
}

InputAction::Reading InputAction::Strongest(const InputControl* changed) const
{
    Reading strongest;
    auto take = [&](Vector2 value, float strength, InputControl* control) {
        // Equal strengths go to the control that just changed, so of two full presses the newer
        // leads. Zero beats nothing, so the answer has no control when all are at rest.
        if (strength > strongest.strength ||
            (strength == strongest.strength && strength > 0 && control == changed))
            strongest = {value, strength, control};
    };
    for (const Source& source : _sources) {
        if (source.kind == Source::Kind::Directions) {
            // Opposite directions cancel out. Right with up gives (1, 1), normalized to about
            // (0.71, 0.71), so a diagonal is no stronger than a straight direction.
            Vector2 value(source.IsPressed("right") - source.IsPressed("left"),
                          source.IsPressed("up") - source.IsPressed("down"));
            for (const Source::Part& part : source.parts)
                for (InputControl* control : part.controls)
                    if (IsDown(control))
                        take(Math::Normalize(value), glm::length(Math::Normalize(value)), control);
            continue;
        }
        for (const Source::Part& part : source.parts)
            for (InputControl* control : part.controls) {
                // Of two positions the newer one counts, wherever they are.
                bool isPosition = control->kind() == InputControl::Kind::Position;
                Vector2 value = _hasStickDeadzone ? StickDeadzone(control->value()) : control->value();
                // A position has strength 1 wherever it is, so that (0, 0) isn't taken for rest.
                if (!control->isSwallowed())
                    take(value, isPosition ? 1 : glm::length(value), control);
            }
    }
    return strongest;
}

void InputAction::HearValue(InputControl* changed)
{
    Reading reading = Strongest(changed);
    if (!reading.control) {
        // `changed` is null when Step asks; then the last control stays.
        if (_isActive && changed)
            _control = changed;
        return Cancel();
    }
    // A weaker control that moves under a stronger one changes nothing, and no phase is raised.
    if (_isActive && reading.value == _value)
        return;
    _value = reading.value;
    // Active begins above zero, pressed at half: a stick at 0.3 has started the action, but
    // `isPressed()` is still false.
    SetPressed(reading.strength >= 0.5f);
    if (!std::exchange(_isActive, true))
        Raise(InputPhase::Started, *reading.control);
    if (_isActive)
        Raise(InputPhase::Performed, *reading.control);
}

void InputAction::HearInteraction(const Source& source, InputControl& control, bool wasPressed)
{
    // A second control of the same binding, or a trigger pulled deeper, leaves the source as it
    // was and is ignored.
    if (source.wasPressed == wasPressed)
        return;

    // One interaction runs at a time, and none begins while the action is active. `_value` and
    // `_isPressed` are left as they are.
    if (source.wasPressed && _interacting < 0 && !_isActive) {
        _interacting = source.binding;
        _interactingSince = Time::realNow();
        _taps = 0;
        _isActive = true;
        Raise(InputPhase::Started, control);
        return;
    }
    if (_interacting != source.binding)
        return;

    // Must be measured before the next line restarts the clock. With two taps wanted: down at 0,
    // up at 0.1 is the first; down at 0.5, up at 0.6 is the second and completes.
    bool isTap = source.interaction == Source::Interaction::MultiTap &&
                 Time::realNow() - _interactingSince <= longestTap;
    _interactingSince = Time::realNow();
    _control = &control;
    if (source.wasPressed)
        return;
    // A hold is no tap, so a release before Step has completed it ends here as well.
    if (!isTap)
        Cancel();
    else if (++_taps == source.tapCount)
        Complete();
}

void InputAction::Step()
{
    if (!_enabled)
        return;
    // For controls held before the action was enabled: no change will be heard of them, so their
    // values are read once.
    if (std::exchange(_isToBeChecked, false))
        HearValue(nullptr);

    // `_interacting` is the index of a binding, not of a source, as parts of composites have no
    // source of their own. At -1 nothing is found.
    auto source = std::find_if(_sources.begin(), _sources.end(),
                               [&](const Source& each) { return each.binding == _interacting; });
    if (source == _sources.end())
        return;
    double passed = Time::realNow() - _interactingSince;
    if (source->interaction == Source::Interaction::Hold) {
        if (passed >= source->duration)
            Complete();
    } else if (passed > (source->wasPressed ? longestTap : longestGap)) {
        // Ends a series when the finger stays longer than 0.2 seconds or the next tap takes longer
        // than 0.75.
        Cancel();
    }
}

/// An interaction has come to its end. The release that follows says nothing.
void InputAction::Complete()
{
    // Cleared before the event, so the release finds no running interaction and no Canceled
    // follows Performed.
    _interacting = -1;
    _isActive = false;
    if (_control)
        Raise(InputPhase::Performed, *_control);
}

void InputAction::SetPressed(bool pressed)
{
    // Notes the frame on a change only; repeated calls with the same state keep the first one.
    if (pressed != _isPressed)
        (pressed ? _pressedFrame : _releasedFrame) = Time::frame();
    _isPressed = pressed;
}

void InputAction::Raise(InputPhase phase, InputControl& control)
{
    // Kept beside the bare pointer so that Bind can tell when the control is gone.
    _device = &control.device();
    _control = &control;
    // Holds references, so a handler may use it during the call but not keep it.
    ActionEvent event{*this, phase, control};
    // Who follows the device in use knows it before the action has its effect.
    Input::onAction()(event);
    (phase == InputPhase::Started ? started : phase == InputPhase::Performed ? performed : canceled)(event);
}

void InputAction::Cancel()
{
    // All is reset before the event: handlers of Canceled read zero, and a Cancel from within one
    // raises nothing more.
    _interacting = -1;
    _value = {0, 0};
    SetPressed(false);
    if (std::exchange(_isActive, false) && _control)
        Raise(InputPhase::Canceled, *_control);
}
