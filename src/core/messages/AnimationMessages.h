#pragma once

#include "core/bus/Messenger.h"

#include <string>

/// A clip reached one of its marks. The filter is the animated object.
struct NAnimationEvent : IMessage {
    std::string eventName;
};
