/*
 * Turns pointer, selection and submit events into flags, tweens and events of a button. Each way
 * of clicking ends in OnClick, which locks the selectable and starts a routine; that calls the
 * handlers, waits for the looks, and unlocks the button if its owner still wants it on. The
 * owner's wish and the button's own state are kept apart in _isInteractableState and
 * _isInteractableSaveState, since the selectable has just one switch for both. After Initialise
 * the button is locked until SetInteractable(true).
 */
#include "ui/buttons/StandardButton.h"

#include "engine/canvas/EventSystem.h"
#include "engine/object/Describe.h"
#include "input/navigation/CustomSelectable.h"
#include "input/navigation/InputDeviceDetector.h"

COMPONENT(StandardButton)
    .field("isAutoEnablingAfterClick", &StandardButton::_isAutoEnablingAfterClick)
    .field("tweenCollection", &StandardButton::_tweenCollection)
    .field("onClick", &StandardButton::_onClick);

static bool IsMouse()
{
    return InputDeviceDetector::currentType() == ControllerType::Mouse;
}

CustomSelectable& StandardButton::selectable() const
{
    // Looked up on first use and added if the object has none, so callers can rely on the
    // reference before Initialise, too.
    if (!_selectable)
        _selectable = Get<CustomSelectable>();
    if (!_selectable)
        _selectable = &object().Add<CustomSelectable>();
    return *_selectable;
}

// ---- Switches ----

void StandardButton::Initialise()
{
    if (std::exchange(_isInitialised, true))
        return;
    for (ButtonTweenCollection& each : _tweenCollection)
        each.Initialise();
    _isInteractableState = false;
    selectable().SetInteractable(false);
    TriggerButtonTweens(ButtonTweenStates::Normal, false);
}

/// Neither a press, nor a click, nor the player's selection goes on when it comes back.
void StandardButton::OnDisable()
{
    // Cleared without the setters, so no event goes out for a button that is disappearing.
    _isHovering = _isHighlighted = _isPressed = false;
    if (_isAutoEnablingAfterClick) {
        _isSelected = false;
        // A click cut short here would otherwise leave the button locked when it comes back.
        if (_isInteractableState && _selectable)
            _selectable->SetInteractable(_isInteractableSaveState);
    }
    TriggerButtonTweens(restingState(), false);
}

void StandardButton::SetInteractable(bool isInteractable)
{
    // Stored before the early return, because the click routine reads it later. Switched off
    // during a click, the selectable is already locked and nothing else happens here, but the
    // routine then finds false and leaves it locked.
    _isInteractableState = isInteractable;
    bool was = selectable().interactable();
    if (was == isInteractable)
        return;
    if (!isInteractable)
        _isInteractableSaveState = was;
    // After SetEnabled(false) the saved state is false, so the owner's off and on again ends at
    // true && false: still locked.
    selectable().SetInteractable(isInteractable && _isInteractableSaveState);
}

void StandardButton::SetEnabled(bool isEnabled, bool isAnimating)
{
    _isInteractableSaveState = _isEnabled = isEnabled;
    selectable().SetInteractable(isEnabled);
    TriggerButtonTweens(!isEnabled    ? ButtonTweenStates::Disabled
                        : _isHovering ? ButtonTweenStates::Highlighted
                                      : ButtonTweenStates::Normal,
                        isAnimating);
    onSetEnabled(*this, isEnabled);
}

void StandardButton::SetSelected(bool isSelected, bool isTogglingInput)
{
    _isSelected = isSelected;
    if (isTogglingInput) {
        // Saved as well, so that the owner's switching off and on doesn't lift the lock of a
        // selected button.
        _isInteractableSaveState = !isSelected;
        selectable().SetInteractable(!isSelected);
    }
    TriggerButtonTweens(isSelected ? ButtonTweenStates::Selected : ButtonTweenStates::Normal);
    onSetSelected(*this, isSelected);
}

void StandardButton::SetHighlighted(bool isHighlighted)
{
    // Tells listeners only; the callers choose the look, as a press can outrank the highlight.
    _isHighlighted = isHighlighted;
    onSetHighlighted(*this, isHighlighted);
}

void StandardButton::SetPressed(bool isPressed)
{
    _isPressed = isPressed;
    onSetPressed(*this, isPressed);
}

void StandardButton::ResetButton()
{
    SetEnabled(true);
    // Ends a click that is still under way, so its later looks and onClickDelayed don't follow the
    // reset.
    _clickRoutine.Stop();
    onReset(*this);
}

// ---- What the player does ----

void StandardButton::OnPointerEnter(const PointerEvent&)
{
    // Noted even while locked: SetEnabled uses it to show Highlighted at once if the mouse is
    // already there.
    _isHovering = true;
    if (!selectable().interactable() || !IsMouse())
        return;
    // One button is lit at a time.
    EventSystem* events = EventSystem::current();
    if (events && events->selected() != &object() && events->selected() &&
        events->selected()->Get<StandardButton>())
        events->Select(nullptr);
    SetHighlighted(true);
    TriggerButtonTweens(_isPressed ? ButtonTweenStates::Pressed : ButtonTweenStates::Highlighted);
}

