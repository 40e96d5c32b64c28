#pragma once

#include "audio/AllSounds.h"
#include "engine/assets/Asset.h"

/// What all songs of the rhythm game have in common.
class MusicMinigameSettings : public Asset {
public:
    const SoundName& sndFail() const { return _sndFail; }
    const SoundName& sndComplete() const { return _sndComplete; }
    const SoundName& sndPop() const { return _sndPop; } // of a long note that was let go in time

private:
    friend struct Description<MusicMinigameSettings>;

    SoundName _sndFail;
    SoundName _sndComplete;
    SoundName _sndPop;
};
