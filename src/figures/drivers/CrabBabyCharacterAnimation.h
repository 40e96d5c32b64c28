#pragma once

#include "figures/BaseCharacterAnimation.h"

class ITuneEffect;
class ParticleSystem;

/// A little crab that digs itself in after its tune.
class CrabBabyCharacterAnimation : public BaseCharacterAnimation {
public:
    /// It is in the sand already.
    void ResetToComplete();

    void OnStart() override;

protected:
    void OnAnimationEvent(NAnimationEvent& message) override;

private:
    friend struct Description<CrabBabyCharacterAnimation>;

    Routine DigIn();

    Ref<ParticleSystem> _digParticleSystem;
    Ref<ITuneEffect> _tuneListener;
};
