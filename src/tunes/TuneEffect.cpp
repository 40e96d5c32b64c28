/*
 * Lets held tunes work on an object, as a growing progress, as an instant completion or as a mere
 * reaction. Starts and stops keep a list of the emitters that play; OnUpdate reads it to let the
 * progress grow while there is one and cool down when there is none. Completion can be put off by
 * an unsolved puzzle, and during that wait the progress stands still. Listeners hear of the active
 * state from the progress or directly, depending on what changed it.
 */
#include "tunes/TuneEffect.h"

#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "text/settings/SettingsManager.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"

COMPONENT(TuneEffect)
    .base<TuneEffectBase>()
    .with(TuneEffect::describeIndicator)
    .with(TuneEffect::describePuzzle)
    .field("behaviour", &TuneEffect::_behaviour)
    .field("playTime", &TuneEffect::_playTime)
    .field("instantCooldown", &TuneEffect::_instantCooldown)
    .field("cooldownSpeedModifier", &TuneEffect::_cooldownSpeedModifier)
    .field("cooldownBlockers", &TuneEffect::_cooldownBlockers)
    .field("stopPlayingReturnDelay", &TuneEffect::_stopPlayingReturnDelay)
    .field("completeWhenFull", &TuneEffect::_completeWhenFull)
    .field("onlyActiveWhenCooldown", &TuneEffect::_onlyActiveWhenCooldown)
    .field("triggerLoudEnding", &TuneEffect::_triggerLoudEnding)
    .field("completeOnStop", &TuneEffect::_completeOnStop);

/// Makes a progress count as begun as soon as somebody plays; too little to be seen.
static constexpr float firstProgress = 0.000001f;

void TuneEffect::OnCreate()
{
    if (_behaviour != TuneEffectType::Progress)
        return;
    _progress.SetGoalTime(_playTime);
    _progress.OnAnyChanged.Add(this, [this] {
        if (!_isComplete)
            _onActiveChanged();
    });
}

bool TuneEffect::isActive() const
{
    // With _onlyActiveWhenCooldown, progress counts only once nobody plays any more; completion
    // and a waiting puzzle count regardless.
    return _isComplete || _awaitsPuzzle ||
           (_progress.any() && (!_onlyActiveWhenCooldown || _sources.empty()));
}

// ---- Music ----

void TuneEffect::StartTuneEffect(Tune tune, int level, TuneEmitter& source)
{
    if (!takesMusic() || level < _requiredTuneLevel)
        return;
    _stopReturnTimer = 0;
    if (_sources.Add(source))
        _onAddedSource(source);
    _progress.Add(firstProgress);
    // Tells only the change from silence to music: with two emitters there is one start, and one
    // stop when the last leaves. The list is checked again because a handler of the added source
    // may have emptied it.
    if (!_sources.empty() && !std::exchange(_isOn, true))
        _onStartTuneEffect(tune, level);
    if (_behaviour == TuneEffectType::Instant && !_completeOnStop)
        SetComplete(true, &source);
}

void TuneEffect::StopTuneEffect(Tune tune, TuneEmitter& source)
{
    bool wasPlaying = _sources.Remove(source);
    if (wasPlaying)
        _onRemovedSource(source);
    if (_sources.empty() && std::exchange(_isOn, false)) {
        _onStopTuneEffect(tune);
        // The last emitter's leaving can by itself make the effect active, when only the cooldown
        // counts.
        if (!_isComplete)
            _onActiveChanged();
    }
    // Targets also pass on the stop of a tune that was never taken.
    if (_behaviour == TuneEffectType::Instant && _completeOnStop && wasPlaying && takesMusic() &&
        !_isComplete && !_awaitsPuzzle)
        SetComplete(true, &source);
    // Set at every stop, but it only runs down in CoolDown, when no emitter is left.
    _stopReturnTimer = _stopPlayingReturnDelay;
}

// ---- Progress ----

void TuneEffect::OnUpdate()
{
    if (_behaviour != TuneEffectType::Progress || _isComplete || _awaitsPuzzle || !isSwitchedOn())
        return;
    TuneEmitter* source = _sources.first();
    if ((!source && _progress.empty()) || GameManager::ShuldBePaused(true))
        return;
    if (source)
        Grow(source);
    else
        CoolDown();
}

// Growth doesn't depend on how many emitters play. The source is held by a Ref because handlers of
// the progress may destroy it before SetComplete gets it.
void TuneEffect::Grow(Ref<TuneEmitter> source)
{
    _progress.Increase(1);
    if (!_isComplete && !_awaitsPuzzle && _completeWhenFull &&
        _progress.full()) // a handler may have changed it
        SetComplete(true, source);
}

void TuneEffect::CoolDown()
{
    // An instant cooldown waits for neither delay nor blockers. Otherwise, with a delay of 0.5 s
    // and a speed of 2, a progress of 4 holds for half a second and is gone about 2 s later.
    if (_instantCooldown)
        _progress.Reset();
    else if (_stopReturnTimer > 0)
        _stopReturnTimer = Math::MoveTowards(_stopReturnTimer, 0, Time::delta());
    else if (!_cooldownBlockers.IsAnySatisfied())
        _progress.Decrease(_cooldownSpeedModifier);
}

// ---- Completion ----

void TuneEffect::SetComplete(bool runCallbacks, ITuneEmitter* source)
{
    // Completing without callbacks passes over the puzzle, as does the setting to skip it.
    // Otherwise this call only marks the wait, and nothing is announced yet.
    _awaitsPuzzle = runCallbacks && hasUnsolvedPuzzle() && !SettingsManager::skipMusicGame;
    if (_awaitsPuzzle)
        return PlayPuzzle(source, this); // whose end comes back here
    _isComplete = true;
    if (!runCallbacks)
        return;
    AnnounceCompleteBy(source);
    if (!isToldByProgress())
        _onActiveChanged();
}

void TuneEffect::ResetProgress(bool clearSources)
{
    // Asked before anything is cleared, as the steps below change the answer. An effect that
    // wasn't active has no change to tell.
    bool isTold = isToldByProgress() || !isActive();
    _stopReturnTimer = 0;
    _awaitsPuzzle = false;
    // Must precede the reset of the progress, whose handler says nothing while the effect is
    // complete.
    ClearComplete();
    _progress.Reset();
    if (!isTold)
        _onActiveChanged();
    // Emitters that are kept go on playing, so a progress starts to grow again at the next update.
    if (clearSources)
        _sources.Drop(_onRemovedSource);
}

void TuneEffect::SetReacting(bool reacting)
{
    TuneEffectBase::SetReacting(reacting);
    // _isOn is left alone, so a later StopTuneEffect still tells that the music has stopped.
    if (!reacting)
        _sources.Drop(_onRemovedSource);
}
