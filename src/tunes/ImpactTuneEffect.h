#pragma once

#include "core/contracts/Requirements.h"
#include "tunes/Progress.h"
#include "tunes/TuneEffectBase.h"
#include "tunes/WithMusicPuzzle.h"

/// What the drum does to an object when it is beaten in time: each pulse adds progress, the more the nearer it is to
/// the beat. The first pulse sets the beat; while no progress is left, there is none.
class ImpactTuneEffect : public TuneEffectBase,
                         public WithMusicPuzzle,
                         public ITuneImpactEffect,
                         public ITuneProgressEffect,
                         public ITuneImpactListener,
                         public IResetableCompletable,
                         public IActiveStateProvider,
                         public IResetableProgressProvider {
public:
    float bpm() const { return _bpm; }
    /// Shrinks from 1 on a beat to 0 at the next.
    float beatScale() const { return GetBeatScale(_beatTimer, _bpm); }
    /// Complete, or on the way there.
    bool isActive() const override { return isComplete() || _progress.any(); }
    float progress() const override { return _progress.portion(); }
    float GetProgress() const override { return _progress.portion(); }

    void TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source) override;

    void SetComplete(bool runCallbacks, ITuneEmitter* source) override;
    void ResetProgress() override;
    void ResetProgress(bool /*clearSources*/) override { ResetProgress(); }
    void ResetCompleteness() override { ResetProgress(); }

    Event<Tune, int, TuneImpactEmitter&>& OnTriggerTuneImpact() override { return _onTriggerTuneImpact; }
    Event<>& OnActiveChanged() override { return _onActiveChanged; }
    Event<float, float>& OnProgressChanged() override { return _progress.OnProgressChanged; }
    Event<>& OnProgressStopped() override { return _progress.OnProgressStopped; }

    static float GetBeatScale(float time, float bpm);
    /// A pendulum that swings between -1 and 1, once in two beats.
    static float GetMetronomePosition(float time, float bpm);
    /// What a pulse is worth so long after a beat.
    static float CalculateImpactValue(float time, float bpm, float impactValue);

    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<ImpactTuneEffect>;

    void CoolDown();

    float _bpm = 120;
    float _impactValue = 1; // of a pulse on the beat
    float _playTime = 5;    // the goal
    bool _instantCooldown = false;
    float _cooldownSpeedModifier = 1;     // progress lost in a second
    RequirementsList _cooldownBlockers;   // none is lost while one of them is satisfied
    float _stopPlayingReturnDelay = 0.5f; // seconds after a pulse before any is lost
    bool _completeWhenFull = true;

    Progress _progress;
    float _stopReturnTimer = 0;
    float _beatTimer = 0; // seconds since the last beat

    Event<Tune, int, TuneImpactEmitter&> _onTriggerTuneImpact;
    Event<> _onActiveChanged;
};
