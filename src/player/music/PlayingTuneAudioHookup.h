/*
 * Declares a listener that picks a pair of emitters by tune, so that the handlers for starting,
 * beating and stopping needn't tell the instruments apart.
 */
#pragma once

#include "engine/object/Component.h"
#include "tunes/Tune.h"

class SoundEventEmitter;
struct NInventoryItemUpdate;
struct NPlayerPlayPulse;
struct NPlayerStartPlaying;
struct NPlayerStopPlaying;

/// Lets the hero's instruments be heard, better and better as his inspiration grows.
class PlayingTuneAudioHookup : public Component {
public:
    struct InstrumentEmiters {
        Ref<SoundEventEmitter> playingEmitter; // a beat, for the drum
        Ref<SoundEventEmitter> loudEndingEmitter;
    };

    void OnStart() override;

private:
    friend struct Description<PlayingTuneAudioHookup>;

    void OnStartPlaying(NPlayerStartPlaying& message);
    void OnPlayPulse(NPlayerPlayPulse& message);
    void OnStopPlaying(NPlayerStopPlaying& message);
    void OnItemUpdate(NInventoryItemUpdate& message);
    void OnStartChunkLoaded();

    const InstrumentEmiters& GetInstrumentEmitters(Tune tune) const;
    void UpdateInstrumentLevels(bool triggerLevelUpSound);

    InstrumentEmiters _harmonicaEmitters;
    InstrumentEmiters _fluteEmitters;
    InstrumentEmiters _drumEmitters;
    Ref<SoundEventEmitter> _levelUpSound;
    // The level last sent to the audio system. It stays 0 until the first update, so a first
    // update that may sound is measured from 0.
    int _currentLevel = 0;
};
