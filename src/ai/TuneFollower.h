#pragma once

#include "ai/AgentTargets.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/animation/AnimationNames.h"
#include "engine/object/SceneObject.h"
#include "engine/run/RoutineSlot.h"

class CharacterMover;
class IBaseTuneEffect;

/// Lets a creature follow whoever has won it over with a tune.
class TuneFollower : public Component, public IOrvanelBehaviour {
public:
    bool isFollowing() const { return bool(_tuneTarget); }
    SceneObject* tuneTarget() const { return _tuneTarget; }

    void StartFollow(ITuneEmitter* emitter);
    void StartFollow(SceneObject* target);
    void StopFollow();
    /// It stays so much farther away, also when it follows already.
    void AddTuneFollowingDistance(float distance);

    // Whether tunes reach it.
    void DisableReactor();
    void EnableReactor();

    Routine ManualAwake() override;

private:
    friend struct Description<TuneFollower>;

    Routine Follow(Ref<ITuneEmitter> emitter);

    Ref<CharacterMover> _mover;
    Ref<IBaseTuneEffect> _tuneEffect;
    float _followDistance = 1; // exactly 1 is drawn from the range
    float _easingDistance = 1; // before that: there it slows down
    Vector2 _followDistanceRange{1, 1};
    bool _flying = false; // to where flying creatures gather
    float _heightOffset = 0;
    AnimationParameter _onFollowAnimationTrigger;

    Ref<SceneObject> _tuneTarget;
    std::unique_ptr<AgentCircleTarget> _targetOverrider;
    RoutineSlot _following;
};
