/*
 * Drives one global shader value between 0 and 1 with a single tween slot shared by all callers.
 * The callbacks hang on the end of the tween, so they also run when a fade is cut short by a new
 * one, by Reset or by SetToBlack.
 */
#include "ui/effects/FadeController.h"

#include "engine/render/ShaderTweens.h"
#include "engine/run/PerRun.h"
#include "engine/tween/TweenSlot.h"

static constexpr const char* alphaName = "_FadeToBlackAlpha";

struct Fade {
    TweenSlot tween;
    bool isStayingBlack = false; // fades that end now must not clear the screen
};

static PerRun<Fade> fade;

void FadeController::FadeTo(float alpha, Delegate<> onFadeComplete, float duration, float delay)
{
    while (fade->tween) // the end of one may begin another
        fade->tween.Finish();
    fade->tween = ShaderTweens::Float(nullptr, ShaderValues::global(), alphaName, alpha, duration)
                      .SetDelay(delay)
                      .SetRealTime()
                      .OnKill(nullptr, std::move(onFadeComplete));
}

void FadeController::FadeToBlack(float duration, Delegate<> onFadeInComplete, float delay, bool fadeOut,
                                 float delayBeforeFadeOut)
{
    auto onBlack = [=] {
        // Read before the callback, which may itself call SetToBlack and so clear the flag.
        bool isStayingBlack = fade->isStayingBlack;
        onFadeInComplete();
        // A duration of 2 and a further delay of 1 keep the screen black for 3 s; clearing then
        // takes 0.6 s.
        if (fadeOut && !isStayingBlack)
            FadeTo(0, {}, usualDuration, duration + delayBeforeFadeOut);
    };
    FadeTo(1, {nullptr, onBlack}, usualDuration, delay);
}

void FadeController::Reset()
{
    fade->tween.Kill();
    ShaderValues::global().SetFloat(alphaName, 0);
}

void FadeController::SetToBlack()
{
    fade->isStayingBlack = true;
    // Killing runs onBlack, which would begin to fade out again if the flag weren't set around
    // this call.
    fade->tween.Kill();
    fade->isStayingBlack = false;
    ShaderValues::global().SetFloat(alphaName, 1);
}
