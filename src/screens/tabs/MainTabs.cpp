/*
 * Runs the bar that leads between inventory, quests and map: it opens the panel of a chosen tab,
 * moves the marker, and limits which tabs a gamepad can reach. It follows the panel it sits in,
 * binding its buttons when that starts to show. KillStuff undoes those bindings along with the
 * routines and the tween, both before binding anew and before another panel opens. Much waits for
 * the end of a frame or a moment longer, because focus leaves one object before it reaches the
 * next.
 */
#include "screens/tabs/MainTabs.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/EventSystem.h"
#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"
#include "progress/parks/ParkReference.h"
#include "screens/tabs/TabBasePanel.h"
#include "ui/buttons/BtnFlourishToggler.h"
#include "ui/buttons/StandardButton.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(MainTabs)
    .field("tabInventory", &MainTabs::_tabInventory)
    .field("tabQuests", &MainTabs::_tabQuests)
    .field("tabMap", &MainTabs::_tabMap)
    .field("selection", &MainTabs::_selection)
    .field("parkReference", &MainTabs::_parkReference);

/// By the name of its class.
bool MainTabs::IsOf(Tab tab, const RootPanel& panel)
{
    // Indexed by Tab, so the names must stay in the order of its values.
    static constexpr const char* names[] = {"InventoryPanel", "QuestPanel", "MapPanel"};
    const Type* type = Type::Named(names[tab]);
    return type && panel.type().Is(*type);
}

static SceneObject* Selected()
{
    EventSystem* events = EventSystem::current();
    return events ? events->selected() : nullptr;
}

void MainTabs::OnCreate()
{
    ToggleMap();
    _parentPanel = GetInParents<TabBasePanel>(true);
    Messenger::AddPersistentListener<NInputDeviceChanged, &MainTabs::ResetInteractable>(this);
    Messenger::AddPersistentListener<NParkStatusChanged, &MainTabs::OnParkStatusChanged>(this);
    // A bar outside a tab panel still hears the two messages above, but never binds its buttons.
    if (!_parentPanel)
        return;
    _parentPanel->onShowStartCallback.Add(this, &MainTabs::OnShowStart);
    _parentPanel->onHideStartCallback.Add(this, &MainTabs::OnHideStart);
    _parentPanel->onHideCompleteCallback.Add(this, &MainTabs::OnHideComplete);
}

void MainTabs::ToggleMap()
{
    if (_tabMap)
        _tabMap->object().SetActive(UIController::canShowMap());
}

void MainTabs::OnParkStatusChanged(NParkStatusChanged& message)
{
    if (message.status != ParkStatus::Complete || !_parkReference || message.id != _parkReference->parkId())
        return;
    // Must come before ToggleMap, which asks the controller whether the map can be shown.
    UIController::EnableMap();
    ToggleMap();
}

void MainTabs::ToggleMarker(bool isShown)
{
    if (_selection)
        _selection->object().SetActive(isShown);
}

// ---- With its panel ----

void MainTabs::OnShowStart(RootPanel&)
{
    ToggleMap();
    // Marks selections that come with the opening, or from moving along the bar right after it:
    // OnSelectTab doesn't stretch the marker for them, and UISoundManager stays silent.
    _isTopNavigating = true;
    // Clears the bindings of an earlier show, which would otherwise answer each click twice.
    KillStuff();
    for (int tab = 0; tab < tabCount; ++tab) {
        StandardButton* button = tabs()[tab];
        if (!button)
            continue;
        _whileShown.To(button->onClickDirect, this, [this, tab](StandardButton&) { Open(Tab(tab)); });
        _whileShown.To(button->onSetHighlighted, this, &MainTabs::OnSetHighlightedTab);
        if (auto* selectable = button->Get<SelectableNotifying>()) {
            _whileShown.To(selectable->onSelected, this, &MainTabs::OnSelectTab);
            _whileShown.To(selectable->onDeselected, this, &MainTabs::OnDeselectTab);
        }
    }
    _setFirstRoutine.Start(this, SetFirstTab());
    ToggleMarker(true);
}

/// The layout has put the tabs in their places by then.
Routine MainTabs::SetFirstTab()
{
    co_await EndOfFrame{};
    for (int tab = 0; tab < tabCount; ++tab) {
        StandardButton* button = tabs()[tab];
        if (!button)
            continue;
        // Bound only now, so that a tab marked as selected while the panel was opening doesn't
        // reach OnSetBtnSelected and open a panel.
        _whileShown.To(button->onSetSelected, this, &MainTabs::OnSetBtnSelected);
        bool isOpen = IsOf(Tab(tab), *_parentPanel);
        if (isOpen && _selection) {
            // Only x follows the tab: with the tab at x 120 and the marker at y -8, the marker
            // goes to (120, -8, 0).
            float x = button->transform().localPosition().x;
            _selection->transform().SetLocalPosition({x, _selection->transform().localPosition().y, 0});
        }
        if (auto* flourish = button->Get<BtnFlourishToggler>())
            flourish->ToggleFlourish(isOpen, 0.4f, false, true);
    }
}

void MainTabs::KillStuff()
{
    for (RoutineSlot* each : {&_setFirstRoutine, &_checkActiveRoutine, &_setInteractableRoutine})
        each->Stop();
    // Finished, not just dropped, so that the marker isn't left half stretched.
    _selectTween.Finish();
    _whileShown.End();
}

