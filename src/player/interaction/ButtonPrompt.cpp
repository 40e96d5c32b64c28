/*
 * Static calls reach the scene's one prompt through instance() and do nothing without it. Showing,
 * hiding and scaling are left to FloatingPrompt, while the countdown is kept here: SetDuration
 * sets its length and what remains, and OnUpdate turns that into the ring's fill. Show clears a
 * running countdown, so a duration has to be set after it.
 */
#include "player/interaction/ButtonPrompt.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"

COMPONENT(ButtonPrompt).needs("countdown", &ButtonPrompt::_countdown);
COMPONENT(JumpButtonPrompt);

void ButtonPrompt::Initialise()
{
    SceneSingletonNoTemp::Initialise();
    HideAtUnload();
}

void ButtonPrompt::Show(SceneObject& target, ButtonPromptStates)
{
    if (!instance())
        return;
    instance()->ClearCountdown();
    instance()->ShowAt(target);
}

void ButtonPrompt::Hide()
{
    if (instance())
        instance()->HideSoftly();
}

void ButtonPrompt::SetScale(float scale)
{
    if (instance())
        instance()->GrowTo(scale);
}

void ButtonPrompt::InternalHide()
{
    ClearCountdown();
    FloatingPrompt::InternalHide();
}

// ---- The ring ----

void ButtonPrompt::SetDuration(float duration)
{
    ButtonPrompt* prompt = instance();
    if (!prompt)
        return;
    Image& ring = *prompt->_countdown;
    // A new countdown first stops the emptying tween, or both would write the fill.
    if (duration > 0)
        Tween::KillAll(&ring);
    else if (prompt->_countdownDuration > 0)
        Tween::Value(&ring, &Image::fillAmount, &Image::SetFillAmount, 0.0f, 0.2f).SetEase(Ease::InOutQuad);
    prompt->_countdownDuration = prompt->_countdownTimer = duration;
}

void ButtonPrompt::ClearCountdown()
{
    _countdownDuration = -1;
    Tween::KillAll(_countdown.get());
    _countdown->SetFillAmount(0);
}

void ButtonPrompt::OnUpdate()
{
    if (_countdownDuration <= 0)
        return;
    _countdownTimer -= Time::delta();
    // With a duration of 2 and 0.5 seconds left this gives 1 - 0.25 = 0.75. Past the end the timer
    // turns negative, and the clamp keeps the ring full.
    _countdown->SetFillAmount(Math::Clamp01(1 - _countdownTimer / _countdownDuration));
}

// ---- The jump button ----

void JumpButtonPrompt::Initialise()
{
    SceneSingletonNoTemp::Initialise();
    HideAtUnload();
}

void JumpButtonPrompt::Show(SceneObject& target)
{
    if (instance())
        instance()->ShowAt(target);
}

void JumpButtonPrompt::Hide()
{
    if (instance())
        instance()->HideSoftly();
}

void JumpButtonPrompt::SetScale(float scale)
{
    if (instance())
        instance()->GrowTo(scale);
}
