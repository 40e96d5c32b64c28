/*
 * Lets an object answer one tune on its own. StartTuneEffect and StopTuneEffect keep the list of
 * emitters that play to it, and OnUpdate reads that list each frame to grow the progress or let it
 * cool down. Instant effects skip the progress and complete straight from the start or the stop.
 * All completions pass through SetComplete, and ResetProgress begins anew; TuneReactorTimedReset
 * does so a set time after a completion.
 */
#include "tunes/TuneReactor.h"

#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "ui/widgets/ProgressWheel.h"

COMPONENT(TuneReactor)
    .base<TuneEffectBase>()
    .field("tune", &TuneReactor::_tune)
    .field("behaviour", &TuneReactor::_behaviour)
    .field("completeOnStop", &TuneReactor::_completeOnStop)
    .field("playTime", &TuneReactor::_playTime)
    .field("instantCooldown", &TuneReactor::_instantCooldown)
    .field("cooldownSpeedModifier", &TuneReactor::_cooldownSpeedModifier)
    .field("completeWhenFull", &TuneReactor::_completeWhenFull)
    .field("keepOutsideTuneRange", &TuneReactor::_keepOutsideTuneRange)
    .field("progressWheel", &TuneReactor::_progressWheel)
    .field("triggerLoudEnding", &TuneReactor::_triggerLoudEnding);

COMPONENT(TuneReactorTimedReset)
    .needs("tuneReactor", &TuneReactorTimedReset::_tuneReactor)
    .field("resetTime", &TuneReactorTimedReset::_resetTime);

void TuneReactor::OnCreate()
{
    if (_progressWheel)
        _progressWheel->SetActive(false);
    if (_behaviour == TuneEffectType::Progress)
        _goalTime = _playTime;
}

// ---- Music ----

void TuneReactor::StartTuneEffect(Tune tune, int level, TuneEmitter& source)
{
    if (!takesMusic() || tune != _tune)
        return;
    if (_sources.Add(source))
        OnAddedSource(source);
    // Only the first emitter is told as a start; others that join while _isOn is set just add
    // themselves to the sources.
    if (!_sources.empty() && !std::exchange(_isOn, true))
        _onStartTuneEffect(tune, level);
    // An emitter may tell twice that it begins.
    if (_behaviour == TuneEffectType::Instant && !_completeOnStop && !isComplete())
        SetComplete(true, &source);
}

void TuneReactor::StopTuneEffect(Tune tune, TuneEmitter& source)
{
    // Whether it still takes music isn't asked here, so an emitter that was added before a
    // switch-off is removed all the same.
    if (tune != _tune)
        return;
    bool wasPlaying = _sources.Remove(source);
    if (wasPlaying)
        OnRemovedSource(source);
    // Goes by _isOn and not by wasPlaying: when SetReacting has dropped the sources, the stop is
    // still told, once.
    if (_sources.empty() && std::exchange(_isOn, false))
        _onStopTuneEffect(tune);
    // An emitter also tells that it stops when it never played.
    if (_behaviour == TuneEffectType::Instant && _completeOnStop && wasPlaying && takesMusic() &&
        !isComplete())
        SetComplete(true, &source);
}

void TuneReactor::TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source)
{
    if (takesMusic() && tune == _tune)
        _onTriggerTuneImpact(tune, level, source);
}

// ---- Progress ----

void TuneReactor::OnUpdate()
{
    // Only the switch is asked, not whether it reacts. SetReacting(false) drops the sources, so
    // the progress cools down instead of standing still.
    if (_behaviour != TuneEffectType::Progress || isComplete() || !isSwitchedOn())
        return;
    if (Ref<TuneEmitter> source = _sources.first()) {
        // Several emitters fill it no faster than one. With a play time of 5, two seconds of music
        // give a share of 0.4, and at a cooldown modifier of 2 one second of silence takes them
        // back.
        _progress = Math::MoveTowards(_progress, _goalTime, Time::delta());
        // The comparison can be exact because MoveTowards stops on the goal and doesn't pass it.
        // Without _completeWhenFull the progress waits there while the music lasts, and cools down
        // afterwards.
        if (_progress == _goalTime && _completeWhenFull)
            SetComplete(true, source);
    } else if (_progress == 0) {
        return;
    } else {
        _progress =
            _instantCooldown ? 0 : Math::MoveTowards(_progress, 0, Time::delta() * _cooldownSpeedModifier);
    }
    OnProgressChanged(GetProgress());
    ShowProgress();
    // Told in the frame that completes or empties it; the next update then returns early, unless
    // music plays or a reset came in between.
    if (isComplete() || _progress == 0)
        OnProgressStopped();
}

void TuneReactor::ShowProgress()
{
    if (!_progressWheel)
        return;
    float share = GetProgress();
    _progressWheel->SetFill(share, 0);
    // An empty or full wheel is hidden, so it shows only while something is under way.
    _progressWheel->SetActive(share > 0 && share < 1);
}

// ---- Completion ----

void TuneReactor::SetComplete(bool runCallbacks, ITuneEmitter* source)
{
    // Set before the callbacks, so that listeners already find it complete and no longer reacting.
    _isComplete = true;
    if (runCallbacks)
        AnnounceCompleteBy(source);
}

void TuneReactor::ResetProgress(bool clearSources)
{
    // OnCompleteChanged is told even if it wasn't complete. The sources stay unless clearSources
    // is set, so a tune that is still held fills the progress again from zero.
    _progress = 0;
    ClearComplete();
    ShowProgress();
    if (clearSources)
        _sources.Drop(OnRemovedSource);
}

void TuneReactor::SetReacting(bool reacting)
{
    TuneEffectBase::SetReacting(reacting);
    if (!reacting)
        _sources.Drop(OnRemovedSource);
}

// ---- TuneReactorTimedReset ----

void TuneReactorTimedReset::OnCreate()
{
    _tuneReactor->OnComplete().Add(this, [this] { Start(ResetLater()); });
}

Routine TuneReactorTimedReset::ResetLater()
{
    co_await Seconds{_resetTime};
    // The reactor can be gone after the wait. Its sources are kept.
    if (_tuneReactor)
        _tuneReactor->ResetProgress(false);
}
