/*
 * Routes tunes and drum impacts to the matching effect and tells listeners and the player how they
 * were received. A call passes the conditions first, then the checks for a reacting effect and a
 * sufficient level, and only then reaches the effect. Both paths leave the tune in _currentTune,
 * from which the update drives the wheel's progress until the effect is complete or back at 0.
 * What the wheel asks for is worked out separately in each refresh, from the first active effect.
 * Completion is heard through one listener at a time, which a start attaches and a stop, a
 * completion or the wheel's forgetting removes.
 */
#include "tunes/TuneTarget.h"

#include "core/contracts/Requirements.h"
#include "core/messages/TuneMessages.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/CameraPans.h"
#include "levels/culling/CullingSystem.h"
#include "levels/screens/UIController.h"
#include "progress/inventory/InspirationLevelSettings.h"
#include "text/settings/SettingsManager.h"
#include "tunes/ImpactTuneEffect.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"
#include "tunes/TuneReactorIndicatorWheel.h"

COMPONENT(TuneTarget)
    .field("lureReactor", &TuneTarget::_lureReactor)
    .field("sleepReactor", &TuneTarget::_sleepReactor)
    .field("scareReactor", &TuneTarget::_scareReactor)
    .field("keepOutsideTuneRange", &TuneTarget::_keepOutsideTuneRange)
    .field("ignoreHeightDifference", &TuneTarget::_ignoreHeightDifference)
    .field("ignoreWrongInstrument", &TuneTarget::_ignoreWrongInstrument)
    .field("indicatorWheel", &TuneTarget::_indicatorWheel)
    .field("requirements", &TuneTarget::_requirements)
    .field("positionalRequirements", &TuneTarget::_positionalRequirements);

// ---- Its effects ----

ITuneEffect* TuneTarget::HeldEffectOf(Tune tune) const
{
    // Null for Scare on purpose: callers use this to tell tunes that are held from the drum, which
    // is only struck.
    return tune == Tune::Lure ? _lureReactor : tune == Tune::Sleep ? _sleepReactor : nullptr;
}

IBaseTuneEffect* TuneTarget::EffectOf(Tune tune) const
{
    if (tune == Tune::Scare)
        return _scareReactor.get();
    return HeldEffectOf(tune);
}

bool TuneTarget::IsTriggeringLoudEnding(Tune tune) const
{
    ITuneEffect* effect = HeldEffectOf(tune);
    return effect && effect->triggerLoudEnding();
}

template <class Check>
std::optional<Tune> TuneTarget::FirstActive(Check check) const
{
    for (Tune tune : {Tune::Lure, Tune::Sleep, Tune::Scare}) {
        IBaseTuneEffect* effect = EffectOf(tune);
        // The order of the tunes decides: if Lure no longer reacts while Sleep and Scare both do,
        // Sleep is returned.
        if (effect && effect->countAsActive() && check(*effect) && effect->reacting())
            return tune;
    }
    return {};
}

IBaseTuneEffect* TuneTarget::GetActiveEffect() const
{
    std::optional<Tune> tune = FirstActive([](const IBaseTuneEffect&) { return true; });
    return tune ? EffectOf(*tune) : nullptr;
}

Tune TuneTarget::GetActiveTune() const
{
    return FirstActive([](const IBaseTuneEffect&) { return true; }).value_or(Tune::Lure);
}

InstrumentType TuneTarget::GetActiveInstrument() const
{
    // The extra check can lead to another effect than GetActiveEffect: if Lure is active but hides
    // its instrument and Sleep shows its own, this gives the flute while GetActiveTune still says
    // Lure.
    std::optional<Tune> tune =
        FirstActive([](const IBaseTuneEffect& effect) { return effect.showInstrument(); });
    if (!tune)
        return InstrumentType::None;
    return *tune == Tune::Lure    ? InstrumentType::Harmonica
           : *tune == Tune::Sleep ? InstrumentType::Flute
                                  : InstrumentType::Drum;
}

// ---- Conditions ----

bool TuneTarget::Accepts(Vector3 sourcePosition) const
{
    // Empty lists accept everything, and an empty positional entry counts as satisfied.
    return IsAllSatisfied(_requirements) &&
           std::all_of(_positionalRequirements.begin(), _positionalRequirements.end(),
                       [&](const auto& each) { return !each || each->IsSatisfied(sourcePosition); });
}

bool TuneTarget::WaitsFor(Tune tune) const
{
    // Asks the tune's own effect, even if another comes first in FirstActive. Positional
    // requirements are left out, since there is no source position to test.
    const IBaseTuneEffect* effect = EffectOf(tune);
    return effect && effect->reacting() && effect->countAsActive() &&
           effect->overrideIndicator() != TuneIndicatorState::WrongTune && IsAllSatisfied(_requirements);
}

