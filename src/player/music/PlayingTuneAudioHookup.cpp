/*
 * Turns the messages about playing into sounds and keeps the audio system's skill level in step
 * with the hero's inspiration. A song is a start and a later stop on the same emitter, while a
 * drum beat is a one-off instance that nobody stops. The level is set when the start chunk has
 * loaded and again when an inspiration item changes. The last level is kept, to tell a rise from a
 * mere update.
 */
#include "player/music/PlayingTuneAudioHookup.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"
#include "progress/inventory/InspirationLevelSettings.h"
#include "progress/inventory/ItemId.h"

RECORD(PlayingTuneAudioHookup::InstrumentEmiters)
    .field("playingEmitter", &PlayingTuneAudioHookup::InstrumentEmiters::playingEmitter)
    .field("loudEndingEmitter", &PlayingTuneAudioHookup::InstrumentEmiters::loudEndingEmitter);

COMPONENT(PlayingTuneAudioHookup)
    .field("harmonicaEmitters", &PlayingTuneAudioHookup::_harmonicaEmitters)
    .field("fluteEmitters", &PlayingTuneAudioHookup::_fluteEmitters)
    .field("drumEmitters", &PlayingTuneAudioHookup::_drumEmitters)
    .field("levelUpSound", &PlayingTuneAudioHookup::_levelUpSound);

void PlayingTuneAudioHookup::OnStart()
{
    using Self = PlayingTuneAudioHookup;
    Messenger::AddPersistentListener<NPlayerStartPlaying, &Self::OnStartPlaying>(this);
    Messenger::AddPersistentListener<NPlayerPlayPulse, &Self::OnPlayPulse>(this);
    Messenger::AddPersistentListener<NPlayerStopPlaying, &Self::OnStopPlaying>(this);
    Messenger::AddPersistentListener<NInventoryItemUpdate, &Self::OnItemUpdate>(this);
    Messenger::AddPersistentListener<NStartChunkLoaded, &Self::OnStartChunkLoaded>(this);
}

const PlayingTuneAudioHookup::InstrumentEmiters&
PlayingTuneAudioHookup::GetInstrumentEmitters(Tune tune) const
{
    // Static, because a reference to it is returned.
    static const InstrumentEmiters none;
    return tune == Tune::Lure    ? _harmonicaEmitters
           : tune == Tune::Sleep ? _fluteEmitters
           : tune == Tune::Scare ? _drumEmitters
                                 : none;
}

void PlayingTuneAudioHookup::OnStartPlaying(NPlayerStartPlaying& message)
{
    AudioUtils::StartSound(GetInstrumentEmitters(message.tune).playingEmitter);
}

void PlayingTuneAudioHookup::OnPlayPulse(NPlayerPlayPulse& message)
{
    AudioUtils::PlaySoundInstance(GetInstrumentEmitters(message.tune).playingEmitter);
}

void PlayingTuneAudioHookup::OnStopPlaying(NPlayerStopPlaying& message)
{
    const InstrumentEmiters& instrument = GetInstrumentEmitters(message.tune);
    // Can be reached twice for one song: after a forced stop, and again when Play is let go.
    AudioUtils::StopSound(instrument.playingEmitter);
    if (message.loudEnding)
        AudioUtils::PlaySoundInstance(instrument.loudEndingEmitter);
}

// ---- The level ----

void PlayingTuneAudioHookup::OnItemUpdate(NInventoryItemUpdate& message)
{
    // While the level manager isn't ready, an item still changes the level, but silently.
    if (message.itemId && message.itemId->isItemInspiration())
        UpdateInstrumentLevels(LevelManager::isReady());
}

void PlayingTuneAudioHookup::OnStartChunkLoaded()
{
    UpdateInstrumentLevels(false);
}

void PlayingTuneAudioHookup::UpdateInstrumentLevels(bool triggerLevelUpSound)
{
    int level = InspirationLevelSettings::CurrentLevel();
    AudioUtils::SetGlobalParameter("InstrumentSkillLevel", level);
    // Going from 2 to 3 plays the sound; an update that leaves it at 3 doesn't. The parameter has
    // been set by now, so the new level is known before the sound starts.
    if (triggerLevelUpSound && _currentLevel < level)
        AudioUtils::PlaySoundInstance(_levelUpSound);
    // Stored even when the change was silent or downward, so the next rise is measured from here.
    _currentLevel = level;
}
