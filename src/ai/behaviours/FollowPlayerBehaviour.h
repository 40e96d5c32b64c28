/*
 * Walks towards the hero and counts as complete once the mover reports the hit. Aim() clears that
 * again, so each successful or failed attempt to find him starts from an incomplete state.
 */
#pragma once

#include "ai/behaviours/WalkingBehaviour.h"
#include "player/PlayerCharacter.h"

/// Goes after the hero until it has come near.
class FollowPlayerBehaviour : public WalkingBehaviour {
public:
    Vector3 position() const override;
    float followDistance() const override { return _followDistance; }

    bool isComplete() const override { return _isComplete; }
    void OnHitTarget(CharacterMover&) override { _isComplete = true; }
    void OnExitState(AIController& controller) override
    {
        WalkingBehaviour::OnExitState(controller);
        // After a chase broken off early the target stays, and so does one that an overrider
        // holds.
        if (_isComplete && _mover && !_mover->hasTargetOverrider())
            _mover->SetNullTarget(); // else it walked on into him
    }

protected:
    friend struct Description<FollowPlayerBehaviour>;

    bool Aim(IAIEvent* triggeredEvent) override;

    float _followDistance = 1;
    Ref<PlayerCharacter> _target;

private:
    bool _isComplete = false;
};
