#pragma once

#include "ui/panels/RootPanel.h"

class OrvanelMobileJoystick;
class RectTransform;
class UIGameplayData;
struct NPopupChangedShowing;
struct QHudCorners;

/// What is on the screen while the hero roams. Whenever it has come up, the player has the hero in hand and
/// the game goes on.
class InGameHudPanel : public RootPanel {
public:
    /// Whether it may come by itself when a level loads or a dialogue ends.
    bool canShow = true;

    void Initialise() override;
    void Show(float delay = 0) override;
    void Hide(float delay = 0) override;

    /// Shows the buttons that the player has use for now.
    void TryShowHudBtns();
    /// Takes the hero out of the player's hand.
    void HideAndPause(bool doPause);

    void OnLateUpdate() override;
    void OnApplicationPause(bool paused) override;

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideStart() override;

private:
    friend struct Description<InGameHudPanel>;

    void GiveControl();
    void OnLoadingLevel();
    void HideNow() { Hide(); }
    void OnDialoguePanelClosed();
    void OnPopupChangedShowing(NPopupChangedShowing& message);
    void OnGetCorners(QHudCorners& query);
    void ToggleMobileButtonsVisibility();

    Ref<StandardButton> _btnInventory;
    Ref<StandardButton> _btnMap;
    Ref<StandardButton> _btnPause;
    Ref<StandardButton> _btnQuest;
    Ref<StandardButton> _btnMusic;
    Ref<UIGameplayData> _uiGameplayData;
    Ref<RootPanel> _mobilePanel;     // comes and goes with this one
    Ref<SceneObject> _mobileButtons; // on it, for fingers
    Ref<OrvanelMobileJoystick> _mobileJoystick;
    Ref<RectTransform> _leftCorner, _rightCorner; // what speech bubbles keep clear of
};
