#include "ui/panels/PreloaderRootPanel.h"

#include "core/lifetime/LoadManager.h"
#include "core/messages/UIRootMessages.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/run/PerRun.h"
#include "engine/window/Screen.h"

using namespace LoadMessages;

COMPONENT(PreloaderRootPanel)
    .base<RootPanel>()
    .field("fallbackImage", &PreloaderRootPanel::_fallbackImage)
    .field("loaderAnim", &PreloaderRootPanel::_loaderAnim)
    .field("isUsingScreenshots", &PreloaderRootPanel::_isUsingScreenshots)
    .field("screenshotImage", &PreloaderRootPanel::_screenshotImage);

COMPONENT(SplashRootPanel).base<RootPanel>();

static constexpr float hideDelay = 0.5f;

static PerRun<Ref<PreloaderRootPanel>> present;

PreloaderRootPanel* PreloaderRootPanel::current()
{
    return *present;
}

PreloaderRootPanel::PreloaderRootPanel() = default;
PreloaderRootPanel::~PreloaderRootPanel() = default;

void PreloaderRootPanel::Initialise()
{
    if (isInitialised())
        return;
    _panelType = PanelType::Permanent; // whatever was authored
    RootPanel::Initialise();
    *present = this;
    Messenger::AddPersistentListener<NLoadSceneStart, &PreloaderRootPanel::OnLoadSceneStart>(this);
    Messenger::AddPersistentListener<NUnloadActiveSceneStart, &PreloaderRootPanel::OnLoadSceneStart>(this);
    Messenger::AddPersistentListener<NLoadSceneComplete, &PreloaderRootPanel::OnLoadSceneComplete>(this);
    Messenger::AddPersistentListener<NUnloadActiveSceneComplete, &PreloaderRootPanel::OnLoadSceneComplete>(
        this);
    Messenger::AddPersistentListener<NUIPreloaderShow, &PreloaderRootPanel::OnPreloaderShow>(this);
    ToggleLoaderAnimation(false);
}

void PreloaderRootPanel::OnLoadSceneStart()
{
    _isDispatchingReady = true;
    Show();
}

void PreloaderRootPanel::OnPreloaderShow()
{
    _isDispatchingReady = false;
    Show();
}

void PreloaderRootPanel::OnLoadSceneComplete()
{
    if (isShowing())
        Hide(hideDelay);
}

void PreloaderRootPanel::Show(float)
{
    ToggleLoaderAnimation(true);
    StopRoutines();
    Start(TryTakeScreenShot());
}

void PreloaderRootPanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    if (_isDispatchingReady)
        Messenger::Dispatch(NPreloaderReady{});
}

void PreloaderRootPanel::OnHideComplete()
{
    RootPanel::OnHideComplete();
    ToggleLoaderAnimation(false);
    _screenshot.reset();
}

void PreloaderRootPanel::ToggleLoaderAnimation(bool isPlaying)
{
    if (_loaderAnim)
        _loaderAnim->SetEnabled(isPlaying);
}

// ---- The picture of the last frame ----

Routine PreloaderRootPanel::TryTakeScreenShot()
{
    Ref<Camera> camera = Camera::main();
    if (_fallbackImage)
        _fallbackImage->object().SetActive(!camera);
    if (_screenshotImage)
        _screenshotImage->SetEnabled(false); // it shows the frame before the last loading
    if (camera && _isUsingScreenshots && _screenshotImage) {
        co_await EndOfFrame{};
        if (camera)
            DrawScreenshot(*camera);
    }
    RootPanel::Show();
}

void PreloaderRootPanel::DrawScreenshot(Camera& camera)
{
    if (!_screenshot) {
        // Half the size does for very large screens.
        float share = Screen::width() > 2000 ? 0.5f : 1;
        _screenshot = std::make_unique<Texture>(Math::Round(float(Screen::width()) * share),
                                                Math::Round(float(Screen::height()) * share));
    }
    camera.Render(*_screenshot);
    _screenshotImage->SetTexture(_screenshot.get());
    _screenshotImage->SetEnabled(true);
}
