#pragma once

#include "core/contracts/Contracts.h"
#include "engine/math/Math.h"
#include "tunes/Tune.h"

#include <optional>

class TuneEmitter;
class TuneImpactEmitter;

// How music reaches the things of the world. An emitter finds the reactors around it; a reactor hands the tune to
// its effects, which gain progress and complete. A held tune starts and stops; the drum beats in single pulses.

/// Reached by held tunes.
class ITuneReactor {
public:
    virtual ~ITuneReactor() = default;
    virtual SceneObject& sceneObject() = 0;

    virtual void StartTuneEffect(Tune tune, int level, TuneEmitter& source) = 0;
    virtual void StopTuneEffect(Tune tune, TuneEmitter& source) = 0;
    virtual bool ReactsToTune(Tune tune) const = 0;
    /// Whether it waits for this tune now.
    virtual bool WaitsFor(Tune) const { return false; }
    /// Once reached, it stays reached until the emitter stops.
    virtual bool keepOutsideTuneRange() const = 0;
    virtual bool ignoreHeightDifference() const { return false; }
    /// Asks the hero for a loud ending when he stops playing.
    virtual bool IsTriggeringLoudEnding(Tune tune) const = 0;
};

/// Reached by the drum's pulses.
class ITuneImpactReactor {
public:
    virtual ~ITuneImpactReactor() = default;
    virtual SceneObject& sceneObject() = 0;

    virtual void TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source) = 0;
    virtual bool ReactsToTune(Tune tune) const = 0;
    virtual bool WaitsFor(Tune) const { return false; }
    virtual bool ignoreHeightDifference() const { return false; }
};

/// How an effect takes held music.
enum class TuneEffectType : int {
    Progress = 0, // grows towards its play time
    Instant = 1,  // completes when the music starts, or stops
    Infinite = 2, // reacts, and never completes by itself
};

ENUM_NAMES(TuneEffectType, {TuneEffectType::Progress, "Progress"}, {TuneEffectType::Instant, "Instant"},
           {TuneEffectType::Infinite, "Infinite"})

/// What the indicator over an object shows.
enum class TuneIndicatorState : int { Hidden, Progress, Instant, Infinite, WrongTune, LowLevel };

ENUM_NAMES(TuneIndicatorState, {TuneIndicatorState::Hidden, "Hidden"},
           {TuneIndicatorState::Progress, "Progress"}, {TuneIndicatorState::Instant, "Instant"},
           {TuneIndicatorState::Infinite, "Infinite"}, {TuneIndicatorState::WrongTune, "WrongTune"},
           {TuneIndicatorState::LowLevel, "LowLevel"})

enum class MinigameToPlay : int { None, MusicMinigame };

/// What music does to an object.
class IBaseTuneEffect : public virtual ICompletable {
public:
    /// The lowest inspiration level, counted from 0, that it takes.
    virtual int requiredLevel() const = 0;
    /// Whether it takes music now.
    virtual bool reacting() const = 0;
    /// What indicators show instead of their own state.
    virtual std::optional<TuneIndicatorState> overrideIndicator() const = 0;
    virtual bool showInstrument() const = 0;
    /// Whether it counts as what its object waits for.
    virtual bool countAsActive() const = 0;
    /// Completed, by this emitter; it may be none.
    virtual Event<ITuneEmitter*>& OnTuneComplete() = 0;
    virtual void ResetProgress(bool clearSources) = 0;
    /// The share of the goal that is reached, 0 to 1.
    virtual float GetProgress() const = 0;
};

/// What hears held tunes being played at it.
class ITuneListener {
public:
    virtual ~ITuneListener() = default;
    virtual Event<Tune, int>& OnStartTuneEffect() = 0; // with the level
    virtual Event<Tune>& OnStopTuneEffect() = 0;
};

class ITuneImpactListener {
public:
    virtual ~ITuneImpactListener() = default;
    virtual Event<Tune, int, TuneImpactEmitter&>& OnTriggerTuneImpact() = 0;
};

/// An effect of held tunes.
class ITuneEffect : public virtual IBaseTuneEffect, public virtual ITuneListener {
public:
    virtual TuneEffectType effectType() const = 0;
    virtual bool triggerLoudEnding() const = 0;
    virtual void StartTuneEffect(Tune tune, int level, TuneEmitter& source) = 0;
    virtual void StopTuneEffect(Tune tune, TuneEmitter& source) = 0;
    virtual Event<TuneEmitter&>& OnAddedSource() = 0;
    virtual Event<TuneEmitter&>& OnRemovedSource() = 0;
};

/// An effect of the drum's pulses.
class ITuneImpactEffect : public virtual IBaseTuneEffect {
public:
    virtual void TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source) = 0;
};

class ITuneProgressEffect : public virtual IBaseTuneEffect, public virtual IProgressProvider {
public:
    /// The progress has reached its goal, or nothing.
    virtual Event<>& OnProgressStopped() = 0;
};

/// A condition on where the music comes from.
class IPositionalRequirement {
public:
    virtual ~IPositionalRequirement() = default;
    virtual bool IsSatisfied(Vector3 sourcePosition) const = 0;
};
