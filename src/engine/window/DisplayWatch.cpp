#include "engine/window/DisplayWatch.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <chrono>
#include <cstdlib>
#include <poll.h>

/// Others tell of their end themselves, as if the player had closed the window.
DisplayWatch::DisplayWatch(SDL_Window* window)
{
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11)
        return;
    Display* display = system.info.x11.display;
    // Else the system's library ends the program in the middle of a frame.
    XSetIOErrorHandler([](Display*) { return 0; });
    XSetIOErrorExitHandler(
        display, [](Display*, void*) {}, nullptr);
    _thread = std::jthread([this, connection = ConnectionNumber(display)](std::stop_token isEnding) {
        Watch(isEnding, connection);
    });
}

void DisplayWatch::Watch(std::stop_token isEnding, int connection)
{
    constexpr int pause = 100, patience = 5000; // milliseconds
    pollfd display{connection, 0, 0};           // which tells of its end alone
    while (poll(&display, 1, pause) <= 0)
        if (isEnding.stop_requested())
            return;
    _isLost = true;
    for (int waited = 0; waited < patience && !isEnding.stop_requested(); waited += pause)
        std::this_thread::sleep_for(std::chrono::milliseconds(pause));
    std::_Exit(EXIT_FAILURE);
}
