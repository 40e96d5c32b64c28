/*
 * Holds the state and the defaults that platform back-ends share. The setters store a new state
 * first and raise an event only on a change. Storage containers are made by the back-end when
 * first asked for and then kept by id. Operations that need a platform's own service return a
 * request that has already failed, so callers meet a lacking feature on the same path as other
 * failures.
 */
#include "platform/BasePlatformSDK.h"

#include "engine/math/Math.h"
#include "engine/object/NameOf.h"
#include "engine/run/SystemCulture.h"
#include "engine/window/Screen.h"
#include "engine/window/Window.h"
#include "platform/Platform.h"
#include "platform/PlatformSettings.h"
#include "platform/storage/PlatformPlayerPrefs.h"
#include "platform/storage/StorageContainer.h"

PlatformFeatureNotSupportedException::PlatformFeatureNotSupportedException(PlatformFeature feature)
    : runtime_error("Feature " + NameOf(feature, std::to_string(uint32_t(feature))) + " is not supported"),
      unsupportedFeature(feature)
{
}

// The request has ended before the caller gets it, so a handler added to its onComplete won't run.
template <class T = void>
static RequestRef<T> Unsupported(PlatformFeature feature)
{
    return std::make_shared<NoopAsyncRequest<T>>(PlatformFeatureNotSupportedException(feature));
}

RequestRef<> BaseStorageContainer::SetMetadata(const StorageContainerMetadata&)
{
    return Unsupported(PlatformFeature::StorageMetadata);
}

RequestRef<StorageContainerMetadata> BaseStorageContainer::GetMetadata()
{
    return Unsupported<StorageContainerMetadata>(PlatformFeature::StorageMetadata);
}

BasePlatformSDK::BasePlatformSDK() = default;
BasePlatformSDK::~BasePlatformSDK() = default;

void BasePlatformSDK::Init(PlatformSettings* settings)
{
    _settings = settings;
}

// A back-end that overrides this has to call it, or the preferences miss their update.
void BasePlatformSDK::OnUpdate()
{
    Platform::PlayerPrefs().Update();
}

bool BasePlatformSDK::AreFeaturesSupported(PlatformFeature features) const
{
    // What remains is asked for but not offered: 6 asked and 2 offered leaves 4, so false. Asking
    // for nothing gives true.
    return (uint32_t(features) & ~uint32_t(supportedFeatures())) == 0;
}

void BasePlatformSDK::AssertNoFeature(PlatformFeature feature) const
{
    if (AreFeaturesSupported(feature))
        throw std::logic_error("Forgot to implement a method for " + NameOf(feature));
}

Language BasePlatformSDK::GetSystemLanguage() const
{
    return ToPlatformLanguage(SystemCulture());
}

Rect BasePlatformSDK::SafeArea() const
{
    return Screen::safeArea();
}

// ---- Its state ----

void BasePlatformSDK::SetInitialized(bool isInitialized)
{
    // The exchange gives the old value, so this fires only on the step from false to true; going
    // back is silent.
    if (!std::exchange(_isInitialized, isInitialized) && isInitialized)
        onInitialized();
}

void BasePlatformSDK::SetSuspended(bool isSuspended)
{
    // The flag is already new when the handlers run, and setting the same value again tells
    // nobody.
    if (std::exchange(_isSuspended, isSuspended) != isSuspended)
        (isSuspended ? onSuspended : onResumed)();
}

void BasePlatformSDK::SetConstrained(bool isConstrained)
{
    if (std::exchange(_isConstrained, isConstrained) != isConstrained)
        (isConstrained ? onConstrained : onUnconstrained)();
}

void BasePlatformSDK::SetUser(User user)
{
    User previous = std::exchange(_user, user);
    // Compares the pointers, not what they hold: a new object for the same player counts as a
    // change.
    if (previous != user)
        onUserChange(previous, user);
}

// ---- What it offers ----

BaseStorageContainer& BasePlatformSDK::Storage(const ContainerID& id)
{
    std::unique_ptr<BaseStorageContainer>& container = _storageContainers[id];
    if (!container)
        container = CreateContainer(id);
    return *container;
}

void BasePlatformSDK::ForgetContainers()
{
    // This destroys the containers, so references from Storage must not be kept across it.
    _storageContainers.clear();
}

RequestRef<> BasePlatformSDK::OpenURL(const std::string& url)
{
    if (!AreFeaturesSupported(PlatformFeature::OpenURL))
        return Unsupported(PlatformFeature::OpenURL);
    if (!Window::OpenUrl(url))
        return std::make_shared<NoopAsyncRequest<>>(std::runtime_error("The address can't be opened"));
    // Unlike the failures above, this one is still idle and succeeds only once it is started.
    return std::make_shared<CompletedAsyncRequest>();
}

RequestRef<bool> BasePlatformSDK::IsAchievementUnlocked(const AchievementID& id)
{
    // The span points at the caller's id, so an override that goes on working after the call has
    // to copy it.
    return AreAchievementsUnlocked({&id, 1});
}

RequestRef<> BasePlatformSDK::SignIn(SignInOptions)
{
    return Unsupported(PlatformFeature::ChangeUsers);
}

RequestRef<> BasePlatformSDK::SignOut()
{
    return Unsupported(PlatformFeature::ChangeUsers);
}

RequestRef<> BasePlatformSDK::SetAchievementProgress(const AchievementID&, float)
{
    return Unsupported(PlatformFeature::Achievements);
}

RequestRef<> BasePlatformSDK::LockAchievement(const AchievementID&)
{
    // A flag of its own, so a back-end can offer achievements without being able to lock them.
    return Unsupported(PlatformFeature::LockAchievements);
}

RequestRef<bool> BasePlatformSDK::AreAchievementsUnlocked(std::span<const AchievementID>)
{
    return Unsupported<bool>(PlatformFeature::Achievements);
}

RequestRef<> BasePlatformSDK::ShowAchievementsUI()
{
    return Unsupported(PlatformFeature::ShowAchievementsUI);
}

RequestRef<> BasePlatformSDK::SetStat(const StatID&, float, std::span<const int>)
{
    return Unsupported(PlatformFeature::Leaderboards);
}

RequestRef<Leaderboard> BasePlatformSDK::GetLeaderboard(const StatID&)
{
    // The result keeps its default value after a failure, so the state has to be checked before
    // reading it.
    return Unsupported<Leaderboard>(PlatformFeature::Leaderboards);
}

RequestRef<> BasePlatformSDK::SetRichPresence(const RichPresenceID&, std::span<const std::string>)
{
    return Unsupported(PlatformFeature::RichPresence);
}

RequestRef<> BasePlatformSDK::ShowWishlistUI()
{
    return Unsupported(PlatformFeature::Wishlist);
}

RequestRef<> BasePlatformSDK::TriggerScreenshot()
{
    return Unsupported(PlatformFeature::Screenshots);
}

RequestRef<> BasePlatformSDK::SaveScreenshot(const Texture&, const std::string&, bool)
{
    // Separate from Screenshots, so a back-end can offer one without the other.
    return Unsupported(PlatformFeature::CustomScreenshots);
}

RequestRef<> BasePlatformSDK::ShowScreenshotLibrary()
{
    return Unsupported(PlatformFeature::ShowScreeshotLibrary);
}
