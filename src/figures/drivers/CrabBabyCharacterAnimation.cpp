/*
 * When the tune is complete, starts a routine that waits a random time and then sets the dug-in
 * state; ResetToComplete sets the same state without the wait.
 */
#include "figures/drivers/CrabBabyCharacterAnimation.h"

#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/run/Random.h"
#include "tunes/TuneContracts.h"

COMPONENT(CrabBabyCharacterAnimation)
    .base<BaseCharacterAnimation>()
    .field("digParticleSystem", &CrabBabyCharacterAnimation::_digParticleSystem)
    .field("tuneListener", &CrabBabyCharacterAnimation::_tuneListener);

void CrabBabyCharacterAnimation::OnStart()
{
    BaseCharacterAnimation::OnStart();
    if (_tuneListener)
        _tuneListener->OnComplete().Add(this, [this] { Start(DigIn()); });
}

Routine CrabBabyCharacterAnimation::DigIn()
{
    co_await Seconds{Random::Value()}; // not all at once
    SetState("isDugIn", true);
}

void CrabBabyCharacterAnimation::ResetToComplete()
{
    SetState("isDugIn", true);
    SetTrigger("reset");
}

void CrabBabyCharacterAnimation::OnAnimationEvent(NAnimationEvent& message)
{
    BaseCharacterAnimation::OnAnimationEvent(message);
    // Each DIG event throws up one burst, so the animation decides when and how often.
    if (message.eventName == "DIG" && _digParticleSystem)
        _digParticleSystem->Emit(30);
}
