/*
 * Runs the Google Play Games SDK against a fake phone and checks signing in and out, achievements,
 * scores, saved games and the copying between device and account. The tests set the phone's public
 * fields to choose its answers, then call the SDK, and read back what the phone was told or has
 * saved. Authentication, achievements and the list of saved games can be held back until
 * AnswerNow; the other saved game calls answer at once. PhoneTest registers the phone and starts
 * the platform, and SyncTest adds a folder on the device whose files compete by age with those of
 * the account.
 */
#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"
#include "engine/run/Files.h"
#include "engine/run/Time.h"
#include "platform/Platform.h"
#include "platform/PlatformWorld.h"
#include "platform/google/GooglePlayGamesPlatformSDK.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using State = AsyncRequestState;
using SavedStatus = ISavedGameClient::SavedGameRequestStatus;
using Clock = std::chrono::system_clock;
namespace fs = std::filesystem;

/// A phone's game service that answers as a test says: at once, or when it lets it.
class Phone : public IPlayGamesClient, public ISavedGameClient {
public:
    template <class... Args>
    using Answer = std::function<void(Args...)>;

    struct Saved {
        std::string data;
        Clock::time_point time;
        std::chrono::seconds played{60};
    };

    Player LocalPlayer() const override { return player; }
    // The player counts as signed in only when the answer is given. The outcome is read at that
    // moment too, so a test may still change signIn while the answer is held back.
    void Authenticate(Answer<SignInStatus> answer) override
    {
        Later([=, this] {
            player.authenticated = signIn == SignInStatus::Success;
            answer(signIn);
        });
    }

    void LoadAchievements(Answer<std::vector<AchievementProgress>> answer) override
    {
        Later([=, this] { answer(achievements); });
    }
    // Noted at once, even if the answer comes late or is a refusal, so that tests see what was
    // sent and not what succeeded.
    void ReportProgress(const std::string& id, double percent, Answer<bool> answer) override
    {
        told.push_back(id + " " + std::to_string(int(percent)));
        Later([=, this] { answer(isOnline); });
    }
    void ShowAchievementsUI() override { told.push_back("achievements"); }
    // Scores go the same way as achievements and appear in the same list, cut to whole numbers.
    void ReportScore(int64_t value, const std::string& id, Answer<bool> answer) override
    {
        ReportProgress(id, double(value), answer);
    }
    void LoadScores(const std::string&, Answer<bool, std::vector<Score>> answer) override
    {
        answer(isOnline, {{"u1", 1, 250, {}}});
    }
    // Without a connection there is no client at all, so callers have to cope with null as well as
    // with error statuses.
    ISavedGameClient* SavedGames() override { return isOnline ? this : nullptr; }

    void ShowSelectSavedGameUI(const std::string& title, int, bool, bool,
                               Answer<SelectUIStatus> answer) override
    {
        EXPECT_EQ(title, "Select saved game");
        answer(selected);
    }
    // Opening an unknown name creates an empty save with no time played, unless opening is set to
    // fail. Such an entry stays behind if nothing is written afterwards.
    void Open(const std::string& name, StorageConflictResolution,
              Answer<SavedGameRequestStatus, Snapshot> answer) override
    {
        if (!saved.contains(name) && opens == SavedStatus::Success)
            saved[name] = {"", Clock::now(), std::chrono::seconds(0)};
        // Set before the answer, so that whoever carries on from it already finds SavedGames()
        // null. It also means that opening puts the phone online again when isLeaving is off.
        isOnline = !isLeaving;
        answer(opens, SnapshotOf(name));
    }
    void ReadBinaryData(const Snapshot& snapshot, Answer<SavedGameRequestStatus, std::string> answer) override
    {
        answer(reads, saved[snapshot.filename].data);
    }
    void CommitUpdate(const Snapshot& snapshot, const Metadata& metadata, const std::string& data,
                      Answer<SavedGameRequestStatus> answer) override
    {
        EXPECT_TRUE(metadata.pngCoverImage.starts_with("\x89PNG"));
        EXPECT_TRUE(metadata.description.starts_with("Saved game at "));
        // A failed commit leaves the earlier data and time as they were.
        if (commits == SavedStatus::Success)
            saved[snapshot.filename] = {data, Clock::now(), metadata.playedTime};
        answer(commits);
    }
    void Delete(const Snapshot& snapshot) override { saved.erase(snapshot.filename); }
    void FetchAllSavedGames(Answer<SavedGameRequestStatus, std::vector<Snapshot>> answer) override
    {
        // The entries are gathered when asked for, but the status is read when the answer goes
        // out.
        std::vector<Snapshot> all;
        for (const auto& [name, content] : saved)
            all.push_back(SnapshotOf(name));
        Later([=, this] { answer(lists, all); });
    }

