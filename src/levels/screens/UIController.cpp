/*
 * Runs the game's screens: finds the panels, listens to the bus and the input actions, and decides
 * which panel may open or close. Requests from OpenPanel and from the bus meet in OnTriggerUI,
 * while pause, settings and controls go to Open directly. Closing runs through Close, OnCancel or
 * ForceClosePanels, and TryShowHud brings the HUD back when nothing covers it. Initialise has to
 * come first, since it fills the panel fields and adds the listeners. HandleSelected restores the
 * selection after a change of device or focus.
 */
#include "levels/screens/UIController.h"

#include "core/messages/ScreenMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/canvas/EventSystem.h"
#include "engine/input/InputDevice.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "input/InputManager.h"
#include "input/navigation/CustomSelectable.h"
#include "input/navigation/InputDeviceDetector.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "text/richer/RicherTags.h"
#include "text/settings/SettingsManager.h"
#include "ui/buttons/StandardButton.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(UIController)
    .base<UIRoot>()
    .field("richerTagsSettings", &UIController::_richerTagsSettings)
    .call("ShowInventory", &UIController::ShowInventory)
    .call("ShowQuests", &UIController::ShowQuests)
    .call("ShowMap", &UIController::ShowMap);

// canShowMap and EnableMap share this key and the value's name, so that one reads what the other
// wrote.
static constexpr const char* MAP_ENABLED_KEY = "mapEnabled";
static constexpr const char* MAP_ENABLED_VALUE = "val";

static bool IsShowing(const RootPanel* panel)
{
    return panel && panel->isShowing();
}

static bool IsSeen(const RootPanel* panel)
{
    return panel && panel->isSeen();
}

static bool IsGamepad()
{
    return Messenger::Ask<QConsoleType>().controllerType == ControllerType::Gamepad;
}

// Casts sideways from the panel to the interface; gives null for no panel and for one that isn't a
// tab screen, so callers test the result.
static ITabScreen* TabsOf(RootPanel* panel)
{
    return dynamic_cast<ITabScreen*>(panel);
}

// ---- Beginning ----

/// A screen is found by the name of its class.
struct UIController::Screen {
    const char* type;
    Ref<RootPanel> UIController::*panel;
};

void UIController::Setpanels()
{
    // Pairs each class name with the field that holds its panel, so a new screen needs a field and
    // a row here.
    static const Screen screens[] = {
        {"InGameHudPanel", &UIController::_hudPanel},
        {"InventoryPanel", &UIController::_inventoryPanel},
        {"QuestPanel", &UIController::_questPanel},
        {"MapPanel", &UIController::_mapPanel},
        {"PreloaderPanel", &UIController::_preloaderPanel},
        {"BlackBarsPanel", &UIController::_blackBarsPanel},
        {"SettingsPanel", &UIController::_settingsPanel},
        {"ControlsPanel", &UIController::_controlsPanel},
        {"CriticalDialoguePanel", &UIController::_criticalDialoguePanel},
        {"PausePanel", &UIController::_pausePanel},
        {"CutscenePanel", &UIController::_cutscenePanel},
        {"MinigamePanel", &UIController::_minigamePanel},
        {"ControllerHintPanel", &UIController::_controllerHintPanel},
    };
    for (const Screen& each : screens)
        if (const Type* type = Type::Named(each.type))
            this->*each.panel = FindPanel(*type);
    // Gives a request without a panel something to open before the first NLastPanelOpen has come.
    _lastPanel = _questPanel;
}

