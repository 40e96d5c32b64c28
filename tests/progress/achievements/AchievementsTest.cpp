#include "core/messages/CharacterIds.h"
#include "core/save/PersistentDataManager.h"
#include "core/save/SaveManager.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "platform/NoopPlatformSDK.h"
#include "platform/Platform.h"
#include "progress/achievements/AchievementManager.h"
#include "progress/achievements/StatsManager.h"

#include <gmock/gmock.h>

using Names = AchievementNames;
using testing::ElementsAre;
using testing::IsEmpty;

/// Hears of achievements, and answers when a test says so.
struct Service : NoopPlatformSDK {
    struct Player : IUser {
        int64_t UserID() const override { return 7; }
        std::string DisplayName() const override { return "Seven"; }
        bool Authenticated() const override { return true; }
    };

    PlatformFeature supportedFeatures() const override { return PlatformFeature::Achievements; }
    RequestRef<bool> AreAchievementsUnlocked(std::span<const AchievementID>) override
    {
        return unlocked = std::make_shared<AsyncRequest<bool>>();
    }
    RequestRef<> SetAchievementProgress(const AchievementID& id, float progress) override
    {
        EXPECT_EQ(progress, 1);
        heard.push_back(id.id);
        return request = std::make_shared<AsyncRequest<>>();
    }
    RequestRef<> LockAchievement(const AchievementID& id) override
    {
        heard.push_back("no " + id.id);
        return std::make_shared<CompletedAsyncRequest>();
    }
    void SignInAgain() { SetUser(std::make_shared<Player>()); }

    std::vector<std::string> heard;
    RequestRef<> request;
    RequestRef<bool> unlocked;
};
COMPONENT(Service);

class AchievementsTest : public World {
protected:
    AchievementsTest()
    {
        AchievementCollection tale;
        tale.AchievementList = {{Names::DeliverAllBees, 3},
                                {Names::HelpPainter},
                                {Names::FindAllGazingSpots, 2},
                                {Names::NeverCaughtBySkarrow, 1, false, 20, true},
                                {Names::TalkToAllCharacters}};
        AchievementManager::Initialise(tale);
    }

    static int Value(Names::AchievementEnum title)
    {
        return AchievementManager::GetAchievement(title)->value;
    }

    static std::string Saved()
    {
        Json record = Json::Array();
        AchievementManager::Save(record);
        return record.ToText(0);
    }
};

TEST_F(AchievementsTest, EachGameKeepsItsOwnAlsoWithoutAPlatform)
{
    AchievementManager::Increment(Names::DeliverAllBees, 2);
    AchievementManager::SetValue(Names::HelpPainter, 4);
    AchievementManager::SetValue(Names::HelpPainter, 0);
    EXPECT_EQ(AchievementManager::GetAchievementScore(), 10);
    std::string first = Saved();
    EXPECT_TRUE(first.starts_with(
        R"([{"id":7,"value":2,"secret":false},{"id":17,"value":1,"secret":false},{"id":6,"value":0,)"))
        << first;
    EXPECT_THAT(first, testing::HasSubstr(R"({"id":12,"value":0,"secret":true})"));

    AchievementManager::Load(
        Json::Parse(R"([{"id": 12, "value": 1}, {"value": 3}, {"id": 999, "value": 1}])"));
    EXPECT_EQ(Value(Names::DeliverAllBees), 0);
    EXPECT_EQ(AchievementManager::GetAchievementScore(), 20);
    AchievementManager::Load(Json::Parse(first));
    EXPECT_EQ(Saved(), first);
    AchievementManager::Decrease(Names::HelpPainter, 1);
    EXPECT_EQ(AchievementManager::GetAchievementScore(), 0);
}

struct StepListener : Object {
    void OnStep(NAchievementValueChanged& step)
    {
        EXPECT_EQ(step.achievement->title, Names::DeliverAllBees);
        amounts.push_back(step.amount);
    }
    std::vector<int> amounts;
};

