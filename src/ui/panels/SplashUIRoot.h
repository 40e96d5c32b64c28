#pragma once

#include "ui/panels/UIRootController.h"

/// The UI with which the game begins: shows the splash panel at once, loads the scenes that stay, then hands
/// over and takes its own scene away.
class SplashUIRoot : public UIRoot {
public:
    void Initialise() override;

protected:
    /// Shows what follows the splash.
    virtual void ShowStartPanel() = 0;

    virtual void OnLoadPersistentComplete();
    virtual void OnHideSplashComplete(RootPanel& panel);
    virtual void OnUnloadSplashSceneComplete();

private:
    Routine StartLoadingPersistentScenes();
    void UnloadSplashScene();
};

template <class T>
using SplashUIRootController = UIRootController<T, SplashUIRoot>;
