#include "ui/panels/UICameraOnly.h"

#include "core/lifetime/LoadManager.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "ui/panels/PreloaderRootPanel.h"

using namespace LoadMessages;

COMPONENT(UICameraOnly);
COMPONENT(UISystem::UICameraOnly);

static void Toggle(const Component& beside, bool isEnabled)
{
    if (auto* camera = beside.Get<Camera>())
        camera->SetEnabled(isEnabled);
}

void UICameraOnly::OnCreate()
{
    Toggle(*this, false);
}

void UICameraOnly::OnStart()
{
    PreloaderRootPanel* screen = PreloaderRootPanel::current();
    if (!screen)
        return;
    screen->onShowStartCallback.Add(this, [this](RootPanel&) { Toggle(*this, true); });
    screen->onHideCompleteCallback.Add(this, [this](RootPanel&) { Toggle(*this, false); });
}

void UISystem::UICameraOnly::OnCreate()
{
    Messenger::AddPersistentListener<NLoadSceneComplete, &UICameraOnly::OnLoadSceneComplete>(this);
    Messenger::AddPersistentListener<NPreloaderReady, &UICameraOnly::OnCovered>(this);
    Messenger::AddPersistentListener<NUnloadActiveSceneStartNoPreloader, &UICameraOnly::OnCovered>(this);
}

void UISystem::UICameraOnly::OnLoadSceneComplete()
{
    Toggle(*this, false);
}

void UISystem::UICameraOnly::OnCovered()
{
    Toggle(*this, true);
}
