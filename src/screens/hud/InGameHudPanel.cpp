#include "screens/hud/InGameHudPanel.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "input/InputManager.h"
#include "input/navigation/InputDeviceDetector.h"
#include "levels/GameManager.h"
#include "levels/screens/UIController.h"
#include "progress/inventory/UIGameplayData.h"
#include "screens/hud/OrvanelMobileJoystick.h"
#include "ui/buttons/StandardButton.h"
#include "ui/panels/PreloaderRootPanel.h"

COMPONENT(InGameHudPanel)
    .base<RootPanel>()
    .field("btnInventory", &InGameHudPanel::_btnInventory)
    .field("btnMap", &InGameHudPanel::_btnMap)
    .field("btnPause", &InGameHudPanel::_btnPause)
    .field("btnQuest", &InGameHudPanel::_btnQuest)
    .field("btnMusic", &InGameHudPanel::_btnMusic)
    .field("uiGameplayData", &InGameHudPanel::_uiGameplayData)
    .field("mobilePanel", &InGameHudPanel::_mobilePanel)
    .field("mobileButtons", &InGameHudPanel::_mobileButtons)
    .field("mobileJoystick", &InGameHudPanel::_mobileJoystick)
    .field("leftCorner", &InGameHudPanel::_leftCorner)
    .field("rightCorner", &InGameHudPanel::_rightCorner);

void InGameHudPanel::Initialise()
{
    if (isInitialised())
        return;
    RootPanel::Initialise();
    auto onClick = [this](StandardButton* button, void (UIController::*act)()) {
        if (button)
            button->onClickDirect.Add(this, [act](StandardButton&) { (UIController::instance()->*act)(); });
    };
    onClick(_btnInventory, &UIController::ShowInventory);
    onClick(_btnMap, &UIController::ShowMap);
    onClick(_btnQuest, &UIController::ShowQuests);
    onClick(_btnPause, &UIController::TriggerPause);
    Messenger::AddPersistentListener<NLoadingLevel, &InGameHudPanel::OnLoadingLevel>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &InGameHudPanel::HideNow>(this);
    Messenger::AddPersistentListener<NWaitForLevelLoad, &InGameHudPanel::HideNow>(this);
    Messenger::AddPersistentListener<NInventoryItemUpdate, &InGameHudPanel::TryShowHudBtns>(this);
    Messenger::AddPersistentListener<NDialoguePanelOpened, &InGameHudPanel::HideNow>(this);
    Messenger::AddPersistentListener<NDialoguePanelClosed, &InGameHudPanel::OnDialoguePanelClosed>(this);
    Messenger::AddPersistentListener<QHudCorners, &InGameHudPanel::OnGetCorners>(this);
    Messenger::AddPersistentListener<NPopupChangedShowing, &InGameHudPanel::OnPopupChangedShowing>(this);
}

// ---- Coming and going ----

void InGameHudPanel::Show(float delay)
{
    RootPanel::Show(delay);
    if (_mobileJoystick)
        _mobileJoystick->Show();
}

void InGameHudPanel::Hide(float delay)
{
    RootPanel::Hide(delay);
    if (_mobileJoystick)
        _mobileJoystick->Show();
}

void InGameHudPanel::OnShowStart()
{
    RootPanel::OnShowStart();
    if (_mobilePanel)
        _mobilePanel->Show();
}

void InGameHudPanel::OnHideStart()
{
    RootPanel::OnHideStart();
    if (_mobilePanel)
        _mobilePanel->Hide();
}

void InGameHudPanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    GameManager::SetPaused(false);
    GiveControl();
}

/// Not behind the loading screen, where nobody sees what he does.
void InGameHudPanel::GiveControl()
{
    PreloaderRootPanel* loading = PreloaderRootPanel::current();
    if (loading && loading->isSeen())
        loading->onHideCompleteOnceCallback.Add(this, [this](RootPanel&) { GiveControl(); });
    else if (isShowing())
        InputManager::EnablePlayerInput();
}

void InGameHudPanel::HideAndPause(bool doPause)
{
    InputManager::DisablePlayerInput();
    Hide();
    if (doPause)
        GameManager::SetPaused(true);
}

void InGameHudPanel::OnLoadingLevel()
{
    if (!isShowing() && canShow) {
        InputManager::DisablePlayerInput(); // it comes back with this panel
        Show(1);
    }
    TryShowHudBtns();
}

void InGameHudPanel::OnDialoguePanelClosed()
{
    if (canShow)
        UIController::instance()->TryShowHud();
}

void InGameHudPanel::OnApplicationPause(bool paused)
{
    if (paused && isShowing())
        UIController::instance()->TriggerPause();
}

// ---- Its buttons ----

void InGameHudPanel::TryShowHudBtns()
{
    if (_btnMap)
        _btnMap->object().SetActive(UIController::canShowMap());
    if (_btnMusic && _uiGameplayData)
        _btnMusic->object().SetActive(_uiGameplayData->hasInstrument());
    ToggleMobileButtonsVisibility();
    if (_mobileJoystick)
        _mobileJoystick->Show();
}

void InGameHudPanel::OnLateUpdate()
{
    ToggleMobileButtonsVisibility();
}

/// There is no rest while a card is up.
void InGameHudPanel::OnPopupChangedShowing(NPopupChangedShowing& message)
{
    if (_btnPause)
        _btnPause->SetEnabled(!message.isShowing, true);
}

void InGameHudPanel::OnGetCorners(QHudCorners& query)
{
    std::array<Vector3, 4> screen = RectTransform::Of(object()).worldCorners();
    Vector2 size = glm::max(Vector2(screen[2] - screen[0]), Vector2(1));
    auto reach = [&](const RectTransform* part, int upperCorner, int lowerCorner) {
        if (!part || !part->object().activeInHierarchy())
            return Vector2(0);
        Vector2 way = part->worldCorners()[size_t(lowerCorner)] - screen[size_t(upperCorner)];
        return glm::abs(way) / size * canvasGroup().alpha();
    };
    query.left = reach(_leftCorner, 1, 3);
    query.right = reach(_rightCorner, 2, 0);
}

void InGameHudPanel::ToggleMobileButtonsVisibility()
{
    bool areUseful = InputDeviceDetector::isByTouchAlone();
    if (_mobileButtons && _mobileButtons->activeSelf() != areUseful)
        _mobileButtons->SetActive(areUseful);
}
