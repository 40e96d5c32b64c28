/*
 * Connects the game to the phone's game service: it signs the player in and out, keeps who he is,
 * and turns what the game asks for into requests on one queue. Start-up asks the service directly,
 * while `SignIn` and `SignOut` go through the queue; all three set the user in `SetAccount`, which
 * also drops the achievements of the one before. If syncing is wanted, files are copied up after
 * signing in and down before signing out. `RegisterSelf` has to come first, since the rest uses
 * the client it sets.
 */
#include "platform/google/GooglePlayGamesPlatformSDK.h"

#include "engine/object/Describe.h"
#include "engine/object/NameOf.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "platform/Platform.h"
#include "platform/storage/PlatformPlayerPrefs.h"

#include <cmath>

COMPONENT(GooglePlayGamesPlatformSDK);

using SignInStatus = IPlayGamesClient::SignInStatus;

static PerRun<IPlayGamesClient*> client;

void GooglePlayGamesPlatformSDK::RegisterSelf(IPlayGamesClient& ofThisPhone)
{
    *client = &ofThisPhone;
    Platform::RegisterPlatformSDK<GooglePlayGamesPlatformSDK>();
}

// ---- The player ----

class GooglePlayGamesUser : public IUser {
public:
    // Copies the player as the service knows him at this moment, so a user has to be made after
    // the sign-in was answered.
    GooglePlayGamesUser() : _player((*client)->LocalPlayer()) {}

    // 0 stands for nobody. The hash is cut to 32 bits and widened with its sign, so one ending in
    // 0xFFFFFFFF gives -1. `std::hash` promises equal results only within one run, so this is no
    // key for stored data.
    int64_t UserID() const override
    {
        return _player.id.empty() ? 0 : int32_t(std::hash<std::string>()(_player.id)); // tells players apart
    }
    std::string DisplayName() const override { return _player.userName; }
    bool Authenticated() const override { return _player.authenticated; }

    /// Whoever holds on to it sees that nobody is signed in.
    void ClearUserData() { _player = {}; }

private:
    IPlayGamesClient::Player _player;
};

class SignInRequest : public AsyncRequest<std::shared_ptr<GooglePlayGamesUser>> {
    void OnStarted() override
    {
        (*client)->Authenticate(WhileRunning(*this, [this](SignInStatus status) {
            if (status == SignInStatus::Success)
                Success(std::make_shared<GooglePlayGamesUser>());
            else if (status == SignInStatus::InternalError)
                Fail("Authentication failed - developer error.");
            else if (status == SignInStatus::Canceled)
                Fail("Authentication canceled.");
            else
                Fail("Authentication failed.");
        }));
    }
};

/// The service itself still knows him.
class SignOutRequest : public AsyncRequest<> {
public:
    explicit SignOutRequest(std::shared_ptr<GooglePlayGamesUser> user) : _user(std::move(user)) {}

private:
    void OnStarted() override
    {
        // Others who hold this user share the object and see him cleared. With nobody signed in
        // the request still succeeds.
        if (_user && (*client)->LocalPlayer().authenticated)
            _user->ClearUserData();
        Success();
    }

    std::shared_ptr<GooglePlayGamesUser> _user;
};

// ---- Signing in and out ----

PlatformFeature GooglePlayGamesPlatformSDK::supportedFeatures() const
{
    using enum PlatformFeature;
    return AndroidPlatformSDK::supportedFeatures() | UserManagment | Achievements | AchievementsWithProgress |
           Leaderboards | PlatformFeature::SafeArea | ChangeUsers | PlatformFeature::ShowAchievementsUI;
}

void GooglePlayGamesPlatformSDK::Init(PlatformSettings* settings)
{
    AndroidPlatformSDK::Init(settings);
    // Has to exist before `SignInAutomatically`, whose answer reads its settings and comes within
    // the call if the player is signed in already. Without settings the defaults apply.
    _cloud = std::make_shared<CloudSaves>(**client, settings ? settings->googlePlayGames
                                                             : GooglePlayGamesPlatformSettings());
    SetInitialized(true);
    SignInAutomatically();
}

