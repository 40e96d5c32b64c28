/*
 * Checks the platform layer from single requests up to storage and the achievement database.
 * Requests are run by hand or through a scheduler, and their state and problem text are compared
 * after each step. The platform tests initialise or register an SDK, let frames pass, and read the
 * outcome through the static Platform and PlatformManager. Sign-in is scripted by an account that
 * answers when told to, while the storage tests write real files through the Android SDK. Many
 * expectations build on what ran earlier in the same test, so the order of statements matters.
 */
#include "platform/Platform.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "platform/AndroidPlatformSDK.h"
#include "platform/NoopPlatformSDK.h"
#include "platform/PlatformManager.h"
#include "platform/PlatformSettings.h"
#include "platform/PlatformWorld.h"
#include "platform/storage/StorageContainer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using State = AsyncRequestState;

class RequestTest : public World {
protected:
    static RequestRef<> Plain() { return std::make_shared<AsyncRequest<>>(); }
    static RequestRef<> Completed() { return std::make_shared<CompletedAsyncRequest>(); }
    static RequestRef<> Failed(const char* why)
    {
        return std::make_shared<NoopAsyncRequest<>>(std::runtime_error(why));
    }
    // Starts the request and steps it until Step returns false. The count ends the loop after at
    // most eleven calls of Step, so a request that stays pending fails an expectation instead of
    // hanging the test.
    static void Run(AsyncRequest<>& request)
    {
        request.Start();
        for (int steps = 0; request.Step() && steps < 10; ++steps)
            ;
    }
};

TEST_F(RequestTest, TheSchedulerRunsOneAtATime)
{
    AsyncRequestScheduler scheduler;
    std::string log;
    scheduler.onRequestStarted.Add(nullptr, [&](AsyncRequest<>&) { log += "s"; });
    scheduler.onRequestCompleted.Add(nullptr, [&](AsyncRequest<>&) { log += "c"; });
    scheduler.onQueueCompleted.Add(nullptr, [&] { log += "."; });
    // An update with nothing queued must not report a completed queue: the log checked below has
    // no dot in it.
    scheduler.Update();

    RequestRef<> slow = Plain(), last = Plain();
    for (const RequestRef<>& each : {Completed(), Failed("no"), slow, last})
        scheduler.Schedule(each);
    scheduler.Update();
    scheduler.Update();
    // Two starts and two completions after two updates: both requests that end by themselves are
    // done and slow has started. A failed request counts as completed and does not hold up the
    // queue, but slow, still pending, keeps last Idle.
    EXPECT_EQ(log, "sccs");
    EXPECT_EQ(last->state(), State::Idle);

    // The first outcome stands, so the later Fail must leave the state at Success. The next update
    // then adds "cs": it completes slow and starts last in one go.
    slow->Success();
    slow->Fail("too late");
    scheduler.Update();
    EXPECT_EQ(slow->state(), State::Success);
    EXPECT_EQ(log, "sccscs");

    // Aborting fails the running request with a message, reports it as completed, and then reports
    // the emptied queue, which adds "c." to the log.
    scheduler.AbortAll();
    EXPECT_EQ(last->problem(), "Request manualy aborted");
    EXPECT_EQ(log, "sccscsc.");
}

TEST_F(RequestTest, AChainStopsAtAFailureButCallsBack)
{
    RequestRef<> skipped = Completed();
    State seen{};
    // The failure comes first, so neither skipped nor the second failure may run. The callback
    // added by ContinueWith runs all the same and sees Fail, and the whole chain keeps "first" as
    // its problem, not "second".
    auto chain = Failed("first")->Continue(skipped)->Continue(Failed("second"));
    chain = chain->ContinueWith([&](AsyncRequest<>& before) { seen = before.state(); });
    Run(*chain);
    EXPECT_EQ(skipped->state(), State::Idle);
    EXPECT_EQ(seen, State::Fail);
    EXPECT_EQ(chain->problem(), "first");

    chain = Completed()->Continue(Completed());
    Run(*chain);
    EXPECT_EQ(chain->state(), State::Success);
    bool called = false;
    // This chain has already succeeded when it is continued, and the callback must still be
    // called.
    Run(*chain->ContinueWith([&](AsyncRequest<>&) { called = true; }));
    EXPECT_TRUE(called);
}

