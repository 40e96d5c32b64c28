/*
 * Tests the tab bar that the inventory, quest and map panels share, on panels built from the
 * game's own templates. The fixture starts each test with cleared save data and the inventory
 * open. A Gamepad component on the root answers controller queries and counts tab clicks. The
 * tests then select or click tabs and check which panel shows, which tabs are active and which can
 * be used. Panels take time to change, so half a second is played before a change is checked.
 */
#include "ui/UIWorld.h"

#include "core/messages/ScreenMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/object/Describe.h"
#include "input/navigation/ControllerType.h"
#include "screens/tabs/InventoryPanel.h"
#include "screens/tabs/MainTabs.h"
#include "screens/tabs/QuestPanel.h"
#include "screens/tabs/TabBasePanel.h"

/// Answers for a gamepad, and counts the clicks of tabs.
struct Gamepad : Component {
    int clicks = 0;

    void OnCreate() override
    {
        Messenger::AddPersistentListener<QConsoleType, &Gamepad::Answer>(this);
        Messenger::AddPersistentListener<NMainTabClicked, &Gamepad::Count>(this);
    }
    void Answer(QConsoleType& query) { query.controllerType = ControllerType::Gamepad; }
    void Count() { ++clicks; }
};

class TabsTest : public UIWorld {
protected:
    TabsTest()
    {
        Files::SetContent(CONTENT_DIR);
        PersistentDataManager::ClearData();
        ObjectBuilder builder("test");
        SceneObject& made = builder.Add(Json::Parse(
            R"({"name": "UI", "components": {"Canvas": {}, "UIController": {}}, "children": [
                {"template": "templates/screens/Bag"},
                {"template": "templates/screens/Quests"},
                {"template": "templates/screens/Map"}]})"));
        builder.Finish();
        made.Awaken();
        Frames(2);
        UIController::instance()->OpenPanel(UIController::Find<InventoryPanel>(), false);
        Play(0.5f);
    }

    // Looks the panel up anew by its type on each call, so tests name panels by class and hold no
    // pointers to them.
    template <class P>
    static bool IsShowing()
    {
        return UIController::Find<P>()->isShowing();
    }

    /// On the bar of a panel.
    template <class P>
    static StandardButton& Tab(const char* name)
    {
        // A path is built from the short name: "Quests" becomes "Tabs/Row/Quests Tab" below the
        // panel's object. The bar belongs to one panel, so the panel type matters as well as the
        // name.
        return *UIController::Find<P>()
                    ->object()
                    .Find("Tabs/Row/" + std::string(name) + " Tab")
                    ->template Get<StandardButton>();
    }

    // A member initialiser runs before the constructor's body, so the listeners are in place
    // before any panel is made and asks for the controller type.
    Gamepad& gamepad = root->Add<Gamepad>();
};

TEST_F(TabsTest, OpenWithAClickOrWhenTheyAreSelected)
{
    ASSERT_TRUE(IsShowing<InventoryPanel>());
    Tab<InventoryPanel>("Inventory").SetSelected(true);
    // Selecting the tab of the panel that is already open must not count as a click.
    EXPECT_EQ(gamepad.clicks, 0);
    Tab<InventoryPanel>("Quests").SetSelected(true);
    Play(0.5f);
    EXPECT_TRUE(IsShowing<QuestPanel>());
    EXPECT_FALSE(IsShowing<InventoryPanel>());
    Tab<QuestPanel>("Inventory").InvokeClick();
    Play(0.5f);
    EXPECT_TRUE(IsShowing<InventoryPanel>());
    // One from selecting Quests, one from clicking Inventory.
    EXPECT_EQ(gamepad.clicks, 2);

    UIController::instance()->OnCancel(false);
    Play(0.5f);
    EXPECT_FALSE(IsShowing<InventoryPanel>() || IsShowing<QuestPanel>()) << "leads back to the game";
}

TEST_F(TabsTest, TheMapHasOneOnceThePlayerHasIt)
{
    // The button is fetched while its object is still inactive, and the same reference is used
    // after the change.
    StandardButton& map = Tab<InventoryPanel>("Map");
    EXPECT_FALSE(map.object().activeSelf());
    PersistentDataManager::SetOtherData("mapEnabled", "", [](SaveData& data) { data.SetBool("val", true); });
    // The tab is looked at again after the panel is shown anew, since the save data changed while
    // it was open.
    UIController::Find<InventoryPanel>()->Show();
    EXPECT_TRUE(map.object().activeSelf());
}

TEST_F(TabsTest, OnlyTheOpenOneCanBeUsedFromTheContent)
{
    // Gives one letter for each tab in the order Inventory, Quests, Map, so "x--" means that only
    // Inventory can be used.
    auto usable = [] {
        std::string text;
        for (const char* name : {"Inventory", "Quests", "Map"})
            text += Tab<InventoryPanel>(name).selectable().interactable() ? "x" : "-";
        return text;
    };
    MainTabs& tabs = *UIController::Find<InventoryPanel>()->mainTabs();
    tabs.SetOnlyOneInteractable(*UIController::Find<InventoryPanel>());
    EXPECT_EQ(usable(), "x--");
    tabs.ResetInteractable();
    Frames();
    EXPECT_EQ(usable(), "xxx");
}