    // Lateness ends first, so that requests made from within an answer are answered at once. The
    // queue is emptied before it is run, so nothing can be added to the list being walked through.
    void AnswerNow()
    {
        isLate = false;
        for (const auto& each : std::exchange(_late, {}))
            each();
    }

    Player player{false, "p7", "Seven"};
    SignInStatus signIn = SignInStatus::Success;
    std::vector<AchievementProgress> achievements{{"g-walk", 100}, {"g-fly", 40}};
    std::map<std::string, Saved> saved;
    SelectUIStatus selected = SelectUIStatus::SavedGameSelected;
    // The last three only copy the first one's starting value; a later change to lists leaves them
    // alone.
    SavedStatus lists = SavedStatus::Success, opens = lists, reads = lists, commits = lists;
    std::vector<std::string> told;
    bool isOnline = true;
    bool isLeaving = false; // the connection, as soon as a saved game is open
    bool isLate = false;

private:
    // An unknown name gives a snapshot with nothing but that name, which is what a failed Open
    // hands out.
    Snapshot SnapshotOf(const std::string& name) const
    {
        auto found = saved.find(name);
        return found == saved.end() ? Snapshot{name}
                                    : Snapshot{name, found->second.played, found->second.time};
    }
    void Later(std::function<void()> answer)
    {
        if (isLate)
            _late.push_back(answer);
        else
            answer();
    }

    std::vector<std::function<void()>> _late;
};

class PhoneTest : public PlatformTest {
protected:
    PhoneTest()
    {
        // RUN has no name with the service. SWIM has one, but the phone's own list of achievements
        // doesn't mention it.
        Author({{"Achievements.asset.json", R"({"type": "AchievementDatabase", "achievements": [
                    {"key": "WALK", "googlePlayGamesAPI": "g-walk"}, {"key": "FLY", "googlePlayGamesAPI": "g-fly"},
                    {"key": "SWIM", "googlePlayGamesAPI": "g-swim"}, {"key": "RUN"}]})"},
                {"Boards.asset.json", R"({"type": "LeaderboardsDatabase", "leaderboards": [
                    {"key": "FERNS", "googlePlayGamesAPI": "g-ferns"}]})"},
                {"Settings.asset.json",
                 R"({"type": "PlatformSettings", "shared": {"achievements": "Achievements",
                    "leaderboards": "Boards"}})"}});
        settings = Assets::Load<PlatformSettings>("Settings");
    }
    // Members are destroyed after this body, so the SDK is reset while the phone it was given
    // still exists.
    ~PhoneTest() override { PerRunBase::ResetAll(); } // before the phone goes

    // The phone has to be registered before Init, which sets up the SDK. The cast relies on that
    // registration. Settings that a test wants to change are changed before this call.
    GooglePlayGamesPlatformSDK& Begin()
    {
        GooglePlayGamesPlatformSDK::RegisterSelf(phone);
        Platform::Init(settings);
        return static_cast<GooglePlayGamesPlatformSDK&>(*Platform::SDK());
    }

    Phone phone;
    Ref<PlatformSettings> settings;
};

