/*
 * Keeps track of whether a control is hovered, pressed or selected, tints its graphic to match and
 * passes the selection on by direction. The handlers change a flag and call ShowState, which takes
 * the tint from state(). Select only asks the event system; the flag itself follows in OnSelect
 * and OnDeselect. Enabled controls stand in one shared list, which RefreshBelow and the automatic
 * search for neighbours walk through.
 */
#include "engine/canvas/Selectable.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/EventSystem.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"

#include <algorithm>

ENUM_NAMES(Navigation::Mode, {Navigation::Mode::None, "None"}, {Navigation::Mode::Automatic, "Automatic"},
           {Navigation::Mode::Explicit, "Explicit"})

RECORD(Navigation)
    .field("mode", &Navigation::mode)
    .field("left", &Navigation::left)
    .field("right", &Navigation::right)
    .field("up", &Navigation::up)
    .field("down", &Navigation::down);

COMPONENT(Selectable)
    .property("interactable", &Selectable::interactable, &Selectable::SetInteractable)
    .field("navigation", &Selectable::_navigation)
    .field("targetGraphic", &Selectable::_targetGraphic)
    .field("isTinting", &Selectable::_isTinting)
    .field("highlightedColor", &Selectable::_highlightedColor)
    .field("pressedColor", &Selectable::_pressedColor)
    .field("selectedColor", &Selectable::_selectedColor)
    .field("disabledColor", &Selectable::_disabledColor);

// Holds plain pointers, which controls add in OnEnable and remove in OnDisable. A subclass that
// overrides either has to call the one here too, as Dropdown does.
static PerRun<std::vector<Selectable*>> enabledControls;

void Selectable::OnEnable()
{
    enabledControls->push_back(this);
    EventSystem* events = EventSystem::current();
    // OnDisable cleared the flag, so it is read anew from the event system.
    _isSelected = events && events->selected() == &object();
    ShowState();
}

void Selectable::OnDisable()
{
    std::erase(*enabledControls, this);
    // Without this a control that was disabled while pressed would still look pressed when it is
    // enabled again.
    _isHovered = _isPressed = _isSelected = false;
    if (EventSystem* events = EventSystem::current(); events && events->selected() == &object())
        events->Select(nullptr);
}

void Selectable::RefreshBelow(const SceneObject& object)
{
    // Walks a copy, so that the loop stays valid if a control is enabled or disabled on the way.
    for (Selectable* each : std::vector(*enabledControls))
        if (each->object().IsBelow(object))
            each->ShowState();
}

// ---- State ----

void Selectable::SetInteractable(bool interactable)
{
    if (interactable == _interactable)
        return;
    _interactable = interactable;
    if (EventSystem* events = EventSystem::current();
        !interactable && events && events->selected() == &object())
        events->Select(nullptr);
    ShowState();
}

bool Selectable::isUsable() const
{
    return _interactable && CanvasGroup::IsInteractable(object());
}

Selectable::State Selectable::state() const
{
    // The order decides which state wins: a control that is pressed, selected and hovered shows
    // Pressed, after the release Selected, and Highlighted only once the selection has gone
    // elsewhere.
    if (!isUsable())
        return State::Disabled;
    if (_isPressed)
        return State::Pressed;
    if (_isSelected)
        return State::Selected;
    return _isHovered ? State::Highlighted : State::Normal;
}

Graphic* Selectable::targetGraphic() const
{
    // Falls back to the graphic on its own object, and is null when there is none either.
    return _targetGraphic ? _targetGraphic.get() : Get<Graphic>();
}

void Selectable::SetTinting(bool isTinting)
{
    _isTinting = isTinting;
    // The tint has to be taken off here, since ShowState leaves the graphic alone once tinting is
    // off.
    if (Graphic* graphic = isTinting ? nullptr : targetGraphic())
        graphic->SetTint({});
    ShowState();
}

void Selectable::ShowState()
{
    Graphic* graphic = _isTinting ? targetGraphic() : nullptr;
    if (!graphic)
        return;
    // The state is the index, so the order here must match the values of State.
    const Color tints[] = {{}, _highlightedColor, _pressedColor, _selectedColor, _disabledColor};
    graphic->SetTint(tints[int(state())]);
}

