#include "engine/audio/Speaker.h"

#include "engine/audio/Mixer.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <chrono>
#include <vector>

static constexpr int bufferCount = 4;
static constexpr int bufferFrames = int(Mixer::rate * Speaker::delay) / bufferCount;

struct Speaker::Device {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    ALuint source = 0;
    ALuint buffers[bufferCount] = {};

    bool Open()
    {
        device = alcOpenDevice(nullptr);
        if (!device)
            return false;
        ALCint attributes[] = {ALC_FREQUENCY, Mixer::rate, ALC_REFRESH, Mixer::rate / bufferFrames, 0};
        context = alcCreateContext(device, attributes);
        if (!context || !alcMakeContextCurrent(context))
            return false;
        alGenSources(1, &source);
        alGenBuffers(bufferCount, buffers);
        return alGetError() == AL_NO_ERROR;
    }

    ~Device()
    {
        if (source) {
            alSourceStop(source);
            alDeleteSources(1, &source);
            alDeleteBuffers(bufferCount, buffers);
        }
        alcMakeContextCurrent(nullptr);
        if (context)
            alcDestroyContext(context);
        if (device)
            alcCloseDevice(device);
    }
};

Speaker::Speaker(std::unique_ptr<Device> device) : _device(std::move(device)) {}

std::unique_ptr<Speaker> Speaker::Open(Mixer& mixer)
{
    auto device = std::make_unique<Device>();
    if (!device->Open())
        return nullptr;
    std::unique_ptr<Speaker> speaker(new Speaker(std::move(device)));
    speaker->_thread = std::thread([self = speaker.get(), &mixer] { self->Play(mixer); });
    return speaker;
}

Speaker::~Speaker()
{
    _isEnding = true;
    _thread.join();
}

void Speaker::Play(Mixer& mixer)
{
    std::vector<float> mixed(bufferFrames * 2);
    std::vector<int16_t> samples(mixed.size());
    std::vector<ALuint> free(std::begin(_device->buffers), std::end(_device->buffers));
    ALuint source = _device->source;

    while (!_isEnding && !_isLost) {
        for (ALuint buffer : free) {
            {
                std::lock_guard guard(mixer.lock);
                mixer.Mix(mixed.data(), bufferFrames);
            }
            for (size_t i = 0; i < mixed.size(); ++i)
                samples[i] = int16_t(mixed[i] * 32767);
            alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(),
                         ALsizei(samples.size() * sizeof samples[0]), Mixer::rate);
            alSourceQueueBuffers(source, 1, &buffer);
        }

        ALint state = 0, played = 0, isConnected = 1;
        alGetSourcei(source, AL_SOURCE_STATE, &state);
        if (state != AL_PLAYING)
            alSourcePlay(source);
        if (alcIsExtensionPresent(_device->device, "ALC_EXT_disconnect"))
            alcGetIntegerv(_device->device, ALC_CONNECTED, 1, &isConnected);
        _isLost = !isConnected;

        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
        free.resize(size_t(played));
        if (played > 0)
            alSourceUnqueueBuffers(source, played, free.data());
    }
}
