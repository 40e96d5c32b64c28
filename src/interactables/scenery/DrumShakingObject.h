#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/animation/AnimationNames.h"
#include "engine/event/Event.h"

class Animator;
class ImpactTuneEffect;
class ParticleSystem;

/// A tree or bush that shakes with each beat of the drum, and is another one when it has had enough.
class DrumShakingObject : public Saver, public IOrvanelBehaviour {
public:
    /// Told before it counts as complete itself.
    Event<> onComplete;

    ImpactTuneEffect* drumEffect() const { return _drumEffect; }
    bool isComplete() const { return _isComplete; }

    void ShakeObject();

    void OnLoaded() override;
    Routine ManualStart() override;

private:
    friend struct Description<DrumShakingObject>;

    void OnDrumComplete();

    Ref<Animator> _anim;
    Ref<ParticleSystem> _leafParticles;
    Ref<ImpactTuneEffect> _drumEffect;
    bool _triggerChangeAppearance = true;
    AnimationParameter _resetToCompleteAnimTrigger = "reset";
    bool _isComplete = false;
};
