/*
 * Two panels that react to the controller in use. ControlsPanel hides its pictures when it starts
 * to show, then activates the current one, and listens only until it hides. ControllerHintPanel
 * registers once in OnStart and keeps two conditions apart: screens and level messages show or
 * hide the panel, while the device sets the opacity of its content.
 */
#include "screens/settings/ControllerPanels.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"
#include "levels/screens/UIController.h"
#include "screens/hud/InGameHudPanel.h"
#include "screens/menu/MainMenuPanel.h"

COMPONENT(ControlsPanel)
    .base<RootPanel>()
    .field("ps5Obj", &ControlsPanel::_ps5Obj)
    .field("ps4Obj", &ControlsPanel::_ps4Obj)
    .field("xboxObj", &ControlsPanel::_xboxObj)
    .field("switchProObj", &ControlsPanel::_switchProObj)
    .field("switchDockedObj", &ControlsPanel::_switchDockedObj)
    .field("switchDualWieldObj", &ControlsPanel::_switchDualWieldObj)
    .field("switchJoyconLeftObj", &ControlsPanel::_switchJoyconLeftObj)
    .field("switchJoyconRightObj", &ControlsPanel::_switchJoyconRightObj)
    .field("curObj", &ControlsPanel::_curObj);

COMPONENT(ControllerHintPanel).base<RootPanel>().field("contentCg", &ControllerHintPanel::_contentCg);

// ---- The picture ----

void ControlsPanel::OnShowStart()
{
    RootPanel::OnShowStart();
    // All go dark before ShowPicture, since the current object may be one of these and would
    // otherwise be switched off again.
    for (SceneObject* each :
         {_ps5Obj.get(), _ps4Obj.get(), _xboxObj.get(), _switchProObj.get(), _switchDockedObj.get(),
          _switchDualWieldObj.get(), _switchJoyconLeftObj.get(), _switchJoyconRightObj.get()})
        if (each)
            each->SetActive(false);
    ShowPicture();
    _whileShown.ToPersistent<NControllerUpdate, &ControlsPanel::OnControllerUpdate>(this);
}

void ControlsPanel::OnHideStart()
{
    RootPanel::OnHideStart();
    _whileShown.End();
}

void ControlsPanel::OnControllerUpdate(NControllerUpdate& message)
{
    // Touching the mouse or keyboard leaves the picture as it is.
    if (message.controllerType != ControllerType::Mouse && message.controllerType != ControllerType::Keyboard)
        ShowPicture();
}

void ControlsPanel::ShowPicture()
{
    if (_curObj)
        _curObj->SetActive(true);
}

// ---- The hints ----

/// All screens are known by now.
void ControllerHintPanel::OnStart()
{
    RootPanel::OnStart();
    // Several of these may arrive during one level change; HideWhenShown lets only the first that
    // finds the panel seen call Hide.
    Messenger::AddPersistentListener<NLoadingLevel, &ControllerHintPanel::HideWhenShown>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &ControllerHintPanel::HideWhenShown>(this);
    Messenger::AddPersistentListener<NWaitForLevelLoad, &ControllerHintPanel::HideWhenShown>(this);
    Messenger::AddPersistentListener<NControllerUpdate, &ControllerHintPanel::OnControllerUpdate>(this);
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->onShowStartCallback.Add(this, [this](RootPanel&) { HideWhenShown(); });
    if (auto* mainMenu = UIController::Find<MainMenuPanel>())
        mainMenu->onShowCompleteCallback.Add(this, [this](RootPanel&) { ShowWhenHidden(); });
    // Updates tell of later changes only, so the present device is asked for once and passed
    // through the same handler.
    NControllerUpdate now{.controllerType = Messenger::Ask<QConsoleType>().controllerType};
    OnControllerUpdate(now);
}

void ControllerHintPanel::HideWhenShown()
{
    if (isSeen())
        Hide();
}

void ControllerHintPanel::ShowWhenHidden()
{
    if (!isSeen())
        Show();
}

void ControllerHintPanel::OnControllerUpdate(NControllerUpdate& message)
{
    // Only the content fades, so the panel keeps its state: if the main menu opened with a
    // keyboard in use, it is shown with alpha 0, and picking up a gamepad sets 1 without another
    // Show.
    if (_contentCg)
        _contentCg->SetAlpha(message.controllerType == ControllerType::Gamepad ? 1 : 0);
}