void UIController::Initialise()
{
    // A second call must not get past this, or the listeners below would be added again.
    if (isInitialised())
        return;
    UIRootController::Initialise();
    Setpanels();
    Messenger::AddPersistentListener<CTriggerUI, &UIController::OnTriggerUI>(this);
    Messenger::AddPersistentListener<NLastPanelOpen, &UIController::OnLastPanelOpen>(this);
    Messenger::AddPersistentListener<NControllerUpdate, &UIController::HandleSelected>(this);
    Messenger::AddPersistentListener<NControlSelected, &UIController::OnControlSelected>(this);
    Messenger::AddPersistentListener<NReadabilityChanged, &UIController::ReadabilityChanged>(this);
    Messenger::AddPersistentListener<NPopupChangedShowing, &UIController::OnPopupChangedShowing>(this);

    UIActions& ui = InputManager::instance()->input()->UI;
    ui.Inventory.performed.Add(this, &UIController::InputTriggerInventory);
    ui.Questlog.performed.Add(this, &UIController::InputTriggerQuestLog);
    ui.Map.performed.Add(this, &UIController::InputTriggerMap);
    ui.TriggerPause.performed.Add(this, &UIController::InputTriggerPause);
    ui.Cancel.performed.Add(this, &UIController::InputTriggerCancel);
    ui.MainTabs.performed.Add(this, &UIController::InputTriggerMainTabs);
    // The settings may already differ from the defaults, so they are applied once without waiting
    // for a message.
    ReadabilityChanged();
}

void UIController::ReadabilityChanged()
{
    if (_richerTagsSettings)
        _richerTagsSettings->SkipHardToReadEffects(SettingsManager::useDyslexicFont ||
                                                   SettingsManager::useXLText);
}

// ---- What is going on ----

bool UIController::canShowMap()
{
    return PersistentDataManager::GetOtherData(MAP_ENABLED_KEY).GetBool(MAP_ENABLED_VALUE);
}

void UIController::EnableMap()
{
    PersistentDataManager::SetOtherData(MAP_ENABLED_KEY, "",
                                        [](SaveData& data) { data.SetBool(MAP_ENABLED_VALUE, true); });
}

bool UIController::isMenuStillOpen() const
{
    return IsSeen(currentPanel());
}

bool UIController::isShowingSong() const
{
    return IsShowing(_minigamePanel);
}

bool UIController::isShowingCutscene()
{
    return hasInstance() && IsShowing(instance()->_cutscenePanel);
}

bool UIController::isShowingPreloader()
{
    return hasInstance() && IsShowing(instance()->_preloaderPanel);
}

bool UIController::isShowingBlackBars()
{
    return hasInstance() && IsShowing(instance()->_blackBarsPanel);
}

// Whether a level is ready is asked first. IsSeen is used rather than IsShowing, so that a panel
// still coming or going counts too.
bool UIController::isInCriticalDialogue()
{
    return LevelManager::isReady() && hasInstance() && IsSeen(instance()->_criticalDialoguePanel);
}

RootPanel* UIController::Overlay() const
{
    // The first match in the order of panels() wins. One that is fading out still counts, so the
    // cancel action doesn't reach the screen beneath it.
    for (const Ref<RootPanel>& each : panels())
        if (IsSeen(each) && each->panelType() == PanelType::Modal &&
            each->Has(PanelSetupType::ControllerCancelHide))
            return each;
    return nullptr;
}

bool UIController::HasActiveTabPanels() const
{
    return IsShowing(_inventoryPanel) || IsShowing(_questPanel) || IsShowing(_mapPanel);
}

// Refuses while a visible panel blocks menus, while some owner has taken over, or while the splash
// or credits scene is found.
bool UIController::AllowedToOpen() const
{
    auto isBlocking = [](const Ref<RootPanel>& each) { return IsSeen(each) && each->blocksMenus(); };
    return std::none_of(panels().begin(), panels().end(), isBlocking) && !isTakenOver() &&
           !Scenes::Named("Main - Splash") && !Scenes::Named("Main - Credits");
}

void UIController::OnLastPanelOpen(NLastPanelOpen& message)
{
    _lastPanel = message.panel;
}

void UIController::OnPopupChangedShowing(NPopupChangedShowing& message)
{
    _isPopupShowing = message.isShowing;
}

// ---- Opening ----

void UIController::ShowUnlessShowing(RootPanel* panel)
{
    if (panel && !panel->isShowing())
        OpenPanel(panel, false);
}

void UIController::OpenPanel(RootPanel* panel, bool keepOpen)
{
    // Calls the bus handler directly, so a screen opened from code passes the same checks as one
    // asked for by message.
    CTriggerUI request{.panel = panel, .mustOpen = keepOpen, .disableInput = true};
    OnTriggerUI(request);
}

