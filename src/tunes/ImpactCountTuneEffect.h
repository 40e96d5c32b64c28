/*
 * Holds a needed number of pulses and the number so far. An accepted pulse raises the count and is
 * passed on to listeners; the count never falls by itself, only by a reset or by being set.
 */
#pragma once

#include "tunes/TuneEffectBase.h"

/// What the drum does to an object after so many pulses, whatever their time.
class ImpactCountTuneEffect : public TuneEffectBase,
                              public ITuneImpactEffect,
                              public ITuneImpactListener,
                              public IResetableCompletable {
public:
    /// Pulses so far.
    int impactCount() const { return _impactCounter; }
    // Sets the count alone: even a full one completes nothing until the next accepted pulse.
    void SetImpactCount(int count) { _impactCounter = count; }
    float GetProgress() const override;

    void TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source) override;

    void SetComplete(bool runCallbacks, ITuneEmitter* source) override;
    // The argument makes no difference here, since no emitters are remembered between pulses.
    void ResetProgress(bool clearSources) override;
    void ResetCompleteness() override { ResetProgress(false); }

    Event<Tune, int, TuneImpactEmitter&>& OnTriggerTuneImpact() override { return _onTriggerTuneImpact; }

private:
    friend struct Description<ImpactCountTuneEffect>;

    int _impactCount = 3; // pulses needed
    int _impactCounter = 0;

    Event<Tune, int, TuneImpactEmitter&> _onTriggerTuneImpact;
};
