#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "engine/tween/TweenSlot.h"
#include "tunes/Tune.h"

class ITuneEmitter;
class TuneEmitter;
class TuneImpactEmitter;
class TuneReactorIndicatorWheel;
class TuneRelay;

/// Carries music elsewhere: what is played into it comes out of the pipes that it is connected to, and their mouths
/// turn the way the player looks. Pipes don't hear each other.
class MusicalPipe : public RegistryComponent<MusicalPipe> {
public:
    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    friend struct Description<MusicalPipe>;

    // What it hears.
    void OnStartTuneEffect(Tune tune, int level, TuneEmitter& emitter);
    void OnStopTuneEffect(Tune tune);
    void OnTriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& emitter);

    // What other pipes let it play.
    void StartPlayingTune(Tune tune, int level);
    void StopPlayingTune(Tune tune);
    void TriggerTuneImpact(Tune tune, int level);

    template <class F>
    void ForEachConnected(F action) const;
    TuneEmitter* GetTuneEmitter(Tune tune) const;
    void TurnConnected() const;
    void ShowWheel(bool visible);
    void HideWheelForAWhile();

    std::vector<Ref<MusicalPipe>> _connectedPipes; // play what this one hears
    Ref<TuneRelay> _tuneRelay;
    Ref<SceneObject> _rotatingTransform; // its mouth
    Ref<TuneEmitter> _lureTuneEmitter;
    Ref<TuneEmitter> _sleepTuneEmitter;
    Ref<TuneImpactEmitter> _scareTuneEmitter;
    Ref<TuneReactorIndicatorWheel> _indicatorWheel;
    InstrumentType _instrumentToUse = InstrumentType::None; // shown on the wheel, or no wheel

    Ref<TuneEmitter> _currentEmitter; // plays a held tune into it
    TweenSlot _indicatorTween;
};
