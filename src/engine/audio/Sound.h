#pragma once

#include "engine/math/Math.h"

#include <cstdint>
#include <string_view>

class SceneObject;
struct SoundEvent;

/// One playing of a sound event. A plain value that can be copied; harmless when it was never made or has
/// been freed.
class Sound {
public:
    enum class State : uint8_t { Stopped, Starting, Playing, Stopping };

    /// Ready to be set up and started. Invalid when there is no such event.
    static Sound Create(std::string_view path);
    /// Plays to its end, or is a loop that nobody can stop but `Audio::StopAll`.
    static void PlayOnce(std::string_view path, Vector3 position = Math::zero);
    static void PlayOnce(std::string_view path, SceneObject& at);

    bool isValid() const;
    State state() const;
    bool isPlaying() const { return state() != State::Stopped; } // from the very call of `Start`
    const SoundEvent* event() const;

    /// From the beginning, also while it plays.
    void Start();
    /// With the event's fade-out, or at once.
    void Stop(bool fade = true);
    /// It is freed as soon as it has stopped.
    void Release();

    void SetVolume(float volume);
    void SetPosition(Vector3 position);
    void Follow(SceneObject* object); // none: stays where it is
    /// In place of the event's distances; a negative one leaves the event's.
    void SetDistances(float minimum, float maximum);
    /// By its id. Unknown parameters are ignored. One with a seek speed takes its time unless that is ignored.
    void SetParameter(uint64_t parameter, float value, bool ignoreSeekSpeed = false);

    bool operator==(const Sound&) const = default;

private:
    friend class Audio;

    uint64_t _id = 0;
};
