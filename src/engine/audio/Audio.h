#pragma once

#include "engine/audio/Sound.h"
#include "engine/run/Files.h"

#include <string_view>
#include <vector>

struct SoundParameter;

// To play something: `Sound::PlayOnce("event:/Bell")`, or a `Sound` to keep hold of it.

/// Everything that can be heard, told in the files content/**/NAME.sounds.json. A path that stands in none of
/// them is silent. Volumes belong to "bus:/", which carries all sounds, and to channels such as "vca:/Music".
class Audio {
public:
    /// Plays on the computer's sound device from now on, and the clock follows that. Without one, time and
    /// sounds go on silently with the frames' real time. False when there is none.
    static bool OpenDevice();

    /// None when no event has that path.
    static const SoundEvent* Find(std::string_view path);
    /// All instances of an event, the oldest first.
    static std::vector<Sound> InstancesOf(const SoundEvent& event);
    /// Decodes all that the event may play, so that no later moment has to.
    static void Preload(const SoundEvent& event);
    static void Unload(const SoundEvent& event);

    static float Volume(std::string_view channel);
    static void SetVolume(std::string_view channel, float volume);

    /// Global parameters, by their id. Unknown ones are ignored and read as 0.
    static float Parameter(uint64_t id);
    static const SoundParameter* FindParameter(uint64_t id);
    static void SetParameter(uint64_t id, float value);

    static void SetMono(bool isMono);
    static void StopAll(); // at once
    static void PauseAll(bool paused);

    /// Frames of sound played since the beginning. Stands still within a frame of the game.
    static int64_t clock();
    static int sampleRate();
    /// The loudest sample of the last frame, left and right, 0 to 1.
    static Vector2 peak();

    /// Writes what is heard from now on to a file: 16-bit stereo samples of that rate, and nothing else. Only without a
    /// device, and until it is called with no file.
    static void SaveSound(const Files::Path& file);

    /// The frame's part: moves fades, places and parameters on, and the clock when there is no device.
    static void Step(float realDelta);
};
