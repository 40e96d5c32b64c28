/*
 * Tweens a transform to a goal while feeding its motion to an animation, and reports each step and
 * the arrival.
 */
#include "scripting/movers/WalkingMove.h"

#include "engine/object/Transform.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterAnimation.h"

void WalkingMove::Walk(Object* owner, Transform& moved, Vector3 goal, float duration, Delegate<> onArrival,
                       Delegate<> onStep)
{
    Tween::KillAll(moved);
    _motion.Begin(moved.position());
    Tween::Move(moved, goal, duration)
        .SetEase(_moveEase)
        .SetOwner(owner)
        .OnUpdate(owner,
                  [this, &moved, onStep] {
                      _motion.Follow(_anim, moved.position(), _maxMovementSpeed);
                      onStep();
                  })
        .OnComplete(owner, [this, &moved, onArrival] {
            // Before `onArrival`, since that may start another walk, which a later `Rest` would
            // disturb.
            _motion.Rest(_anim, moved.position());
            onArrival();
        });
}