TEST_F(PhoneTest, SignsInByItselfAndOnRequest)
{
    phone.signIn = Phone::SignInStatus::Canceled;
    // Holds back the sign-in that Init starts, so that the state in between can be looked at.
    phone.isLate = true;
    GooglePlayGamesPlatformSDK& sdk = Begin();
    EXPECT_TRUE(sdk.isInitialized());
    EXPECT_TRUE(sdk.isUserSigningIn());
    EXPECT_EQ(sdk.supportedFeatures(), PlatformFeature(10839));
    phone.AnswerNow();
    EXPECT_TRUE(log.Has("PlayGamesPlatform Authenticate: Canceled"));
    EXPECT_FALSE(sdk.isUserSigningIn());
    // The attempt at the start leaves a user who isn't authenticated; a failed SignIn on request,
    // below, leaves none.
    EXPECT_FALSE(sdk.user()->Authenticated());

    EXPECT_EQ(Done(sdk.SignIn({}))->problem(), "Authentication canceled.");
    EXPECT_EQ(sdk.user(), nullptr);
    phone.signIn = Phone::SignInStatus::Success;
    EXPECT_EQ(Done(sdk.SignIn({}))->problem(), "");
    // Kept beyond the sign-out, to see that a user held by somebody else loses his authentication
    // as well.
    BasePlatformSDK::User seven = sdk.user();
    EXPECT_EQ(seven->DisplayName(), "Seven");
    EXPECT_NE(seven->UserID(), 0);

    BaseStorageContainer* before = &sdk.Storage("SaveData");
    std::string id = before->id().id;
    Done(sdk.SignOut());
    EXPECT_FALSE(seven->Authenticated());
    EXPECT_EQ(sdk.user(), nullptr);
    EXPECT_EQ(Done(sdk.IsAchievementUnlocked("WALK"))->problem(), "Achievement storage missing.");
}

TEST_F(PhoneTest, WhoIsSignedInAlreadyIsTheUser)
{
    // Set before the start, so the SDK finds him signed in and has nothing to wait for.
    phone.player.authenticated = true;
    GooglePlayGamesPlatformSDK& sdk = Begin();
    EXPECT_TRUE(sdk.user()->Authenticated());
    EXPECT_FALSE(sdk.isUserSigningIn());
    EXPECT_TRUE(Done(sdk.IsAchievementUnlocked("WALK"))->result());
}

TEST_F(PhoneTest, AchievementsAndScoresGoByTheServicesNames)
{
    GooglePlayGamesPlatformSDK& sdk = Begin();
    AchievementID both[] = {"WALK", "FLY"}, known[] = {"WALK", "RUN"};
    // FLY stands at 40 percent, so not both are unlocked. In the second list RUN has no name with
    // the service and is passed over, which leaves WALK alone to decide.
    EXPECT_FALSE(Done(sdk.AreAchievementsUnlocked(both))->result());
    EXPECT_TRUE(Done(sdk.AreAchievementsUnlocked(known))->result());
    // With nothing left to decide on, the request fails instead of answering true or false.
    EXPECT_EQ(Done(sdk.IsAchievementUnlocked("RUN"))->problem(),
              "Requested achievements not found in achievement database.");
    // Progress is held between 0 and 1 and turned into whole percents, with halves going to the
    // even number: 12.5 becomes 12 and 37.5 becomes 38.
    for (float progress : {1.f, 0.125f, 0.375f, 1.5f, -0.2f})
        Done(sdk.SetAchievementProgress("SWIM", progress));
    EXPECT_THAT(std::exchange(phone.told, {}),
                ElementsAre("g-swim 100", "g-swim 12", "g-swim 38", "g-swim 100", "g-swim 0"));
    Done(sdk.SetAchievementProgress("FLY", 1));
    // The phone's own list still has FLY at 40, so the SDK must have remembered what it reported.
    EXPECT_TRUE(Done(sdk.AreAchievementsUnlocked(both))->result());
    EXPECT_EQ(Done(sdk.SetAchievementProgress("RUN", 1))->problem(),
              "Achievement key invalid (AchievementID(RUN)).");

    phone.told.clear();
    // Halves go to the even number here too: 2.5 becomes 2 and 3.5 becomes 4.
    Done(sdk.SetStat("FERNS", 2.5f, {}));
    Done(sdk.SetStat("FERNS", 3.5f, {}));
    EXPECT_THAT(phone.told, ElementsAre("g-ferns 2", "g-ferns 4"));
    EXPECT_EQ(Done(sdk.SetStat("NONE", 1, {}))->problem(),
              "Leaderboard NONE not found in leaderboards database");
    auto board = Done(sdk.GetLeaderboard("FERNS"));
    EXPECT_EQ(board->result().columns[1].name, "Date");
    EXPECT_EQ(board->result().rows[0].columns[0], "250");

    phone.isOnline = false;
    EXPECT_EQ(Done(sdk.SetAchievementProgress("SWIM", 1))->problem(),
              "Failed to report achievement (g-swim).");
    phone.isLate = true;
    // No answer comes, so the request ends by itself within 10.2 seconds. The answer that follows
    // finds a request already finished.
    RequestRef<> unheard = sdk.SetAchievementProgress("SWIM", 1);
    Play(10.2f);
    EXPECT_EQ(unheard->problem(), "Request timed out");
    phone.AnswerNow();
    Done(sdk.SignOut());
    EXPECT_EQ(Done(sdk.GetLeaderboard("FERNS"))->problem(), "User not logged in.");
}

