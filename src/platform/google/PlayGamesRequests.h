#pragma once

#include "platform/google/CloudSaves.h"

#include <map>
#include <span>

/// How far the player is with each achievement, in percent, by the service's names: as last heard of.
struct GooglePlayGamesAchievementStorage {
    std::map<std::string, double> data;

    bool IsAchievementCompleted(const std::string& id) const
    {
        auto found = data.find(id);
        return found != data.end() && found->second >= 100;
    }
};

/// What the requests below need of the back-end. All may be none.
struct PlayGamesContext {
    IPlayGamesClient& client;
    std::shared_ptr<GooglePlayGamesAchievementStorage> achievements;
    std::shared_ptr<const IUser> user;
    Ref<PlatformSettings> settings;
};

// Each asks the service once it is started; without what it needs it has failed from the beginning.

RequestRef<bool> GooglePlayGamesAchievementUnlockedCheck(const PlayGamesContext& context,
                                                         std::span<const AchievementID> keys);
RequestRef<bool> GooglePlayGamesSetAchievementProgress(const PlayGamesContext& context,
                                                       const AchievementID& key, float progress);
RequestRef<> GooglePlayGamesShowAchievementUIRequest(const PlayGamesContext& context);
RequestRef<Leaderboard> GetLeaderboardRequest(const PlayGamesContext& context, const StatID& key);
RequestRef<> SetStatRequest(const PlayGamesContext& context, const StatID& key, int64_t value);