TEST_F(RequestTest, WhatItThrowsIsItsErrorAndItsTimeIsReal)
{
    // Ends in one of two ways: by an exception from OnStarted, or, as nothing else completes it,
    // by its timeout of one second.
    struct Impatient : AsyncRequest<> {
        explicit Impatient(bool throws) : throws(throws) { _timeout = 1; }
        void OnStarted() override
        {
            if (throws)
                throw std::runtime_error("broken");
        }
        bool throws;
    };
    auto broken = std::make_shared<Impatient>(true), late = std::make_shared<Impatient>(false);
    // Start must catch what OnStarted throws and turn its text into the problem; an exception that
    // got out would end the test here.
    broken->Start();
    EXPECT_EQ(broken->problem(), "broken");

    // With the time scale at zero, game time stands still, so the timeout can only pass if it is
    // measured in unscaled time. After 0.9 s the request is still pending, and after 0.9 + 0.2 =
    // 1.1 s it has passed its limit of 1.
    Time::SetScale(0);
    late->Start();
    Play(0.9f);
    EXPECT_TRUE(late->Step());
    Play(0.2f);
    EXPECT_FALSE(late->Step());
    EXPECT_EQ(late->problem(), "Request timed out");
}

TEST_F(PlatformTest, WithoutAPlatformEverythingFailsCleanly)
{
    // No SDK is registered at this point, so Init leaves SDK() null and logs the reason. The
    // manager added below ends up with the Noop SDK once frames have run.
    Platform::Init(nullptr);
    EXPECT_EQ(Platform::SDK(), nullptr);
    EXPECT_TRUE(log.Has("No PlatformSDK was provided!"));

    SceneObject::Create("Platform").Add<PlatformManager>();
    EXPECT_FALSE(PlatformManager::IsSignedIn());
    Frames();
    BasePlatformSDK& sdk = *Platform::SDK();
    EXPECT_TRUE(log.Has("Platform 'NoopPlatformSDK' is initialized"));
    // Asking for no feature at all counts as supported, even by an SDK that lacks the one asked
    // for next.
    EXPECT_TRUE(sdk.AreFeaturesSupported(PlatformFeature::None));
    EXPECT_FALSE(sdk.AreFeaturesSupported(PlatformFeature::OpenURL));
    EXPECT_EQ(sdk.IsAchievementUnlocked("Any")->problem(), "Feature Achievements is not supported");
    EXPECT_EQ(sdk.OpenURL("https://example.org")->state(), State::Fail);
    EXPECT_EQ(sdk.Storage("SaveData").LoadBytes("PlayerPrefs")->problem(), "Noop storage is not available");
    // Asking twice for one container must give the same object, so that its users share it.
    EXPECT_EQ(&sdk.Storage("SaveData"), &sdk.Storage("SaveData"));
    EXPECT_TRUE(PlatformManager::IsSignedIn());
    EXPECT_FALSE(PlatformManager::AttempToLogin());

    Platform::Init(nullptr);
    EXPECT_TRUE(log.Has("Platform is already initialized!"));

    // The capture still holds "already" from the Init above, so it has to be emptied before its
    // absence can be checked. With true as second argument, a repeated Init is silent and keeps
    // the existing SDK.
    log.text.clear();
    Platform::Init(nullptr, true);
    EXPECT_EQ(Platform::SDK(), &sdk);
    EXPECT_FALSE(log.Has("already"));
}

TEST_F(PlatformTest, MistakesInTheSettingsOfEveryPlatformAreFound)
{
    Author({{"Good.asset.json", R"({"type": "PlatformSettings",
                "playstation4": {"cpuCoreAffinity": ["Core1", "Core3"]}, "steam": {"appId": 7}})"},
            {"Bad.asset.json", R"({"type": "PlatformSettings", "switch": {}, "steam": {"appId": "seven"},
                "playstation5": {"ProgressiveTrophySettings": "Nowhere"}})"}});
    auto& settings = *Assets::Load<PlatformSettings>("Good");
    // The core names combine as bits: Core1 gives 1 << 1 = 2 and Core3 gives 1 << 3 = 8, together
    // 10.
    EXPECT_EQ(int(settings.playstation4.cpuCoreAffinity), 10);
    EXPECT_EQ(Log::contentProblems(), 0);
    Assets::Load<PlatformSettings>("Bad");
    // The count was 0 after Good, so all three problems come from Bad, which has an empty switch
    // block, a text where steam wants a number, and an unknown trophy setting.
    EXPECT_EQ(Log::contentProblems(), 3) << log.text;
}

