/*
 * Turns drum pulses into progress according to their timing, and lets that progress drain between
 * them. A pulse is valued by the time since the last beat, which OnUpdate keeps running while
 * there is progress. After a pulse a short delay holds the loss back; then CoolDown takes progress
 * away until the next one. A full progress can complete the effect, after which updates stand
 * still until a reset.
 */
#include "tunes/ImpactTuneEffect.h"

#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "tunes/TuneImpactEmitter.h"
#include "tunes/TuneSettings.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"

COMPONENT(ImpactTuneEffect)
    .base<TuneEffectBase>()
    .with(ImpactTuneEffect::describeIndicator)
    .with(ImpactTuneEffect::describePuzzle)
    .field("bpm", &ImpactTuneEffect::_bpm)
    .field("impactValue", &ImpactTuneEffect::_impactValue)
    .field("playTime", &ImpactTuneEffect::_playTime)
    .field("instantCooldown", &ImpactTuneEffect::_instantCooldown)
    .field("cooldownSpeedModifier", &ImpactTuneEffect::_cooldownSpeedModifier)
    .field("cooldownBlockers", &ImpactTuneEffect::_cooldownBlockers)
    .field("stopPlayingReturnDelay", &ImpactTuneEffect::_stopPlayingReturnDelay)
    .field("completeWhenFull", &ImpactTuneEffect::_completeWhenFull);

void ImpactTuneEffect::OnCreate()
{
    _progress.SetGoalTime(_playTime);
    // A completed effect stays active whatever its progress does, so changes of the progress are
    // not passed on then.
    _progress.OnAnyChanged.Add(this, [this] {
        if (!isComplete())
            _onActiveChanged();
    });
}

// ---- The beat ----

float ImpactTuneEffect::GetBeatScale(float time, float bpm)
{
    return 1 - Math::Clamp01(time * bpm / 60);
}

float ImpactTuneEffect::GetMetronomePosition(float time, float bpm)
{
    return std::sin(time * bpm * Math::pi / 60);
}

float ImpactTuneEffect::CalculateImpactValue(float time, float bpm, float impactValue)
{
    // Time is counted in half beats and wraps after two. At 120 bpm, 0.5 s gives 2, wrapped to 0,
    // and closeness 1; 0.25 s gives 1 and closeness 0; 0.125 s gives 0.5 and closeness 0.5.
    float halfBeats = Math::Repeat(time * bpm / 30, 2);
    float closeness = std::abs(halfBeats - 1); // 1 on a beat, 0 half-way between two
    return TuneSettings::instance()->GetImpactValue(closeness) * impactValue;
}

void ImpactTuneEffect::TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source)
{
    if (!takesMusic() || level < _requiredTuneLevel)
        return;
    _onTriggerTuneImpact(tune, level, source);
    // Has to come before the value is calculated: at time 0 the closeness is 1, so an opening
    // pulse counts as exactly on the beat.
    if (_progress.empty())
        _beatTimer = 0;
    _stopReturnTimer = _stopPlayingReturnDelay;
    _progress.Add(CalculateImpactValue(_beatTimer, _bpm, _impactValue));
    if (!isComplete() && _completeWhenFull && _progress.full()) // a handler may have changed it
        SetComplete(true, &source);
}

// ---- Between the pulses ----

void ImpactTuneEffect::OnUpdate()
{
    if (_progress.empty() || isComplete() || !isSwitchedOn() || GameManager::ShuldBePaused(true))
        return;
    _beatTimer += Time::delta();
    CoolDown();
    if (_beatTimer > 60 / _bpm)
        _beatTimer = 0;
}

void ImpactTuneEffect::CoolDown()
{
    // The delay comes before everything else, so even an instant cooldown waits for it. The frame
    // that uses up the last of it takes no progress yet.
    if (_stopReturnTimer > 0)
        _stopReturnTimer = Math::MoveTowards(_stopReturnTimer, 0, Time::delta());
    else if (_cooldownBlockers.IsAnySatisfied())
        return;
    else if (_instantCooldown)
        _progress.Reset();
    else
        _progress.Decrease(_cooldownSpeedModifier);
}

// ---- Completion ----

void ImpactTuneEffect::SetComplete(bool runCallbacks, ITuneEmitter* source)
{
    _isComplete = true;
    if (!runCallbacks)
        return;
    AnnounceCompleteBy(source);
    PlayPuzzle(nullptr, nullptr); // it follows, and decides nothing
}

void ImpactTuneEffect::ResetProgress()
{
    bool wasOnlyComplete = isComplete() && _progress.empty(); // of which the progress can't tell
    _stopReturnTimer = 0;
    // Cleared before the progress is reset, because the handler from OnCreate keeps silent while
    // the effect is complete.
    ClearComplete();
    _progress.Reset();
    if (wasOnlyComplete)
        _onActiveChanged();
}
