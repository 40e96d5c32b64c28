#pragma once

#include "engine/assets/Asset.h"
#include "ui/panels/SplashUIRoot.h"

class LocalisationSettings;

/// What has to be ready before the main menu can show.
class ImportantInitialiseAssetSettings : public Asset {
public:
    /// The texts first, then the player's settings, which may ask for another language.
    void Initialise(Delegate<> callback);

private:
    friend struct Description<ImportantInitialiseAssetSettings>;

    Ref<LocalisationSettings> _localisationSettings;
};

/// Leads from the first scene to the main menu: the splash, the scenes that stay, the menu's backdrop, texts
/// and settings.
class SplashUIController : public SplashUIRootController<SplashUIController> {
public:
    void Initialise() override;

protected:
    void ShowStartPanel() override;

private:
    friend struct Description<SplashUIController>;

    void OnHideSplash(RootPanel& panel);

    Ref<ImportantInitialiseAssetSettings> _importantInitialiseAssetSettings;
};