TEST_F(PhoneTest, FilesFollowWhoeverIsSignedIn)
{
    settings->googlePlayGames.useCloudSaves = true;
    phone.player.authenticated = true;
    // The two hours already played have to be carried over when the file is saved again.
    phone.saved["PlayerPrefs"] = {"old", Clock::now(), std::chrono::hours(2)};
    BaseStorageContainer& files = Begin().Storage("SaveData");
    EXPECT_EQ(Done(files.LoadBytes("PlayerPrefs"))->result(), "old");
    // These 30 seconds are added to the time played: two hours before and half a minute now.
    Play(30);
    EXPECT_EQ(Done(files.SaveBytes("PlayerPrefs", "new"))->problem(), "");
    EXPECT_EQ(phone.saved["PlayerPrefs"].data, "new");
    EXPECT_EQ(phone.saved["PlayerPrefs"].played, std::chrono::hours(2) + std::chrono::seconds(30));
    // With cloud saves on, the files live with the account alone and the folder on the device
    // isn't even created.
    EXPECT_FALSE(fs::exists(Files::persistentData() / "SaveData"));
    EXPECT_TRUE(Done(files.FileExists("PlayerPrefs"))->result());
    // Names are compared with regard to upper and lower case.
    EXPECT_FALSE(Done(files.FileExists("playerprefs"))->result());
    EXPECT_THAT(Done(files.ListFiles())->result(), ElementsAre("PlayerPrefs"));

    phone.selected = ISavedGameClient::SelectUIStatus::UserClosedUI;
    EXPECT_EQ(Done(files.LoadBytes("PlayerPrefs"))->problem(),
              "GooglePlayGames save game selection failed with error - UserClosedUI");
    phone.selected = ISavedGameClient::SelectUIStatus::SavedGameSelected;
    phone.commits = SavedStatus::TimeoutError;
    EXPECT_EQ(Done(files.SaveBytes("PlayerPrefs", "lost"))->problem(),
              "GooglePlayGames save file failed with error - TimeoutError");
    // Two ways of not getting a list: the service answers with an error, or there is no client to
    // ask. Both count as success with nothing found.
    for (bool isOnline : {true, false}) {
        phone.lists = SavedStatus::InternalError;
        phone.isOnline = isOnline;
        auto exists = Done(files.FileExists("PlayerPrefs"));
        EXPECT_EQ(exists->state(), State::Success);
        EXPECT_FALSE(exists->result()) << "who can't be asked has none";
        EXPECT_THAT(Done(files.ListFiles())->result(), IsEmpty());
    }
    // Deleting needs the client, which is null while the phone is offline.
    phone.isOnline = true;
    Done(files.Delete("PlayerPrefs"));
    EXPECT_THAT(phone.saved, IsEmpty());
}

