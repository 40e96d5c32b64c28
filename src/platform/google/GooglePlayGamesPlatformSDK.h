#pragma once

#include "platform/AndroidPlatformSDK.h"
#include "platform/google/PlayGamesRequests.h"

class GooglePlayGamesUser;

/// The phone with the player's account: who he is, what he achieves, and files that follow him to his next phone.
class GooglePlayGamesPlatformSDK : public AndroidPlatformSDK {
public:
    /// Makes it the back-end of this build. The client outlives the game.
    static void RegisterSelf(IPlayGamesClient& client);

    PlatformIdentifier platformId() const override { return PlatformIdentifier::GooglePlayGames; }
    PlatformFeature supportedFeatures() const override;

    /// And signs the player in, if he lets it.
    void Init(PlatformSettings* settings) override;
    RequestRef<> SignIn(SignInOptions options) override;
    RequestRef<> SignOut() override;

    RequestRef<bool> AreAchievementsUnlocked(std::span<const AchievementID> ids) override;
    RequestRef<> SetAchievementProgress(const AchievementID& id, float progress) override;
    RequestRef<> ShowAchievementsUI() override;
    RequestRef<> SetStat(const StatID& id, float value, std::span<const int> metadata) override;
    RequestRef<Leaderboard> GetLeaderboard(const StatID& id) override;

protected:
    std::unique_ptr<BaseStorageContainer> CreateContainer(const ContainerID& id) override;

private:
    void SignInAutomatically();
    /// And asks what he has achieved.
    void SetAccount(std::shared_ptr<GooglePlayGamesUser> account);
    PlayGamesContext context() const;
    template <class T>
    RequestRef<T> Scheduled(RequestRef<T> request);

    std::shared_ptr<CloudSaves> _cloud;
    std::shared_ptr<GooglePlayGamesUser> _account;                          // the user
    std::shared_ptr<GooglePlayGamesAchievementStorage> _achievementStorage; // none before it was fetched
};
