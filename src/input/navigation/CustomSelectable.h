#pragma once

#include "engine/canvas/controls/Selectable.h"
#include "engine/event/Listening.h"

struct NInputDeviceChanged;

enum class NavigationDirections { Nothing = 0, Left = 2, Right = 4, Up = 8, Down = 16, Everything = -1 };

/// A control with other ways to go where the first one is closed. It shows nothing by itself; the button
/// beside it does.
class CustomSelectable : public Selectable {
public:
    /// In place of the base's: while it is interactable, it also takes care that the directions are silent in
    /// the frame in which the player takes up the mouse.
    void SetInteractable(bool interactable);

    /// Where a direction leads when its explicit target is not there, the best first.
    void SetFallback(NavigationDirections direction, std::vector<Ref<Selectable>> fallbacks);
    void ClearFallbacks();

    NavigationDirections disabledDirections() const { return _disabledDirections; }
    void DisableNavigation(NavigationDirections directions) { _disabledDirections = directions; }

    Selectable* FindSelectableOnLeft() override;
    Selectable* FindSelectableOnRight() override;
    Selectable* FindSelectableOnUp() override;
    Selectable* FindSelectableOnDown() override;

    void OnCreate() override;

private:
    friend struct Description<CustomSelectable>;

    Selectable* FindSelectable(NavigationDirections direction, Selectable* primary,
                               const std::vector<Ref<Selectable>>& fallbacks, Selectable* usual) const;
    void OnInputDeviceChanged(NInputDeviceChanged& message);
    void OnInputDeviceReady() { _isNavigationEnabled = true; }

    NavigationDirections _disabledDirections = NavigationDirections::Nothing;
    std::vector<Ref<Selectable>> _fallbacksUp;
    std::vector<Ref<Selectable>> _fallbacksDown;
    std::vector<Ref<Selectable>> _fallbacksLeft;
    std::vector<Ref<Selectable>> _fallbacksRight;
    bool _isNavigationEnabled = true;
    Listening _whileInteractable;
};
