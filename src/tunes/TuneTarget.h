#pragma once

#include "engine/run/RoutineSlot.h"
#include "tunes/TuneContracts.h"

#include <vector>

class TuneReactorIndicatorWheel;

/// Makes an object answer the hero's music: hands each tune to the effect that it has for it, if the conditions hold
/// and the hero is inspired enough. Its wheel shows what it waits for, and how far the effect is that was last reached.
class TuneTarget : public Component,
                   public ITuneReactor,
                   public ITuneImpactReactor,
                   public ITuneListener,
                   public ITuneImpactListener {
public:
    void StartTuneEffect(Tune tune, int level, TuneEmitter& source) override;
    void StopTuneEffect(Tune tune, TuneEmitter& source) override;
    void TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source) override;

    bool ReactsToTune(Tune) const override { return true; }
    bool WaitsFor(Tune tune) const override;
    bool keepOutsideTuneRange() const override { return _keepOutsideTuneRange; }
    bool ignoreHeightDifference() const override { return _ignoreHeightDifference; }
    bool IsTriggeringLoudEnding(Tune tune) const override;
    SceneObject& sceneObject() override { return object(); }

    // What it waits for: the first of its effects, in the order of the tunes, that takes music and counts.
    IBaseTuneEffect* GetActiveEffect() const; // may be none
    Tune GetActiveTune() const;               // Lure when there is none
    /// Of the first that also shows its instrument; none when there is none.
    InstrumentType GetActiveInstrument() const;

    void AddRequirement(IInteractionRequirement& requirement) { _requirements.emplace_back(&requirement); }
    void RemoveRequirement(const IInteractionRequirement& requirement);

    // A tune that the conditions let pass.
    Event<Tune, int>& OnStartTuneEffect() override { return _onStartTuneEffect; }
    Event<Tune>& OnStopTuneEffect() override { return _onStopTuneEffect; }
    Event<Tune, int, TuneImpactEmitter&>& OnTriggerTuneImpact() override { return _onTriggerTuneImpact; }

    // How it likes what it hears.
    Event<Tune> OnEnjoyingMusicStart;
    Event<Tune> OnNotEnjoyingMusicStart;
    Event<Tune> OnEnjoyingMusicMissingInspirationStart;
    Event<> OnMusicEnd;
    Event<> OnCurrentEffectComplete;

    /// Whether the object is drawn; its wheel rests while it isn't.
    bool IsVisible = true;

    void OnEnable() override;
    void OnUpdate() override;

private:
    friend struct Description<TuneTarget>;

    ITuneEffect* HeldEffectOf(Tune tune) const;
    IBaseTuneEffect* EffectOf(Tune tune) const;
    template <class Check>
    std::optional<Tune> FirstActive(Check check) const;

    bool Accepts(Vector3 sourcePosition) const;
    bool IsRepeated(Tune tune, int level, TuneEmitter& source);
    void TellMissingInspiration(Tune tune);
    void TellWrongTune(Tune tune, bool isWelcome);
    Routine StopForDialogue(Tune tune, Ref<TuneEmitter> source);

    void ListenToCompletion(IBaseTuneEffect& effect);
    void StopListening();
    void OnEffectComplete();
    void ForgetCurrentEffect();

    void RefreshWheel();
    void ShowProgress();

    Ref<ITuneEffect> _lureReactor;
    Ref<ITuneEffect> _sleepReactor;
    Ref<ITuneImpactEffect> _scareReactor;
    bool _keepOutsideTuneRange = false;
    bool _ignoreHeightDifference = false;
    bool _ignoreWrongInstrument = false; // the player isn't told of a wrong tune
    Ref<TuneReactorIndicatorWheel> _indicatorWheel;
    std::vector<Ref<IInteractionRequirement>> _requirements; // all must hold
    std::vector<Ref<IPositionalRequirement>> _positionalRequirements;

    std::optional<Tune> _currentTune; // the last that reached it; the wheel shows its effect
    Ref<IBaseTuneEffect> _listenedTo; // tells of its completion
    RoutineSlot _dialogueCheck;
    bool _isWheelShown = false;

    struct {
        int64_t frame = -1;
        Ref<TuneEmitter> source;
        Tune tune{};
        int level = 0;
    } _lastStart;

    Event<Tune, int> _onStartTuneEffect;
    Event<Tune> _onStopTuneEffect;
    Event<Tune, int, TuneImpactEmitter&> _onTriggerTuneImpact;
};
