/*
 * Follows saved values from a component or a keyed record into the live tree, from there into a
 * slot's file, and back. PersistentDataManager is used through static calls, so the tree is shared
 * by whoever calls it, and loading a slot replaces it. The later tests feed it damaged files and
 * values, which must be logged, kept aside and read as if absent.
 */
#include "core/save/ISaveable.h"
#include "core/save/PersistentDataManager.h"
#include "engine/World.h"
#include "engine/object/SceneObject.h"
#include "engine/run/Log.h"

using Data = PersistentDataManager;

// Looks at the slot files directly, so that what was written is checked without the loading code.
// A missing file reads as an empty text.
class PersistentDataTest : public World {
protected:
    const Files::Path saves = Files::persistentData() / "Saves";

    std::string Slot(const std::string& name) const { return Files::Read(saves / (name + ".json")).value_or(""); }
};

struct Lamp : Component, ISaveable {
    std::string guid = "lamp-guid";
    int lit = 0;

    std::string identifier() const override { return guid; }
    void Save(SaveData& data) override
    {
        if (lit)
            data.SetInt("lit", lit);
        // With lit at 3 the record already holds a value and this call changes nothing; if it
        // overwrote, the expected text below would show 99.
        data.SetInt("lit", 99); // the first value stays
    }
    void Load(const SaveData& data) override { lit = data.GetInt("lit"); }
};

TEST_F(PersistentDataTest, SavingObjectsFindTheirRecordByGuidAndClass)
{
    SceneObject& room = SceneObject::Create("Room");
    Lamp& lamp = SceneObject::Create("Lamp", &room).Add<Lamp>();
    lamp.lit = 3;
    Json chunk = Json::Object();
    // The null is skipped. The lamp stands under Room, but the path in its record starts below
    // that root: "/Lamp".
    SaveDataUtils::SaveSaveables(chunk, {&lamp, nullptr}, "Room");
    EXPECT_EQ(chunk.ToText(0), R"({"lamp-guid":{"Object":"/Lamp","Lamp":{"lit":3}}})");

    lamp.lit = 0;
    SaveDataUtils::LoadSaveables(chunk, {&lamp});
    EXPECT_EQ(lamp.lit, 3);
    // No record lies under the new guid, so the 3 must not come back.
    lamp.guid = "another";
    lamp.lit = 0;
    SaveDataUtils::LoadSaveables(chunk, {&lamp});
    EXPECT_EQ(lamp.lit, 0);
}

TEST_F(PersistentDataTest, ASlotComesBackAsItWasWritten)
{
    int loads = 0;
    Data::onLoad().Add(nullptr, [&] { ++loads; });
    JSONSaveData(Data::playerData()).SetQuaternion("turn", Math::Euler({0, 90, 0}));
    Data::SetOtherData("park", "", [](SaveData& data) { data.SetInt("signs", 2); });
    // The same key again: this adds to the record and keeps "signs", as the check after loading
    // shows.
    Data::SetOtherData("park", "", [](SaveData& data) { data.SetBool("open", true); });
    ASSERT_TRUE(Data::Save("SaveSlot0"));

    Data::ClearData();
    EXPECT_FALSE(Data::HasOtherData("park"));
    EXPECT_FALSE(Data::Load("missing"));
    EXPECT_TRUE(Data::Load("SaveSlot0"));
    // Two in all, for one clearing, one failed load and one that works.
    EXPECT_EQ(loads, 2);
    // A group that does not exist falls back to the record stored without one.
    EXPECT_EQ(Data::GetOtherData("park", "no such group").GetInt("signs"), 2);
    EXPECT_TRUE(Data::GetOtherData("park").GetBool("open"));
    EXPECT_LT(Math::Angle(JSONSaveData(Data::playerData()).GetQuaternion("turn"), Math::Euler({0, 90, 0})), 0.1f);
}

