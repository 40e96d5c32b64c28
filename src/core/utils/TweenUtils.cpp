/*
 * Builds an object's tween from the values its designer set, and lets code play it, show it at
 * some point or end it. CreateTween is the one place where tweens are made, for OnStart as well as
 * for Play and Goto, and it keeps the newest in `_tween`.
 */
#include "core/utils/TweenUtils.h"

#include "engine/object/Describe.h"

COMPONENT(TweenAnimation)
    .field("autoPlay", &TweenAnimation::autoPlay)
    .field("autoKill", &TweenAnimation::autoKill)
    .field("duration", &TweenAnimation::duration)
    .field("kind", &TweenAnimation::_kind)
    .field("endValue", &TweenAnimation::_endValue)
    .field("delay", &TweenAnimation::_delay)
    .field("ease", &TweenAnimation::_ease)
    .field("loops", &TweenAnimation::_loops)
    .field("yoyo", &TweenAnimation::_yoyo);

void TweenAnimation::OnStart()
{
    if (autoPlay)
        CreateTween();
}

Tween TweenAnimation::CreateTween()
{
    _tween->Rewind();
    Tween made = _kind == Kind::Move     ? Tween::MoveLocal(transform(), _endValue, duration)
                 : _kind == Kind::Rotate ? Tween::RotateLocal(transform(), _endValue, duration)
                                         : Tween::Scale(transform(), _endValue, duration);
    made.SetDelay(_delay).SetEase(_ease).SetLoops(_loops, _yoyo).SetOwner(this);
    // Read while the tween is made, so `autoKill` must be set before this call.
    if (!autoKill)
        made.SetKept();
    _tween = made;
    return made;
}

static void TakeOver(TweenAnimation& anim)
{
    // Comes before CreateTween in both callers, so that the tween is kept, and an OnStart that
    // comes later makes no second one.
    anim.autoPlay = anim.autoKill = false;
}

/// At rest, so many seconds behind its delay.
static void Show(Tween tween, float seconds)
{
    tween.Pause();
    tween.GoTo(seconds);
}

void TweenUtils::Play(TweenAnimation& anim, bool isAnimating, const Delegate<>& callback)
{
    TakeOver(anim);
    Tween tween = anim.CreateTween();
    if (isAnimating)
        tween.OnComplete(nullptr, callback);
    else
        Show(tween, anim.duration);
}

void TweenUtils::Goto(TweenAnimation& anim, float perc)
{
    TakeOver(anim);
    Tween tween = anim.tween() ? anim.tween() : anim.CreateTween();
    tween.Rewind();
    // The share is of one loop: 0.25 of a duration of 2 shows it at 0.5 seconds.
    Show(tween, perc * anim.duration);
}

void TweenUtils::Kill(TweenAnimation& anim)
{
    anim.tween().Kill();
}
