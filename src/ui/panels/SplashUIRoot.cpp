#include "ui/panels/SplashUIRoot.h"

#include "core/lifetime/LoadManager.h"
#include "core/messages/UIRootMessages.h"
#include "engine/object/Describe.h"
#include "ui/panels/PreloaderRootPanel.h"

using namespace LoadMessages;

COMPONENT(SplashUIRoot).base<UIRoot>();

static constexpr float splashHideDelay = 0.3f;

void SplashUIRoot::Initialise()
{
    if (isInitialised())
        return;
    UIRoot::Initialise();
    Start(StartLoadingPersistentScenes());
    if (RootPanel* splash = FindPanel(Type::Of<SplashRootPanel>()))
        splash->ShowForced();
}

Routine SplashUIRoot::StartLoadingPersistentScenes()
{
    co_await Seconds{0.1f};
    Messenger::AddListener<NLoadPersistentComplete, &SplashUIRoot::OnLoadPersistentComplete>(this);
    LoadManager::LoadPersistentScenes();
}

void SplashUIRoot::OnLoadPersistentComplete()
{
    Messenger::RemoveListener<NLoadPersistentComplete, &SplashUIRoot::OnLoadPersistentComplete>(this);
    RootPanel* splash = FindPanel(Type::Of<SplashRootPanel>());
    if (!splash) {
        ShowStartPanel();
        UnloadSplashScene();
        return;
    }
    splash->onHideCompleteOnceCallback.Add(this, &SplashUIRoot::OnHideSplashComplete);
    splash->Hide(splashHideDelay);
    if (LoadManager::isPersistentLoadUsingPreloader())
        Messenger::Dispatch(NUIPreloaderShow{});
    else
        ShowStartPanel();
}

void SplashUIRoot::OnHideSplashComplete(RootPanel&)
{
    UnloadSplashScene();
}

void SplashUIRoot::UnloadSplashScene()
{
    if (LoadManager::isPersistentLoadUsingPreloader())
        LoadManager::UnloadActiveScene();
    else
        LoadManager::UnloadActiveSceneWithNoPreloader();
    Messenger::AddPersistentListener<NUnloadActiveSceneComplete, &SplashUIRoot::OnUnloadSplashSceneComplete>(
        this);
}

void SplashUIRoot::OnUnloadSplashSceneComplete()
{
    Messenger::RemoveListener<NUnloadActiveSceneComplete, &SplashUIRoot::OnUnloadSplashSceneComplete>(this);
}
