#pragma once

#include <atomic>
#include <thread>

struct SDL_Window;

/// Hears that the display of a window has gone. To draw there may then never return, so the game has a moment to end by
/// itself, and then is ended.
class DisplayWatch {
public:
    explicit DisplayWatch(SDL_Window* window);

    bool isLost() const { return _isLost; }

private:
    void Watch(std::stop_token isEnding, int connection);

    std::atomic<bool> _isLost = false;
    std::jthread _thread; // last, as it ends first
};
