#pragma once

#include "engine/event/Listening.h"
#include "ui/panels/RootPanel.h"

class SoundEventEmitter;

/// The game rests while it is shown.
class PausePanel : public RootPanel {
public:
    StandardButton* btnClose() const { return _btnClose; }

    bool coversHud() const override { return true; }
    bool makesWayForCutscenes() const override { return true; }

    void Initialise() override;

protected:
    void OnShowStart() override;
    void OnHideStart() override;
    void OnClickClose(StandardButton& button) override;

private:
    friend struct Description<PausePanel>;

    void OnLevelUnloading() { Hide(); }
    void OnClickSettings(StandardButton& button);
    void OnClickAchievements(StandardButton& button);
    void OnClickReturnToMain(StandardButton& button);
    void ReturnToMain();
    void OnClickControls(StandardButton& button);
    void OnHighlighted(StandardButton& button, bool isHighlighted);
    void OnSelected(Transform& button);
    void Listen();

    // These are reached in other ways.
    Ref<StandardButton> _btnInventory;
    Ref<StandardButton> _btnQuests;
    Ref<StandardButton> _btnMap;
    Ref<StandardButton> _btnControls;

    Ref<StandardButton> _btnSettings;
    Ref<StandardButton> _btnAchievements;
    Ref<StandardButton> _btnReturnToMain;
    Ref<StandardButton> _btnClose;
    Ref<RectTransform> _boxRT; // around the buttons
    Ref<SoundEventEmitter> _pauseSnapshot;

    Listening _whileShown;
    bool _isCloseTriggered = false;
    bool _isReturningToMainMenu = false;
};
