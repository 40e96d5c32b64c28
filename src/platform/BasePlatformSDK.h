#pragma once

#include "engine/object/Component.h"
#include "platform/AsyncRequest.h"
#include "platform/Language.h"
#include "platform/PlatformTypes.h"

#include <map>
#include <span>

class BaseStorageContainer;
class PlatformSettings;
class Texture;
struct Rect;

/// The device's platform as the game sees it. Each back-end replaces what its platform can do; the rest fails
/// at once with a `PlatformFeatureNotSupportedException`.
class BasePlatformSDK : public Component {
public:
    BasePlatformSDK();
    ~BasePlatformSDK() override;

    virtual SystemIdentifier systemId() const = 0;
    virtual PlatformIdentifier platformId() const = 0;
    virtual PlatformFeature supportedFeatures() const = 0;
    /// All of them.
    bool AreFeaturesSupported(PlatformFeature features) const;

    virtual void Init(PlatformSettings* settings);
    void OnUpdate() override;

    virtual Language GetSystemLanguage() const;
    virtual Rect SafeArea() const;

    // ---- Its state ----

    bool isInitialized() const { return _isInitialized; }
    bool isSuspended() const { return _isSuspended; }
    bool isConstrained() const { return _isConstrained; } // something of the platform lies over the game
    Event<> onInitialized;
    Event<> onSuspended;
    Event<> onResumed;
    Event<> onConstrained;
    Event<> onUnconstrained;

    // ---- The player ----

    using User = std::shared_ptr<const IUser>;

    const User& user() const { return _user; } // may be none
    bool isUserSigningIn() const { return _isUserSigningIn; }
    Event<const User&, const User&> onUserChange; // from, to
    virtual RequestRef<> SignIn(SignInOptions options);
    virtual RequestRef<> SignOut();

    // ---- What it offers ----

    /// The same one each time.
    BaseStorageContainer& Storage(const ContainerID& id);

    virtual RequestRef<> SetAchievementProgress(const AchievementID& id, float progress);
    virtual RequestRef<> LockAchievement(const AchievementID& id);
    RequestRef<bool> IsAchievementUnlocked(const AchievementID& id);
    virtual RequestRef<bool> AreAchievementsUnlocked(std::span<const AchievementID> ids);
    virtual RequestRef<> ShowAchievementsUI();

    virtual RequestRef<> SetStat(const StatID& id, float value, std::span<const int> metadata = {});
    virtual RequestRef<Leaderboard> GetLeaderboard(const StatID& id);
    virtual RequestRef<> SetRichPresence(const RichPresenceID& id, std::span<const std::string> tokens = {});

    virtual RequestRef<> ShowWishlistUI();
    virtual RequestRef<> OpenURL(const std::string& url);

    Event<> onScreenshotRequested;
    int OnScreenshotRequestedSubscriberCount() const { return onScreenshotRequested.count(); }
    virtual RequestRef<> TriggerScreenshot();
    virtual RequestRef<> SaveScreenshot(const Texture& image, const std::string& locationTag,
                                        bool tagLocalUser);
    virtual RequestRef<> ShowScreenshotLibrary();

protected:
    virtual std::unique_ptr<BaseStorageContainer> CreateContainer(const ContainerID& id) = 0;

    // Setting these tells of the change.
    void SetInitialized(bool isInitialized);
    void SetSuspended(bool isSuspended);
    void SetConstrained(bool isConstrained);
    void SetUser(User user);
    /// For what a back-end leaves out: throws when it claims to have it all the same.
    void AssertNoFeature(PlatformFeature feature) const;
    /// They are made anew when somebody asks for them.
    void ForgetContainers();

    Ref<PlatformSettings> _settings;
    bool _isUserSigningIn = false;

private:
    std::map<ContainerID, std::unique_ptr<BaseStorageContainer>> _storageContainers;
    bool _isInitialized = false;
    bool _isSuspended = false;
    bool _isConstrained = false;
    User _user;
};