void StandardButton::OnPointerExit(const PointerEvent&)
{
    _isHovering = false;
    // A click has cleared _isHighlighted, so leaving during its animation changes no look. If only
    // the owner locked the button, the highlight is still set and gives way to the resting look.
    if (!selectable().interactable() || !IsMouse())
        return SetMouseHover(false); // its panel may have closed meanwhile
    SetHighlighted(false);
    TriggerButtonTweens(ButtonTweenStates::Normal);
}

void StandardButton::OnPointerDown(const PointerEvent& event)
{
    if (!event.isMain())
        return;
    // The flag follows the pointer even on a locked button; just the look depends on the lock.
    SetPressed(true);
    if (selectable().interactable())
        TriggerButtonTweens(ButtonTweenStates::Pressed);
}

void StandardButton::OnPointerUp(const PointerEvent& event)
{
    if (!event.isMain())
        return;
    SetPressed(false);
    if (selectable().interactable())
        TriggerButtonTweens(_isHighlighted ? ButtonTweenStates::Highlighted : ButtonTweenStates::Normal);
}

void StandardButton::OnPointerClick(const PointerEvent& event)
{
    if (event.isMain())
        OnClick();
}

void StandardButton::OnSelect()
{
    if (selectable().interactable() && !IsMouse())
        SetSelected(true);
}

void StandardButton::OnDeselect()
{
    // A click's lock, or its panel's, passes: it must not leave the button lit.
    bool isLockedForNow = _isAutoEnablingAfterClick && _isInteractableSaveState;
    if (selectable().interactable() || isLockedForNow)
        SetSelected(false);
}

void StandardButton::OnSubmit()
{
    if (selectable().interactable())
        OnClick();
}

void StandardButton::OnClick()
{
    if (!selectable().interactable()) {
        onClickDenied(*this);
        return;
    }
    // Locks the selectable directly and not through SetInteractable, which would overwrite the
    // owner's wish that the routine checks at its end.
    selectable().SetInteractable(false);
    _isHighlighted = _isPressed = false;
    TriggerButtonTweens(ButtonTweenStates::Clicked);
    _clickRoutine.Start(this, ClickAnimationRoutine());
}

/// Waits in real time: menus are used while the game is paused.
Routine StandardButton::ClickAnimationRoutine()
{
    // By the time the handlers run, an override of OnClick has finished too, so they see its new
    // state.
    co_await EndOfFrame{};
    onClickDirect(*this);
    _onClick();
    ButtonTweenStates shown = ButtonTweenStates::Clicked;
    co_await RealSeconds{GetAnimationDuration(shown)};

    // Checked after the handlers and the wait, so a handler that switches the button off through
    // SetInteractable(false) keeps it off.
    if (_isAutoEnablingAfterClick && _isInteractableState) {
        SetEnabled(true, true);
        if (!IsMouse()) {
            selectable().Select();
            shown = ButtonTweenStates::Selected;
        }
    } else if (!_isEnabled) {
        TriggerButtonTweens(shown = ButtonTweenStates::Disabled);
    } else if (!_isSelected) {
        TriggerButtonTweens(shown = ButtonTweenStates::Normal);
    }
    // With 0.2 s for Clicked and 0.1 s for Normal, a button that falls back to Normal sends
    // onClickDelayed 0.3 s after its handlers.
    co_await RealSeconds{GetAnimationDuration(shown)};
    onClickDelayed(*this);
}

// ---- Looks ----

void StandardButton::SetMouseHover(bool isHovering)
{
    // Arriving does nothing on a disabled button, leaving does nothing on one that isn't lit, so
    // no tween is started needlessly.
    if (isHovering ? !_isEnabled : !_isHighlighted)
        return;
    _isHighlighted = isHovering;
    TriggerButtonTweens(isHovering ? ButtonTweenStates::Highlighted : restingState());
}

ButtonTweenStates StandardButton::restingState() const
{
    // Disabled wins over Selected.
    if (!_isEnabled)
        return ButtonTweenStates::Disabled;
    return _isSelected ? ButtonTweenStates::Selected : ButtonTweenStates::Normal;
}

void StandardButton::TriggerButtonTweens(ButtonTweenStates state, bool isAnimating)
{
    for (ButtonTweenCollection& each : _tweenCollection)
        each.TriggerTweens(state, isAnimating);
}

float StandardButton::GetAnimationDuration(ButtonTweenStates state) const
{
    // The collections play side by side, so the slowest counts: 0.2 s and 0.5 s give 0.5 s.
    // Without collections it is 0.
    float longest = 0;
    for (const ButtonTweenCollection& each : _tweenCollection)
        longest = std::max(longest, each.GetAnimationDuration(state));
    return longest;
}