// ---- The device and the account ----

class SyncTest : public PhoneTest {
protected:
    // The settings are loaded by the base constructor and read when a test calls Begin, so this
    // comes in time.
    SyncTest() { settings->googlePlayGames.syncCloudAndLocalData = true; }

    /// A file from so many hours ago; none for less than 0.
    void Place(const std::string& name, int here, int there)
    {
        fs::path file = folder / name;
        // Both sides are cleared entirely, so other files of an earlier case are gone as well.
        phone.saved.clear();
        fs::remove_all(folder);
        if (here >= 0) {
            Files::Write(file, "here");
            // The file has just been written, so its time is set back; age is what decides between
            // the two sides.
            fs::last_write_time(file, fs::file_time_type::clock::now() - std::chrono::hours(here));
        }
        if (there >= 0)
            phone.saved[name] = {"there", Clock::now() - std::chrono::hours(there)};
    }
    std::string Here(const std::string& name = "PlayerPrefs") const
    {
        // "-" stands for no file, which keeps it apart from an empty one.
        return Files::Read(folder / name).value_or("-");
    }
    std::string There(const std::string& name = "PlayerPrefs")
    {
        return phone.saved.contains(name) ? phone.saved[name].data : "-";
    }

    const fs::path folder = Files::persistentData() / "SaveData";
};

TEST_F(SyncTest, WhicheverIsNewerStays)
{
    const struct {
        const char* what;
        int here, there; // how old
        const char* thereAfterSigningIn;
        const char* hereAfterSigningOut;
    } cases[] = {
        {"nothing at all", -1, -1, "-", "-"},
        {"only on the device", 1, -1, "here", "here"},
        {"only with the account", -1, 1, "there", "there"},
        {"newer on the device", 1, 2, "here", "here"},
        {"newer with the account", 2, 1, "there", "there"},
    };
    GooglePlayGamesPlatformSDK& sdk = Begin();
    for (const auto& each : cases) {
        // Signing in takes the device's file to the account if it is newer or the only one. With 1
        // hour here and 2 there, the account ends up with "here".
        Place("PlayerPrefs", each.here, each.there);
        EXPECT_EQ(Done(sdk.SignIn({}))->problem(), "") << each.what;
        EXPECT_EQ(There(), each.thereAfterSigningIn) << each.what;

        // Laid out anew, because signing in may have changed either side. Signing out goes the
        // other way and brings a newer file from the account to the device.
        Place("PlayerPrefs", each.here, each.there);
        EXPECT_EQ(Done(sdk.SignOut())->problem(), "") << each.what;
        EXPECT_EQ(Here(), each.hereAfterSigningOut) << each.what;
    }
    Done(sdk.SignIn({}));
    // The device holds "there", fetched at the last sign-out. Only the data changes and not its
    // time, so a needless copy upwards would show as "there" again.
    phone.saved["PlayerPrefs"].data = "another phone's";
    Done(sdk.SignIn({}));
    EXPECT_EQ(There(), "another phone's") << "what came from there isn't newer here";
}

TEST_F(SyncTest, WhatWasPlayedOfflineGoesToTheAccountByItself)
{
    phone.player.authenticated = true;
    // The device's file is an hour newer, and nobody calls SignIn here. The first request to the
    // storage has to wait until the copying is done.
    Place("PlayerPrefs", 1, 2);
    GooglePlayGamesPlatformSDK& sdk = Begin();
    EXPECT_EQ(Done(sdk.Storage("SaveData").FileExists("PlayerPrefs"))->problem(), "");
    EXPECT_EQ(There(), "here") << "before anybody reads what the account has";
}

