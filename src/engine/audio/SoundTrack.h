#pragma once

#include <memory>

struct Voice;
class Waveform;

/// The sound of something seen, such as a film. It is heard where that is, also after a jump.
class SoundTrack {
public:
    SoundTrack() = default;
    ~SoundTrack();
    SoundTrack(const SoundTrack&) = delete;

    /// To be told each frame: at which second what is seen stands, and how fast it goes on; 0 when it stands still.
    void Follow(const std::shared_ptr<Waveform>& waveform, double time, float speed);
    void Stop();

private:
    std::shared_ptr<Voice> _voice;
};
