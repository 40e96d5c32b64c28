#pragma once

#include "engine/event/Delegate.h"

/// The one fade of the whole screen to black. It goes on while the game is paused. All times are in seconds.
namespace FadeController {
constexpr float usualDuration = 0.6f;

/// 1 is black. What runs already is finished first. The callback is called once, whatever ends this fade.
void FadeTo(float alpha, Delegate<> onFadeComplete = {}, float duration = usualDuration, float delay = 0);

/// Black after the usual duration. With `fadeOut` it stays so for `duration` + `delayBeforeFadeOut` and clears
/// again.
void FadeToBlack(float duration, Delegate<> onFadeInComplete = {}, float delay = 0, bool fadeOut = false,
                 float delayBeforeFadeOut = 0);

/// The picture is visible at once.
void Reset();
/// The screen is black at once, and stays so.
void SetToBlack();
} // namespace FadeController
