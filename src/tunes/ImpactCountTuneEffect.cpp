/*
 * Counts the drum pulses that are accepted and completes on the one that reaches the needed
 * number.
 */
#include "tunes/ImpactCountTuneEffect.h"

#include "engine/object/Describe.h"
#include "tunes/TuneImpactEmitter.h"

COMPONENT(ImpactCountTuneEffect)
    .base<TuneEffectBase>()
    .with(ImpactCountTuneEffect::describeIndicator)
    .field("impactCount", &ImpactCountTuneEffect::_impactCount);

float ImpactCountTuneEffect::GetProgress() const
{
    // With no pulses needed this gives 0 instead of dividing by zero; 2 of 3 pulses give about
    // 0.67.
    return _impactCount ? float(_impactCounter) / float(_impactCount) : 0;
}

void ImpactCountTuneEffect::TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source)
{
    if (!takesMusic() || level < _requiredTuneLevel)
        return;
    // Counted before the event, so that a handler which reads the count finds this pulse in it.
    ++_impactCounter;
    _onTriggerTuneImpact(tune, level, source);
    if (_impactCounter >= _impactCount)
        SetComplete(true, &source);
}

void ImpactCountTuneEffect::SetComplete(bool runCallbacks, ITuneEmitter* source)
{
    _isComplete = true;
    // Completion from outside fills the counter too, so that the share agrees with it.
    _impactCounter = _impactCount;
    if (runCallbacks)
        AnnounceCompleteBy(source);
}

void ImpactCountTuneEffect::ResetProgress(bool)
{
    _impactCounter = 0;
    ClearComplete();
}
