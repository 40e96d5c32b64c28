#pragma once

#include "audio/SoundHandler.h"
#include "engine/World.h"
#include "engine/audio/Audio.h"

/// How many instances of a sound play.
inline int Playing(const SoundKey& key)
{
    int count = 0;
    if (const SoundEvent* event = Audio::Find(SoundHandler::GetAudioPathFromName(key)))
        for (Sound sound : Audio::InstancesOf(*event))
            count += sound.state() == Sound::State::Starting || sound.state() == Sound::State::Playing;
    return count;
}

/// A test with the game's own sounds.
class SoundWorld : public World {
protected:
    SoundWorld() { Files::SetContent(CONTENT_DIR); }
};
