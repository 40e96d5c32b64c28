#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

/// The samples of a sound. Those of a Vorbis file are decoded as far as somebody has listened, so that a long piece
/// starts without a wait.
class Waveform {
public:
    /// None, with the reason in `problem`, when `file` holds no such sound.
    static std::shared_ptr<Waveform> Open(std::string file, std::string& problem);
    /// Of samples that are there already. Those of a frame stand together.
    Waveform(int channels, int rate, std::vector<int16_t> samples);
    ~Waveform();

    int channels() const { return _channels; } // 1 or 2
    int rate() const { return _rate; }
    int64_t length() const { return _length; } // in frames: one sample for each channel

    /// Frames from the beginning; those before `end` are ready.
    const int16_t* DecodeTo(int64_t end);

private:
    struct Decoder;

    Waveform();

    int _channels = 0;
    int _rate = 0;
    int64_t _length = 0;
    std::vector<int16_t> _samples;
    std::unique_ptr<Decoder> _decoder; // none once all is decoded
};
