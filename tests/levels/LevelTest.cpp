#include "levels/LevelWorld.h"

#include "core/save/GameCompletion.h"
#include "core/save/Owed.h"
#include "devtools/SaveTester.h"
#include "engine/assets/Assets.h"
#include "engine/input/Input.h"
#include "levels/doors/LevelEditorSpawnPoint.h"
#include "levels/doors/LevelLoader.h"

using LevelTest = LevelWorld;

TEST_F(LevelTest, AnOpenWorldStreamsAndComesBackAsItWasLeft)
{
    SaveManager::NewGame(0);
    UntilReady();
    Wanderer& hero = *Scenes::Get<Wanderer>();
    EXPECT_EQ(hero.transform().position(), Vector3(1, 0, 2));
    EXPECT_TRUE(IsOpen("Valley 0"));
    EXPECT_FALSE(IsOpen("Valley 1"));
    EXPECT_EQ(Find("Post 0").awakes, 1);
    EXPECT_EQ(Find("Post 0").criticalAwakes, 1);

    Find("Post 0").count = 7;
    Scene* first = Scenes::Named("Valley 0");
    SpawnManager::Spawn("Nut", {2, 0, 0}, Math::identity, "nut-1", LevelManager::GetSpawnParentAt({2, 0, 0}));
    LevelManager::GetSaveDataContainer(first)->AddSpawnable(*Scenes::Get<Spawnable>());
    Find("Nut(Clone)").count = 4;

    hero.Walk({20, 0, 0});
    Frames(5);
    EXPECT_EQ(Scenes::FindObject("Chunk 1")->transform().position(), Vector3(20, 0, 0));
    hero.Walk({41, 0, 0});
    Frames(5);
    EXPECT_FALSE(IsOpen("Valley 0"));
    EXPECT_TRUE(IsOpen("Valley 2"));

    Restart(); // leaving saves
    SaveManager::LoadLevelFromSlot(0);
    UntilReady();
    EXPECT_EQ(Scenes::Get<Wanderer>()->transform().position(), Vector3(41, 0, 0));
    Scenes::Get<Wanderer>()->Walk({20, 0, 0});
    Frames(5);
    EXPECT_EQ(Find("Post 1").loadedAt, Vector3(20, 0, 0)); // the chunk had its place by then
    Scenes::Get<Wanderer>()->Walk({0, 0, 0});
    Frames(70);
    EXPECT_EQ(Find("Post 0").count, 7);
    EXPECT_EQ(Find("Nut(Clone)").count, 4);
    EXPECT_EQ(Scenes::FindObject("Nut(Clone)")->transform().position(), Vector3(2, 0, 0));
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(LevelTest, ASecondManagerGoesUnnoticed)
{
    SaveManager::NewGame(0);
    UntilReady();
    SceneObject& second = SceneObject::Create("Second Manager");
    second.Add<LevelManager>();
    Frames();
    Destroy(&second);
    Frames();
    EXPECT_TRUE(LevelManager::isReady());
}

TEST_F(LevelTest, ADoorLeadsToItsSpawnPointAndBothLevelsKeepTheirState)
{
    SaveManager::NewGame(0);
    UntilReady();
    Find("Post 0").count = 2;
    SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Park);
    EXPECT_FALSE(SaveManager::Save());
    GoThroughDoor();
    EXPECT_EQ(Scenes::Get<Wanderer>()->transform().position(), Vector3(3, 0, 3));
    EXPECT_TRUE(IsOpen("Hut Cellar"));
    EXPECT_FALSE(IsOpen("Valley 0"));
    EXPECT_EQ(Scenes::GetAll<Spawnable>().size(), 1u); // from the nest
    Find("Clock").count = 12;
    Find("Front Gate/Lever").count = 1; // two of one template
    Find("Back Gate/Lever").count = 2;
    ASSERT_TRUE(SaveManager::Save());

    GoThroughDoor();
    EXPECT_EQ(Find("Post 0").count, 2);
    Scenes::Get<LevelLoader>()->Trigger();

    Restart(); // on the way: the door has saved where it leads
    SaveManager::LoadLevelFromSlot(0);
    UntilReady();
    EXPECT_EQ(Scenes::Get<Wanderer>()->transform().position(), Vector3(3, 0, 3));
    EXPECT_EQ(Find("Clock").count, 12);
    EXPECT_EQ(Find("Front Gate/Lever").count, 1);
    EXPECT_EQ(Find("Back Gate/Lever").count, 2);
    EXPECT_EQ(Scenes::GetAll<Spawnable>().size(), 1u);
}

