#pragma once

#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "ui/panels/PreloaderRootPanel.h"

class Graphic;

/// The first thing that the player sees. Told to hide, it shows its logos one after another until the main
/// menu behind it is ready, and only then goes.
class SplashPanel : public SplashRootPanel {
public:
    void Show(float delay = 0) override;
    void Hide(float delay = 0) override;

    void OnDisable() override;

protected:
    void OnShowComplete() override;
    void OnHideStart() override;

private:
    friend struct Description<SplashPanel>;

    struct Logo {
        Ref<CanvasGroup> logo;
        bool waitForLogin = false; // shown only to players who are not signed in
    };
    friend struct Description<Logo>;

    void ResetLogos();
    void TweenLogo(float delay);
    void OnLogoFadedIn();
    void OnLogoScaled();
    void TweenLogoComplete();
    Routine WaitForMenuPrep(bool fadeOut);
    void OnButton();
    void KillTweens();

    float _logoAnimDuration = 1;
    float _logoAnimDelayBetween = 0.5f;
    std::vector<Logo> _logos;
    Ref<Graphic> _background;
    std::vector<Ref<Graphic>> _hideIfSignedIn;

    size_t _tweenIndex = 0; // the logo that is being shown
    bool _waitingForInput = false;
    RoutineSlot _waitForMenuPrepRoutine;
    Listening _whileShown;
};
