/*
 * Passes the state of the sawing on to the animator's parameters and keeps no copy here. Most
 * setters change one parameter; TriggerBreak changes several together to go on to another log
 * state.
 */
#include "figures/drivers/SawhorseCharacterAnimation.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "figures/looks/OrvanelSkinChanger.h"

using Self = SawhorseCharacterAnimation;

COMPONENT(SawhorseCharacterAnimation)
    .needs("sawHorseAnimator", &Self::_sawHorseAnimator)
    .needs("skinChanger", &Self::_skinChanger);

void Self::OnStart()
{
    _skinChanger->Initialize();
}

void Self::SetSawState(float depth, float stride)
{
    _sawHorseAnimator->SetFloat("sawBlend", stride);
    _sawHorseAnimator->SetFloat("sawCompleteness", depth);
}

void Self::TriggerBreak(int newSequenceIndex)
{
    // Fires the break and puts both values from SetSawState back to 0; they would otherwise keep
    // those of the last stroke when the new log state begins.
    _sawHorseAnimator->SetTrigger("sawSequenceBreak");
    _sawHorseAnimator->SetFloat("sawBlend", 0);
    SetLogState(newSequenceIndex);
    _sawHorseAnimator->SetFloat("sawCompleteness", 0);
}

void Self::SetOrvanelEnabled(bool enabled)
{
    _sawHorseAnimator->SetBool("allArrived", enabled);
}

void Self::SetPappaEnabled(bool enabled)
{
    _sawHorseAnimator->SetBool("dadArrived", enabled);
}

void Self::SetSawing(bool sawing)
{
    _sawHorseAnimator->SetBool("isSawing", sawing);
}

void Self::SetLogState(int sequenceIndex)
{
    _sawHorseAnimator->SetInteger("logState", sequenceIndex);
}
