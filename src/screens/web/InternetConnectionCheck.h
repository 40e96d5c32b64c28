#pragma once

#include "core/bus/Messenger.h"
#include "engine/event/Delegate.h"

#include <string>

/// What the continuous check found.
struct NInternetConnectionChanged : IMessage {
    bool hasInternet = false;
};

/// Finds out whether the internet can be reached, by asking two sites that are hardly ever down.
class InternetConnectionCheck {
public:
    struct Settings {
        std::string primaryTestServer = "https://www.debian.org/";
        std::string secondaryTestServer = "https://www.wikipedia.org/";
        float stayConfirmedForSeconds = 10; // of game time: so long an earlier success counts
        bool simulateLoss = false;          // every check fails, after 6 s
    };
    static Settings& settings();

    /// `force` asks the sites even right after a success. They are asked `delay` real seconds from now at the
    /// earliest.
    static void RequireInternet(Delegate<bool> callback, bool force = false, float delay = 0);
    /// From now on tells each minute how it is.
    static void InitContinuousConnectionTester();
};