TEST_F(LevelTest, WhatIsHiddenInAChestStaysInIt)
{
    SaveManager::NewGame(0);
    UntilReady();
    auto goThere = [] {
        Scenes::Get<Wanderer>()->Walk({41, 0, 0});
        Frames(70);
        return Scenes::GetAll<Spawnable>(true);
    };
    auto leaveAndGoOn = [&] {
        Restart(); // leaving saves
        SaveManager::LoadLevelFromSlot(0);
        UntilReady();
        return goThere();
    };
    goThere().at(0)->Get<Counting>()->count = 5;
    for (int round = 0; round < 2; ++round) {
        std::vector<Spawnable*> nuts = leaveAndGoOn();
        ASSERT_EQ(nuts.size(), 1u);
        EXPECT_FALSE(nuts[0]->object().activeInHierarchy());
        EXPECT_EQ(nuts[0]->Get<Counting>()->count, 5);
    }
    Scenes::GetAll<Spawnable>(true)[0]->object().parent()->SetActive(true);
    std::vector<Spawnable*> nuts = leaveAndGoOn();
    ASSERT_EQ(nuts.size(), 1u);
    EXPECT_TRUE(nuts[0]->object().activeInHierarchy()); // although the chest is shut again
}

/// Asks for another chunk in every frame.
static Routine WalkToAndFro(Wanderer& hero)
{
    for (float x = 41;; x = 41 - x) {
        hero.Walk({x, 0, 0});
        co_await NextFrame{};
    }
}

TEST_F(LevelTest, LeavingWhileChunksAreOnTheirWayLeavesNothingBehind)
{
    SaveManager::NewGame(0);
    UntilReady();
    Scenes::Get<Wanderer>()->Start(WalkToAndFro(*Scenes::Get<Wanderer>())); // up to the very moment
    LevelManager::instance()->UnloadForSplashReturn();
    LevelManager::LoadLevel(Assets::Load<LevelSettings>("02 Hut"), {}, false); // too late
    Play(5);
    EXPECT_FALSE(IsOpen("Valley 0"));
    EXPECT_FALSE(IsOpen("Valley 1"));
    EXPECT_FALSE(IsOpen("Hut"));
    EXPECT_EQ(Scenes::Get<Wanderer>(), nullptr);
    SaveManager::LoadLevelFromSlot(0);
    UntilReady();
    EXPECT_TRUE(IsOpen("Valley 0"));
}

TEST_F(LevelTest, WhatWasDespawnedStaysAwayAndNewGamesBeginClean)
{
    SaveManager::NewGame(0);
    UntilReady();
    SpawnManager::Despawn("nut-2");
    ASSERT_TRUE(SaveManager::Save());
    SaveManager::LoadLevelFromSlot(0);
    Frames();
    UntilReady();
    EXPECT_EQ(SpawnManager::Spawn("Nut", {}, Math::identity, "nut-2"), nullptr);
    EXPECT_NE(SpawnManager::Spawn("Nut", {}, Math::identity, "nut-2"), nullptr);

    SpawnManager::Despawn("nut-3");
    ASSERT_TRUE(SaveManager::Save());
    SaveManager::NewGame(1);
    Frames();
    UntilReady();
    EXPECT_NE(SpawnManager::Spawn("Nut", {}, Math::identity, "nut-3"), nullptr);
}

TEST_F(LevelTest, ADoorCanLeadFarIntoAnOpenWorld)
{
    SaveManager::NewGame(0);
    UntilReady();
    auto* valley = Assets::Load<LevelSettings>("Valley");
    Log::Capture log;
    for (const char* spawnPoint : {"Far", "Nowhere"}) {
        LevelManager::LoadLevel(valley, {.spawnPointName = spawnPoint}, false);
        UntilReady();
        bool isFar = spawnPoint == std::string("Far");
        EXPECT_EQ(Scenes::Get<Wanderer>()->transform().position(),
                  isFar ? Vector3(41, 0, 0) : Vector3(1, 0, 2));
        EXPECT_NE(log.Has("no spawn point"), isFar);
    }
}

