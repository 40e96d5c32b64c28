#include "engine/canvas/controls/Selectable.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/controls/ScrollView.h"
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

static PerRun<std::vector<Selectable*>> enabledControls;

void Selectable::OnEnable()
{
    enabledControls->push_back(this);
    EventSystem* events = EventSystem::current();
    _isSelected = events && events->selected() == &object();
    ShowState();
}

void Selectable::OnDisable()
{
    std::erase(*enabledControls, this);
    _isHovered = _isPressed = _isSelected = false;
    if (EventSystem* events = EventSystem::current(); events && events->selected() == &object())
        events->Select(nullptr);
}

void Selectable::RefreshBelow(const SceneObject& object)
{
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
    return _targetGraphic ? _targetGraphic.get() : Get<Graphic>();
}

void Selectable::SetTinting(bool isTinting)
{
    _isTinting = isTinting;
    if (Graphic* graphic = isTinting ? nullptr : targetGraphic())
        graphic->SetTint({});
    ShowState();
}

void Selectable::ShowState()
{
    Graphic* graphic = _isTinting ? targetGraphic() : nullptr;
    if (!graphic)
        return;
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
    if (!event.isMain())
        return;
    if (isUsable() && _navigation.mode != Navigation::Mode::None)
        Select();
    _isPressed = true;
    ShowState();
}

void Selectable::OnPointerUp(const PointerEvent& event)
{
    if (!event.isMain())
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
    if (target && target->isActiveAndEnabled())
        target->Select();
}

Selectable* Selectable::FindSelectableOnLeft()
{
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
    if (_navigation.mode == Navigation::Mode::Explicit)
        return authored;
    return _navigation.mode == Navigation::Mode::Automatic ? FindSelectable(direction) : nullptr;
}

/// How far a control reaches along a direction of the world, to both sides.
static std::pair<float, float> Reach(const std::array<Vector3, 4>& corners, Vector3 direction)
{
    float low = glm::dot(corners[0], direction), high = low;
    for (Vector3 corner : corners) {
        low = std::min(low, glm::dot(corner, direction));
        high = std::max(high, glm::dot(corner, direction));
    }
    return {low, high};
}

Selectable* Selectable::FindSelectable(Vector3 direction) const
{
    // The gaps between the rectangles count, most of all the sideways one; where there are none, the centres
    // do.
    std::array<Vector3, 4> own = RectTransform::Of(object()).worldCorners();
    Vector3 aside(-direction.y, direction.x, 0);
    auto [low, high] = Reach(own, direction);
    auto [left, right] = Reach(own, aside);

    // A list is walked to its end before a direction leaves it: what is scrolled away still comes next.
    const auto* list = GetInParents<ScrollView>();
    const CanvasGroup* keeper = CanvasGroup::KeeperOf(object());
    Selectable* best = nullptr;
    std::pair<bool, float> bestWay;
    for (Selectable* each : *enabledControls) {
        if (each == this || each->_navigation.mode == Navigation::Mode::None || !each->isUsable() ||
            (keeper && !each->object().IsBelow(keeper->object())))
            continue;
        std::array<Vector3, 4> corners = RectTransform::Of(each->object()).worldCorners();
        auto [itsLow, itsHigh] = Reach(corners, direction);
        auto [itsLeft, itsRight] = Reach(corners, aside);
        if (itsLow <= low || itsLow + itsHigh <= 2 * high)
            continue; // it begins behind this one, or its centre isn't beyond the edge
        float ahead = std::max(itsLow - high, 0.0f);
        float sideways = std::max({itsLeft - right, left - itsRight, 0.0f});
        float centres = std::abs(itsLeft + itsRight - left - right) / 2;
        std::pair way(list && each->GetInParents<ScrollView>() != list,
                      ahead + 2 * sideways + 0.1f * centres);
        if (!best || way < bestWay) {
            best = each;
            bestWay = way;
        }
    }
    return best;
}
