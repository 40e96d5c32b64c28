#pragma once

#include "engine/event/Delegate.h"
#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"
#include "engine/tween/TweenSlot.h"

/// A tween of its object that designers place: in its parent's space it goes somewhere, turns or grows.
class TweenAnimation : public Component {
public:
    enum class Kind { Move, Rotate, Scale };

    bool autoPlay = true; // as soon as it is there
    bool autoKill = true; // it can't be played again
    float duration = 1;   // seconds, of one loop

    /// Makes its tween, which begins with the next frame. One that it had goes back to its start first.
    Tween CreateTween();
    Tween tween() const { return _tween.get(); }

    void OnStart() override;

private:
    friend struct Description<TweenAnimation>;

    Kind _kind = Kind::Move;
    Vector3 _endValue{0};
    float _delay = 0;
    Ease _ease = Ease::OutQuad;
    int _loops = 1; // without end when negative
    bool _yoyo = false;

    TweenSlot _tween;
};

ENUM_NAMES(TweenAnimation::Kind, {TweenAnimation::Kind::Move, "Move"},
           {TweenAnimation::Kind::Rotate, "Rotate"}, {TweenAnimation::Kind::Scale, "Scale"})

/// Code takes over what a designer has placed: from then on it neither starts nor ends by itself.
namespace TweenUtils {
/// Plays it, then calls `callback`; or shows its end at once, without the call.
void Play(TweenAnimation& anim, bool isAnimating, const Delegate<>& callback = {});
/// Shows it at a share of its way, at rest.
void Goto(TweenAnimation& anim, float perc);
/// Leaves it as it stands.
void Kill(TweenAnimation& anim);
} // namespace TweenUtils
