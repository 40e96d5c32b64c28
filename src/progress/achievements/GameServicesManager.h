#pragma once

#include <string>

/// What makers want to know about how the game is played: named events, each told once a run. They stand in the log; this
/// build sends them nowhere.
class GameServicesManager {
public:
    static void SendAnalyticsEvent(const std::string& name);
};
