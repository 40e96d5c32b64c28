#include "screens/menu/SplashPanel.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "input/InputMessages.h"
#include "platform/PlatformManager.h"
#include "screens/menu/MainMenuController.h"

RECORD(SplashPanel::Logo)
    .field("logo", &SplashPanel::Logo::logo)
    .field("waitForLogin", &SplashPanel::Logo::waitForLogin);

COMPONENT(SplashPanel)
    .base<SplashRootPanel>()
    .field("logoAnimDuration", &SplashPanel::_logoAnimDuration)
    .field("logoAnimDelayBetween", &SplashPanel::_logoAnimDelayBetween)
    .field("logos", &SplashPanel::_logos)
    .field("background", &SplashPanel::_background)
    .field("hideIfSignedIn", &SplashPanel::_hideIfSignedIn);

static constexpr float firstLogoDelay = 1;
static constexpr double longestWait = 30; // seconds for the main menu

void SplashPanel::Show(float delay)
{
    SplashRootPanel::Show(delay);
    PlatformManager::AttempToLogin();
}

void SplashPanel::Hide(float)
{
    if (_logos.empty())
        return RootPanel::Hide();
    ResetLogos();
    TweenLogo(firstLogoDelay);
}

void SplashPanel::OnShowComplete()
{
    SplashRootPanel::OnShowComplete();
    _whileShown.To<NUiInputAnyPerformed, &SplashPanel::OnButton>(this);
}

void SplashPanel::OnHideStart()
{
    SplashRootPanel::OnHideStart();
    _whileShown.End();
}

void SplashPanel::OnDisable()
{
    KillTweens();
}

void SplashPanel::KillTweens()
{
    if (_background)
        Tween::KillAll(_background.get());
    for (const Logo& each : _logos)
        if (each.logo) {
            Tween::KillAll(each.logo.get());
            Tween::KillAll(each.logo->transform());
        }
}

void SplashPanel::ResetLogos()
{
    _tweenIndex = 0;
    KillTweens();
    for (const Logo& each : _logos) {
        if (!each.logo)
            continue;
        bool isFirst = &each == &_logos.front();
        each.logo->transform().SetLocalScale(Vector3(1));
        each.logo->object().SetActive(isFirst);
        each.logo->SetAlpha(isFirst);
    }
    for (const Ref<Graphic>& each : _hideIfSignedIn)
        if (each)
            each->SetEnabled(!PlatformManager::IsSignedIn());
}

// ---- One logo after another ----

void SplashPanel::TweenLogo(float delay)
{
    CanvasGroup* logo = _logos[_tweenIndex].logo;
    if (!logo)
        return TweenLogoComplete();
    logo->object().SetActive(true);
    Tween::KillAll(logo);
    Tween::KillAll(logo->transform());
    Tween::Fade(*logo, 1, 0.2f * _logoAnimDuration)
        .SetDelay(delay)
        .SetEase(Ease::InOutSine)
        .OnComplete(this, &SplashPanel::OnLogoFadedIn);
    Tween::Scale(logo->transform(), 1, _logoAnimDuration)
        .SetDelay(delay)
        .SetEase(Ease::Linear)
        .OnComplete(this, &SplashPanel::OnLogoScaled);
}

void SplashPanel::OnLogoFadedIn()
{
    if (!_logos[_tweenIndex].waitForLogin || PlatformManager::IsSignedIn())
        return _waitForMenuPrepRoutine.Start(this, WaitForMenuPrep(true));
    if (_background)
        Tween::Fade(*_background, 0, 0.5f);
    _waitingForInput = true;
    OnButton();
}

void SplashPanel::OnLogoScaled()
{
    if (!_waitingForInput)
        _waitForMenuPrepRoutine.Start(this, WaitForMenuPrep(false));
}

Routine SplashPanel::WaitForMenuPrep(bool fadeOut)
{
    double end = Time::now() + longestWait;
    while (!MainMenuController::isMenuPrepped() && Time::now() <= end)
        co_await NextFrame{};
    if (!fadeOut) {
        TweenLogoComplete();
        co_return;
    }
    if (CanvasGroup* logo = _logos[_tweenIndex].logo)
        Tween::Fade(*logo, 0, 0.4f * _logoAnimDuration)
            .SetDelay(0.4f * _logoAnimDuration)
            .SetEase(Ease::InQuad);
}

void SplashPanel::TweenLogoComplete()
{
    bool isSignedIn = PlatformManager::IsSignedIn();
    bool wasForLogin = _logos[_tweenIndex].waitForLogin;
    do {
        ++_tweenIndex;
    } while (_tweenIndex < _logos.size() && _logos[_tweenIndex].waitForLogin && isSignedIn);

    if (_tweenIndex < _logos.size())
        TweenLogo(_logoAnimDelayBetween);
    else if (!wasForLogin || isSignedIn)
        RootPanel::Hide();
}

void SplashPanel::OnButton()
{
    if (!std::exchange(_waitingForInput, false))
        return;
    _waitForMenuPrepRoutine.Start(this, WaitForMenuPrep(true));
    RootPanel::Hide();
}
