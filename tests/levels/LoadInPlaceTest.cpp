/*
 * Checks that a nut authored in a level at three times its size comes back from a save as the same
 * single object, with its place, size and counter, and that references to it still resolve. The
 * fixture edits the scene file before a new game starts, so a test begins with the nut on its
 * shelf. Tests then move, carry or destroy it, save, restart and load slot 0. The nut is looked up
 * afresh through its owner afterwards, so no pointer has to survive a restart.
 */
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "levels/LevelWorld.h"

/// Refers to something in its scene.
struct Owner : Component {
    Ref<SceneObject> thing;
};
// Lets scene JSON set the reference; the constructor below gives it as the path "Shelf/Nut".
COMPONENT(Owner).field("thing", &Owner::thing);

/// On a shelf of the valley's first chunk lies a nut that was made three times as large, and somebody owns it.
struct LoadInPlaceTest : LevelWorld {
    LoadInPlaceTest()
    {
        Files::Path scene = Files::content() / "scenes/Levels/Valley 0.scene.json";
        std::string text = *Files::Read(scene);
        std::string start = R"({"name": "Start",)";
        // The new objects go in right before the "Start" object. The scene must contain that
        // marker character for character, otherwise find() gives npos and insert() throws.
        text.insert(text.find(start), R"(
            {"name": "Shelf", "position": [2, 1, 0], "children": [
                {"name": "Nut", "template": "templates/Nut", "scale": [3, 3, 3], "components": {"GuidComponent": {"guid": "big"}}}]},
            {"name": "Owner", "components": {"Owner": {"thing": "Shelf/Nut"}}},)");
        // Has to happen before NewGame, so that the level is opened with the nut in it.
        Files::Write(scene, text);
        SaveManager::NewGame(0);
        UntilReady();
    }

    static SceneObject* Owned() { return Scenes::Get<Owner>()->thing; }
    // The container of whichever scene holds the nut at this moment. Needs a living nut, since
    // Owned() is dereferenced.
    static ISaveDataContainer& Chunk() { return *LevelManager::GetSaveDataContainer(Owned()->scene()); }

    // A failed save ends just this helper; the calling test goes on.
    static void SaveAndContinue()
    {
        ASSERT_TRUE(SaveManager::Save());
        Restart();
        SaveManager::LoadLevelFromSlot(0);
        UntilReady();
    }
};