TEST_F(AchievementsTest, OthersHearOfEachStepForward)
{
    StepListener listener;
    Messenger::AddPersistentListener<NAchievementValueChanged, &StepListener::OnStep>(&listener);
    AchievementManager::Increment(Names::DeliverAllBees, 1);
    AchievementManager::Decrease(Names::DeliverAllBees, 1);
    AchievementManager::SetValue(Names::DeliverAllBees, 0);
    AchievementManager::SetValue(Names::DeliverAllBees, 9);
    AchievementManager::Increment(Names::DeliverAllBees, 1);
    EXPECT_THAT(listener.amounts, ElementsAre(1, 3));
}

TEST_F(AchievementsTest, WhatTheTaleLacksStaysInTheSave)
{
    AchievementManager::Load(Json::Parse(R"([{"id": 21, "value": 30, "secret": false}])"));
    EXPECT_THAT(Saved(), testing::EndsWith(R"({"id":21,"value":30,"secret":false}])"));
    AchievementManager::Load({});
    EXPECT_THAT(Saved(), testing::Not(testing::HasSubstr("30"))) << "in another game";
}

/// Each alone makes the game keep a copy of the file before the next save replaces it.
TEST_F(AchievementsTest, DamageIsTold)
{
    for (const char* damaged : {R"([{"id": 7, "value": "three"}])", R"([{"id": null, "value": 3}])", "[3]"}) {
        PersistentDataManager::ClearData();
        Log::Capture log;
        AchievementManager::Load(Json::Parse(damaged));
        EXPECT_TRUE(log.Has("the save is damaged")) << damaged;
        EXPECT_EQ(Value(Names::DeliverAllBees), 0);
    }
}

TEST_F(AchievementsTest, ThePlatformHearsOfEachOnceItIsComplete)
{
    Platform::RegisterPlatformSDK<Service>();
    Platform::Init(nullptr);
    auto& service = static_cast<Service&>(*Platform::SDK());
    AchievementManager::Increment(Names::DeliverAllBees, 1);
    AchievementManager::Increment(Names::DeliverAllBees, 1);
    EXPECT_THAT(service.heard, IsEmpty());
    AchievementManager::Increment(Names::DeliverAllBees, 2);
    AchievementManager::SetValue(Names::HelpPainter, 1);
    AchievementManager::Increment(Names::HelpPainter, 1);
    EXPECT_EQ(Value(Names::HelpPainter), 1) << "though the platform still thinks";
    EXPECT_THAT(service.heard, ElementsAre("DeliverAllBees"));
    service.request->Success();
    EXPECT_THAT(service.heard, ElementsAre("DeliverAllBees", "HelpPainter"));
    service.request->Fail("no connection");
    EXPECT_EQ(service.heard.size(), 2u);

    service.heard.clear();
    service.SignInAgain();
    service.request->Success();
    EXPECT_THAT(service.heard, ElementsAre("DeliverAllBees", "HelpPainter"));

    bool isAchieved = false;
    AchievementManager::CheckAchieved(Names::HelpPainter, [&](bool is) { isAchieved = is; });
    service.unlocked->Success(true);
    EXPECT_TRUE(isAchieved);

    service.request->Success();
    service.heard.clear();
    AchievementManager::Revoke(Names::HelpPainter, true);
    AchievementManager::Revoke(Names::DeliverAllBees, false);
    EXPECT_EQ(AchievementManager::GetAchievementScore(), 0);
    AchievementManager::Increment(Names::DeliverAllBees, 1);
    EXPECT_THAT(service.heard, ElementsAre("DeliverAllBees")) << "it was won anew";
}

TEST_F(AchievementsTest, OnlyAHandlerMakesThePlatformForget)
{
    struct Handler : BaseAchieveHandler {
        explicit Handler(std::string& told) : told(told) {}
        void Init() override { told += "init "; }
        void CheckAchieved(const Achievement&) override {}
        void UpdateAchievement(const Achievement&) override {}
        void ResetAllStats() override { told += "reset "; }
        std::string& told;
    };
    Platform::RegisterPlatformSDK<Service>();
    Platform::Init(nullptr);
    auto& service = static_cast<Service&>(*Platform::SDK());
    AchievementManager::ResetAllStats();
    EXPECT_THAT(service.heard, IsEmpty());
    std::string told;
    AchievementManager::SetHandler(std::make_unique<Handler>(told));
    AchievementManager::ResetAllStats();
    EXPECT_EQ(told, "init reset ");
    EXPECT_EQ(service.heard.size(), 5u);
    EXPECT_EQ(service.heard.front(), "no DeliverAllBees");
}

