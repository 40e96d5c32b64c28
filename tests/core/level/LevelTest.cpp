/*
 * Plays through a small authored game: a valley of three chunks that stream in and out, and a hut
 * behind a door. The fixture writes the content first and then creates the managers; a test starts
 * or loads a game and waits with UntilReady before it touches any object. State is followed
 * through the count of Counting objects, which is saved, and through the hero's position. Restart
 * throws away what is in memory but keeps the folders, so whatever is found afterwards came from
 * the save.
 */
#include "core/level/GameManager.h"
#include "core/level/LevelManager.h"
#include "core/level/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/ISaveDataContainer.h"
#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

/// Stands for the hero: goes where it is told.
struct Wanderer : Component {
    void OnCreate() override
    {
        // Persistent, so a reset of the ordinary listeners doesn't cut the hero off.
        Messenger::AddPersistentListener<CPlayerLoadPosition, &Wanderer::OnLoad>(this);
        Messenger::AddPersistentListener<CTeleportPlayer, &Wanderer::OnTeleport>(this);
        Messenger::AddPersistentListener<QPlayerPosition, &Wanderer::OnAsk>(this);
    }
    void OnLoad(CPlayerLoadPosition& message) { Walk(message.position); }
    void OnTeleport(CTeleportPlayer& message) { Walk(message.position); }
    void OnAsk(QPlayerPosition& query) { query.safeSavePosition = transform().position(); }
    void Walk(Vector3 position)
    {
        // Moves before it tells, so that whoever reacts and asks for the position gets the new
        // one.
        transform().SetPosition(position);
        Messenger::Dispatch(NPlayerPositionChange{.position = position});
    }
};
COMPONENT(Wanderer);

struct Counting : Saver, IOrvanelBehaviour, ICriticalAwake {
    // Only count goes into the save. The other two start at zero with each new object and show how
    // often that one was woken.
    int count = 0, awakes = 0, criticalAwakes = 0;

    void Save(SaveData& data) override { data.SetInt("count", count); }
    void Load(const SaveData& data) override { count = data.GetInt("count"); }
    Routine ManualAwake() override
    {
        ++awakes;
        co_return;
    }
    void CriticalAwake() override { ++criticalAwakes; }
};
COMPONENT(Counting).base<Saver>();

// Builds a scene with one chunk and one post: "1" gives "Chunk 1" and "Post 1" with the guid
// "post-1", the same at each load. The extra text lands behind the post in the list of children,
// so it has to begin with a comma.
static std::string Chunk(const std::string& x, const std::string& extra = "")
{
    return R"({"objects": [{"name": "Chunk )" + x + R"(", "components": {
        "SceneSaveDataContainer": {}, "LevelChunkManager": {"saveableContainer": "Chunk )" + x + R"(", "behaviours": ["Post )" + x + R"("]}},
        "children": [{"name": "Post )" + x + R"(", "components": {"GuidComponent": {"guid": "post-)" + x + R"("}, "Counting": {}}})" +
           extra + "]}]}";
}

