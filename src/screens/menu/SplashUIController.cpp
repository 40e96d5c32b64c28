#include "screens/menu/SplashUIController.h"

#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "screens/menu/MainMenuController.h"
#include "screens/menu/SplashPanel.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/settings/SettingsManager.h"

ASSET(ImportantInitialiseAssetSettings)
    .field("localisationSettings", &ImportantInitialiseAssetSettings::_localisationSettings);

COMPONENT(SplashUIController)
    .base<SplashUIRoot>()
    .field("importantInitialiseAssetSettings", &SplashUIController::_importantInitialiseAssetSettings);

void ImportantInitialiseAssetSettings::Initialise(Delegate<> callback)
{
    if (_localisationSettings)
        _localisationSettings->Initialise();
    SettingsManager::Initialise([callback] { callback(); });
}

void SplashUIController::Initialise()
{
    Scenes::SetLoadingPace(LoadingPace::Fast);
    UIRootController::Initialise();
}

void SplashUIController::ShowStartPanel()
{
    MainMenuController::LoadMainMenuScene();
    GetPanel<SplashPanel>()->onHideCompleteOnceCallback.Add(this, &SplashUIController::OnHideSplash);
}

/// This controller may be gone when the settings are there.
static void ShowMenu()
{
    Scenes::SetLoadingPace(LoadingPace::Normal);
    MainMenuController::ShowMainMenu();
}

void SplashUIController::OnHideSplash(RootPanel&)
{
    if (_importantInitialiseAssetSettings)
        _importantInitialiseAssetSettings->Initialise(&ShowMenu);
    else
        ShowMenu();
}
