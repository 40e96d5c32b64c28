#pragma once

#include "engine/animation/AnimationNames.h"
#include "engine/event/Delegate.h"
#include "engine/object/Ref.h"
#include "engine/tween/Ease.h"
#include "engine/tween/TweenSlot.h"

class CharacterAnimation;

/// Moves things by a parameter of their animation. Mixed into the components that do so.
class AnimatedMove {
protected:
    /// Lets the parameter go from one value to another.
    void Animate(Object* owner, float from, float to, Delegate<> onArrival);
    /// Puts it at a value, whatever was on its way.
    void Reset(float value);

    float _currentTweenValue = 0;

private:
    void Show(float value);

    AnimationParameter _animatorTweenParameterName = "tweenValue";
    float _moveDuration = 1; // seconds
    Ease _moveEase = Ease::Linear;
    Ref<CharacterAnimation> _anim;
    TweenSlot _animParameterTween;

public:
    /// What designers set, for the descriptions of those components.
    static constexpr auto describe = [](auto& type) {
        type.field("animatorTweenParameterName", &AnimatedMove::_animatorTweenParameterName)
            .field("moveDuration", &AnimatedMove::_moveDuration)
            .field("moveEase", &AnimatedMove::_moveEase)
            .needs("anim", &AnimatedMove::_anim);
    };
};