class LevelTest : public World {
protected:
    LevelTest()
    {
        std::string spawnPoint = R"(, {"name": "Start", "position": [1, 0, 2], "components": {"LevelSpawnPoint": {}}})";
        std::string gate = R"(, {"name": "Gate", "position": [3, 0, 3], "components": {"LevelSpawnPoint": {"spawnPointName": "Gate"}}})";
        // Must live until Author returns, as it is handed pointers into these strings. Only the
        // first chunk has a spawn point, and that one has no name.
        std::string chunks[3] = {Chunk("0", spawnPoint), Chunk("1"), Chunk("2")};
        Author({
            {"catalogue.json", R"({"folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"},
                                   "labels": {"Spawnables": ["templates/"]}})"},
            {"settings/Game Settings.asset.json", R"({"type": "GameSettings", "playerTemplate": "asset:Wanderer", "startLevel": {"level": "Valley"}})"},
            {"settings/JumpSettings.asset.json", R"({"type": "JumpSettings"})"},
            {"Wanderer.template.json", R"({"name": "Wanderer", "components": {"Wanderer": {}}})"},
            {"templates/Nut.template.json", R"({"name": "Nut", "components": {"GuidComponent": {}, "Spawnable": {"spawnableID": "Nut"}, "Counting": {}}})"},
            {"levels/Valley.asset.json", R"({"type": "ChunkedLevelSettings", "sceneParent": "Valley Parent", "sceneStart": "Valley 0", "levelUnloadRectangle": [20, 20],
                "chunks": [{"x": 0, "y": 0, "scene": "Valley 0"}, {"x": 1, "y": 0, "scene": "Valley 1"}, {"x": 2, "y": 0, "scene": "Valley 2"}]})"},
            {"levels/Hut.asset.json", R"({"type": "SingleLevelSettings", "scene": "Hut", "areaGroups": [{"name": "Cellar", "scenes": ["Hut Cellar"]}]})"},
            {"scenes/Levels/Valley Parent.scene.json", R"({"objects": []})"},
            {"scenes/Levels/Valley 0.scene.json", chunks[0].c_str()},
            {"scenes/Levels/Valley 1.scene.json", chunks[1].c_str()},
            {"scenes/Levels/Valley 2.scene.json", chunks[2].c_str()},
            {"scenes/Levels/Hut.scene.json", (R"({"objects": [{"name": "Clock", "components": {"GuidComponent": {"guid": "clock"}, "Counting": {}}})" + gate + "]}").c_str()},
            {"scenes/Levels/Hut Cellar.scene.json", R"({"objects": [{"name": "Barrel"}]})"},
        });
        Begin();
    }

    // Separate from the constructor because Restart needs the managers again, over content that is
    // already written.
    static void Begin()
    {
        SceneObject& managers = SceneObject::Create("Managers");
        managers.Add<GameManager>();
        managers.Add<LevelManager>();
        managers.Add<SpawnManager>();
    }

    static void Restart()
    {
        // Read before ResetAll and set again before the managers exist, so the new run finds the
        // same saves and content.
        Files::Path data = Files::persistentData(), content = Files::content();
        Scenes::Quit();
        PerRunBase::ResetAll();
        Files::SetPersistentData(data);
        Files::SetContent(content);
        Begin();
    }

    static void UntilReady()
    {
        // The limit turns a load that hangs into a failure. The assertion leaves only this
        // function, so the test itself goes on.
        for (int i = 0; i < 2000 && !LevelManager::isReady(); ++i)
            Frames();
        ASSERT_TRUE(LevelManager::isReady());
        Frames(5);
    }

    // The object must be in an open scene and have a Counting; a missing one isn't caught here.
    static Counting& Find(const char* name) { return *Scenes::FindObject(name)->Get<Counting>(); }
    static bool IsOpen(const char* scene) { return Scenes::Named(scene) != nullptr; }
};

