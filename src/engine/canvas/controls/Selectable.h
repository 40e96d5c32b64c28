#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/PointerEvent.h"

/// Where the directions lead from a control.
struct Navigation {
    enum class Mode {
        None,
        Automatic, // the nearest control in that direction
        Explicit,  // the four below
    };

    Mode mode = Mode::Automatic;
    Ref<class Selectable> left, right, up, down;
};

/// A control that the player can select and use; the base of buttons, sliders and the like.
class Selectable : public Component,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public IMoveHandler {
public:
    enum class State { Normal, Highlighted, Pressed, Selected, Disabled };

    /// The control's own switch.
    bool interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    /// Whether it can be used now: its switch, and the canvas groups above.
    bool isUsable() const;

    const Navigation& navigation() const { return _navigation; }
    void SetNavigation(Navigation navigation) { _navigation = std::move(navigation); }
    virtual Selectable* FindSelectableOnLeft();
    virtual Selectable* FindSelectableOnRight();
    virtual Selectable* FindSelectableOnUp();
    virtual Selectable* FindSelectableOnDown();
    /// The nearest usable control in a direction of the world.
    Selectable* FindSelectable(Vector3 direction) const;

    /// Makes it the event system's selection.
    void Select();

    /// The graphic that is tinted to show the control's state; the one on the same object when not set.
    Graphic* targetGraphic() const;
    /// Whether it is tinted at all.
    void SetTinting(bool isTinting);
    State state() const;

    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnMove(MoveDirection direction) override;

    void OnEnable() override;
    void OnDisable() override;

    /// A canvas group there changed.
    static void RefreshBelow(const SceneObject& object);

protected:
    /// The state may have changed; shows it.
    virtual void ShowState();

private:
    friend struct Description<Selectable>;

    Selectable* Find(Selectable* authored, Vector3 direction) const;

    bool _interactable = true;
    Navigation _navigation;
    Ref<Graphic> _targetGraphic;
    bool _isTinting = true;
    Color _highlightedColor{0.93f, 0.93f, 0.93f, 1};
    Color _pressedColor{0.75f, 0.75f, 0.75f, 1};
    Color _selectedColor{0.93f, 0.93f, 0.93f, 1};
    Color _disabledColor{0.78f, 0.78f, 0.78f, 0.5f};

    bool _isHovered = false;
    bool _isPressed = false;
    bool _isSelected = false;
};
