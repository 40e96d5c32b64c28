#pragma once

#include "engine/audio/Waveform.h"
#include "engine/math/Math.h"

#include <mutex>
#include <utility>

/// One waveform being played.
struct Voice {
    std::shared_ptr<Waveform> waveform;
    bool loops = false;
    float speed = 1; // 1 as recorded
    float left = 1, right = 1;
    bool isStopped = false; // fades within a few milliseconds, so that nothing clicks
    bool hasEnded = false;

    // The mixer's own
    double position = 0; // in frames of the waveform
    float leftNow = 0, rightNow = 0;
};

/// Adds up all voices. Its clock is the number of frames that it has mixed. Hold `lock` for every call and
/// while touching a voice: with a sound card another thread mixes.
class Mixer {
public:
    static constexpr int rate = 48000;

    std::mutex lock;
    bool isPaused = false; // the clock goes on
    bool isMono = false;

    void Add(std::shared_ptr<Voice> voice);
    /// The next `frames` stereo frames.
    void Mix(float* out, int frames);

    int64_t clock() const { return _clock; }
    /// The loudest sample since the last call, left and right.
    Vector2 TakePeak() { return std::exchange(_peak, Vector2(0)); }

private:
    static void Mix(Voice& voice, float* out, int frames);

    std::vector<std::shared_ptr<Voice>> _voices;
    int64_t _clock = 0;
    Vector2 _peak{0};
};
