/*
 * Tests the inventory screen with a small authored world of items, instruments and panels instead
 * of the game's content. Give changes the saved bag, Open brings up the InventoryPanel, and the
 * helpers read slots and labels back from the object tree. Titles appear only for what is
 * selected, so reading them means moving the selection in the EventSystem. The bag is saved state
 * shared by the whole test, and the tests replace it to act out another game.
 */
#include "core/messages/ScreenMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/text/Label.h"
#include "input/GameControls.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/inventory/ItemId.h"
#include "screens/tabs/InstrumentTabs.h"
#include "screens/tabs/InventoryPanel.h"
#include "ui/UIWorld.h"

class InventoryTest : public UIWorld {
protected:
    InventoryTest()
    {
        // Pear and Plum can be listed. Wish has no inventory data and Secret is marked as not
        // shown, which are two separate reasons to be left out. The harmonica and flute are also
        // kept out of the list and appear in the instrument row instead.
        Author({{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
                {"resources/Data/Load Settings.json", R"({"type": "LoadSettings"})"},
                {"Assets/6. Settings/Localisation Settings.asset.json",
                 R"({"type": "LocalisationSettings", "languageData": [{"languageCodes": "en"}]})"},
                {"Words.texts.json", R"({"type": "LocalisationEntriesCache", "texts": {
                    "PEAR": ["Pear"], "PLUM": ["Plum"], "REED": ["Harmonica"], "PIPE": ["Flute"]}})"},
                {"Dot.asset.json", R"({"type": "Sprite"})"},
                {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "pear", "inventoryData": {
                    "sprite": "Dot", "title": {"localisationId": "PEAR"}}})"},
                {"items/Plum.asset.json", R"({"type": "ItemId", "guid": "plum", "inventoryData": {
                    "sprite": "Dot", "title": {"localisationId": "PLUM"}}})"},
                {"items/Wish.asset.json", R"({"type": "ItemId", "guid": "wish"})"},
                {"items/Secret.asset.json", R"({"type": "ItemId", "guid": "secret", "inventoryData": {
                    "sprite": "Dot", "showInInventory": false}})"},
                {"items/Harmonica.asset.json", R"({"type": "ItemId", "guid": "reed", "inventoryData": {
                    "showInInventory": false, "title": {"localisationId": "REED"}}})"},
                {"items/Flute.asset.json", R"({"type": "ItemId", "guid": "pipe", "inventoryData": {
                    "showInInventory": false, "title": {"localisationId": "PIPE"}}})"},
                {"Instruments.asset.json", R"({"type": "UIGameplayData",
                    "harmonicaItem": "items/Harmonica", "fluteItem": "items/Flute"})"}});
        AddGameControls();
        // Comes after the items are authored and before any Give, which looks them up by name
        // here.
        ItemIdTransitionHelper::Initialize();
        std::string instruments;
        // Makes one tab for each instrument. For "Drum" and "Scare" that is an object Drum with
        // the children Image and Frame, whose component refers to them as "Drum/Image" and
        // "Drum/Frame". Each piece ends in a comma because the Page object follows in the same
        // array.
        for (auto [name, tune] : {std::pair("Harmonica", "Lure"), {"Flute", "Sleep"}, {"Drum", "Scare"}})
            instruments +=
                R"({"name": ")" + std::string(name) +
                R"(", "components": {"SelectableNotifying": {}, "StandardButton": {}, "InstrumentOnSlot": {
                "btn": ")" +
                name + R"(", "image": ")" + name + R"(/Image", "frame": ")" + name + R"(/Frame", "tune": ")" +
                tune + R"("}}, "children": [{"name": "Image"}, {"name": "Frame"}]},)";
        ObjectBuilder builder("test");
        // The slot template stands outside the bag, so it is never counted among the slots. The
        // list starts with an Example child that has no counter or icon, and it must be gone or
        // hidden before the slots are read. The instruments set has no entry for the drum's tune.
        SceneObject& made =
            builder.Add(Json::Parse(R"({"components": {"Canvas": {}, "UIController": {}}, "children": [
            {"name": "Slot", "components": {"SelectableNotifying": {}, "StandardButton": {}, "InventorySlot": {
                "btn": "Slot", "icon": "Icon", "txtCounter": "Count", "frame": "Around"}}, "children": [
                {"name": "Icon", "components": {"Image": {}}}, {"name": "Count", "components": {"Label": {}}},
                {"name": "Around"}]},
            {"name": "Bag", "components": {"InventoryPanel": {
                "scrollItems": "List", "title": "Title", "description": "Story", "itemTemplate": "Slot"}}, "children": [
                {"name": "List", "components": {"ScrollView": {"content": "Slots"}}, "children": [
                    {"name": "Slots", "components": {"RectTransform": {}}, "children": [{"name": "Example"}]}]},
                {"name": "Title", "components": {"Label": {}}}, {"name": "Story", "components": {"Label": {}}},
                {"name": "Row", "components": {
                    "InstrumentsSet": {"dataByTune": [
                        {"tune": "Lure", "itemId": "items/Harmonica"}, {"tune": "Sleep", "itemId": "items/Flute"}]},
                    "InstrumentTabs": {"tabHarmonica": "Harmonica", "tabFlute": "Flute", "tabDrum": "Drum",
                        "title": "Played", "description": "Sound", "descriptionObject": "Page",
                        "instrumentsSet": "Row", "uiGameplayData": "Instruments"}}, "children": [)" +
                                    instruments + R"({"name": "Page", "children": [
                        {"name": "Played", "components": {"Label": {}}},
                        {"name": "Sound", "components": {"Label": {}}}]}]}]}]})"));
        builder.Finish();
        made.Awaken();
        Frames(2);
    }

    static void Give(const char* item, int count = 1)
    {
        InventorySaveDataManager::AddItem(ItemIdTransitionHelper::GetItemId(item), count);
    }
    static SceneObject& In(const char* path)
    {
        // The path starts at the inventory panel and has to exist, because the result is
        // dereferenced without a check.
        return *UIController::Find<InventoryPanel>()->object().Find(path);
    }
    static const std::string& TextOf(const char* path) { return In(path).Get<Label>()->text(); }
    static void Select(SceneObject& slot) { EventSystem::current()->Select(&slot); }

    static std::vector<SceneObject*> Slots()
    {
        std::vector<SceneObject*> shown = In("List/Slots").children();
        // Works on a copy of the children and drops the inactive ones, so a slot that is kept but
        // hidden does not count.
        std::erase_if(shown, [](SceneObject* each) { return !each->activeSelf(); });
        return shown;
    }
    /// What is in the bag, as the player sees it.
    static std::string Listed()
    {
        std::string all;
        for (SceneObject* slot : Slots()) {
            // Selecting a slot makes the panel write that item's title, which is read straight
            // after. The last slot stays selected when this returns.
            Select(*slot);
            all += slot->Find("Count")->Get<Label>()->text() + " " + TextOf("Title") + " ";
        }
        return all;
    }

    static void Open()
    {
        UIController::instance()->OpenPanel(UIController::Find<InventoryPanel>(), true);
        // Gives the panel time to open before anything is read from it.
        Play(0.5f);
    }
};

