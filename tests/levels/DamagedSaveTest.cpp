#include "levels/LevelWorld.h"

#include "engine/FullDisk.h"

#include <random>

/// Slots that are damaged, or can't be written, on the road that a player takes.
class DamagedSaveTest : public LevelWorld {
protected:
    DamagedSaveTest()
    {
        SaveManager::NewGame(0);
        UntilReady();
        SpawnManager::Spawn("Nut", {2, 0, 0}, Math::identity, "nut-1",
                            LevelManager::GetSpawnParentAt({2, 0, 0}));
        LevelManager::GetSaveDataContainer(Scenes::Named("Valley 0"))
            ->AddSpawnable(*Scenes::Get<Spawnable>());
        Find("Post 0").count = 3;
        EXPECT_TRUE(SaveManager::Save());
        saved = Slot();
    }

    static Files::Path File(const char* name) { return Files::persistentData() / "Saves" / name; }
    static std::string Slot(const char* name = "SaveSlot0.json")
    {
        return Files::Read(File(name)).value_or("");
    }

    static void ReturnToMenu()
    {
        LevelManager::instance()->UnloadForSplashReturn();
        Play(3.2f);
    }

    /// Continues the slot from the menu; whether a level came of it.
    static bool Continue(const std::string& slot)
    {
        ReturnToMenu();
        Files::Write(File("SaveSlot0.json"), slot);
        SaveManager::LoadLevelFromSlot(0);
        Play(5);
        return LevelManager::isReady() && Scenes::Get<Wanderer>();
    }

    std::string With(const std::string& part, const std::string& replacement) const
    {
        std::string text = saved;
        size_t at = text.find(part);
        EXPECT_NE(at, std::string::npos) << part << " in " << text;
        return text.replace(at, part.size(), replacement);
    }

    std::string saved;
};

