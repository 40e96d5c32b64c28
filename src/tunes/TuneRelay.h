#pragma once

#include "engine/object/Component.h"
#include "tunes/TuneContracts.h"

#include <functional>
#include <vector>

/// Tells others who plays what near it: one start when the first emitter of a tune arrives, one stop when the last one
/// leaves.
class TuneRelay : public Component, public ITuneReactor, public ITuneImpactReactor {
public:
    Event<Tune, int, TuneEmitter&> OnStartTuneEffect; // with the level
    Event<Tune, int, TuneImpactEmitter&> OnTriggerTuneImpact;
    Event<Tune> OnStopTuneEffect;
    Event<TuneEmitter&> OnAddedSource;
    Event<TuneEmitter&> OnRemovedSource;

    bool IsBeeingPlayedFor() const;

    /// Emitters that it rejects aren't heard. None lets all pass.
    using EmitterFilter = std::function<bool(ITuneEmitter&)>;
    void SetEmitterFilter(EmitterFilter filter) { _emitterFilter = std::move(filter); }

    void StartTuneEffect(Tune tune, int level, TuneEmitter& source) override;
    void StopTuneEffect(Tune tune, TuneEmitter& source) override;
    void TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source) override;

    bool ReactsToTune(Tune) const override { return true; }
    bool keepOutsideTuneRange() const override { return _keepOutsideTuneRange; }
    bool IsTriggeringLoudEnding(Tune) const override { return _triggerLoudEnding; }
    SceneObject& sceneObject() override { return object(); }

private:
    friend struct Description<TuneRelay>;

    struct Source {
        Ref<TuneEmitter> emitter;
        Tune tune;
    };

    bool Passes(ITuneEmitter& emitter) const { return !_emitterFilter || _emitterFilter(emitter); }
    int CountOf(Tune tune) const;

    bool _keepOutsideTuneRange = false;
    bool _triggerLoudEnding = false;
    std::vector<Source> _sources;
    EmitterFilter _emitterFilter;
};