TEST_F(InventoryTest, ListsWhatCanBeSeenInTheOrderOfTheBag)
{
    for (const char* item : {"Plum", "Secret", "Wish", "Pear"})
        Give(item, 2);
    Open();
    // Four kinds were given, but only Plum and Pear can be seen, and they keep the order in which
    // they came.
    EXPECT_EQ(Listed(), "2 Plum 2 Pear ");
    // Relies on Listed having left the selection on the second slot: the frame goes with it and
    // leaves the first.
    EXPECT_FALSE(Slots()[0]->Find("Around")->activeSelf());
    EXPECT_TRUE(Slots()[1]->Find("Around")->activeSelf()) << "selected last";

    UIController::Find<InventoryPanel>()->Close();
    Play(0.5f);
    // The bag changes while the panel is closed. Plum goes entirely and Pear grows from 2 to 3,
    // which the next opening has to show.
    InventorySaveDataManager::TryRemoveAllItem(ItemIdTransitionHelper::GetItemId("Plum"));
    Give("Pear");
    Open();
    EXPECT_EQ(Listed(), "3 Pear ");

    PersistentDataManager::Replace(Json::Object()); // another game
    // The panel is still open here, so the title is cleared by the change of data and not by
    // closing.
    EXPECT_EQ(TextOf("Title"), "");
}

TEST_F(InventoryTest, AnInstrumentHasItsPlaceAndTellsOfItself)
{
    Give("Flute");
    Open();
    // An instrument's image is active only once the item is in the bag; the flute was given and
    // the harmonica was not.
    EXPECT_FALSE(In("Row/Harmonica/Image").activeSelf());
    EXPECT_TRUE(In("Row/Flute/Image").activeSelf());
    Select(In("Row/Flute"));
    EXPECT_EQ(TextOf("Row/Page/Played"), "Flute");
    // The drum has no item in the set, so selecting it leaves the text of the last known
    // instrument standing.
    Select(In("Row/Drum"));
    EXPECT_EQ(TextOf("Row/Page/Played"), "Flute") << "nothing is known of drums";

    UIController::Find<InventoryPanel>()->Close();
    // Empties the bag while the panel is closed, so the flute is no longer owned when the
    // harmonica is given.
    InventorySaveDataManager::Load({}); // another game
    Give("Harmonica");
    Open();
    // Nothing is selected by hand after opening: the page has moved on from the flute to the
    // instrument now owned.
    EXPECT_EQ(TextOf("Row/Page/Played"), "Harmonica");
}