void TuneTarget::RemoveRequirement(const IInteractionRequirement& requirement)
{
    // Removes every entry for this requirement, as AddRequirement doesn't keep duplicates out.
    std::erase_if(_requirements, [&](const auto& each) { return each == &requirement; });
}

// ---- Held tunes ----

void TuneTarget::StartTuneEffect(Tune tune, int level, TuneEmitter& source)
{
    // The repeat check stands first because it also records the call, so even a start that the
    // conditions refuse is remembered for this frame.
    if (IsRepeated(tune, level, source) || !Accepts(source.transform().position()))
        return;
    // Sent before the effect is judged, so listeners also hear of wrong tunes and of levels that
    // are too low.
    _onStartTuneEffect(tune, level);
    _currentTune = tune;
    // Held as a Ref because handlers and the effect's own start run below and may destroy it; it
    // is tested again before its last use.
    Ref<IBaseTuneEffect> effect = EffectOf(tune);
    if (effect)
        ListenToCompletion(*effect);
    if (!effect || !effect->reacting())
        return TellWrongTune(tune, source.isWelcome());
    // An equal level is enough: with 3 required, 2 ends here and 3 goes on.
    if (level < effect->requiredLevel())
        return TellMissingInspiration(tune);
    if (HeldEffectOf(tune)) {
        OnEnjoyingMusicStart(tune);
        // Looked up again, since a handler of the event above may have destroyed the effect.
        if (ITuneEffect* held = HeldEffectOf(tune))
            held->StartTuneEffect(tune, level, source);
    }
    // Asked only after the start, because starting can itself change what the effect wants. The
    // same tune may thus be told as enjoyed and then as wrong.
    if (effect && effect->overrideIndicator() == TuneIndicatorState::WrongTune) {
        _dialogueCheck.Start(this, StopForDialogue(tune, &source));
        TellWrongTune(tune, source.isWelcome());
    }
}

/// What the tune does here may lead to a critical dialogue, and nobody plays on through that.
Routine TuneTarget::StopForDialogue(Tune tune, Ref<TuneEmitter> source)
{
    // Only a critical dialogue that is open after this second counts; one that opens later doesn't
    // stop the tune here.
    co_await Seconds{1};
    if (!UIController::isInCriticalDialogue())
        co_return;
    // The emitter may be gone after the wait. The message below goes out either way.
    if (source)
        StopTuneEffect(tune, *source);
    Messenger::Dispatch(CForceStopTune{.tune = tune});
}

/// When an emitter begins, it tells those twice that come into its reach at that moment. The second time an instant
/// effect would be complete already, and its tune the wrong one.
bool TuneTarget::IsRepeated(Tune tune, int level, TuneEmitter& source)
{
    // If one emitter starts Lure at level 2 twice in frame 120, the second call is a repeat; in
    // frame 121, or with another level, it is a new start.
    bool isSame = _lastStart.frame == Time::frame() && _lastStart.source == &source &&
                  _lastStart.tune == tune && _lastStart.level == level;
    _lastStart = {Time::frame(), &source, tune, level};
    return isSame;
}

void TuneTarget::StopTuneEffect(Tune tune, TuneEmitter& source)
{
    // Forgets the last start, so that stopping and starting again within one frame isn't taken for
    // a repeat. The conditions aren't asked for a stop, so listeners can hear one whose start was
    // refused.
    _lastStart = {};
    _onStopTuneEffect(tune);
    OnMusicEnd();
    // Detached before the effect is stopped, so a completion raised by the stop itself isn't
    // passed on.
    StopListening();
    if (ITuneEffect* effect = HeldEffectOf(tune))
        effect->StopTuneEffect(tune, source);
    // The wheel follows a progress until it has cooled down.
    ITuneEffect* current = _currentTune ? HeldEffectOf(*_currentTune) : nullptr;
    // A Progress effect left at 0.6 stays current until ShowProgress finds it at 0 or complete;
    // anything else, the drum included, is forgotten now.
    if (!current || current->effectType() != TuneEffectType::Progress)
        _currentTune = {};
}

// ---- The drum ----