// ---- Opening tabs ----

void MainTabs::Open(Tab tab)
{
    UIController* root = UIController::instance();
    for (TabBasePanel* panel : root->object().GetAllInChildren<TabBasePanel>(true)) {
        // A panel that is showing is passed over, so clicking the tab of the open one does
        // nothing.
        if (!IsOf(tab, *panel) || panel->isShowing())
            continue;
        // From here on this bar's buttons are unbound, so no second click can open another panel
        // on top; OnShowStart binds them again.
        KillStuff();
        root->ClearPanelHistory(); // cancelling leads from every tab back to the game
        Messenger::Dispatch(NMainTabClicked{});
        return root->OpenPanel(panel, true);
    }
}

void MainTabs::OnSetBtnSelected(StandardButton& button, bool)
{
    // Remembers the new button and compares it with the one before, so repeated reports for one
    // button end here. In the inventory, its own tab is remembered but opens nothing; the quest
    // tab coming next differs from it and opens QuestPanel.
    if (std::exchange(_selectedBtn, &button) == &button)
        return;
    for (int tab = 0; tab < tabCount; ++tab)
        if (tabs()[tab] == &button && !IsOf(Tab(tab), *_parentPanel))
            return Open(Tab(tab));
}

// ---- The player's focus ----

bool MainTabs::IsTabSelected(Tab tab) const
{
    return tabs()[tab] && Selected() == &tabs()[tab]->object();
}

bool MainTabs::isOwnTabSelected() const
{
    // The tab that belongs to the parent panel decides; without a parent or a matching tab the
    // answer is false.
    for (int tab = 0; tab < tabCount; ++tab)
        if (_parentPanel && IsOf(Tab(tab), *_parentPanel))
            return IsTabSelected(Tab(tab));
    return false;
}

void MainTabs::SetTabSelected(const RootPanel& panel)
{
    for (int tab = 0; tab < tabCount; ++tab)
        if (StandardButton* button = tabs()[tab]; button && IsOf(Tab(tab), panel)) {
            button->SetSelected(true);
            button->selectable().Select();
        }
}

void MainTabs::SetOnlyOneInteractable(const RootPanel& panel)
{
    // With other devices all tabs stay within reach.
    if (Messenger::Ask<QConsoleType>().controllerType != ControllerType::Gamepad)
        return;
    _setInteractableRoutine.Stop(); // the player has only gone from one thing to the next
    for (int tab = 0; tab < tabCount; ++tab)
        if (StandardButton* button = tabs()[tab])
            button->SetInteractable(IsOf(Tab(tab), panel));
}

// Waits for the end of the frame, so that SetOnlyOneInteractable can still call it off when focus
// goes straight to another item. An inactive bar starts nothing.
void MainTabs::ResetInteractable()
{
    if (object().activeInHierarchy())
        _setInteractableRoutine.Start(this, MakeInteractable());
}

Routine MainTabs::MakeInteractable()
{
    co_await EndOfFrame{};
    for (StandardButton* button : tabs())
        if (button)
            button->SetInteractable(true);
}

void MainTabs::OnSetHighlightedTab(StandardButton& button, bool isHighlighted)
{
    // When the highlight leaves the tab that is still selected, the marker is shown there again.
    if (!isHighlighted && button.isSelected())
        ToggleMarker(true);
}

void MainTabs::OnSelectTab(Transform& tab)
{
    ToggleMarker(true);
    if (!_isTopNavigating && _selection) {
        _selectTween.Finish();
        _selectTween = BtnFlourishToggler::Stretch(_selection->transform());
    }
    // The first selection finds no earlier tab and is not announced.
    if (_currentSelectedTab)
        Messenger::Dispatch(NMainTabSelected{.isTopNavigating = _isTopNavigating});
    _currentSelectedTab = &tab.object();
}

void MainTabs::OnDeselectTab(Transform&)
{
    // Starts the wait afresh, so that of several quick moves only the last is checked. A panel
    // that is hiding needs no check.
    _checkActiveRoutine.Stop();
    if (_parentPanel && !_parentPanel->isHiding())
        _checkActiveRoutine.Start(this, CheckActiveTab());
}

/// The marker goes when the player has left the bar.
Routine MainTabs::CheckActiveTab()
{
    // Gives the focus time to arrive elsewhere; checked at once, a step from tab to tab could look
    // like leaving the bar.
    co_await Seconds{0.1f};
    SceneObject* selected = Selected();
    bool isAtTabs = false;
    for (StandardButton* button : tabs())
        isAtTabs |=
            button && (selected == &button->object() || button->isHighlighted() || button->isSelected());
    CustomSelectable* remembered = UIController::instance()->currentSelected();
    // With keys or a gamepad, having nothing selected would leave the player nowhere to move from,
    // so the selection that the controller remembers is restored. A mouse doesn't need one.
    if (!selected && remembered && Messenger::Ask<QConsoleType>().controllerType != ControllerType::Mouse) {
        if (auto* button = remembered->Get<StandardButton>())
            button->SetSelected(true);
        remembered->Select();
    }
    ToggleMarker(isAtTabs);
    // From now until the next show, coming back to the bar stretches the marker and is heard.
    if (!isAtTabs)
        _isTopNavigating = false;
}
