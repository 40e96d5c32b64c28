#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/event/WiredEvent.h"
#include "engine/run/RoutineSlot.h"
#include "ui/tweens/TweenCollections.h"

class CustomSelectable;

/// The one button of all screens. It stands beside a `CustomSelectable`, shows six looks, and is locked from
/// a click until the looks of that click have played. Its panel switches it on.
class StandardButton : public Component,
                       public IPointerEnterHandler,
                       public IPointerExitHandler,
                       public IPointerDownHandler,
                       public IPointerUpHandler,
                       public IPointerClickHandler,
                       public ISelectHandler,
                       public IDeselectHandler,
                       public ISubmitHandler {
public:
    Event<StandardButton&> onClickDirect;  // at the end of the frame of the click
    Event<StandardButton&> onClickDelayed; // after its animation
    Event<StandardButton&> onClickDenied;  // it was locked
    Event<StandardButton&> onReset;
    Event<StandardButton&, bool> onSetHighlighted;
    Event<StandardButton&, bool> onSetPressed;
    Event<StandardButton&, bool> onSetEnabled;
    Event<StandardButton&, bool> onSetSelected;

    int index = 0; // free for the owner

    CustomSelectable& selectable() const;
    RectTransform& rectTransform() const { return RectTransform::Of(object()); }
    bool isHighlighted() const { return _isHighlighted; }
    bool isPressed() const { return _isPressed; }
    bool isSelected() const { return _isSelected; }
    bool isEnabled() const { return _isEnabled; }

    /// Once; panels do it when the button was never active.
    virtual void Initialise();
    /// The owner's switch. Switched on again, it is as usable as it was before.
    void SetInteractable(bool isInteractable);
    /// The button's own switch.
    virtual void SetEnabled(bool isEnabled, bool isAnimating = false);
    /// With `isTogglingInput` it can't be clicked while it is selected.
    virtual void SetSelected(bool isSelected, bool isTogglingInput = false);
    /// A click from code.
    virtual void InvokeClick() { OnClick(); }
    /// Back to enabled and idle.
    virtual void ResetButton();
    /// Looks as if the mouse had come to it, or left it, without telling anybody.
    void SetMouseHover(bool isHovering);

    void OnCreate() override { Initialise(); }
    void OnDisable() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnSubmit() override;

protected:
    /// Clicked, tapped, submitted, or by code.
    virtual void OnClick();
    virtual void TriggerButtonTweens(ButtonTweenStates state, bool isAnimating = true);

    bool isInitialised() const { return _isInitialised; }

    bool _isAutoEnablingAfterClick = true;

private:
    friend struct Description<StandardButton>;

    void SetHighlighted(bool isHighlighted);
    void SetPressed(bool isPressed);
    ButtonTweenStates restingState() const;
    float GetAnimationDuration(ButtonTweenStates state) const;
    Routine ClickAnimationRoutine();

    std::vector<ButtonTweenCollection> _tweenCollection;
    WiredEvent _onClick; // behind the handlers of `onClickDirect`

    bool _isInitialised = false;
    bool _isHovering = false;
    bool _isHighlighted = false;
    bool _isPressed = false;
    bool _isSelected = false;
    bool _isEnabled = true;
    bool _isInteractableState = false;    // what the owner wants
    bool _isInteractableSaveState = true; // what holds when the owner switches it on
    RoutineSlot _clickRoutine;
    mutable Ref<CustomSelectable> _selectable;
};
