#pragma once

#include "tunes/TuneEffectBase.h"
#include "tunes/TuneSources.h"

class ProgressWheel;

/// Answers one tune by itself, without a target: progress grows while it is played, completes, and goes back in
/// silence.
class TuneReactor : public TuneEffectBase,
                    public ITuneReactor,
                    public ITuneImpactReactor,
                    public ITuneListener,
                    public ITuneImpactListener {
public:
    void StartTuneEffect(Tune tune, int level, TuneEmitter& source) override;
    void StopTuneEffect(Tune tune, TuneEmitter& source) override;
    /// Pulses are told, and add no progress.
    void TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source) override;

    TuneEffectType effectType() const { return _behaviour; }
    bool ReactsToTune(Tune tune) const override { return tune == _tune; }
    bool WaitsFor(Tune tune) const override { return tune == _tune && reacting(); }
    bool keepOutsideTuneRange() const override { return _keepOutsideTuneRange; }
    bool IsTriggeringLoudEnding(Tune tune) const override { return tune == _tune && _triggerLoudEnding; }
    SceneObject& sceneObject() override { return object(); }
    float GetProgress() const override { return _goalTime > 0 ? _progress / _goalTime : 0; }

    void SetReacting(bool reacting) override;
    void SetComplete(bool runCallbacks, ITuneEmitter* source) override;
    void ResetProgress(bool clearSources) override;

    Event<Tune, int>& OnStartTuneEffect() override { return _onStartTuneEffect; }
    Event<Tune>& OnStopTuneEffect() override { return _onStopTuneEffect; }
    Event<Tune, int, TuneImpactEmitter&>& OnTriggerTuneImpact() override { return _onTriggerTuneImpact; }

    Event<float> OnProgressChanged; // each frame while there is progress: the share that is reached
    Event<> OnProgressStopped;      // complete, or nothing is left
    Event<TuneEmitter&> OnAddedSource;
    Event<TuneEmitter&> OnRemovedSource;

    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<TuneReactor>;

    void ShowProgress();

    Tune _tune = Tune::Lure;
    TuneEffectType _behaviour = TuneEffectType::Progress;
    bool _completeOnStop = false; // an instant one completes when the music stops, not when it starts
    float _playTime = 5;          // seconds
    bool _instantCooldown = false;
    float _cooldownSpeedModifier = 1; // seconds of progress lost in a second of silence
    bool _completeWhenFull = true;
    bool _keepOutsideTuneRange = false;
    Ref<ProgressWheel> _progressWheel;
    bool _triggerLoudEnding = false;

    TuneSources _sources;
    bool _isOn = false; // told of the start, and not yet of the stop
    float _progress = 0;
    float _goalTime = 100;

    Event<Tune, int> _onStartTuneEffect;
    Event<Tune> _onStopTuneEffect;
    Event<Tune, int, TuneImpactEmitter&> _onTriggerTuneImpact;
};

/// Resets a reactor some time after it has completed.
class TuneReactorTimedReset : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<TuneReactorTimedReset>;

    Routine ResetLater();

    Ref<TuneReactor> _tuneReactor;
    float _resetTime = 5;
};
