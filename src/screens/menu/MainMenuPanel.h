#pragma once

#include "engine/event/Listening.h"
#include "engine/input/InputAction.h"
#include "ui/panels/RootPanel.h"

class SlotsMenu;
class SoundEventEmitter;

enum class MainBtnNames : int { Continue, Load, NewGame, Settings, Quit };

/// Where the player goes on with a game, begins one, or changes the settings. It stays for the whole run; the
/// scene behind it comes and goes, see `MainMenuController`.
class MainMenuPanel : public RootPanel {
public:
    bool coversHud() const override { return true; }
    bool blocksMenus() const override { return true; }

    void Initialise() override;
    /// Finds out what can be done now.
    void PrepMenu();

    // The ways out of the menu.
    void LoadNewGame(int slotIndex);
    void ContinueGame(int slotIndex);

    /// Back from the list of saved games.
    void HideSlots();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideStart() override;

private:
    friend struct Description<MainMenuPanel>;

    void OnClickContinue(StandardButton&);
    void OnClickLoad(StandardButton&);
    void OnClickNewGame(StandardButton&);
    void OnClickSettings(StandardButton&);
    void OnClickQuit(StandardButton&);
    void OnClickCloseSaveLoad(StandardButton&) { OnCancelSlots(); }

    void ShowSlots(bool forNewGame);
    void OnCancelSlots();
    void GiveWayTo(RootPanel& screen);
    void OnHideStartScreen(RootPanel& screen);
    void OnBack(const ActionEvent&);

    void OnSetBtnSelected(StandardButton& button, bool isSelected);
    void OnSetBtnHighlight(StandardButton& button, bool isHovering);

    void Leave(int slotIndex);
    void OnLoadingFailed();
    Routine OfferToTryAgain(int slot);
    void BounceBtn(StandardButton& button, MainBtnNames name, Delegate<> callback = {});
    void SetButtonsInteractable(bool isInteractable);
    void Choose(StandardButton& button);
    StandardButton& firstChoice() const;
    void StopFades();

    Ref<StandardButton> _btnClose; // of the list
    Ref<StandardButton> _btnContinue;
    Ref<StandardButton> _btnLoad;
    Ref<StandardButton> _btnNewGame;
    Ref<StandardButton> _btnSettings;
    Ref<StandardButton> _btnQuit;
    std::vector<Ref<StandardButton>> _moreButtons; // wired to what they do
    std::vector<Ref<RootPanel>> _moreScreens;      // that they open
    Ref<CanvasGroup> _menuBtns;
    Ref<CanvasGroup> _menuSaveSlots;
    Ref<SceneObject> _titleNewGame;
    Ref<SceneObject> _titleLoadGame;
    Ref<SlotsMenu> _slotsMenu;
    Ref<SoundEventEmitter> _music;

    InputAction _back{"Back", "<Keyboard>/escape"}; // leaves the game; phones send it for their back button
    std::vector<Ref<StandardButton>> _btnList;      // those that show what is selected
    Listening _whileSlotsShown;
    Listening _whileInScreen;
    bool _isFadingSlots = false;
    Ref<StandardButton> _prevBtn; // the last one clicked or selected
    bool _isBtnBouncing = false;

    // On a device without a choice of its graphics, the first seconds tell whether it needs simpler ones.
    float _checkDuration = 5;
    float _lowFpsThreshold = 20;
    int _frameCount = 0;
    float _elapsedTime = 0;
    bool _checkPerformance = false;
};
