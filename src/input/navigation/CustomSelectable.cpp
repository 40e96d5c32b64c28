/*
 * Decides where navigation goes from a control when its explicit neighbour is missing or switched
 * off. The four directional overrides each pass their explicit target, their fallback list and the
 * base class's answer to `FindSelectable`, which picks one or none. While the control is
 * interactable it also listens for device changes: taking up the mouse silences the directions
 * until the ready message that ends the frame.
 */
#include "input/navigation/CustomSelectable.h"

#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"

ENUM_NAMES(NavigationDirections, {NavigationDirections::Nothing, "Nothing"},
           {NavigationDirections::Left, "Left"}, {NavigationDirections::Right, "Right"},
           {NavigationDirections::Up, "Up"}, {NavigationDirections::Down, "Down"},
           {NavigationDirections::Everything, "Everything"})

COMPONENT(CustomSelectable)
    .base<Selectable>()
    .field("disabledDirections", &CustomSelectable::_disabledDirections)
    .field("fallbacksUp", &CustomSelectable::_fallbacksUp)
    .field("fallbacksDown", &CustomSelectable::_fallbacksDown)
    .field("fallbacksLeft", &CustomSelectable::_fallbacksLeft)
    .field("fallbacksRight", &CustomSelectable::_fallbacksRight);

void CustomSelectable::OnCreate()
{
    SetTinting(false);
}

void CustomSelectable::SetInteractable(bool interactable)
{
    if (interactable) {
        _whileInteractable.ToPersistent<NInputDeviceChanged, &CustomSelectable::OnInputDeviceChanged>(this);
        _whileInteractable.ToPersistent<NInputDeviceReady, &CustomSelectable::OnInputDeviceReady>(this);
    } else {
        _whileInteractable.End();
    }
    Selectable::SetInteractable(interactable);
}

void CustomSelectable::OnInputDeviceChanged(NInputDeviceChanged& message)
{
    // A change to the mouse closes all directions until `OnInputDeviceReady` opens them; a change
    // to another kind leaves them open.
    _isNavigationEnabled = message.controlType != ControllerType::Mouse;
}

void CustomSelectable::SetFallback(NavigationDirections direction, std::vector<Ref<Selectable>> fallbacks)
{
    switch (direction) {
    case NavigationDirections::Left:
        _fallbacksLeft = std::move(fallbacks);
        break;
    case NavigationDirections::Right:
        _fallbacksRight = std::move(fallbacks);
        break;
    case NavigationDirections::Up:
        _fallbacksUp = std::move(fallbacks);
        break;
    case NavigationDirections::Down:
        _fallbacksDown = std::move(fallbacks);
        break;
    // Takes one direction at a time. `Nothing`, `Everything` or a combined value such as 6, left
    // with right, matches no case and leaves the lists as they were.
    default:
        break;
    }
}

void CustomSelectable::ClearFallbacks()
{
    // Goes over pointers, so that the member lists are emptied and not copies of them. Explicit
    // targets stay.
    for (auto* fallbacks : {&_fallbacksUp, &_fallbacksDown, &_fallbacksLeft, &_fallbacksRight})
        fallbacks->clear();
}

Selectable* CustomSelectable::FindSelectable(NavigationDirections direction, Selectable* primary,
                                             const std::vector<Ref<Selectable>>& fallbacks,
                                             Selectable* usual) const
{
    // Directions are bits. With left and up disabled the mask is 2 + 8 = 10: up gives 10 & 8 = 8
    // and is blocked, right gives 10 & 4 = 0 and goes on. `Everything` is -1, with all bits set,
    // and blocks all four.
    if (!_isNavigationEnabled || int(_disabledDirections) & int(direction))
        return nullptr;
    // Explicit targets and fallbacks count only in explicit mode; in the other modes the base's
    // answer stands.
    if (navigation().mode != Navigation::Mode::Explicit)
        return usual;
    if (primary && primary->object().activeSelf())
        return primary;
    // The first entry that exists and is switched on wins, so the order of the list is the order
    // of preference.
    for (const Ref<Selectable>& each : fallbacks)
        if (each && each->object().activeSelf())
            return each;
    return usual;
}

Selectable* CustomSelectable::FindSelectableOnLeft()
{
    // The base's search is an argument, so it runs on each call, even when its answer is then not
    // used.
    return FindSelectable(NavigationDirections::Left, navigation().left, _fallbacksLeft,
                          Selectable::FindSelectableOnLeft());
}

Selectable* CustomSelectable::FindSelectableOnRight()
{
    return FindSelectable(NavigationDirections::Right, navigation().right, _fallbacksRight,
                          Selectable::FindSelectableOnRight());
}

Selectable* CustomSelectable::FindSelectableOnUp()
{
    return FindSelectable(NavigationDirections::Up, navigation().up, _fallbacksUp,
                          Selectable::FindSelectableOnUp());
}

Selectable* CustomSelectable::FindSelectableOnDown()
{
    return FindSelectable(NavigationDirections::Down, navigation().down, _fallbacksDown,
                          Selectable::FindSelectableOnDown());
}
