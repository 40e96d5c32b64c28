#include "screens/menu/MainMenuPanel.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/SaveManager.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/EventSystem.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/window/Window.h"
#include "input/InputMessages.h"
#include "input/navigation/CustomSelectable.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "screens/hud/InGameHudPanel.h"
#include "screens/menu/MainMenuController.h"
#include "screens/menu/SlotsMenu.h"
#include "text/settings/SettingsManager.h"
#include "ui/buttons/BtnFlourishToggler.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(MainMenuPanel)
    .base<RootPanel>()
    .needs("btnClose", &MainMenuPanel::_btnClose)
    .needs("btnContinue", &MainMenuPanel::_btnContinue)
    .needs("btnLoad", &MainMenuPanel::_btnLoad)
    .needs("btnNewGame", &MainMenuPanel::_btnNewGame)
    .needs("btnSettings", &MainMenuPanel::_btnSettings)
    .needs("btnQuit", &MainMenuPanel::_btnQuit)
    .field("moreButtons", &MainMenuPanel::_moreButtons)
    .field("moreScreens", &MainMenuPanel::_moreScreens)
    .needs("menuBtns", &MainMenuPanel::_menuBtns)
    .needs("menuSaveSlots", &MainMenuPanel::_menuSaveSlots)
    .needs("titleNewGame", &MainMenuPanel::_titleNewGame)
    .needs("titleLoadGame", &MainMenuPanel::_titleLoadGame)
    .needs("slotsMenu", &MainMenuPanel::_slotsMenu)
    .field("music", &MainMenuPanel::_music)
    .field("checkDuration", &MainMenuPanel::_checkDuration)
    .field("lowFpsThreshold", &MainMenuPanel::_lowFpsThreshold);

static constexpr float slotsFade = 0.5f;
static constexpr float flourishTime = 0.5f;
static constexpr const char* lastSlotKey = "LastSlot";

static void ToggleFlourish(const StandardButton& button, bool show, bool hideText, bool underline)
{
    if (auto* toggler = button.Get<BtnFlourishToggler>())
        toggler->ToggleFlourish(show, flourishTime, hideText, underline);
}

// ---- Beginning ----

void MainMenuPanel::OnCreate()
{
    _menuSaveSlots->object().SetActive(false);
    _btnQuit->object().SetActive(false);
    _checkPerformance = !SettingsManager::HasLocalKey(SettingsManager::graphics.preference);
    if (!_checkPerformance)
        SettingsManager::ScaleScreen();
    _back.performed.Add(this, &MainMenuPanel::OnBack);
    _back.Enable();
    for (const Ref<StandardButton>& each : _btnList) {
        ToggleFlourish(*each, false, true, true);
        each->onSetHighlighted.Add(this, &MainMenuPanel::OnSetBtnHighlight);
    }
    _slotsMenu->SetUpSlots();
}

void MainMenuPanel::Initialise()
{
    if (isInitialised())
        return;
    _btnList = {_btnContinue, _btnLoad, _btnNewGame, _btnSettings};
    _btnList.insert(_btnList.end(), _moreButtons.begin(), _moreButtons.end());
    for (const Ref<RootPanel>& each : _moreScreens)
        each->onShowStartCallback.Add(this, &MainMenuPanel::GiveWayTo);
    RootPanel::Initialise();
    PersistentDataManager::LoadGlobal();
    Messenger::AddPersistentListener<NLoadingSaveFailed, &MainMenuPanel::OnLoadingFailed>(this);
    _btnClose->onClickDirect.Add(this, &MainMenuPanel::OnClickCloseSaveLoad);
    _btnContinue->onClickDirect.Add(this, &MainMenuPanel::OnClickContinue);
    _btnLoad->onClickDirect.Add(this, &MainMenuPanel::OnClickLoad);
    _btnNewGame->onClickDirect.Add(this, &MainMenuPanel::OnClickNewGame);
    _btnSettings->onClickDirect.Add(this, &MainMenuPanel::OnClickSettings);
    _btnQuit->onClickDirect.Add(this, &MainMenuPanel::OnClickQuit);
    for (const Ref<StandardButton>& each : _btnList)
        each->onSetSelected.Add(this, &MainMenuPanel::OnSetBtnSelected);
}

void MainMenuPanel::PrepMenu()
{
    _slotsMenu->SetUpSlots();
    _btnContinue->object().SetActive(_slotsMenu->hasAnySaveData());
    _btnLoad->object().SetActive(_slotsMenu->hasAnySaveData());
    firstChoice().SetSelected(true);
    SetInitialSelectable(&firstChoice().selectable());
}