void TuneTarget::TriggerTuneImpact(Tune tune, int level, TuneImpactEmitter& source)
{
    if (!Accepts(source.transform().position()))
        return;
    // Impacts have no repeat check, and they don't attach the completion listener; StartTuneEffect
    // does that.
    _onTriggerTuneImpact(tune, level, source);
    _currentTune = tune;
    Ref<IBaseTuneEffect> effect = EffectOf(tune);
    if (!effect || !effect->reacting())
        return TellWrongTune(tune, source.isWelcome());
    if (level < effect->requiredLevel()) {
        TellMissingInspiration(tune);
    } else if (tune == Tune::Scare) {
        OnEnjoyingMusicStart(tune);
        if (_scareReactor)
            _scareReactor->TriggerTuneImpact(tune, level, source);
    }
    if (effect && effect->overrideIndicator() == TuneIndicatorState::WrongTune)
        TellWrongTune(tune, source.isWelcome());
}

// ---- What the player is told ----

void TuneTarget::TellMissingInspiration(Tune tune)
{
    OnEnjoyingMusicMissingInspirationStart(tune);
    if (_indicatorWheel)
        _indicatorWheel->LowLevelAnim();
}

/// The player hears of it unless somebody else beside him has waited for just this music.
void TuneTarget::TellWrongTune(Tune tune, bool isWelcome)
{
    // Where nothing waits for music, no tune is wrong. Without this return the message could name
    // Lure as the correct one, to which GetActiveTune falls back.
    if (!GetActiveEffect())
        return;
    OnNotEnjoyingMusicStart(tune);
    if (!_ignoreWrongInstrument && !isWelcome)
        Messenger::Dispatch(NPlayingWrongTune{.wrongTune = tune, .correctTune = GetActiveTune()});
}

// ---- Completion ----

void TuneTarget::ListenToCompletion(IBaseTuneEffect& effect)
{
    // Keeps the handler from being added twice. While one effect is listened to, a start with
    // another tune doesn't replace it.
    if (_listenedTo)
        return;
    _listenedTo = &effect;
    effect.OnComplete().Add(this, &TuneTarget::OnEffectComplete);
}

void TuneTarget::StopListening()
{
    if (_listenedTo)
        _listenedTo->OnComplete().Remove(this, &TuneTarget::OnEffectComplete);
    _listenedTo = nullptr;
}

void TuneTarget::OnEffectComplete()
{
    // Detach first: a handler of the event below may start a tune, and its effect can then be
    // listened to.
    StopListening();
    OnCurrentEffectComplete();
}

void TuneTarget::ForgetCurrentEffect()
{
    StopListening();
    _currentTune = {};
}

// ---- The wheel ----

void TuneTarget::OnEnable()
{
    _isWheelShown = true; // whatever it shows: the next refresh decides
}

void TuneTarget::OnUpdate()
{
    // While resting, the wheel keeps its last state, and a finished effect isn't forgotten until
    // updates resume.
    if (!_indicatorWheel || !IsVisible || CullingSystem::isPaused())
        return;
    RefreshWheel();
    ShowProgress();
}

void TuneTarget::RefreshWheel()
{
    IBaseTuneEffect* active = nullptr;
    // While the camera tells something, nobody can play.
    if (!CameraPans::hasActive() && _indicatorWheel->IsVisibleInFrustum() && IsAllSatisfied(_requirements))
        active = GetActiveEffect();
    if (active) {
        _indicatorWheel->SetVisible(true, true);
        _indicatorWheel->SetInstrumentIcon(GetActiveInstrument());
        _indicatorWheel->SetRequiredLevel(active->requiredLevel());
        _indicatorWheel->UpdateLevelBg(InspirationLevelSettings::CurrentLevel());
        // Only an effect that also derives from WithMusicPuzzle can have a game; for others the
        // cast gives null and the mark is hidden.
        auto* withPuzzle = dynamic_cast<WithMusicPuzzle*>(active);
        _indicatorWheel->ShowMinigameBg(withPuzzle && withPuzzle->showMinigameIndicator() &&
                                        !SettingsManager::skipMusicGame);
    } else if (_isWheelShown) {
        _indicatorWheel->SetVisible(false, true); // once: asked again, it would go at once
    }
    _isWheelShown = active;
}

void TuneTarget::ShowProgress()
{
    IBaseTuneEffect* current = _currentTune ? EffectOf(*_currentTune) : nullptr;
    if (!current)
        return _indicatorWheel->SetProgress(0);
    float progress = current->GetProgress();
    _indicatorWheel->SetProgress(progress);
    // Null for held tunes and for a Scare effect of another type, which hides the beat and skips
    // the scaling.
    auto* rhythm = *_currentTune == Tune::Scare ? dynamic_cast<ImpactTuneEffect*>(current) : nullptr;
    _indicatorWheel->ShowBeat(rhythm);
    if (rhythm)
        _indicatorWheel->SetBeatIndicatorScale(rhythm->beatScale());
    if (current->isComplete() || progress == 0)
        ForgetCurrentEffect();
}