void UIController::OnTriggerUI(CTriggerUI& request)
{
    if (_doDisableUIInput || !AllowedToOpen())
        return;
    // Kept until the panel has finished showing; DisableGameInput reads it then.
    _doDisableGameInput = request.disableInput;
    // With mustOpen false, a screen that is already showing ends the request: asking for the map
    // while the inventory is current does nothing. With true the request goes on, as when pages
    // are turned.
    if (!request.mustOpen && (IsShowing(_lastPanel) || IsShowing(currentPanel())))
        return;
    if (RootPanel* panel = request.panel ? request.panel : _lastPanel.get()) {
        if (IsShowing(_hudPanel))
            _hudPanel->Hide();
        Open(*panel);
    }
}

void UIController::Open(RootPanel& panel)
{
    // Removing first keeps a single callback even if the panel is opened again before its last
    // showing was complete.
    panel.onShowCompleteCallback.Remove(this, &UIController::OnShowUIPanelComplete);
    panel.onShowCompleteCallback.Add(this, &UIController::OnShowUIPanelComplete);
    Messenger::Dispatch(NOpenPanel{.panel = &panel});
    panel.Show();
    ShowControllerHint();
}

void UIController::OnShowUIPanelComplete(RootPanel& panel)
{
    // Serves one showing only; Open adds it anew. The two false values below leave the hero's
    // controls to _doDisableGameInput and let screens be opened again.
    panel.onShowCompleteCallback.Remove(this, &UIController::OnShowUIPanelComplete);
    DisableGameInput(false, false);
}

// Doesn't give the hero's controls back: false for the game merely leaves them as they are. The
// flag for the UI is overwritten by each call, and while it is true OnTriggerUI turns requests
// down.
void UIController::DisableGameInput(bool doDisableGame, bool doDisableUI)
{
    if (doDisableGame || _doDisableGameInput)
        InputManager::DisablePlayerInput();
    _doDisableUIInput = doDisableUI;
}

void UIController::ShowControllerHint()
{
    if (_controllerHintPanel && !_controllerHintPanel->isShowing() && IsGamepad())
        _controllerHintPanel->Show();
}

void UIController::TriggerPause()
{
    if (!_pausePanel || !AllowedToOpen())
        return;
    // The same action closes the pause screen; true makes OnCancel end the pause as well.
    if (_pausePanel->isShowing())
        return OnCancel(true);
    // The HUD can be the current modal itself and must not stand in the way of pausing.
    bool isModalUp = currentModal() != _hudPanel && IsSeen(currentModal());
    // Mostly asks IsSeen, so a panel that is still fading out also holds the pause screen back.
    if (IsSeen(currentPanel()) || isInCriticalDialogue() || isModalUp || IsSeen(_lastPanel) ||
        _isPopupShowing)
        return;
    if (IsShowing(_hudPanel))
        _hudPanel->Hide();
    _doDisableGameInput = true;
    Open(*_pausePanel);
}

void UIController::TriggerSettings(bool fromMainMenu)
{
    if (!_settingsPanel)
        return;
    // The main menu has no use for the HUD: it goes by force here and isn't shown again on
    // closing. In a level it is hidden on opening and shown on closing.
    if (fromMainMenu && IsShowing(_hudPanel))
        _hudPanel->HideForced();
    if (_settingsPanel->isShowing()) {
        _settingsPanel->Hide();
        if (!fromMainMenu && _hudPanel)
            _hudPanel->Show();
        Messenger::Dispatch(NClosePanel{.panel = _settingsPanel});
        return;
    }
    if (!fromMainMenu && _hudPanel)
        _hudPanel->Hide();
    // Neither this nor the controls panel asks AllowedToOpen, so a menu can open them on top of
    // itself.
    Open(*_settingsPanel);
}

void UIController::TriggerControlsPanel()
{
    if (!_controlsPanel)
        return;
    if (IsShowing(_hudPanel))
        _hudPanel->HideForced();
    Open(*_controlsPanel);
}

// ---- Closing ----