/// Signs in as a test says.
struct Account : NoopPlatformSDK {
    struct Player : IUser {
        int64_t UserID() const override { return 7; }
        std::string DisplayName() const override { return "Seven"; }
        bool Authenticated() const override { return true; }
    };

    PlatformFeature supportedFeatures() const override { return PlatformFeature::UserManagment; }
    void Init(PlatformSettings*) override { SetInitialized(true); }
    using BasePlatformSDK::AssertNoFeature;
    // Writes down the options and hands out a request that stays pending until the test answers
    // it. Each call replaces the stored request, so an answer reaches the latest try.
    RequestRef<> SignIn(SignInOptions options) override
    {
        tries.push_back(int(options));
        return request = std::make_shared<AsyncRequest<>>();
    }
    void Answer(bool hasUser)
    {
        // The user is set before the request succeeds, so whoever reacts to the success already
        // finds it. Without a user the request still succeeds, which is the case that leads to
        // another try.
        if (hasUser)
            SetUser(std::make_shared<Player>());
        request->Success();
    }

    std::vector<int> tries;
    RequestRef<> request;
};
COMPONENT(Account);

TEST_F(PlatformTest, SignsInUntilThereIsAUserOrAFailure)
{
    for (bool succeeds : {true, false}) {
        // Both rounds register an SDK and create a manager, so the state kept for a run has to be
        // cleared or the second round would meet the first one's.
        PerRunBase::ResetAll();
        Platform::RegisterPlatformSDK<Account>();
        SceneObject::Create("Platform").Add<PlatformManager>();
        EXPECT_FALSE(PlatformManager::AttempToLogin());
        Frames();
        auto& account = static_cast<Account&>(*Platform::SDK());
        // Throws when the named feature is supported, the reverse of the usual check, so
        // Screenshots passes and UserManagment does not.
        EXPECT_NO_THROW(account.AssertNoFeature(PlatformFeature::Screenshots));
        EXPECT_ANY_THROW(account.AssertNoFeature(PlatformFeature::UserManagment));
        EXPECT_TRUE(PlatformManager::AttempToLogin());
        // A second attempt is refused while the first request is pending.
        EXPECT_FALSE(PlatformManager::AttempToLogin());
        account.Answer(false);
        // A success without a user is followed by a new try after a delay: none yet after 0.9 s,
        // one after 1.1 s. The first try used options 3 and the repeat uses 2.
        Play(0.9f);
        EXPECT_THAT(account.tries, ElementsAre(3));
        Play(0.2f);
        EXPECT_THAT(account.tries, ElementsAre(3, 2));
        EXPECT_FALSE(PlatformManager::IsSignedIn());

        if (succeeds)
            account.Answer(true);
        else
            account.request->Fail("no connection");
        // A failure also ends the signing in, so IsSignedIn is true in both rounds, even where no
        // user was set.
        EXPECT_TRUE(PlatformManager::IsSignedIn());
        // Waits longer than the delay between tries, so a further SignIn would show up as a third
        // entry.
        Play(1.2f);
        EXPECT_FALSE(PlatformManager::AttempToLogin());
        EXPECT_EQ(account.tries.size(), 2u);
    }
}

class StorageTest : public PlatformTest {
protected:
    AndroidPlatformSDK& Make(StandaloneStorageContainerBehaviour behaviour)
    {
        settings.android.storageContainerBehaviour = behaviour;
        auto& sdk = SceneObject::Create("SDK").Add<AndroidPlatformSDK>();
        sdk.Init(&settings);
        return sdk;
    }

    // A member rather than a local of Make, so the pointer given to Init stays valid while the
    // test runs.
    PlatformSettings settings;
};