TEST_F(SyncTest, NothingIsLostWhenItFails)
{
    // Each case breaks the phone just before the request, after a clean start with everything
    // working.
    const struct {
        const char* what;
        void (*happens)(Phone& phone);
    } cases[] = {
        {"no connection", [](Phone& phone) { phone.isOnline = false; }},
        {"the connection is lost", [](Phone& phone) { phone.isLeaving = true; }},
        {"no list", [](Phone& phone) { phone.lists = SavedStatus::TimeoutError; }},
        {"it can't be opened", [](Phone& phone) { phone.opens = SavedStatus::InternalError; }},
        {"it can't be read or written",
         [](Phone& phone) { phone.reads = phone.commits = SavedStatus::AuthenticationError; }},
        {"it never answers", [](Phone& phone) { phone.isLate = true; }},
    };
    GooglePlayGamesPlatformSDK& sdk = Begin();
    for (const auto& each : cases) {
        bool isSilent = std::string(each.what) == "it never answers";
        for (bool signsIn : {true, false}) {
            phone.isOnline = true;
            phone.isLeaving = false;
            // Put right before AnswerNow, so that answers still held back from the last case go
            // out with success and don't spoil the next one.
            phone.lists = phone.opens = phone.reads = phone.commits = SavedStatus::Success;
            phone.AnswerNow();
            if (!sdk.user())
                Done(sdk.SignIn({}));
            // The newer file is on the side that has to be copied from: the device for signing in,
            // the account for signing out. Otherwise there would be nothing to copy and nothing to
            // fail.
            Place("PlayerPrefs", signsIn ? 1 : 2, signsIn ? 2 : 1);
            each.happens(phone);
            if (signsIn && isSilent)
                continue; // the player isn't even signed in
            RequestRef<> request = signsIn ? sdk.SignIn({}) : sdk.SignOut();
            // Without an answer only time can end the request, and 60.2 seconds are enough for it.
            if (isSilent)
                Play(60.2f);
            // A failure must leave both files untouched. The user stays too, even when it was
            // signing out that failed.
            EXPECT_EQ(Done(request)->state(), State::Fail) << each.what;
            EXPECT_EQ(Here(), "here") << each.what;
            EXPECT_EQ(There(), "there") << each.what;
            EXPECT_TRUE(sdk.user()) << each.what << ": whoever could not take his files along stays";
        }
    }
}

TEST_F(SyncTest, OnlyPlainFilesAreCopied)
{
    GooglePlayGamesPlatformSDK& sdk = Begin();
    // None of these is a plain file name: they contain separators or lead out of the folder.
    for (const char* name : {"../SettingsData.json", "..", "a/b", "a\\b"})
        phone.saved[name] = {"evil", Clock::now()};
    // Lies beside the folder, exactly where the first of those names would lead.
    Files::Write(Files::persistentData() / "SettingsData.json", "mine");
    Files::Write(folder / "own", "own");
    // A directory among the files can't be read as one and must neither stop the others nor be
    // copied.
    fs::create_directory(folder / "unreadable");
    Done(sdk.SignIn({}));
    EXPECT_EQ(There("own"), "own");
    // The four names from above and "own"; the directory has added nothing.
    EXPECT_EQ(phone.saved.size(), 5u);
    // Looks just like what Open leaves behind when nothing is written, and must not become an
    // empty file on the device.
    phone.saved["empty"] = {"", Clock::now(), std::chrono::seconds(0)}; // opened once and never written
    EXPECT_EQ(Done(sdk.SignOut())->problem(), "");
    EXPECT_EQ(Files::Read(Files::persistentData() / "SettingsData.json"), "mine");
    // Copying "a/b" would have needed this directory.
    EXPECT_FALSE(fs::exists(folder / "a"));
    EXPECT_FALSE(fs::exists(folder / "empty"));
    EXPECT_TRUE(log.Has("is left where it is"));
}