TEST_F(PersistentDataTest, DamagedSlotsAreToldOfKeptAndNeverReplaceTheLiveTree)
{
    Data::playerData();
    // Refused for different reasons: cut short, empty, whole JSON that is no object (17 and []), a
    // number too large for a double, and bytes that are not UTF-8.
    for (std::string text : {"{\"player\": {", "", "17", "[]", "{\"a\": 1e99999}", "\xff\xfe"}) {
        Files::Write(saves / "Bad.json", text);
        Log::Capture log;
        EXPECT_FALSE(Data::Load("Bad")) << text;
        EXPECT_TRUE(log.Has("\"Bad\" is damaged")) << text;
        // No copy is asked for when the file was empty; any other text must be found unchanged
        // beside it.
        EXPECT_TRUE(text.empty() || Slot("Bad.damaged") == text);
        Data::LoadSlotData("Bad", [](bool hasData, Json) { EXPECT_FALSE(hasData); });
    }
    Log::Capture log;
    // The text is a proper object, so it loads, but its sections are of the wrong kind. Writing to
    // them must still work, so they have to be replaced by usable records.
    ASSERT_TRUE(Data::LoadFromText(R"({"player": 3, "other": [], "chunks": {"a": 1}})"));
    Data::playerData().Set("name", "x");
    Data::SetOtherData("k", "", [](SaveData& data) { data.SetInt("v", 1); });
    EXPECT_EQ(Data::GetOtherData("k").GetInt("v"), 1);
    EXPECT_EQ(Data::playerData()["name"].AsText(), "x");
}

TEST_F(PersistentDataTest, DamagedValuesReadAsNoneAndAreToldOnce)
{
    // Six values are damaged, each in its own way: "far" is refused although 1e30 fits a float,
    // and "flat" lacks a number. "good" is sound, and null counts as absent, not as damage.
    std::string text =
        R"({"player": {"high": 1e12, "word": "many", "flag": 1, "far": [1e30, 0, 0], "flat": [1, 2],
        "names": 7, "good": 3, "none": null}})";
    Files::Write(saves / "Odd.json", text);
    ASSERT_TRUE(Data::Load("Odd"));
    Log::Capture log;
    ImmutableJSONSaveData record(Data::playerData());
    // The second round must give the same answers without logging again: 6 lines in all, not 12.
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(record.GetInt("high"), 0);
        EXPECT_EQ(record.GetInt("word", 5), 5);
        EXPECT_TRUE(record.GetBool("flag", true));
        EXPECT_EQ(record.GetVector3("far"), Math::zero);
        EXPECT_EQ(record.GetVector3("flat"), Math::zero);
        EXPECT_EQ(Data::ListIn(record.data(), "names").size(), 0u);
        EXPECT_EQ(record.GetInt("good"), 3);
        EXPECT_EQ(record.GetInt("none"), 0);
    }
    EXPECT_EQ(std::count(log.text.begin(), log.text.end(), '\n'), 6) << log.text;
    EXPECT_EQ(Slot("Odd.damaged"), text); // whatever is saved next
}

TEST_F(PersistentDataTest, ReplacingKeepsABackup)
{
    Data::WriteFile("A", "old", true);
    Data::WriteFile("B", "new", true);
    // B takes the place of A, and the old A moves to ReplacingBackup. B is gone afterwards, which
    // is why the same call fails the second time.
    EXPECT_TRUE(Data::ReplaceFile("A", "B", true));
    EXPECT_EQ(Slot("A"), "new");
    EXPECT_EQ(Slot("ReplacingBackup"), "old");
    EXPECT_EQ(Slot("B"), "");
    EXPECT_FALSE(Data::ReplaceFile("A", "B", true));
}

TEST_F(PersistentDataTest, LongListsOfSeenCutscenesShrink)
{
    // Just below and just at the length where shrinking begins. The list holds only two different
    // names, so 50 entries become 2 while 49 stay as they are.
    for (int count : {49, 50}) {
        Json list = Json::Array();
        for (int i = 0; i < count; ++i)
            list.Add("Scene " + std::to_string(i % 2));
        Json tree = Json::Object({{"cutscenes", Json::Object({{"cutscenesCompleted", list}})}});
        Data::WriteFile("Long", tree.ToText(), true);
        // Loading the slot also writes the shortened list back, so the file itself is read again
        // below.
        Data::LoadSlotData("Long", [](bool hasData, Json) { EXPECT_TRUE(hasData); });
        Json written = Json::Parse(Slot("Long"));
        EXPECT_EQ(written["cutscenes"]["cutscenesCompleted"].size(), count == 50 ? 2u : 49u);
    }
}