TEST_F(LevelTest, AnOpenWorldStreamsAndComesBackAsItWasLeft)
{
    SaveManager::NewGame(0);
    UntilReady();
    Wanderer& hero = *Scenes::Get<Wanderer>();
    // The position of the spawn point without a name.
    EXPECT_EQ(hero.transform().position(), Vector3(1, 0, 2));
    EXPECT_TRUE(IsOpen("Valley 0"));
    EXPECT_FALSE(IsOpen("Valley 1"));
    EXPECT_EQ(Find("Post 0").awakes, 1);
    EXPECT_EQ(Find("Post 0").criticalAwakes, 1);

    Find("Post 0").count = 7;
    Scene* first = Scenes::Named("Valley 0");
    // Spawned below the parent for its own position, and then entered in the container of the
    // first chunk, so that it is saved and closed along with that chunk.
    SpawnManager::Spawn("Nut", {2, 0, 0}, Math::identity, "nut-1", LevelManager::GetSpawnParentAt({2, 0, 0}));
    LevelManager::GetSaveDataContainer(first)->AddSpawnable(*Scenes::Get<Spawnable>());
    Find("Nut(Clone)").count = 4;

    hero.Walk({20, 0, 0});
    Frames(5);
    // The chunk with x = 1 stands at 20, so at 41 the hero is well past it and two chunks away
    // from the first.
    EXPECT_EQ(Scenes::FindObject("Chunk 1")->transform().position(), Vector3(20, 0, 0));
    hero.Walk({41, 0, 0});
    Frames(5);
    EXPECT_FALSE(IsOpen("Valley 0"));
    EXPECT_TRUE(IsOpen("Valley 2"));
    // The first chunk is closed by now, so its post and nut must have been remembered when it
    // went.
    ASSERT_TRUE(SaveManager::Save());

    Restart();
    SaveManager::LoadLevelFromSlot(0);
    UntilReady();
    EXPECT_EQ(Scenes::Get<Wanderer>()->transform().position(), Vector3(41, 0, 0));
    Scenes::Get<Wanderer>()->Walk({0, 0, 0});
    // Gives the first chunk time to stream in again before its objects are looked up.
    Frames(70);
    EXPECT_EQ(Find("Post 0").count, 7);
    EXPECT_EQ(Find("Nut(Clone)").count, 4);
    EXPECT_EQ(Scenes::FindObject("Nut(Clone)")->transform().position(), Vector3(2, 0, 0));
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(LevelTest, ADoorLeadsToItsSpawnPointAndBothLevelsKeepTheirState)
{
    SaveManager::NewGame(0);
    UntilReady();
    Find("Post 0").count = 2;
    LevelSettings* hut = Assets::Load<LevelSettings>("Hut");
    SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Park);
    // The blocker refuses an ordinary save, but SaveEntry still gets through.
    EXPECT_FALSE(SaveManager::Save());
    ASSERT_TRUE(SaveManager::SaveEntry(*hut, "Gate"));
    // The name picks the spawn point at (3, 0, 3) in the hut. Readiness is gone as soon as this
    // returns, so UntilReady really waits.
    LevelManager::LoadLevel(hut, {.spawnPointName = "Gate"}, false);
    EXPECT_FALSE(LevelManager::isReady());
    UntilReady();
    EXPECT_EQ(Scenes::Get<Wanderer>()->transform().position(), Vector3(3, 0, 3));
    // The scene of an area group opens with its level.
    EXPECT_TRUE(IsOpen("Hut Cellar"));
    EXPECT_FALSE(IsOpen("Valley 0"));
    Find("Clock").count = 12;
    // Works again, because the new level has lifted the blocker.
    ASSERT_TRUE(SaveManager::Save());

    LevelManager::LoadLevel(Assets::Load<LevelSettings>("Valley"), {}, false);
    UntilReady();
    // Remembered across the visit to the hut, although the ordinary save was refused.
    EXPECT_EQ(Find("Post 0").count, 2);

    Restart();
    SaveManager::LoadLevelFromSlot(0);
    UntilReady();
    // The last save was made in the hut, so the game resumes there and not in the valley.
    EXPECT_EQ(Find("Clock").count, 12);
}

TEST_F(LevelTest, LeavingWhileChunksAreOnTheirWayLeavesNothingBehind)
{
    SaveManager::NewGame(0);
    UntilReady();
    Scenes::Get<Wanderer>()->Walk({20, 0, 0}); // asks for the next chunk
    LevelManager::instance()->UnloadForSplashReturn();
    LevelManager::LoadLevel(Assets::Load<LevelSettings>("Hut"), {}, false); // too late
    // Time enough for a late chunk or the refused hut to turn up, if anything still loaded them.
    Play(5);
    EXPECT_FALSE(IsOpen("Valley 0"));
    EXPECT_FALSE(IsOpen("Valley 1"));
    EXPECT_FALSE(IsOpen("Hut"));
    EXPECT_EQ(Scenes::Get<Wanderer>(), nullptr);
    // The slot can be loaded although this test never called Save.
    SaveManager::LoadLevelFromSlot(0);
    UntilReady();
    EXPECT_TRUE(IsOpen("Valley 0"));
}

TEST_F(LevelTest, WhatWasDespawnedStaysAwayAndNewGamesBeginClean)
{
    SaveManager::NewGame(0);
    UntilReady();
    // Nothing with this id was spawned here; the despawn is remembered by id alone.
    SpawnManager::Despawn("nut-2");
    ASSERT_TRUE(SaveManager::Save());
    SaveManager::LoadLevelFromSlot(0);
    // Without this frame UntilReady might still find the old level ready.
    Frames();
    UntilReady();
    // The remembered despawn swallows one spawn and is used up by it, so the same call succeeds
    // the second time.
    EXPECT_EQ(SpawnManager::Spawn("Nut", {}, Math::identity, "nut-2"), nullptr);
    EXPECT_NE(SpawnManager::Spawn("Nut", {}, Math::identity, "nut-2"), nullptr);

    SpawnManager::Despawn("nut-3");
    ASSERT_TRUE(SaveManager::Save());
    SaveManager::NewGame(1);
    Frames();
    UntilReady();
    // The despawn was saved in slot 0 and must not reach a new game in slot 1.
    EXPECT_NE(SpawnManager::Spawn("Nut", {}, Math::identity, "nut-3"), nullptr);
}
