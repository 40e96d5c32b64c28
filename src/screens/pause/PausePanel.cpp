#include "screens/pause/PausePanel.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/SaveManager.h"
#include "engine/canvas/layout/Layout.h"
#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "screens/hud/InGameHudPanel.h"
#include "screens/pause/AchievementsPanel.h"
#include "screens/settings/ControllerPanels.h"
#include "ui/buttons/StandardButton.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(PausePanel)
    .base<RootPanel>()
    .field("btnInventory", &PausePanel::_btnInventory)
    .field("btnQuests", &PausePanel::_btnQuests)
    .field("btnMap", &PausePanel::_btnMap)
    .field("btnControls", &PausePanel::_btnControls)
    .needs("btnSettings", &PausePanel::_btnSettings)
    .needs("btnAchievements", &PausePanel::_btnAchievements)
    .needs("btnReturnToMain", &PausePanel::_btnReturnToMain)
    .needs("btnClose", &PausePanel::_btnClose)
    .needs("boxRT", &PausePanel::_boxRT)
    .field("pauseSnapshot", &PausePanel::_pauseSnapshot);

void PausePanel::Initialise()
{
    if (isInitialised())
        return;
    RootPanel::Initialise();
    for (StandardButton* each : {_btnInventory.get(), _btnQuests.get(), _btnMap.get(), _btnControls.get()})
        if (each)
            each->object().SetActive(false);
    if (_btnControls)
        _btnControls->onClickDirect.Add(this, &PausePanel::OnClickControls);
    Layout::RebuildNow(*_boxRT);
}

void PausePanel::OnShowStart()
{
    RootPanel::OnShowStart();
    AudioUtils::StartSound(_pauseSnapshot);
    Listen();
    _isCloseTriggered = false;
    GameManager::SetPaused(true);
    Layout::RebuildNow(*_boxRT);
}

void PausePanel::OnHideStart()
{
    RootPanel::OnHideStart();
    AudioUtils::StopSound(_pauseSnapshot);
    _whileShown.End();
    if (!std::exchange(_isReturningToMainMenu, false))
        return;
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->HideForced();
    if (auto* hint = UIController::Find<ControllerHintPanel>())
        hint->HideForced();
}

void PausePanel::Listen()
{
    _whileShown.End(); // it may be shown again without having hidden
    _whileShown.To<NLevelUnloading, &PausePanel::OnLevelUnloading>(this);
    _whileShown.To(_btnClose->onClickDirect, this, &PausePanel::OnClickClose);
    _whileShown.To(_btnSettings->onClickDirect, this, &PausePanel::OnClickSettings);
    _whileShown.To(_btnAchievements->onClickDirect, this, &PausePanel::OnClickAchievements);
    _whileShown.To(_btnReturnToMain->onClickDirect, this, &PausePanel::OnClickReturnToMain);
    for (StandardButton* each :
         {_btnClose.get(), _btnSettings.get(), _btnAchievements.get(), _btnReturnToMain.get()}) {
        _whileShown.To(each->onSetHighlighted, this, &PausePanel::OnHighlighted);
        if (auto* selectable = each->Get<SelectableNotifying>())
            _whileShown.To(selectable->onSelected, this, &PausePanel::OnSelected);
    }
}

void PausePanel::OnHighlighted(StandardButton& button, bool isHighlighted)
{
    button.SetSelected(isHighlighted);
    button.selectable().Select();
}

void PausePanel::OnSelected(Transform&)
{
    if (Messenger::Ask<QConsoleType>().controllerType == ControllerType::Gamepad)
        Messenger::Dispatch(NButtonSelected{});
    else
        Messenger::Dispatch(NButtonHover{});
}

// ---- Where the player goes from here ----

void PausePanel::OnClickClose(StandardButton&)
{
    if (!std::exchange(_isCloseTriggered, true))
        UIController::instance()->OnCancel(true);
}

/// The game goes on resting.
void PausePanel::OnClickSettings(StandardButton&)
{
    HideForced();
    UIController::instance()->TriggerSettings(false);
    Messenger::Dispatch(NButtonClicked{});
}

void PausePanel::OnClickAchievements(StandardButton&)
{
    HideForced();
    UIController::instance()->OpenPanel(UIController::Find<AchievementsPanel>(), true);
    Messenger::Dispatch(NButtonClicked{});
}

void PausePanel::OnClickControls(StandardButton&)
{
    HideForced();
    UIController::instance()->TriggerControlsPanel();
    Messenger::Dispatch(NButtonClicked{});
}

void PausePanel::OnClickReturnToMain(StandardButton&)
{
    if (!LevelManager::isReady())
        return;
    Messenger::Dispatch(NButtonClicked{});
    ReturnToMain();
}

void PausePanel::ReturnToMain()
{
    BlockingEventsManager::Clear();
    bool isLost = !SaveManager::SaveForLeaving();
    if (auto* alert = isLost ? UIController::Find<AlertPanel>() : nullptr)
        return alert->TriggerAlert(AlertTypes::Save_Failure, {this, &PausePanel::ReturnToMain});
    _isReturningToMainMenu = true;
    GameManager::SetPaused(false);
    LevelManager::instance()->UnloadForSplashReturn();
}
