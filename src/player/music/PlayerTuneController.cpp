/*
 * Turns the Play button into songs and drum beats, and reports by message which tune is selected
 * and sounding. Each update refreshes the worn drum, moves off a tune whose instrument is missing,
 * then handles Play before any change of tune. Lure and Sleep are held songs with an emitter each,
 * Scare is a single beat per press. The playing methods work on _selectedTune, so a song has to be
 * stopped before that field changes. _isPlayingTune is only his side of a song: the emitter may
 * sound on after a forced stop.
 */
#include "player/music/PlayerTuneController.h"

#include "core/contracts/Requirements.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/TuneMessages.h"
#include "core/save/PersistentDataManager.h"
#include "core/save/SaveData.h"
#include "engine/object/Describe.h"
#include "figures/BaseCharacterAnimation.h"
#include "input/InputManager.h"
#include "movement/blocking/InteractionBlocking.h"
#include "movement/mover/CharacterMover.h"
#include "player/PlayerInput.h"
#include "progress/inventory/InspirationLevelSettings.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"
#include "tunes/TuneSettings.h"

COMPONENT(PlayerTuneController)
    .order(-9) // right after what else the player does
    .field("lureTuneEmitter", &PlayerTuneController::_lureTuneEmitter)
    .field("sleepTuneEmitter", &PlayerTuneController::_sleepTuneEmitter)
    .field("scareTuneEmitter", &PlayerTuneController::_scareTuneEmitter)
    .needs("anim", &PlayerTuneController::_anim)
    .needs("mover", &PlayerTuneController::_mover)
    .needs("input", &PlayerTuneController::_input)
    .field("actionStoppers", &PlayerTuneController::_actionStoppers)
    .field("interactionBlocker", &PlayerTuneController::_interactionBlocker)
    .field("wornDrum", &PlayerTuneController::_wornDrum);

static constexpr Tune allTunes[] = {Tune::Lure, Tune::Sleep, Tune::Scare};
// GetNextTune and Load turn integers into tunes with this, so it has to match allTunes, and the
// tunes have to be numbered 0 to 2.
static constexpr int numberOfTunes = 3;

void PlayerTuneController::OnCreate()
{
    using Self = PlayerTuneController;
    Messenger::AddPersistentListener<CPlayerSetNextTune, &Self::SetNextTune>(this);
    Messenger::AddPersistentListener<CForceStopTune, &Self::OnForceStop>(this);
    Messenger::AddPersistentListener<CPlayerLoadPosition, &Self::Load>(this);
    Messenger::AddPersistentListener<CLevelSave, &Self::Save>(this);
    if (_interactionBlocker)
        _interactionBlocker->onAllowedChanged.Add(this, &Self::OnAllowedChanged);
}

void PlayerTuneController::OnDestroy()
{
    if (_isPlayingTune) // his instruments' sounds outlive him
        Messenger::Dispatch(NPlayerStopPlaying{.tune = _selectedTune});
}

// ---- What the player does ----

void PlayerTuneController::OnUpdate()
{
    // Comes before the early return, so that the drum is hidden too when he has no instrument at
    // all.
    if (_wornDrum)
        _wornDrum->SetActive(CanPlayTune(Tune::Scare));
    bool hasInstrument = std::any_of(std::begin(allTunes), std::end(allTunes),
                                     [this](Tune tune) { return CanPlayTune(tune); });
    if (!hasInstrument)
        return;
    if (!CanPlayTune(_selectedTune)) // he has found another instrument first
        SetNextTune();
    if (!InputManager::hasInstance() || !InputManager::instance()->input())
        return;
    // Losing control counts as letting go of Play, which ends a song. If the button is still down
    // when control returns, that is a new press.
    bool isEnabled = _input && _input->inputEnabled();
    SetPlayPressed(isEnabled && InputManager::instance()->input()->Harmonica.Play.isPressed());
    if (isEnabled)
        ChooseTune();
}

void PlayerTuneController::SetPlayPressed(bool pressed)
{
    // Only a change gets past here: exchange stores the new state and returns the old one, so
    // holding Play starts one song, not one per frame.
    if (std::exchange(_isPlayingPressed, pressed) == pressed)
        return;
    if (!pressed)
        return StopSong(false);
    // One of the two at most acts: Scare has no song emitter, and TriggerPulse leaves at once for
    // the other tunes.
    StartSong();
    TriggerPulse();
}

void PlayerTuneController::ChooseTune()
{
    const HarmonicaActions& actions = InputManager::instance()->input()->Harmonica;
    const std::pair<const InputAction&, Tune> choices[] = {
        {actions.Drum, Tune::Scare}, {actions.Flute, Tune::Sleep}, {actions.Harmonica, Tune::Lure}};
    // All three are tested, so with several pressed in one frame the last playable one in the list
    // wins, and NextInstrument then steps on from it.
    for (const auto& [action, tune] : choices)
        if (action.WasPressedThisFrame() && CanPlayTune(tune))
            SetSelectedTune(tune);
    if (actions.NextInstrument.WasPressedThisFrame())
        SetNextTune();
}

// ---- Which tune ----

bool PlayerTuneController::CanPlayTune(Tune tune) const
{
    const TuneSettings* settings = TuneSettings::instance();
    const InstrumentData* data = settings ? settings->GetTuneData(tune) : nullptr;
    return data && data->item() && InventorySaveDataManager::HasItem(data->item());
}