TEST_F(DamagedSaveTest, DamageIsToldOfAndTheRestGoesOn)
{
    const std::string player = R"("PlayerPosition": [
      1.0,)";
    std::string nested = R"("other": )" + std::string(100'000, '[');
    struct Case {
        std::string slot;
        bool plays;
        const char* report;
        int count = 3; // of the post, afterwards
    } cases[] = {
        {saved.substr(0, saved.size() / 2), false, "SaveSlot0\" is damaged"},
        {With("\"level\"", nested + ", \"level\""), false, "SaveSlot0\" is damaged"},
        {With(player, R"("PlayerPosition": [1e999,)"), false, "SaveSlot0\" is damaged"},
        {With(player, R"("PlayerPosition": [1e30,)"), true, "the player is nowhere"},
        {With("\"Valley\"", "\"../../Valley\""), true, "there is no level"},
        {With("\"spawnableID\": \"Nut\"", "\"spawnableID\": \"Nought\""), true, "there is no \"Nought\""},
        {With("\"Valley 0\":", "\"Valley 0\": 5, \"Another\":"), true, "\"Valley 0\"", 0},
        {R"({"other": 5, )" + With("\"other\"", "\"another\"").substr(1), true, "\"other\""},
    };
    for (const Case& each : cases) {
        std::filesystem::remove(File("SaveSlot0.damaged.json"));
        Log::Capture log;
        EXPECT_EQ(Continue(each.slot), each.plays) << each.report << "\n" << log.text;
        EXPECT_TRUE(log.Has(each.report)) << each.report << "\n" << log.text;
        if (each.plays) {
            EXPECT_EQ(Find("Post 0").count, each.count) << each.report;
            EXPECT_TRUE(SaveManager::Save());
        }
        EXPECT_TRUE(Slot("SaveSlot0.damaged.json") == each.slot) << each.report;
    }
}

/// Puts another value in place of one somewhere in the tree.
static void Damage(Json node, std::mt19937& chance)
{
    static const char* const values[] = {
        "null", "true", "-1", "1e30", "9223372036854775807", "\"x\"", "[]", "{}", "[1e38, -1e38, 1]"};
    Json value = Json::Parse(std::string("[") + values[chance() % std::size(values)] + "]").At(0);
    size_t index = chance() % std::max<size_t>(node.size(), 1);
    Json child = node.isObject() ? node.members()[index].second : node.At(index);
    if (child.size() > 0 && chance() % 4)
        return Damage(child, chance);
    node.isObject() ? node.Set(std::string(node.members()[index].first), value) : node.SetAt(index, value);
}

TEST_F(DamagedSaveTest, AnyWrongValueLeavesAGameThatCanBePlayedAndSaved)
{
    std::mt19937 chance(7);
    int played = 0;
    for (int i = 0; i < 150; ++i) {
        Json tree = Json::Parse(saved);
        Damage(tree, chance);
        Damage(tree, chance);
        Log::Capture log;
        if (Continue(tree.ToText())) {
            ++played;
            Scenes::Get<Wanderer>()->Walk({20, 0, 0});
            Frames(3);
            EXPECT_TRUE(SaveManager::Save()) << tree.ToText();
        } else {
            EXPECT_TRUE(log.Has("damaged")) << tree.ToText();
        }
    }
    EXPECT_GT(played, 100);
    EXPECT_TRUE(Continue(saved));
    EXPECT_EQ(Find("Post 0").count, 3);
}

TEST_F(DamagedSaveTest, WhatCannotBeReadIsKeptWhenANewGameTakesItsPlace)
{
    ReturnToMenu();
    std::filesystem::rename(File("SaveSlot0.json"), File("sound"));
    std::filesystem::create_symlink("/proc/self/mem", File("SaveSlot0.json")); // reading there is an error
    Log::Capture log;
    EXPECT_TRUE(PersistentDataManager::HasFile("SaveSlot0", true));
    EXPECT_TRUE(log.Has("SaveSlot0.json can't be read: "));
    SaveManager::NewGame(0);
    UntilReady();
    EXPECT_TRUE(std::filesystem::is_symlink(File("SaveSlot0.damaged.json")));
    EXPECT_FALSE(Slot().empty());
    EXPECT_FALSE(PersistentDataManager::HasFile("SaveSlot1", true));
}

TEST_F(DamagedSaveTest, TheEndOfTheTaleTakesNoSoundSaveAway)
{
    Files::Write(File("SaveSlot0_temp_complete.json"), "{");
    SaveManager::ReplaceSaveFileWithTempCompleteFile();
    EXPECT_EQ(Slot(), saved);
}

TEST_F(DamagedSaveTest, AFullDiskLosesNothing)
{
    Find("Post 0").count = 4;
    Log::Capture log;
    {
        FullDisk disk;
        EXPECT_FALSE(SaveManager::Save());
    }
    EXPECT_TRUE(log.Has("\"SaveSlot0\" was not saved"));
    EXPECT_EQ(Slot(), saved);

    // Who is caught begins anew from what could not be written.
    Find("Post 0").count = 5;
    {
        FullDisk disk;
        SaveManager::SetLastingData("caught", [](SaveData& data) { data.SetBool("was", true); });
    }
    SaveManager::ReLoad();
    Play(5);
    EXPECT_EQ(Find("Post 0").count, 4);
    EXPECT_TRUE(PersistentDataManager::GetOtherData("caught").GetBool("was"));
    EXPECT_TRUE(SaveManager::Save()); // there is room again

    // Who leaves where nothing may be saved keeps what he had before.
    Find("Post 0").count = 6;
    {
        FullDisk disk;
        EXPECT_FALSE(SaveManager::Save());
        SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::SceneLoader, "test");
        EXPECT_FALSE(SaveManager::SaveForLeaving());
    }
    std::string before = Slot();
    Find("Post 0").count = 7;
    EXPECT_TRUE(SaveManager::CreateTempCompleteSaveState()); // another file
    EXPECT_TRUE(SaveManager::SaveForLeaving());
    EXPECT_NE(Slot(), before);
    SaveManager::ReEnableSaving(SaveManager::SaveBlocker::SceneLoader);
    SaveManager::ReLoad();
    Play(5);
    EXPECT_EQ(Find("Post 0").count, 6);

    // A new game can be played all the same.
    ReturnToMenu();
    {
        FullDisk disk;
        SaveManager::NewGame(0);
    }
    UntilReady();
    EXPECT_EQ(Find("Post 0").count, 0);
    SaveManager::ReLoad();
    Play(5);
    EXPECT_EQ(Find("Post 0").count, 0);
    EXPECT_TRUE(SaveManager::Save());

    // Nor is it lost when he leaves while it loads, and no other tale gives way to it.
    ReturnToMenu();
    before = Slot();
    {
        FullDisk disk;
        SaveManager::NewGame(1);
    }
    EXPECT_TRUE(SaveManager::SaveForLeaving());
    EXPECT_EQ(Slot(), before);
    EXPECT_FALSE(Slot("SaveSlot1.json").empty());

    // Who comes into the menu without leaving, as after the credits, goes on from where he was.
    UntilReady();
    Find("Post 0").count = 8;
    {
        FullDisk disk;
        EXPECT_FALSE(SaveManager::Save());
    }
    SaveManager::LoadLevelFromSlot(1);
    Play(5);
    EXPECT_EQ(Find("Post 0").count, 8);
}