TEST_F(AchievementsTest, AreFoundByTheNumbersOfThePlatforms)
{
    PerRunBase::ResetAll();
    AchievementCollection tale;
    tale.AchievementList = {{Names::DeliverAllBees}, {Names::HelpPainter}};
    tale.AchievementList[1].xboxAchievementId = "40";
    AchievementManager::Initialise(tale);
    EXPECT_EQ(AchievementManager::GetAchievement(40, true)->title, Names::HelpPainter);
    EXPECT_EQ(AchievementManager::GetAchievement(7, true)->title, Names::DeliverAllBees);
    EXPECT_EQ(AchievementManager::GetAchievement(40, false), nullptr);
}

TEST_F(AchievementsTest, ViewsAndTalksAreCountedInTheSave)
{
    PersistentDataManager::SetOtherData("GazingSpotsFound", "",
                                        [](SaveData& data) { data.SetString("gazingSpots", "hill"); });
    StatsManager::FoundGazingSpot("hill");
    EXPECT_EQ(Value(Names::FindAllGazingSpots), 1);
    StatsManager::FoundGazingSpot("tower");
    EXPECT_EQ(Value(Names::FindAllGazingSpots), 2);
    EXPECT_EQ(PersistentDataManager::GetOtherData("GazingSpotsFound").GetString("gazingSpots"), "hill,tower");

    PersistentDataManager::ClearData();
    AchievementManager::Load({});
    StatsManager::FoundGazingSpot("tower");
    EXPECT_EQ(Value(Names::FindAllGazingSpots), 1) << "another game begins anew";
}

class PeopleTest : public AchievementsTest {
protected:
    PeopleTest() { Files::SetContent(CONTENT_DIR); }
};

TEST_F(PeopleTest, WhoeverHasTalkedToAllOfThemIsDone)
{
    // The numbers are those of the people that count; the hero, a guard and Minnow's neighbours don't.
    constexpr int counted[] = {70, 394, 255, 373, 270, 395, 372, 7,   392, 232, 8,   252, 251, 370, 376,
                               11, 153, 253, 10,  12,  51,  391, 375, 371, 170, 110, 310, 16,  19};
    for (int each : {1, 13, 374})
        StatsManager::TalkedToCharacter(CharacterIds(each));
    EXPECT_FALSE(PersistentDataManager::HasOtherData("CharactersTalkedTo"));
    for (int each : counted) {
        EXPECT_EQ(Value(Names::TalkToAllCharacters), 0);
        StatsManager::TalkedToCharacter(CharacterIds(each));
        StatsManager::TalkedToCharacter(CharacterIds(counted[0]));
    }
    EXPECT_EQ(Value(Names::TalkToAllCharacters), 1);
    EXPECT_TRUE(PersistentDataManager::GetOtherData("CharactersTalkedTo")
                    .GetString("characters")
                    .starts_with("Duck,Quellip,Pandrel,"));
}

TEST_F(AchievementsTest, WhoWasCaughtStaysCaughtThoughTheGameGoesBack)
{
    StatsManager::SkarrowEnd();
    EXPECT_EQ(Value(Names::NeverCaughtBySkarrow), 1);

    AchievementManager::Load({});
    PersistentDataManager::WriteFile("Editor Slot", R"({"level": {"Entry": true}})", true);
    StatsManager::PlayerCaughtBySkarrow();
    PersistentDataManager::Load("Editor Slot");
    EXPECT_TRUE(PersistentDataManager::levelData()["Entry"].AsBool());
    StatsManager::SkarrowEnd();
    EXPECT_EQ(Value(Names::NeverCaughtBySkarrow), 0);

    PersistentDataManager::ClearData();
    StatsManager::SkarrowEnd();
    EXPECT_EQ(Value(Names::NeverCaughtBySkarrow), 1) << "in another game";
}
