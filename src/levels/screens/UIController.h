#pragma once

#include "core/bus/Messenger.h"
#include "ui/panels/UIRootController.h"

class CustomSelectable;
class RicherTagsSettings;
struct ActionEvent;
struct CTriggerUI;
struct NControlSelected;
struct NLastPanelOpen;
struct NPopupChangedShowing;

/// What the game's UI root asks of the screens that stand in the tabbed menu.
class ITabScreen {
public:
    virtual ~ITabScreen() = default;

    /// Its tabs can be used as they are meant to be again.
    virtual void ResetTabs() = 0;
    /// Whether, with a gamepad in hand, the action that opens the screen closes it now.
    virtual bool ClosesByItsAction() = 0;
    /// The same for the cancel action; a screen may rather close something smaller in it.
    virtual bool CanCloseWithCancel() { return true; }
    /// To the next one of the tabs inside the screen, if it has any.
    virtual void NavigateTabs(bool /*goLeft*/) {}
};

/// The root of the game's screens, which are the panels below it. It opens and closes them by the player's
/// actions, says so on the bus, and lets the player roam again when the last one has gone.
class UIController : public UIRootController<UIController> {
public:
    /// The screen of that class; none while there is none.
    template <class P>
    static P* Find()
    {
        return hasInstance() ? static_cast<P*>(instance()->FindPanel(Type::Of<P>())) : nullptr;
    }

    void Initialise() override;

    /// Opens a screen; unless `keepOpen` another open one forbids it.
    void OpenPanel(RootPanel* panel, bool keepOpen);
    void ShowInventory() { ShowUnlessShowing(_inventoryPanel); }
    void ShowQuests() { ShowUnlessShowing(_questPanel); }
    void ShowMap() { ShowUnlessShowing(_mapPanel); }

    // These open the screen, or close it when it is open.
    void TriggerPause();
    void TriggerSettings(bool fromMainMenu);
    void TriggerControlsPanel();

    /// Closes the screen on top.
    void OnCancel(bool resetPause);
    /// All menus of the game go at once, without a word, and the game goes on.
    void ForceClosePanels();
    /// Unless something else has the player's attention.
    void TryShowHud();

    /// For what has the player to itself and isn't a screen: menus and the HUD make way, and stay away until it ends or
    /// is gone.
    void TakeOver(Object& owner);
    void EndTakeOver(Object& owner);
    void ShowControllerHint();

    /// Takes the controls of the hero, or of the screens, from the player.
    void DisableGameInput(bool doDisableGame, bool doDisableUI);

    /// What lies on top of all else and closes by the cancel action, if only on its way out; may be none.
    RootPanel* Overlay() const;
    bool HasActiveTabPanels() const;
    /// Whether the player roams, so that screens may be opened.
    bool AllowedToOpen() const;
    bool isMenuStillOpen() const;
    bool isShowingSong() const; // that the player plays in the rhythm game
    // Also before there is a root.
    static bool isShowingCutscene();
    static bool isShowingPreloader();
    static bool isShowingBlackBars();
    /// The full screen of a critical dialogue is there, or coming, or going, while the hero plays.
    static bool isInCriticalDialogue();
    /// The story has given the player a map.
    static bool canShowMap();
    static void EnableMap();

    /// Texts that wave and wiggle are hard to read: with larger or plainer letters they keep still.
    void ReadabilityChanged();

    RootPanel* settingsPanel() const { return _settingsPanel; }

    /// The control to which the player comes back after a change of the device.
    CustomSelectable* currentSelected() const;

    void OnApplicationFocus(bool hasFocus) override;

protected:
    void OnShowPanelStart(RootPanel& panel) override;

private:
    friend struct Description<UIController>;
    struct Screen;

    void Setpanels();
    bool isTakenOver() const;
    void ShowUnlessShowing(RootPanel* panel);
    void Open(RootPanel& panel);
    void Close(RootPanel& panel);
    void OnShowUIPanelComplete(RootPanel& panel);

    void OnTriggerUI(CTriggerUI& request);
    void OnLastPanelOpen(NLastPanelOpen& message);
    void OnPopupChangedShowing(NPopupChangedShowing& message);
    void HandleSelected();
    void OnControlSelected(NControlSelected& message);
    void SetCurrentSelected(CustomSelectable* selectable);

    void TriggerTabScreen(RootPanel* panel);
    void InputTriggerInventory(const ActionEvent&) { TriggerTabScreen(_inventoryPanel); }
    void InputTriggerQuestLog(const ActionEvent&) { TriggerTabScreen(_questPanel); }
    void InputTriggerMap(const ActionEvent&);
    void InputTriggerPause(const ActionEvent&);
    void InputTriggerCancel(const ActionEvent&);
    void InputTriggerMainTabs(const ActionEvent& event);
    void NavigateMainTabs(bool goLeft);

    Ref<RicherTagsSettings> _richerTagsSettings;

    // The screens; those that the scene lacks are none.
    Ref<RootPanel> _hudPanel;
    Ref<RootPanel> _inventoryPanel;
    Ref<RootPanel> _questPanel;
    Ref<RootPanel> _mapPanel;
    Ref<RootPanel> _preloaderPanel;
    Ref<RootPanel> _blackBarsPanel;
    Ref<RootPanel> _settingsPanel;
    Ref<RootPanel> _controlsPanel;
    Ref<RootPanel> _criticalDialoguePanel;
    Ref<RootPanel> _pausePanel;
    Ref<RootPanel> _cutscenePanel;
    Ref<RootPanel> _minigamePanel;
    Ref<RootPanel> _controllerHintPanel;

    Ref<RootPanel> _lastPanel;        // the tabbed screen that was opened last
    bool _doDisableGameInput = false; // once the panel that is being opened is there
    bool _doDisableUIInput = false;
    bool _isPopupShowing = false;
    std::vector<Ref<Object>> _takenOverBy;
    Ref<CustomSelectable> _currentSelected;
    Ref<CustomSelectable> _prevSelected; // the last one that there was
};
