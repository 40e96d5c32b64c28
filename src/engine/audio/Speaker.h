#pragma once

#include <atomic>
#include <memory>
#include <thread>

class Mixer;

/// Plays what a mixer mixes on the computer's sound device, as fast as that asks for more.
class Speaker {
public:
    /// Seconds from the mixing of a sound until it is heard.
    static constexpr float delay = 0.04f;

    /// None when there is no device.
    static std::unique_ptr<Speaker> Open(Mixer& mixer);
    ~Speaker();

    /// The device has gone, such as a headset that was pulled out.
    bool isLost() const { return _isLost; }

private:
    struct Device;

    explicit Speaker(std::unique_ptr<Device> device);
    void Play(Mixer& mixer);

    std::unique_ptr<Device> _device;
    std::atomic<bool> _isEnding = false;
    std::atomic<bool> _isLost = false;
    std::thread _thread;
};
