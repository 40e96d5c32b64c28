#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cmath>

static constexpr int longestStretch = 256; // gains move to their new values within one

/// Leaves quiet sounds alone and presses loud ones below 1.
static float Limit(float sample)
{
    constexpr float knee = 0.75f;
    float excess = std::abs(sample) - knee;
    return excess <= 0 ? sample : std::copysign(knee + (1 - knee) * std::tanh(excess / (1 - knee)), sample);
}

void Mixer::Add(std::shared_ptr<Voice> voice)
{
    voice->leftNow = voice->left;
    voice->rightNow = voice->right;
    _voices.push_back(std::move(voice));
}

void Mixer::Mix(float* out, int frames)
{
    std::fill_n(out, frames * 2, 0.0f);
    _clock += frames;
    if (isPaused || _voices.empty())
        return;

    for (int done = 0; done < frames; done += longestStretch)
        for (const std::shared_ptr<Voice>& voice : _voices)
            if (!voice->hasEnded)
                Mix(*voice, out + done * 2, std::min(longestStretch, frames - done));
    std::erase_if(_voices, [](const auto& voice) { return voice->hasEnded; });

    if (isMono)
        for (int i = 0; i < frames * 2; i += 2)
            out[i] = out[i + 1] = (out[i] + out[i + 1]) / 2;
    for (int i = 0; i < frames * 2; ++i) {
        out[i] = Limit(out[i]);
        _peak[i % 2] = std::max(_peak[i % 2], std::abs(out[i]));
    }
}

void Mixer::Mix(Voice& voice, float* out, int frames)
{
    Waveform& waveform = *voice.waveform;
    double step = double(voice.speed) * waveform.rate() / rate;
    float left = voice.isStopped ? 0 : voice.left, right = voice.isStopped ? 0 : voice.right;
    float leftStep = (left - voice.leftNow) / float(frames),
          rightStep = (right - voice.rightNow) / float(frames);
    int second = waveform.channels() - 1; // where the right sample stands beside the left

    const int16_t* samples = waveform.DecodeTo(int64_t(voice.position + step * frames) + 2);
    for (int i = 0; i < frames; ++i) {
        if (voice.position >= double(waveform.length())) {
            if (!voice.loops || waveform.length() == 0) {
                voice.hasEnded = true;
                return;
            }
            voice.position = std::fmod(voice.position, double(waveform.length()));
        }
        auto at = int64_t(voice.position);
        int64_t next = at + 1 < waveform.length() ? at + 1 : voice.loops ? 0 : at;
        auto share = float(voice.position - double(at));
        const int16_t* a = samples + at * waveform.channels();
        const int16_t* b = samples + next * waveform.channels();
        voice.leftNow += leftStep;
        voice.rightNow += rightStep;
        out[i * 2] += voice.leftNow * (a[0] + share * float(b[0] - a[0])) / 32768;
        out[i * 2 + 1] += voice.rightNow * (a[second] + share * float(b[second] - a[second])) / 32768;
        voice.position += step;
    }
    voice.leftNow = left;
    voice.rightNow = right;
    voice.hasEnded |= voice.isStopped;
}
