#pragma once

#include "audio/AllSounds.h"
#include "engine/json/Json.h"

#include <string>

class SoundEventEmitter;

/// The one piece of music that plays. Changes wait until the present piece has had at least 6 seconds, unless
/// they are forced; of several that wait, the newest wins. Music is named by path or key.
class MusicManager {
public:
    static void PlayMusic(const SoundKey& music, bool force = false);
    static void StopCurrentMusic();
    static void ChangeMusicIfPlaying(const SoundKey& ifCurrentIs, const SoundKey& newMusic,
                                     bool force = false);

    /// A global parameter that belongs to the music: it is saved, and returns to 0 when the music stops.
    static void SetParameter(const std::string& name, int value);
    static void PlayAndSetParameter(const SoundKey& music, const std::string& name, int value);

    /// For players who show the game to an audience: songs that may not be heard there give way.
    static void UseStreamerMode(bool use);

    /// The intro song ends with its cutscene.
    static void DidSkipCutscene();

    /// The path of what plays, or played last; empty when there is nothing.
    static const std::string& CurrentEvent();
    /// Whether a path or key is music; instruments that the hero or the theatre plays are not.
    static bool IsMusicEvent(const SoundKey& sound);
    /// The theatre's instruments begin anew with its music and stop with it. Other emitters are ignored.
    static void RegisterTheatreInstrument(SoundEventEmitter& emitter);

    /// The town celebrates once the island episode is over.
    static bool IsAfterZibberlingsIsland();
    static void SetAfterZibberlingsIsland(bool isAfter);

    static void Save(Json record);
    /// Applied when the level is ready.
    static void Load(const Json& record);
    /// Forgets what belongs to the present game; the music plays on.
    static void Reset();
};