void UIController::Close(RootPanel& panel)
{
    // Listeners hear of the closing before the panel hides. The HUD is tried last, because a
    // covering panel that still shows would keep it away.
    Messenger::Dispatch(NClosePanel{.panel = &panel});
    panel.Hide();
    TryShowHud();
}

void UIController::OnCancel(bool resetPause)
{
    if (resetPause)
        GameManager::SetPaused(false);
    // Remembered before closing, since _lastPanel may not be showing afterwards. Thus one cancel
    // sends NClosePanel from here at most once.
    bool isAnnounced = IsShowing(_lastPanel);
    if (isAnnounced)
        Close(*_lastPanel);
    // Read only after _lastPanel has been closed, as that may have changed which panel is current.
    // The black bars are not for the player to cancel.
    RootPanel* panel = currentPanel();
    if (!IsShowing(panel) || panel == _blackBarsPanel)
        return;
    if (!isAnnounced)
        Messenger::Dispatch(NClosePanel{.panel = panel});
    panel->HideForced();
    TryShowHud();
}

void UIController::ForceClosePanels()
{
    for (const Ref<RootPanel>& each : panels())
        if (IsSeen(each) && each->makesWayForCutscenes()) {
            ClearPanelHistory(); // none comes back in its place
            // Reached only when some panel makes way; if none does, the pause stays as it was.
            GameManager::SetPaused(false);
            each->HideForced();
        }
}

void UIController::TryShowHud()
{
    auto isCovering = [](const Ref<RootPanel>& each) { return IsShowing(each) && each->coversHud(); };
    if (_hudPanel && !isTakenOver() && std::none_of(panels().begin(), panels().end(), isCovering))
        _hudPanel->Show();
}

// ---- Making way ----

void UIController::OnShowPanelStart(RootPanel& panel)
{
    if (panel.blocksMenus() && &panel != _preloaderPanel) // they fade away behind that
        ForceClosePanels();
    UIRootController::OnShowPanelStart(panel);
}

void UIController::TakeOver(Object& owner)
{
    // The owner is noted before anything closes, so that a TryShowHud during the closing already
    // finds the player taken and leaves the HUD hidden.
    _takenOverBy.push_back(&owner);
    ForceClosePanels();
    if (_hudPanel)
        _hudPanel->Hide();
}

void UIController::EndTakeOver(Object& owner)
{
    // Removes every entry of this owner, so one call ends even a repeated TakeOver. With two
    // owners the HUD waits for the second one to end.
    std::erase(_takenOverBy, &owner);
    TryShowHud();
}

bool UIController::isTakenOver() const
{
    // A Ref whose object has gone tests false, so an owner that was destroyed without EndTakeOver
    // no longer holds the player.
    return std::any_of(_takenOverBy.begin(), _takenOverBy.end(),
                       [](const Ref<Object>& each) { return each; });
}

// ---- The player's actions ----

void UIController::TriggerTabScreen(RootPanel* panel)
{
    if (!panel || !AllowedToOpen())
        return;
    if (!panel->isShowing()) {
        // With keyboard or mouse, the key of another page switches to it, and passing isTurning as
        // keepOpen gets it past the check in OnTriggerUI. With a gamepad the request is refused
        // while a page shows; there the shoulder buttons turn pages.
        bool isTurning = !IsGamepad() && HasActiveTabPanels(); // from one page of the book to the other
        if (isTurning)
            ClearPanelHistory();
        OpenPanel(panel, isTurning);
    } else if (!IsGamepad() || !TabsOf(panel) || TabsOf(panel)->ClosesByItsAction()) {
        // Reached when the screen is open already: keyboard and mouse close it by the same key,
        // while a gamepad leaves the choice to a tab screen.
        OnCancel(false);
    }
}

void UIController::InputTriggerMap(const ActionEvent&)
{
    if (canShowMap())
        TriggerTabScreen(_mapPanel);
}

void UIController::InputTriggerPause(const ActionEvent&)
{
    if (!IsShowing(_lastPanel) && !Overlay()) // the same key closes that, and only that
        TriggerPause();
}