Tune PlayerTuneController::GetNextTune(Tune old) const
{
    // Starts one past the old tune and wraps: from 2 it tries 0, then 1. The old one itself isn't
    // tested, so what comes back may be unplayable.
    for (int i = 1; i < numberOfTunes; ++i)
        if (Tune next = Tune((int(old) + i) % numberOfTunes); CanPlayTune(next))
            return next;
    return old;
}

void PlayerTuneController::SetSelectedTune(Tune tune)
{
    if (tune == _selectedTune)
        return;
    // StopSong finds its emitter through _selectedTune, so it runs before the change and StartSong
    // after it. A change to Scare ends the song without a beat.
    bool playsOn = IsEmitterPlaying();
    if (playsOn)
        StopSong(false);
    _selectedTune = tune;
    if (playsOn)
        StartSong();
    TellSelection();
}

void PlayerTuneController::SetNextTune()
{
    SetSelectedTune(GetNextTune(_selectedTune));
}

void PlayerTuneController::TellSelection()
{
    if (_selectedTune == Tune::Scare)
        ShowInstrument(InstrumentType::Drum); // also while he doesn't play it
    else if (!_isPlayingTune)
        ShowInstrument(InstrumentType::None);
    Messenger::Dispatch(NPlayerChangedSelectedTune{.tune = _selectedTune});
}

// ---- Playing ----

TuneEmitter* PlayerTuneController::songEmitter() const
{
    return _selectedTune == Tune::Lure    ? _lureTuneEmitter
           : _selectedTune == Tune::Sleep ? _sleepTuneEmitter
                                          : nullptr;
}

const InstrumentData* PlayerTuneController::instrument() const
{
    return TuneSettings::instance()->GetTuneData(_selectedTune);
}

bool PlayerTuneController::IsEmitterPlaying() const
{
    const TuneEmitter* emitter = songEmitter();
    return emitter && emitter->isPlayingTune();
}

bool PlayerTuneController::MayPlay() const
{
    return CanPlayTune(_selectedTune) && IsAllSatisfied(_actionStoppers) &&
           (!_interactionBlocker || _interactionBlocker->IsAllowed(PlayerInteraction::PlayInstrument));
}

void PlayerTuneController::StartSong()
{
    Ref<TuneEmitter> emitter = songEmitter();
    if (!emitter || !MayPlay())
        return;
    emitter->StartSong(InspirationLevelSettings::CurrentLevel());
    if (!emitter || !emitter->isPlayingTune()) // who heard it began a scene in which he may not play
        return;
    if (instrument()->disableMovement() && _mover) {
        _tunePositionOverrider.forward = _mover->forward();
        _mover->SetMovementBlocker(&_tunePositionOverrider);
    }
    ShowInstrument(instrument()->instrument());
    // Set before the message goes out, so that listeners who ask isPlayingTune() already get true.
    _isPlayingTune = true;
    Messenger::Dispatch(NPlayerStartPlaying{.tune = _selectedTune});
}

void PlayerTuneController::TriggerPulse()
{
    if (_selectedTune != Tune::Scare || !_scareTuneEmitter || !MayPlay())
        return;
    _scareTuneEmitter->EmitPulse(InspirationLevelSettings::CurrentLevel());
    if (const AnimationParameter& trigger = _scareTuneEmitter->impactAnimationTrigger();
        !trigger.empty() && _anim)
        _anim->SetTrigger(trigger);
    // A beat leaves _isPlayingTune alone, and no stop message follows it.
    Messenger::Dispatch(NPlayerPlayPulse{.tune = _selectedTune});
}

// After a forced stop the emitter may still sound. Letting go of Play then gets past the test
// below, stops it and sends a second stop message, the only one of the two that can report a loud
// ending.
void PlayerTuneController::StopSong(bool forceStop)
{
    TuneEmitter* emitter = songEmitter();
    if (!emitter || (!forceStop && !emitter->isPlayingTune()))
        return;
    bool loudEnding = !forceStop && emitter->HasLoudEndingReactors();
    if (!forceStop)
        emitter->StopSong();
    if (_mover)
        _mover->RemoveMovementBlocker(&_tunePositionOverrider);
    ShowInstrument(InstrumentType::None);
    _isPlayingTune = false;
    Messenger::Dispatch(NPlayerStopPlaying{.tune = _selectedTune, .loudEnding = loudEnding});
}

void PlayerTuneController::ShowInstrument(InstrumentType instrument)
{
    if (_anim)
        _anim->SetInstrument(instrument);
}

void PlayerTuneController::OnForceStop(CForceStopTune& command)
{
    if (command.tune != _selectedTune)
        StopSong(false); // nothing else would end it
    _selectedTune = command.tune;
    StopSong(true);
}

void PlayerTuneController::OnAllowedChanged()
{
    // Needs no null test, as the listener is added only when there is a blocker. Getting
    // permission back starts nothing: Play has to be pressed again.
    if (!_interactionBlocker->IsAllowed(PlayerInteraction::PlayInstrument))
        StopSong(false);
}

// ---- Saving ----

void PlayerTuneController::Save()
{
    JSONSaveData(PersistentDataManager::playerData()).SetInt("Selected tune", int(_selectedTune));
}

void PlayerTuneController::Load()
{
    StopSong(false); // while its tune is still the selected one
    int saved = ImmutableJSONSaveData(PersistentDataManager::playerData()).GetInt("Selected tune");
    // Anything outside 0 to 2 becomes Lure. Assigned directly, since SetSelectedTune would send no
    // message if the loaded tune were already selected. A tune without its instrument is left for
    // the next update to replace.
    _selectedTune = saved >= 0 && saved < numberOfTunes ? Tune(saved) : Tune::Lure;
    TellSelection();
}
