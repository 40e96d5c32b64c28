#pragma once

#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/TweenSlot.h"
#include "ui/panels/RootPanel.h"

#include <array>

class ParkReference;
class TabBasePanel;
struct NParkStatusChanged;

/// The bar that leads to bag, quests and map. With a gamepad or keyboard the selection opens a tab, with a
/// pointer a click does. The map has none before the story gives the player a map.
class MainTabs : public Component {
public:
    enum Tab { Inventory, Quests, Map, tabCount };

    // As if the tab were clicked.
    void OpenQuests() { Open(Quests); }
    void OpenMap() { Open(Map); }

    /// Gives the tab of a panel the player's focus.
    void SetTabSelected(const RootPanel& panel);
    /// While a gamepad is at a panel's content, no other tab than the panel's own can be used.
    void SetOnlyOneInteractable(const RootPanel& panel);
    /// From the end of the frame on all of them can.
    void ResetInteractable();

    bool isInventoryTabSelected() const { return IsTabSelected(Inventory); }
    bool isQuestTabSelected() const { return IsTabSelected(Quests); }
    bool isMapTabSelected() const { return IsTabSelected(Map); }
    /// The tab of the panel that has this bar.
    bool isOwnTabSelected() const;

    void OnCreate() override;
    void OnDisable() override { KillStuff(); }

private:
    friend struct Description<MainTabs>;

    std::array<StandardButton*, tabCount> tabs() const { return {_tabInventory, _tabQuests, _tabMap}; }
    static bool IsOf(Tab tab, const RootPanel& panel);
    bool IsTabSelected(Tab tab) const;
    void Open(Tab tab);

    void OnShowStart(RootPanel& panel);
    void OnHideStart(RootPanel&) { KillStuff(); }
    void OnHideComplete(RootPanel&) { ToggleMarker(false); }
    void KillStuff();
    void ToggleMap();
    void OnParkStatusChanged(NParkStatusChanged& message);
    void ToggleMarker(bool isShown);
    Routine SetFirstTab();
    Routine CheckActiveTab();
    Routine MakeInteractable();

    void OnSetBtnSelected(StandardButton& button, bool isSelected);
    void OnSetHighlightedTab(StandardButton& button, bool isHighlighted);
    void OnSelectTab(Transform& tab);
    void OnDeselectTab(Transform& tab);

    Ref<StandardButton> _tabInventory;
    Ref<StandardButton> _tabQuests;
    Ref<StandardButton> _tabMap;
    Ref<RectTransform> _selection;     // the marker under the open tab
    Ref<ParkReference> _parkReference; // completing that park gives the player the map

    Ref<TabBasePanel> _parentPanel;
    Ref<StandardButton> _selectedBtn; // the last one that told so
    Ref<SceneObject> _currentSelectedTab;
    bool _isTopNavigating = false; // from tab to tab, not in the content
    TweenSlot _selectTween;
    RoutineSlot _setFirstRoutine;
    RoutineSlot _checkActiveRoutine;
    RoutineSlot _setInteractableRoutine;
    Listening _whileShown;
};
