#include "levels/LevelScreens.h"

#include "cutscenes/CutscenePanel.h"
#include "engine/window/Window.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "screens/hud/BlackBarsPanel.h"
#include "screens/hud/InGameHudPanel.h"
#include "screens/menu/CreditsController.h"
#include "screens/menu/MainMenuController.h"
#include "text/localisation/LocalisationSettings.h"

void LevelScreens::LoadMainMenu(Delegate<> onLoaded)
{
    MainMenuController::LoadMainMenuScene(std::move(onLoaded));
}

void LevelScreens::UnloadMainMenu()
{
    MainMenuController::UnloadMainMenuScene();
}

void LevelScreens::ShowMainMenu()
{
    MainMenuController::ShowMainMenu();
}

bool LevelScreens::isMainMenuLoaded()
{
    return MainMenuController::isMainLoaded();
}

bool LevelScreens::isCutsceneShown()
{
    auto* cutscene = UIController::Find<CutscenePanel>();
    return cutscene && cutscene->isShowing() && !cutscene->isAnimating();
}

void LevelScreens::AllowHud()
{
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->canShow = true;
}

void LevelScreens::HideHud()
{
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->Hide();
}

void LevelScreens::ClearForCredits()
{
    if (auto* bars = UIController::Find<BlackBarsPanel>(); bars && bars->isSeen())
        bars->HideForced();
    if (auto* hud = UIController::Find<InGameHudPanel>()) {
        hud->canShow = false;
        hud->HideForced();
    }
}

void LevelScreens::TellLossOnLeaving()
{
    using namespace AllertTypeLocalisedTextUsage;
    if (!Window::isOpen())
        return;
    auto text = [](const std::string& key) { return LocalisationSettings::GetTextValue(key, true); };
    Window::ShowMessage(text(GetTitleKey(AlertTypes::Save_Failure)) + "\n\n" +
                        text(GetBodyKey(AlertTypes::Save_Failure)));
}

void LevelScreens::LoadCredits(Delegate<> onLoaded)
{
    CreditsController::LoadCreditsScene(std::move(onLoaded));
}
