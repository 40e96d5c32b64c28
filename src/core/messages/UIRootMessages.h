#pragma once

#include "core/bus/Messenger.h"

#include <string>

struct NUIControllerInitialised : IMessage {};

/// The loading screen is to cover everything though nobody waits for that.
struct NUIPreloaderShow : IMessage {};

struct NButtonAudio : IMessage {
    std::string audioEvent;
};
