#pragma once

#include "audio/AllSounds.h"
#include "core/save/Guid.h"

#include <vector>

/// A note of a song.
struct MusicPart {
    int beatNumber = 0;   // when its dot appears, counted from 0; it is hit one bar later
    int dotNumber = 1;    // the button that hits it, 1 to 3
    SoundName sound;      // played when it is hit; a long note's as long as it is held
    float noteLength = 0; // of a long note: the beats after which it must have been let go
};

/// The notes that must be hit in one go, in the order of their beats.
struct MusicPartList {
    std::vector<MusicPart> musicParts;
};

/// A song for the rhythm game. The save knows whether the player has won it.
class MinigameBeatsAndDots : public GuidAsset {
public:
    float bpm() const { return _beatsPerMin; }
    /// The ring turns once in a bar.
    float beatsPerBar() const { return float(_beatsPerBar); }
    const std::vector<MusicPartList>& musicPartList() const { return _musicPartList; }
    /// How far round the ring a dot can be hit, in degrees.
    int hitBuffer() const { return _hitBuffer; }
    /// Seconds of music before its first beat.
    float firstBeatOffset() const { return float(_firstBeatOffset); }
    std::string sndBackgroundLoop() const;
    const SoundName& sndFail() const { return _sndFail; }
    const SoundName& sndComplete() const { return _sndComplete; }
    const SoundName& sndPop() const { return _sndPop; }

    bool isPuzzleComplete() const;
    void SetPuzzleComplete(bool complete);
    /// For designers to call.
    void OnPuzzleComplete() { SetPuzzleComplete(true); }

    void OnLoaded() override;

private:
    friend struct Description<MinigameBeatsAndDots>;

    void Check(FieldReader& reader) const;

    float _beatsPerMin = 60;
    int _beatsPerBar = 4;
    std::vector<MusicPartList> _musicPartList;
    int _hitBuffer = 40;
    int _firstBeatOffset = 0;
    SoundName _sndBackgroundLoop;
    // Only carried: the game plays those of `MusicMinigameSettings`.
    SoundName _sndFail;
    SoundName _sndComplete;
    SoundName _sndPop;
};
