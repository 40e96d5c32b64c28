#pragma once

#include "ui/panels/RootPanel.h"

class Animator;
class Camera;
class Image;
class RawImage;
class Texture;

/// The base of the loading screen. It covers everything, if wished with a picture of the last frame, when
/// scenes are about to load or go, then lets that begin, and hides half a second after it is done.
class PreloaderRootPanel : public RootPanel {
public:
    /// The loading screen of the present UI; none without one.
    static PreloaderRootPanel* current();

    PreloaderRootPanel();
    ~PreloaderRootPanel() override;

    bool blocksMenus() const override { return true; }

    void Initialise() override;
    void Show(float delay = 0) override;

protected:
    void OnShowComplete() override;
    void OnHideComplete() override;

private:
    friend struct Description<PreloaderRootPanel>;

    void OnLoadSceneStart();
    void OnLoadSceneComplete();
    void OnPreloaderShow();
    void ToggleLoaderAnimation(bool isPlaying);
    Routine TryTakeScreenShot();
    void DrawScreenshot(Camera& camera);

    Ref<Image> _fallbackImage; // without a camera
    Ref<Animator> _loaderAnim;
    bool _isUsingScreenshots = false;
    Ref<RawImage> _screenshotImage;

    std::unique_ptr<Texture> _screenshot;
    bool _isDispatchingReady = false; // somebody waits for the screen to be covered
};

/// Marks the panel that the game begins with.
class SplashRootPanel : public RootPanel {};
