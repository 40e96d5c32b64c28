#pragma once

#include "engine/animation/AnimationNames.h"
#include "engine/tween/TweenSlot.h"
#include "tunes/EmitterReach.h"
#include "tunes/TuneContracts.h"

/// The drum: each pulse hits every reactor in view once, with a short flash of the playing area.
class TuneImpactEmitter : public EmitterReach<ITuneImpactReactor> {
public:
    /// `level` is the inspiration of who plays.
    void EmitPulse(int level);

    bool isPlayingTune() const override { return false; }

    /// What whoever beats the drum is animated by; may be empty.
    const AnimationParameter& impactAnimationTrigger() const { return _impactAnimationTrigger; }
    /// For how many seconds a pulse distracts guards.
    float policeDistractTime() const { return _policeDistractTime; }

    void OnStart() override;

private:
    friend struct Description<TuneImpactEmitter>;

    void OnVisible(ITuneImpactReactor& reactor) override;
    void OnNotVisible(ITuneImpactReactor& reactor) override;
    void Flash();

    float _policeDistractTime = 3;
    Ref<SceneObject> _impactEffect; // pops up
    float _impactTweenTime = 0.2f;  // of the flash and the pop
    AnimationParameter _impactAnimationTrigger;
    TweenSlot _impactTween;
};
