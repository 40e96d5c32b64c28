/*
 * Tweens a float from one value to another, writes each step through `Show` to an animation
 * parameter, and then calls `onArrival`.
 */
#include "scripting/movers/AnimatedMove.h"

#include "movement/mover/CharacterAnimation.h"

void AnimatedMove::Animate(Object* owner, float from, float to, Delegate<> onArrival)
{
    // The tween's getter reads its start from here.
    _currentTweenValue = from;
    _animParameterTween = Tween::Value(
                              owner, [this] { return _currentTweenValue; },
                              [this](float value) { Show(value); }, to, _moveDuration)
                              .SetEase(_moveEase)
                              .OnComplete(owner, [onArrival] { onArrival(); });
}

void AnimatedMove::Reset(float value)
{
    // First, or the tween would overwrite the value.
    _animParameterTween.Kill();
    Show(value);
}

void AnimatedMove::Show(float value)
{
    _currentTweenValue = value;
    if (_anim)
        _anim->SetFloat(_animatorTweenParameterName, value);
}