void GooglePlayGamesPlatformSDK::SignInAutomatically()
{
    _isUserSigningIn = true;
    // Handles each status alike: the account is set after a refusal too, which is why
    // `Authenticated` is asked before files are copied. This object may be gone when the answer
    // comes, hence the test of `self`.
    auto onAnswer = [self = Ref(this)](SignInStatus) {
        if (!self)
            return;
        self->_isUserSigningIn = false;
        self->SetAccount(std::make_shared<GooglePlayGamesUser>());
        if (self->_account->Authenticated() && self->_cloud->settings().syncCloudAndLocalData)
            self->_requestQueue.Schedule(CacheFilesCloud(self->_cloud, PlatformPlayerPrefs::usualContainer));
    };
    if ((*client)->LocalPlayer().authenticated) {
        Log::Info("PlayGamesPlatform Already Authenticated");
        return onAnswer(SignInStatus::Success);
    }
    (*client)->Authenticate([onAnswer](SignInStatus status) {
        Log::Info("PlayGamesPlatform Authenticate: " + NameOf(status));
        onAnswer(status);
    });
}

void GooglePlayGamesPlatformSDK::SetAccount(std::shared_ptr<GooglePlayGamesUser> account)
{
    _account = account;
    // Dropped at once, so that the progress of the last player isn't taken for the new one's.
    // Until the service answers, checks for unlocked achievements fail.
    _achievementStorage = nullptr;
    SetUser(account);
    if (!account)
        return;
    using Achievements = std::vector<IPlayGamesClient::AchievementProgress>;
    (*client)->LoadAchievements([self = Ref(this), account](const Achievements& achievements) {
        // If A signs in and then B, a late answer for A finds B's account here and is dropped.
        // Comparing pointers is enough, as each sign-in makes a new object.
        if (!self || self->_account != account)
            return;
        self->_achievementStorage = std::make_shared<GooglePlayGamesAchievementStorage>();
        for (const auto& each : achievements)
            self->_achievementStorage->data[each.id] = each.percentCompleted;
    });
}

RequestRef<> GooglePlayGamesPlatformSDK::SignIn(SignInOptions)
{
    _isUserSigningIn = true;
    auto signIn = std::make_shared<SignInRequest>();
    auto chain = signIn->ContinueWith([this, signIn = signIn.get()](AsyncRequest<>&) {
        _isUserSigningIn = false;
        SetAccount(signIn->result());
    });
    if (_cloud->settings().syncCloudAndLocalData)
        chain->Continue(CacheFilesCloud(_cloud, PlatformPlayerPrefs::usualContainer));
    return Scheduled<void>(chain);
}

RequestRef<> GooglePlayGamesPlatformSDK::SignOut()
{
    RequestRef<> chain = std::make_shared<SignOutRequest>(_account)->ContinueWith([this](AsyncRequest<>&) {
        // Containers hold the user they were made with, so they are given up along with him.
        ForgetContainers();
        SetAccount(nullptr);
    });
    // Goes ahead of the signing out, while the account that the files come from is still in use.
    if (_cloud->settings().syncCloudAndLocalData)
        chain = CacheFilesLocal(_cloud, PlatformPlayerPrefs::usualContainer)->Continue(chain);
    return Scheduled(chain);
}

// ---- What it offers ----

template <class T>
RequestRef<T> GooglePlayGamesPlatformSDK::Scheduled(RequestRef<T> request)
{
    _requestQueue.Schedule(request);
    return request;
}

// Holds the state at the time of the call: a check made before the achievements have arrived
// carries no storage and fails, even if they come a moment later.
PlayGamesContext GooglePlayGamesPlatformSDK::context() const
{
    return {**client, _achievementStorage, user(), _settings};
}

RequestRef<bool> GooglePlayGamesPlatformSDK::AreAchievementsUnlocked(std::span<const AchievementID> ids)
{
    return Scheduled(GooglePlayGamesAchievementUnlockedCheck(context(), ids));
}

RequestRef<> GooglePlayGamesPlatformSDK::SetAchievementProgress(const AchievementID& id, float progress)
{
    return Scheduled(GooglePlayGamesSetAchievementProgress(context(), id, progress));
}

RequestRef<> GooglePlayGamesPlatformSDK::ShowAchievementsUI()
{
    return Scheduled(GooglePlayGamesShowAchievementUIRequest(context()));
}

RequestRef<> GooglePlayGamesPlatformSDK::SetStat(const StatID& id, float value, std::span<const int>)
{
    // The service keeps scores as whole numbers. By default a half goes to the even neighbour: 2.5
    // is sent as 2 and 3.5 as 4.
    return Scheduled(SetStatRequest(context(), id, std::llrint(value)));
}

RequestRef<Leaderboard> GooglePlayGamesPlatformSDK::GetLeaderboard(const StatID& id)
{
    return Scheduled(GetLeaderboardRequest(context(), id));
}

std::unique_ptr<BaseStorageContainer> GooglePlayGamesPlatformSDK::CreateContainer(const ContainerID& id)
{
    return std::make_unique<GooglePlayGamesStorageContainer>(_requestQueue, id, _cloud, user());
}
