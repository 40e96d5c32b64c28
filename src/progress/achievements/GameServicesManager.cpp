/*
 * Writes each named event to the log the first time it comes in a run.
 */
#include "progress/achievements/GameServicesManager.h"

#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <set>

static PerRun<std::set<std::string>> recordedEvents;

void GameServicesManager::SendAnalyticsEvent(const std::string& name)
{
    if (recordedEvents->insert(name).second)
        Log::Info("usage: " + name);
}