void UIController::InputTriggerCancel(const ActionEvent&)
{
    if (RootPanel* overlay = Overlay()) {
        // The overlay uses up the action even if it declines to close, so nothing beneath it
        // closes by the same press.
        if (overlay->TryTriggerCancelAction()) {
            Messenger::Dispatch(NClosePanel{.panel = overlay});
            TryShowHud();
        }
        return;
    }
    // The map may want the cancel action for something inside it and then stays open.
    if (IsShowing(_mapPanel) && TabsOf(_mapPanel) && !TabsOf(_mapPanel)->CanCloseWithCancel())
        return;
    if (!IsGamepad() && IsShowing(_pausePanel))
        return; // it sees to that itself
    OnCancel(false);
}

void UIController::InputTriggerMainTabs(const ActionEvent& event)
{
    ITabScreen* screen = TabsOf(currentPanel());
    if (!screen)
        return;
    // Happens for whichever control raised the action, before the screen is left by a shoulder
    // button.
    screen->ResetTabs();
    if (event.control.name() == "leftShoulder")
        NavigateMainTabs(true);
    else if (event.control.name() == "rightShoulder")
        NavigateMainTabs(false);
}

void UIController::NavigateMainTabs(bool goLeft)
{
    Messenger::Dispatch(NMainTabSelected{.isTopNavigating = true});
    ClearPanelHistory();
    // The pages lie in the order inventory, quests, map, and don't wrap round. From quests, left
    // leads to the inventory and right to the map, or stays on quests until the map is enabled.
    // The settings turn their own inner tabs instead.
    RootPanel* target = currentPanel();
    if (target == _mapPanel)
        target = goLeft ? _questPanel : _mapPanel;
    else if (target == _questPanel)
        target = goLeft ? _inventoryPanel : canShowMap() ? _mapPanel : _questPanel;
    else if (target == _inventoryPanel)
        target = goLeft ? _inventoryPanel : _questPanel;
    else if (IsShowing(_settingsPanel) && TabsOf(_settingsPanel))
        return TabsOf(_settingsPanel)->NavigateTabs(goLeft);
    // The page being left is still showing, so keepOpen must be true or OnTriggerUI would refuse.
    OpenPanel(target, true);
}

// ---- The selection that comes back ----

CustomSelectable* UIController::currentSelected() const
{
    return _currentSelected;
}

void UIController::OnControlSelected(NControlSelected& message)
{
    SetCurrentSelected(message.selectable);
}

void UIController::SetCurrentSelected(CustomSelectable* selectable)
{
    // Clearing the selection leaves _prevSelected alone: after A and then null, HandleSelected can
    // still go back to A.
    _currentSelected = selectable;
    if (selectable)
        _prevSelected = selectable;
}

void UIController::OnApplicationFocus(bool hasFocus)
{
    if (hasFocus)
        HandleSelected();
}

void UIController::HandleSelected()
{
    if (InputDeviceDetector::currentType() == ControllerType::Mouse)
        return; // points at things instead
    if (!_currentSelected)
        SetCurrentSelected(_prevSelected);
    EventSystem* events = EventSystem::current();
    RootPanel* panel = currentPanel();
    // Waits out panels that move or hide, and does nothing for a control that isn't active; a
    // later device or focus change tries again.
    if (!_currentSelected || !_currentSelected->object().activeInHierarchy() || !events ||
        (panel && (panel->isAnimating() || panel->isHiding())) ||
        (_settingsPanel && _settingsPanel->isAnimating()))
        return;

    // What the event system has selected wins over the remembered control, unless it is no
    // CustomSelectable, which is left alone. With nothing selected, only a StandardButton that
    // isn't marked as selected is restored.
    if (SceneObject* selected = events->selected()) {
        auto* selectable = selected->Get<CustomSelectable>();
        if (!selectable)
            return;
        SetCurrentSelected(selectable);
    } else if (auto* button = _currentSelected->Get<StandardButton>(); !button || button->isSelected()) {
        return;
    }
    if (!_currentSelected->isUsable()) // it may be on a screen that has gone
        return;
    // The button's own mark and the event system's selection are separate states, so both are set.
    if (auto* button = _currentSelected->Get<StandardButton>())
        button->SetSelected(true, false);
    events->Select(&_currentSelected->object());
}
