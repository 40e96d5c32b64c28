/*
 * Ties the three shared sounds to the names they have in the asset.
 */
#include "tunes/minigame/MusicMinigameSettings.h"

#include "engine/object/Describe.h"

ASSET(MusicMinigameSettings)
    .field("sndFail", &MusicMinigameSettings::_sndFail)
    .field("sndComplete", &MusicMinigameSettings::_sndComplete)
    .field("sndPop", &MusicMinigameSettings::_sndPop);
