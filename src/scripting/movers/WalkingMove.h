#pragma once

#include "engine/event/Delegate.h"
#include "engine/object/Ref.h"
#include "engine/tween/Ease.h"
#include "scripting/MotionFeed.h"

class CharacterAnimation;
class Transform;

/// Moves things to places, and lets a character seem to walk there. Mixed into the components that do so.
class WalkingMove {
protected:
    /// Ends every other change of the thing where it is. `onStep` comes in each frame on the way.
    void Walk(Object* owner, Transform& moved, Vector3 goal, float duration, Delegate<> onArrival = {},
              Delegate<> onStep = {});

    float _moveDuration = 1; // seconds
    Ease _moveEase = Ease::Linear;
    Ref<CharacterAnimation> _anim;
    float _maxMovementSpeed = 1; // of the animation, in units a second

private:
    MotionFeed _motion;

public:
    /// What designers set, for the descriptions of those components.
    static constexpr auto describe = [](auto& type) {
        type.field("moveDuration", &WalkingMove::_moveDuration)
            .field("moveEase", &WalkingMove::_moveEase)
            .field("anim", &WalkingMove::_anim)
            .field("maxMovementSpeed", &WalkingMove::_maxMovementSpeed);
    };
};
