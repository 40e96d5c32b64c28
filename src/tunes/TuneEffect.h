#pragma once

#include "core/contracts/Requirements.h"
#include "tunes/Progress.h"
#include "tunes/TuneEffectBase.h"
#include "tunes/TuneSources.h"
#include "tunes/WithMusicPuzzle.h"

/// What a held tune does to an object: while it is played, progress grows towards the play time and completes the
/// effect; in silence it goes back to nothing. With a puzzle it is complete only when that is solved.
class TuneEffect : public TuneEffectBase,
                   public WithMusicPuzzle,
                   public ITuneEffect,
                   public ITuneProgressEffect,
                   public IResetableCompletable,
                   public IActiveStateProvider {
public:
    TuneEffectType effectType() const override { return _behaviour; }
    bool reacting() const override { return !_awaitsPuzzle && TuneEffectBase::reacting(); }
    bool triggerLoudEnding() const override { return _triggerLoudEnding; }
    /// Complete, or on the way there.
    bool isActive() const override;
    float progress() const override { return _progress.portion(); }
    float GetProgress() const override { return _progress.portion(); }

    void StartTuneEffect(Tune tune, int level, TuneEmitter& source) override;
    void StopTuneEffect(Tune tune, TuneEmitter& source) override;

    void SetReacting(bool reacting) override;
    void SetComplete(bool runCallbacks, ITuneEmitter* source) override;
    void ResetProgress(bool clearSources) override;
    void ResetCompleteness() override { ResetProgress(false); }

    Event<Tune, int>& OnStartTuneEffect() override { return _onStartTuneEffect; }
    Event<Tune>& OnStopTuneEffect() override { return _onStopTuneEffect; }
    Event<TuneEmitter&>& OnAddedSource() override { return _onAddedSource; }
    Event<TuneEmitter&>& OnRemovedSource() override { return _onRemovedSource; }
    Event<>& OnActiveChanged() override { return _onActiveChanged; }
    Event<float, float>& OnProgressChanged() override { return _progress.OnProgressChanged; }
    Event<>& OnProgressStopped() override { return _progress.OnProgressStopped; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<TuneEffect>;

    /// Whether `OnActiveChanged` comes with the change of the progress.
    bool isToldByProgress() const { return _behaviour == TuneEffectType::Progress && _progress.any(); }

    void Grow(Ref<TuneEmitter> source);
    void CoolDown();

    TuneEffectType _behaviour = TuneEffectType::Progress;
    float _playTime = 5;                // seconds
    bool _instantCooldown = false;      // silence takes all progress at once
    float _cooldownSpeedModifier = 1;   // seconds of progress lost in a second of silence
    RequirementsList _cooldownBlockers; // none is lost while one of them is satisfied
    float _stopPlayingReturnDelay = 0;  // seconds of silence before any is lost
    bool _completeWhenFull = true;
    bool _onlyActiveWhenCooldown = false; // not while somebody plays
    bool _triggerLoudEnding = false;
    bool _completeOnStop = false; // an instant effect completes when the music stops, not when it starts

    TuneSources _sources;
    bool _isOn = false;         // told of the start, and not yet of the stop
    bool _awaitsPuzzle = false; // the player has the rhythm game before him
    Progress _progress;
    float _stopReturnTimer = 0;

    Event<Tune, int> _onStartTuneEffect;
    Event<Tune> _onStopTuneEffect;
    Event<TuneEmitter&> _onAddedSource;
    Event<TuneEmitter&> _onRemovedSource;
    Event<> _onActiveChanged;
};