StandardButton& MainMenuPanel::firstChoice() const
{
    return _slotsMenu->hasAnySaveData() ? *_btnContinue : *_btnNewGame;
}

void MainMenuPanel::OnUpdate()
{
    ++_frameCount;
    _elapsedTime += Time::delta();
    if (!_checkPerformance || _elapsedTime < _checkDuration)
        return;
    if (float(_frameCount) / _elapsedTime < _lowFpsThreshold)
        SettingsManager::graphics = SettingsGraphicEnum::Low;
    _checkPerformance = false;
}

// ---- Coming and going ----

void MainMenuPanel::OnShowStart()
{
    RootPanel::OnShowStart();
    StopFades();
    _titleNewGame->SetActive(false);
    _titleLoadGame->SetActive(false);
    _menuSaveSlots->object().SetActive(false);
    _menuSaveSlots->SetAlpha(0);
    _menuBtns->SetAlpha(1);
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->HideForced();
    AudioUtils::PlaySound(_music);
}

void MainMenuPanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    Choose(firstChoice());
}

void MainMenuPanel::OnHideStart()
{
    RootPanel::OnHideStart();
    _whileSlotsShown.End();
    StopFades();
}

void MainMenuPanel::OnDisable()
{
    for (const Ref<StandardButton>& each : _btnList)
        Tween::KillAll(each->transform());
    _isBtnBouncing = false;
    StopFades();
}

void MainMenuPanel::StopFades()
{
    Tween::KillAll(_menuBtns.get());
    Tween::KillAll(_menuSaveSlots.get());
    _isFadingSlots = false;
}

void MainMenuPanel::Leave(int slotIndex)
{
    Hide();
    PersistentDataManager::globalData().Set(lastSlotKey, slotIndex);
    PersistentDataManager::SaveGlobal();
}

void MainMenuPanel::LoadNewGame(int slotIndex)
{
    Leave(slotIndex);
    SaveManager::NewGame(slotIndex);
}

void MainMenuPanel::ContinueGame(int slotIndex)
{
    Leave(slotIndex);
    SaveManager::LoadLevelFromSlot(slotIndex);
}

/// The player has left the menu, but gets nowhere.
void MainMenuPanel::OnLoadingFailed()
{
    if (!MainMenuController::isMainLoaded())
        return;
    Show();
    Start(OfferToTryAgain(PersistentDataManager::globalData()[lastSlotKey].AsInt()));
}

/// Only when the alert has gone that offered it the last time.
Routine MainMenuPanel::OfferToTryAgain(int slot)
{
    co_await NextFrame{};
    if (auto* alert = UIController::Find<AlertPanel>())
        alert->TriggerAlert(AlertTypes::Load_Failure, {this, [this, slot] { ContinueGame(slot); }});
}

// ---- The buttons ----

void MainMenuPanel::OnClickContinue(StandardButton& button)
{
    if (_isFadingSlots)
        return;
    button.SetSelected(true);
    BounceBtn(button, MainBtnNames::Continue);
    int last = PersistentDataManager::globalData()[lastSlotKey].AsInt(-1);
    ContinueGame(_slotsMenu->HasSlotData(last) ? last : _slotsMenu->firstSlotWithData());
}

void MainMenuPanel::OnClickLoad(StandardButton& button)
{
    if (_isFadingSlots)
        return;
    button.SetSelected(true);
    BounceBtn(button, MainBtnNames::Load);
    _prevBtn = &button;
    ShowSlots(false);
}

void MainMenuPanel::OnClickNewGame(StandardButton& button)
{
    if (_isFadingSlots)
        return;
    button.SetSelected(true);
    BounceBtn(button, MainBtnNames::NewGame);
    _prevBtn = &button;
    if (_slotsMenu->isAnyTaken())
        ShowSlots(true);
    else
        LoadNewGame(0);
}

void MainMenuPanel::OnClickSettings(StandardButton& button)
{
    RootPanel* settings = UIController::instance()->settingsPanel();
    if (!settings)
        return;
    button.SetSelected(true);
    BounceBtn(button, MainBtnNames::Settings);
    _prevBtn = &button;
    UIController::instance()->TriggerSettings(false);
    GiveWayTo(*settings);
}

void MainMenuPanel::GiveWayTo(RootPanel& screen)
{
    SetButtonsInteractable(false);
    Tween::Fade(canvasGroup(), 0, showDuration).SetRealTime(); // its title would look out behind the screen
    _whileInScreen.End();
    _whileInScreen.To(screen.onHideStartCallback, this, &MainMenuPanel::OnHideStartScreen);
}