TEST_F(LoadInPlaceTest, ItIsAsItWasPlacedWhereverItWasLeft)
{
    // The cases share one game and build on each other: "left there" changes nothing and expects
    // the place that "put down" gave, so their order matters.
    struct Case {
        const char* what;
        void (*happens)(SceneObject& nut);
        const char* path;
        Vector3 position;
    } cases[] = {
        {"untouched", [](SceneObject&) {}, "Chunk 0/Shelf/Nut", {2, 1, 0}},
        {"pushed",
         [](SceneObject& nut) {
             nut.transform().SetPosition({2, 1, 1});
         },
         "Chunk 0/Shelf/Nut",
         {2, 1, 1}},
        {"put down",
         [](SceneObject& nut) {
             // Off its shelf the nut hangs directly under the chunk's spawn parent, hence the
             // shorter path. The position is set last so that the change of parent can't alter it.
             nut.SetParent(Chunk().spawnParent());
             nut.transform().SetPosition({5, 0, 5});
         },
         "Chunk 0/Nut",
         {5, 0, 5}},
        {"left there", [](SceneObject&) {}, "Chunk 0/Nut", {5, 0, 5}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        each.happens(*Owned());
        // Raised before saving and carried from round to round, which shows that component state
        // is kept along with the place.
        int count = ++Owned()->Get<Counting>()->count;
        SaveAndContinue();
        ASSERT_NE(Owned(), nullptr);
        EXPECT_EQ(Owned()->path(), each.path);
        EXPECT_EQ(Owned()->transform().position(), each.position);
        EXPECT_EQ(Owned()->transform().lossyScale(), Vector3(3));
        EXPECT_EQ(Owned()->Get<Counting>()->count, count);
        EXPECT_EQ(Scenes::GetAll<Spawnable>(true).size(), 1u);
    }
    // The scene file still places a nut on the shelf, so an empty reference after loading shows
    // that the save remembers its destruction.
    DestroyNow(Owned());
    SaveAndContinue();
    EXPECT_EQ(Owned(), nullptr);
}

TEST_F(LoadInPlaceTest, ItIsTheSameOneInTheHerosHand)
{
    // The nut leaves the chunk's save and is noted as held in the player's data, under the same
    // "big" that the scene gives as its guid.
    Chunk().RemoveSpawnable(*Owned()->Get<Spawnable>());
    PersistentDataManager::playerData().Set("holding", Json::Object({{"id", "Nut"}, {"identifier", "big"}}));
    SaveAndContinue();
    ASSERT_NE(Owned(), nullptr);
    EXPECT_FALSE(Owned()->activeInHierarchy());
    SceneObject& hand = SceneObject::Create("Hand");
    // Asking for that identifier must hand out the object that waited inactive since loading, not
    // a second nut; the owner's reference therefore stays right.
    Spawnable* carried = SpawnManager::SpawnLocal("Nut", {}, Math::identity, "big", &hand);
    EXPECT_EQ(&carried->object(), Owned());
    EXPECT_TRUE(Owned()->activeInHierarchy());
}

TEST_F(LoadInPlaceTest, InAnotherSceneItKeepsItsSize)
{
    // From 20 both chunks can be reached, so the nut can be handed from one container to the
    // other. At 41 the first chunk has closed.
    Scenes::Get<Wanderer>()->Walk({20, 0, 0});
    Frames(70);
    Spawnable& nut = *Owned()->Get<Spawnable>();
    Chunk().RemoveSpawnable(nut);
    ISaveDataContainer& next = *LevelManager::GetSaveDataContainer(Scenes::Named("Valley 1"));
    nut.object().SetParent(next.spawnParent());
    next.AddSpawnable(nut);
    Scenes::Get<Wanderer>()->Walk({41, 0, 0});
    Frames(70);
    ASSERT_FALSE(IsOpen("Valley 0"));
    // The second round saves what the first one loaded, so a scale that was dropped or applied
    // twice would show as 1 or 9 instead of 3.
    for (int round = 0; round < 2; ++round) {
        SaveAndContinue();
        Scenes::Get<Wanderer>()->Walk({20, 0, 0});
        Frames(70);
        std::vector<Spawnable*> nuts = Scenes::Named("Valley 1")->GetAll<Spawnable>();
        ASSERT_EQ(nuts.size(), 1u);
        EXPECT_EQ(nuts[0]->transform().lossyScale(), Vector3(3));
    }
    EXPECT_EQ(&Scenes::Get<Spawnable>()->object(), Owned()); // the first chunk has been there all the time
    Scenes::Get<Wanderer>()->Walk({0, 0, 0});
    Frames(70);
    EXPECT_EQ(Scenes::GetAll<Spawnable>().size(), 0u); // it isn't on its shelf again
}

TEST_F(LoadInPlaceTest, SavesOfEarlierGamesFindIt)
{
    ASSERT_TRUE(SaveManager::Save());
    Files::Path slot;
    // The slot's file is recognised by the nut's guid in its text.
    for (const auto& file : std::filesystem::directory_iterator(Files::persistentData() / "Saves"))
        if (Files::Read(file)->find("\"big\"") != std::string::npos)
            slot = file;
    Json save = Json::Parse(*Files::Read(slot));
    // The edits below go through entry and are expected in save.ToText(), so the test relies on
    // entry referring into save.
    Json entry = save["chunks"]["Valley 0"]["spawnables"]["big"];
    ASSERT_TRUE(entry);
    // Brings the entry into the earlier form: a plain position and no scale. The size of 3 must
    // then come from the scene, while the position (4, 0, 4) comes from the save.
    entry.Remove("at");
    entry["saveData"].Remove("scale");
    entry.Set("position", SaveData::ToJson(Vector3(4, 0, 4)));
    Restart();
    Files::Write(slot, save.ToText());
    SaveManager::LoadLevelFromSlot(0);
    UntilReady();
    ASSERT_NE(Owned(), nullptr);
    EXPECT_EQ(Owned()->transform().position(), Vector3(4, 0, 4));
    EXPECT_EQ(Owned()->transform().lossyScale(), Vector3(3));
}