TEST_F(LevelTest, TheOldLevelCantWriteIntoASaveThatIsBeingLoaded)
{
    SaveManager::NewGame(0);
    UntilReady();
    Find("Post 0").count = 1;
    ASSERT_TRUE(SaveManager::Save());
    SaveManager::LoadLevelFromSlot(0);
    PersistentDataManager::SetOtherData("late", "", [](SaveData& data) { data.SetInt("v", 1); });
    Frames();
    PersistentDataManager::CleanSaveChunk("Valley 0");
    UntilReady();
    EXPECT_FALSE(PersistentDataManager::HasOtherData("late"));
    EXPECT_EQ(Find("Post 0").count, 1);
}

TEST_F(LevelTest, WhatBelongsToNoLevelIsSavedByItsHandler)
{
    Scenes::Keep(Clone(*Assets::Load<SceneObject>("Keeper")));
    Counting& lamp = *Scenes::GetAll<Counting>()[0];
    lamp.count = 2;
    SaveManager::NewGame(0);
    UntilReady();
    EXPECT_EQ(lamp.count, 2); // no save tells of it yet
    lamp.count = 5;
    ASSERT_TRUE(SaveManager::Save());
    lamp.count = 6;
    SaveManager::LoadLevelFromSlot(0);
    Frames();
    UntilReady();
    EXPECT_EQ(lamp.count, 5);
}

TEST_F(LevelTest, AfterTheEndTheSlotGoesOnFromBeforeIt)
{
    SaveManager::NewGame(0);
    UntilReady();
    SceneObject& end = SceneObject::Create("End");
    Find("Post 0").count = 1;
    for (const char* card : {"Read", "Waiting"})
        Owed::Add("cards", card);
    end.Add<CompleteReturnSaveStateGenerator>().Trigger();
    Find("Post 0").count = 2;
    Owed::Settle("cards", "Read");
    end.Add<TriggerGameCompleteState>().Trigger();
    EXPECT_FALSE(SaveManager::Save());
    SaveManager::LoadLevelFromSlot(0);
    Frames();
    UntilReady();
    EXPECT_EQ(Find("Post 0").count, 1);
    EXPECT_EQ(Owed::All("cards"), std::vector<std::string>{"Waiting"});
    EXPECT_TRUE(SaveManager::Save());
}

TEST_F(LevelTest, MakersSaveAndLoadWithAKey)
{
    SceneObject::Create("Tester").Add<SaveTester>();
    InputDevice& keyboard = *InputDevices::Add("Keyboard");
    auto press = [&](std::vector<const char*> keys) {
        for (float down : {1, 0}) {
            for (const char* key : keys)
                Input::Send(*keyboard.Find(key), {down, 0});
            Frames();
        }
    };
    SaveManager::NewGame(0);
    UntilReady();
    Find("Post 0").count = 8;
    press({"leftAlt", "leftShift", "3"});
    Find("Post 0").count = 9;
    press({"3"});
    EXPECT_TRUE(LevelManager::isReady());
    press({"leftAlt", "3"});
    EXPECT_FALSE(LevelManager::isReady());
    UntilReady();
    EXPECT_EQ(Find("Post 0").count, 8);
}

TEST_F(LevelTest, MakersBeginWhereTheyMarkedTheLevel)
{
    Files::Path content = Files::content();
    Files::Write(content / "resources/Data/Load Settings.asset.json", R"({"type": "LoadSettings"})");
    Files::Write(content / "settings/Important Initialise Settings.asset.json",
                 R"({"type": "ImportantInitialiseAssetSettings"})");
    Files::Write(content / "scenes/Levels/Hut Cellar.scene.json", R"({"objects": [
        {"name": "Here", "position": [7, 0, 1], "components": {"LevelEditorSpawnPoint": {}}}]})");
    Files::Write(content / "scenes/Trial.scene.json",
                 R"({"objects": [{"name": "Start", "components": {"StartingLevel": {"level": "02 Hut"}}}]})");
    PerRunBase::ResetAll();
    Files::SetContent(content);
    Begin();
    Scenes::Load("Trial");
    UntilReady();
    EXPECT_EQ(Scenes::Get<Wanderer>()->transform().position(), Vector3(7, 0, 1));
    EXPECT_EQ(Scenes::FindObject("Start"), nullptr);

    auto* mark = Scenes::Get<LevelEditorSpawnPoint>();
    for (const char* text : {"1;2;3", "1, 2", "1, 2, 3, 4", "1, 2, x", ""}) {
        mark->SetParsePosition(text);
        EXPECT_EQ(mark->parsePosition(), "7, 0, 1") << text;
    }
    mark->SetParsePosition(" 1.5, -2 ,3e1 ");
    EXPECT_EQ(mark->parsePosition(), "1.5, -2, 30");
}