// ---- Events ----

void Selectable::OnPointerEnter(const PointerEvent&)
{
    _isHovered = true;
    ShowState();
}

void Selectable::OnPointerExit(const PointerEvent&)
{
    _isHovered = false;
    ShowState();
}

void Selectable::OnPointerDown(const PointerEvent& event)
{
    // Ids below -1 are the other mouse buttons, which neither press nor select.
    if (event.pointerId < -1)
        return;
    // With mode None a control can be pressed without taking the selection from another one. The
    // press is noted even while the control is unusable; state() puts Disabled first.
    if (isUsable() && _navigation.mode != Navigation::Mode::None)
        Select();
    _isPressed = true;
    ShowState();
}

void Selectable::OnPointerUp(const PointerEvent& event)
{
    if (event.pointerId < -1)
        return;
    _isPressed = false;
    ShowState();
}

void Selectable::OnSelect()
{
    _isSelected = true;
    ShowState();
}

void Selectable::OnDeselect()
{
    _isSelected = false;
    ShowState();
}

void Selectable::Select()
{
    if (EventSystem* events = EventSystem::current())
        events->Select(&object());
}

// ---- Directions ----

void Selectable::OnMove(MoveDirection direction)
{
    Selectable* target = direction == MoveDirection::Left    ? FindSelectableOnLeft()
                         : direction == MoveDirection::Right ? FindSelectableOnRight()
                         : direction == MoveDirection::Up    ? FindSelectableOnUp()
                                                             : FindSelectableOnDown();
    // An authored neighbour may be inactive or disabled; the selection then stays where it is.
    if (target && target->isActiveAndEnabled())
        target->Select();
}

Selectable* Selectable::FindSelectableOnLeft()
{
    // Directions follow the control's own axes, so they turn with it.
    return Find(_navigation.left, -transform().right());
}

Selectable* Selectable::FindSelectableOnRight()
{
    return Find(_navigation.right, transform().right());
}

Selectable* Selectable::FindSelectableOnUp()
{
    return Find(_navigation.up, transform().up());
}

Selectable* Selectable::FindSelectableOnDown()
{
    return Find(_navigation.down, -transform().up());
}

Selectable* Selectable::Find(Selectable* authored, Vector3 direction) const
{
    // An authored neighbour that is empty stays empty; no search takes its place.
    if (_navigation.mode == Navigation::Mode::Explicit)
        return authored;
    return _navigation.mode == Navigation::Mode::Automatic ? FindSelectable(direction) : nullptr;
}

static Vector3 Center(const Selectable& control)
{
    // The transform sits at the pivot, which need not be the middle of the rectangle.
    return control.transform().ToWorld(Vector3(RectTransform::Of(control.object()).rect().center(), 0));
}

Selectable* Selectable::FindSelectable(Vector3 direction) const
{
    // Looked at from the edge on that side, so that wide controls find their direct neighbours.
    std::array<Vector3, 4> corners = RectTransform::Of(object()).worldCorners();
    Vector3 center = Center(*this);
    float reach = 0;
    // The furthest corner along the direction gives the distance to the edge: for a control 200
    // wide and 40 high, 100 to the right and 20 upwards.
    for (Vector3 corner : corners)
        reach = std::max(reach, glm::dot(corner - center, direction));
    Vector3 from = center + direction * reach;

    Selectable* best = nullptr;
    // Starting at 0 leaves out whatever lies behind the edge or exactly sideways, as its score is
    // not above 0. When nothing else is there, the result is null.
    float bestScore = 0;
    for (Selectable* each : *enabledControls) {
        // Mode None also keeps a control from being found by others.
        if (each == this || each->_navigation.mode == Navigation::Mode::None || !each->isUsable())
            continue;
        Vector3 way = Center(*each) - from;
        // Straight ahead at 50 scores 50 / 2500 = 0.02 and at 100 it scores 0.01, the same as 50
        // ahead and 50 aside. The lower bound avoids a division by zero when a centre lies right
        // on the edge.
        float score =
            glm::dot(way, direction) / std::max(glm::dot(way, way), 1e-6f); // near and straight ahead
        if (score > bestScore) {
            best = each;
            bestScore = score;
        }
    }
    return best;
}
