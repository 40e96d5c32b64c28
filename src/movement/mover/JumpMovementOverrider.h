#pragma once

#include "engine/event/Listening.h"
#include "engine/math/Curve.h"
#include "engine/object/Component.h"
#include "movement/mover/MoverContracts.h"

#include <optional>

class CharacterAnimation;
class MovingPlatform;
struct MoveFunc;
struct NAnimationEvent;

/// A jump: waits until the animation lifts off, flies to the target, and ends when the animation has landed
/// too.
class JumpMovementOverrider : public Object, public IPositionOverrider {
public:
    void Start(CharacterAnimation* anim, CharacterMover& mover, Vector3 target);
    bool isInJump() const { return _jump.has_value(); }
    /// Puts the character down at the target at once.
    void EndJump();
    /// The mover took it off: no jump runs any more, but nobody has been told.
    void Forget();

    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

    /// The ground moved on which the jump began: what is left of that place goes with it.
    void MoveStart(const MoveFunc& move);

    /// True when a jump starts, false when it has ended.
    Event<bool> onIsJumpingChanged;

private:
    friend struct Description<JumpMovementOverrider>;

    /// The one that runs; times are game time.
    struct Jump {
        Vector3 start, target; // the target follows a platform that it is on
        Vector3 direction;
        float share = 0; // of the way that is flown
        double startTime;
        std::optional<double> liftOffTime;
        std::optional<double> moveEndTime;
        bool isAnimationComplete = false;
    };

    void OnAnimationEvent(NAnimationEvent& message);
    void MoveTargetTracker(const MoveFunc& move);
    void Place();
    void CheckEnd();

    float _lerpTime = 0.5f; // seconds in the air
    Curve _jumpInterpolationCurve = Curve::Line(0, 0, 1, 1);
    bool _waitForAnimationStart = true;
    float _waitStartTime = 0.2f; // without such an animation
    bool _waitForAnimationEnd = true;
    float _waitEndTime = 0.2f;

    std::optional<Jump> _jump;
    Ref<CharacterAnimation> _anim;
    Ref<CharacterMover> _mover;
    Listening _whileJumping;
};