void MainMenuPanel::OnHideStartScreen(RootPanel&)
{
    _whileInScreen.End();
    Tween::Fade(canvasGroup(), 1, showDuration).SetRealTime();
    SetButtonsInteractable(true);
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->HideForced();
    Choose(*_prevBtn);
}

void MainMenuPanel::OnClickQuit(StandardButton& button)
{
    button.SetSelected(true);
    BounceBtn(button, MainBtnNames::Quit, &Window::Close);
}

void MainMenuPanel::OnBack(const ActionEvent&)
{
    // The same press closes what lies over the menu.
    auto* ui = UIController::instance();
    bool isCovered = _menuSaveSlots->object().activeSelf() || _isFadingSlots || ui->Overlay() ||
                     (ui->settingsPanel() && ui->settingsPanel()->isSeen());
    if (isShowing() && !isCovered)
        Window::Close();
}

void MainMenuPanel::BounceBtn(StandardButton& button, MainBtnNames name, Delegate<> callback)
{
    if (_isBtnBouncing)
        return;
    Messenger::Dispatch(NMainMenuBtnClicked{.name = name});
    _isBtnBouncing = true;
    Transform& transform = button.transform();
    Tween::Scale(transform, transform.localScale() * (7 / 6.0f), 0.05f, Tween::X)
        .SetEase(Ease::OutQuart)
        .SetLoops(2, true)
        .SetRealTime()
        .OnComplete(this, [this, callback] {
            _isBtnBouncing = false;
            callback();
        });
}

void MainMenuPanel::SetButtonsInteractable(bool isInteractable)
{
    for (const Ref<StandardButton>& each : _btnList)
        each->SetInteractable(isInteractable);
    _btnQuit->SetInteractable(isInteractable);
}

/// The one button that is lit.
void MainMenuPanel::Choose(StandardButton& button)
{
    for (const Ref<StandardButton>& each : _btnList)
        if (each != &button && each->isSelected())
            each->SetSelected(false);
    button.SetSelected(true);
    if (EventSystem* events = EventSystem::current())
        events->Select(&button.object());
    _prevBtn = &button;
}

void MainMenuPanel::OnSetBtnSelected(StandardButton& button, bool)
{
    if (!isShowing())
        return;
    if (_prevBtn != &button)
        Messenger::Dispatch(NMainMenuBtnSelected{});
    _prevBtn = &button;
    for (const Ref<StandardButton>& each : _btnList)
        ToggleFlourish(*each, each == &button, false, true);
}

void MainMenuPanel::OnSetBtnHighlight(StandardButton& button, bool isHovering)
{
    if (!button.isActiveAndEnabled() || _prevBtn == &button)
        return;
    Messenger::Dispatch(NButtonHover{});
    ToggleFlourish(button, isHovering, false, false);
}

// ---- The list of saved games ----

void MainMenuPanel::ShowSlots(bool forNewGame)
{
    _slotsMenu->isNewGameMenu = forNewGame;
    _titleNewGame->SetActive(forNewGame);
    _titleLoadGame->SetActive(!forNewGame);
    _isFadingSlots = true;
    SetButtonsInteractable(false);
    _slotsMenu->SetUpSlots();
    _menuSaveSlots->object().SetActive(true);
    Tween::Fade(*_menuSaveSlots, 1, slotsFade).SetRealTime();
    Tween::Fade(*_menuBtns, 0, slotsFade).SetRealTime().OnComplete(this, [this] { _isFadingSlots = false; });
    _slotsMenu->SetFirstSelectable();
    _whileSlotsShown.To<NUiInputCancelPerformed, &MainMenuPanel::OnCancelSlots>(this);
}

void MainMenuPanel::HideSlots()
{
    _isFadingSlots = true;
    _whileSlotsShown.End();
    Tween::Fade(*_menuBtns, 1, slotsFade).SetRealTime();
    Tween::Fade(*_menuSaveSlots, 0, slotsFade).SetRealTime().OnComplete(this, [this] {
        _isFadingSlots = false;
        _menuSaveSlots->object().SetActive(false);
        SetButtonsInteractable(true);
        Choose(*_prevBtn);
    });
}

void MainMenuPanel::OnCancelSlots()
{
    if (_isFadingSlots)
        return;
    auto* alert = UIController::Find<AlertPanel>();
    if (!alert || !alert->isSeen())
        return HideSlots();
    _slotsMenu->SetUpSlots();
    _slotsMenu->SetFirstSelectable();
}
