#include "progress/inventory/InventorySaveDataManager.h"

#include "core/messages/StoryMessages.h"
#include "engine/World.h"
#include "engine/run/Log.h"
#include "progress/inventory/InspirationLevelSettings.h"

using Inventory = InventorySaveDataManager;

class InventoryTest : public World {
protected:
    InventoryTest()
    {
        Author({{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
                {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "p"})"},
                {"items/Bread.asset.json", R"({"type": "ItemId", "guid": "b"})"},
                {"items/Inspiration.asset.json", R"({"type": "ItemId", "guid": "i"})"}});
        ItemIdTransitionHelper::Initialize();
        pear = ItemIdTransitionHelper::GetItemId("Pear");
        bread = ItemIdTransitionHelper::GetItemId("Bread");
        Inventory::Initialise();
        Messenger::AddListener<NInventoryItemUpdate, &Ear::OnUpdate>(&ear);
        Messenger::AddListener<NInventoryItemsGiven, &Ear::OnGiven>(&ear, "Loma");
    }

    static void Command(auto command, const char* value)
    {
        command.optionalValue = value;
        Messenger::Dispatch(command);
    }

    static std::string Saved()
    {
        Json record = Json::Object();
        Inventory::Save(record);
        return record.ToText(0);
    }

    struct Ear : Object {
        void OnUpdate(NInventoryItemUpdate& update)
        {
            heard += update.itemId->name() + " " + std::to_string(update.numItems) + " " +
                     std::to_string(update.numItemsDelta) + ";";
        }
        void OnGiven(NInventoryItemsGiven& given)
        {
            heard += "given " + std::to_string(given.numItems) + ";";
        }
        std::string heard;
    } ear;

    Ref<ItemId> pear, bread;
};

TEST_F(InventoryTest, DialoguesGiveAndTake)
{
    struct {
        const char* give; // three pears are held
        const char* heard;
    } cases[] = {
        {"Pear", "Pear 2 -1;"},
        {"Pear,2", "Pear 1 -2;"},
        {"Pear,4", ""},
        {"Pear,all", "Pear 0 -3;"},
        {"Pear,Loma", "given 1;Pear 2 -1;"},
        {"Pear,3,Loma", "Pear 0 -3;"},
        {"Pear,all,Loma", "given 3;Pear 0 -3;"},
        {"Plum,all", ""},
        {"pear", ""},
        {",", ""},
    };
    for (const auto& each : cases) {
        Inventory::Load(Json::Parse(R"({"Pear": 3})"));
        ear.heard = "";
        Command(CTriggerGiveItem(), each.give);
        EXPECT_EQ(ear.heard, each.heard) << each.give;
    }
    Inventory::Load({});
    ear.heard = "";
    for (const char* received : {"Pear", "Pear, +5", "Pear,many"})
        Command(CTriggerReceiveItem(), received);
    EXPECT_EQ(ear.heard, "Pear 1 1;Pear 6 5;Pear 6 0;");
}

TEST_F(InventoryTest, TheBagKeepsItsPlacesAndItsRecord)
{
    Inventory::AddItem(pear, 2);
    Inventory::AddItem(bread, 0);
    EXPECT_TRUE(Inventory::HasItem(bread));
    EXPECT_TRUE(Inventory::TryRemoveItem(pear, 2));
    EXPECT_FALSE(Inventory::HasItem(pear));
    Inventory::AddItem(ItemIdTransitionHelper::Inspiration(), 1);
    EXPECT_EQ(Saved(), R"({"Inspiration":1,"Bread":0})");

    Inventory::Load(Json::Parse(R"({"Bread": -7})"));
    EXPECT_EQ(Saved(), R"({"Bread":1})"); // he had some
    Inventory::Load(Json::Parse(R"({"Bread": 4, "Moon": 1})"));
    EXPECT_EQ(Saved(), R"({"Bread":4})");
}

using NoItemsTest = World;

TEST_F(NoItemsTest, ABagIsNotLostWhenItsItemsAreNotFound)
{
    Log::Capture log;
    Inventory::Load(Json::Parse(R"({"Pear": 3})"));
    EXPECT_TRUE(log.Has("kept"));
    Json record = Json::Object();
    Inventory::Save(record);
    EXPECT_EQ(record.ToText(0), R"({"Pear":3})");
}

struct Swap : Object {
    void OnUpdate(NInventoryItemUpdate& update)
    {
        if (update.itemId->name() == "Pear")
            Inventory::AddItem(ItemIdTransitionHelper::GetItemId("Bread"), 1);
    }
};

TEST_F(InventoryTest, WhoeverHearsOfAChangeMayMakeAnother)
{
    Swap swap;
    Messenger::AddListener<NInventoryItemUpdate, &Swap::OnUpdate>(&swap); // hears it first
    Inventory::AddItem(pear, 1);
    EXPECT_EQ(ear.heard, "Bread 1 1;Pear 1 1;");
}

TEST_F(NoItemsTest, NotesBuyLevels)
{
    Author({{"settings/InspirationLevelSettings.asset.json",
             R"({"type": "InspirationLevelSettings", "levelInspirationCost": [0, 3, 5, 7]})"},
            {"catalogue.json", R"({"folders": {"Assets/6. Settings/": "settings/"}})"}});
    InspirationLevelSettings* settings = InspirationLevelSettings::instance();
    ASSERT_TRUE(settings);
    struct {
        int notes, level;
        float progress;
    } cases[] = {{0, 0, 0}, {2, 0, 2 / 3.0f},  {3, 1, 0},  {5, 1, 0.4f},
                 {8, 2, 0}, {14, 2, 6 / 7.0f}, {15, 3, 1}, {20, 3, 1}};
    for (const auto& each : cases) {
        EXPECT_EQ(settings->GetInspirationLevel(each.notes), each.level) << each.notes;
        EXPECT_FLOAT_EQ(settings->GetLevelProgress(each.notes), each.progress) << each.notes;
    }
}