TEST_F(StorageTest, KeepsFilesByContainer)
{
    using enum StandaloneStorageContainerBehaviour;
    const std::pair<StandaloneStorageContainerBehaviour, const char*> cases[] = {
        {CreateSubdirectory, "SaveData/PlayerPrefs"},
        {PrefixFilename, "SaveData_PlayerPrefs"},
        {Ignore, "PlayerPrefs"},
    };
    for (const auto& [behaviour, place] : cases) {
        BaseStorageContainer& files = Make(behaviour).Storage("SaveData");
        // The longer text goes first to prove that saving replaces the whole file. If the old end
        // were kept, the file would read "shortger text". The first save is not waited for, so the
        // two must also run in order.
        files.SaveBytes("PlayerPrefs", "a longer text");
        EXPECT_EQ(Done(files.SaveBytes("PlayerPrefs", "short"))->problem(), "");
        EXPECT_EQ(Files::Read(Files::persistentData() / place), "short") << place;
        EXPECT_EQ(Done(files.LoadBytes("PlayerPrefs"))->result(), "short");
        EXPECT_TRUE(Done(files.FileExists("PlayerPrefs"))->result());
        Done(files.Delete("PlayerPrefs"));
        EXPECT_FALSE(Done(files.FileExists("PlayerPrefs"))->result());
        // Deleting a file that is already gone succeeds here, after the container has been written
        // to. In TellsWhatFails the same call fails, as nothing has been saved there yet.
        EXPECT_EQ(Done(files.Delete("PlayerPrefs"))->state(), State::Success);
    }
}

TEST_F(StorageTest, TellsWhatFails)
{
    AndroidPlatformSDK& sdk = Make(StandaloneStorageContainerBehaviour::CreateSubdirectory);
    BaseStorageContainer& files = sdk.Storage("SaveData");
    EXPECT_THAT(Done(files.ListFiles())->result(), IsEmpty());
    EXPECT_EQ(Done(files.LoadBytes("missing"))->state(), State::Fail);
    EXPECT_EQ(Done(files.Delete("missing"))->state(), State::Fail);
    // Read without Done: a blank name, like the unsupported metadata below, is refused at once and
    // needs no frame.
    EXPECT_THAT(files.SaveBytes(" ", "x")->problem(), testing::HasSubstr("white space"));
    EXPECT_EQ(files.GetMetadata()->problem(), "Feature StorageMetadata is not supported");

    Done(files.SaveBytes("a/b.txt", "x"));
    EXPECT_THAT(Done(files.ListFiles())->result(), ElementsAre("a/b.txt"));

    // No frame runs between this save and the destruction of the SDK, so the request is still
    // waiting. It must be aborted, not left pending for ever, and must leave no file.
    RequestRef<> never = files.SaveBytes("late", "x");
    DestroyNow(&sdk);
    EXPECT_EQ(never->problem(), "Request manualy aborted");
    EXPECT_FALSE(std::filesystem::exists(Files::persistentData() / "SaveData/late"));
}

TEST_F(PlatformTest, DatabasesAnswerWithTheLastEntry)
{
    // Three entries leave one: the blank key is dropped and the second WALK replaces the first. An
    // unknown key such as FLY gives an entry with default values instead of an error.
    Author({{"Achievements.asset.json", R"({"type": "AchievementDatabase", "achievements": [
        {"key": "WALK", "steamAPI": "old"}, {"key": " ", "steamAPI": "blank"}, {"key": "WALK", "steamAPI": "new"}]})"}});
    auto& achievements = *Assets::Load<AchievementDatabase>("Achievements");
    EXPECT_EQ(achievements["WALK"].steamAPI, "new");
    EXPECT_EQ(achievements["FLY"].playstation4, -1);
    EXPECT_EQ(achievements.all().size(), 1u);

    Ps5TrophyInfo ten{0, 10};
    // Halves go to the even number: 0.25 of 10 is 2.5 and gives 2, while 0.75 gives 7.5 and then
    // 8. Progress outside 0 to 1 is clamped, so 1.3 gives 10 and -1 gives 0.
    for (auto [progress, value] : {std::pair(0.25f, 2), {0.75f, 8}, {1.3f, 10}, {-1.f, 0}})
        EXPECT_EQ(ten.GetValue(progress), value) << progress;
}
