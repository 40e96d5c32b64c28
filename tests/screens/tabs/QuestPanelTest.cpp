/*
 * Tests the quest log: which quests it lists, in what order, which one it shows and how it words a
 * task's progress. The fixture authors a few quests, unlocks them through QuestSaveDataManager and
 * builds a panel with its row templates. Each test then changes the saved quests or the bag, opens
 * or refreshes the panel and reads the rows back as one line of text.
 */
#include "screens/tabs/QuestPanel.h"

#include "core/messages/ScreenMessages.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/text/Label.h"
#include "input/GameControls.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "screens/tabs/QuestRows.h"
#include "ui/UIWorld.h"
#include "ui/widgets/SelectableNotifying.h"

using Quests = QuestSaveDataManager;

class QuestPanelTest : public UIWorld {
protected:
    QuestPanelTest()
    {
        // The main quests are given as Long, then Song; Tea is not among them and Secret is kept
        // out of the log. Of Tea's tasks, Pears is the entry and asks for three items, Sip is no
        // entry, and Whisper is not shown in the log.
        Author(
            {{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
             {"resources/Data/Load Settings.json", R"({"type": "LoadSettings"})"},
             {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "p"})"},
             {"Assets/6. Settings/Localisation Settings.asset.json",
              R"({"type": "LocalisationSettings", "languageData": [{"languageCodes": "en"}]})"},
             {"Quests.asset.json", R"({"type": "QuestMasterSettings"})"},
             {"Main.asset.json",
              R"({"type": "MainQuestsSettings", "mainQuestSettings": ["Long.quest", "Song.quest"]})"},
             {"Song.quest.json",
              R"({"type": "QuestSettings", "title": ["A Song"], "tasks": [{"taskName": "Sing", "isEntry": true}]})"},
             {"Long.quest.json",
              R"({"type": "QuestSettings", "title": ["The Long Way"], "tasks": [{"taskName": "Walk", "isEntry": true}]})"},
             {"Secret.quest.json", R"({"type": "QuestSettings", "showInQuestLog": false})"},
             {"Tea.quest.json", R"({"type": "QuestSettings", "title": ["Tea"], "tasks": [
                    {"taskName": "Pears", "title": ["Bring pears"], "isEntry": true, "itemId": "items/Pear", "itemCount": 3},
                    {"taskName": "Sip", "title": ["Sip"]}, {"taskName": "Whisper", "showInQuestLog": false}]})"}});
        AddGameControls();
        ItemIdTransitionHelper::Initialize();
        // The quests are initialised before any is unlocked, and their item is looked up through
        // the helper set up just above.
        Quests::Initialise(Assets::Load<QuestMasterSettings>("Quests"));
        // Unlocked in an order unlike the main quests' own, so a list that simply followed the
        // unlocking would read Tea, Song, Long and fail.
        for (const char* quest : {"Tea", "Song", "Secret", "Long"})
            Quests::UnlockQuest(quest);

        // The row templates sit under an inactive object beside the log, not inside it, so
        // searching the panel for slots or tasks finds only the rows made from them.
        ObjectBuilder builder("test");
        SceneObject& made =
            builder.Add(Json::Parse(R"({"components": {"Canvas": {}, "UIController": {}}, "children": [
            {"name": "Log", "components": {"QuestPanel": {
                "scrollQuests": "List", "questSlotTemplate": "Slot", "questTaskSlotTemplate": "Task", "objectives": "Objectives",
                "scrollTasks": "Tasks", "selectedDescriptionObj": "Quest", "selectedDescriptionBg": "Blank",
                "questMasterSettings": "Quests", "mainQuestsSettings": "Main", "icon": "Icon", "title": "Title",
                "description": "Description", "subTabQuests": "Under Way", "subTabCompleted": "Done"}},
            "children": [
                {"name": "Under Way", "components": {"SelectableNotifying": {}, "StandardButton": {}}},
                {"name": "Done", "components": {"SelectableNotifying": {}, "StandardButton": {}}},
                {"name": "List", "components": {"ScrollView": {"content": "Rows"}}, "children": [
                    {"name": "Rows", "components": {"RectTransform": {}}}]},
                {"name": "Blank"},
                {"name": "Quest", "children": [
                    {"name": "Icon", "components": {"Image": {}}}, {"name": "Title", "components": {"Label": {}}},
                    {"name": "Description", "components": {"Label": {}}}, {"name": "Objectives"}, {"name": "Tasks", "components": {"ScrollView": {"content": "Task Rows"}}, "children": [
                        {"name": "Task Rows", "components": {"RectTransform": {}}}]}]}]},
            {"name": "Templates", "active": false, "children": [
                {"name": "Slot", "components": {"SelectableFady": {}, "StandardButton": {}, "QuestSlot": {"title": "Slot"}, "Label": {}}},
                {"name": "Task", "components": {"QuestTaskInfo": {"icon": "Task Icon", "textfield": "Task"}, "Label": {}}, "children": [
                    {"name": "Task Icon", "components": {"Image": {}}}]}]}]})"));
        builder.Finish();
        made.Awaken();
        Frames(2);
        // Looked up only after the tree has been woken and has run two frames.
        panel = UIController::Find<QuestPanel>();
    }

    void Open()
    {
        UIController::instance()->OpenPanel(panel, false);
        // Lets the opening finish before the rows are read.
        Play(0.5f);
    }

    /// What is listed, with the quest that is shown after a colon.
    std::string Listed()
    {
        std::string text;
        for (QuestSlot* slot : panel->object().GetAllInChildren<QuestSlot>())
            text += slot->questId() + " ";
        // Three quests with the first one shown read "Long Song Tea :The Long Way". An empty list
        // with the quest's page hidden is just ":", because the title counts only while that page
        // is active.
        return text + ":" + (panel->object().Find("Quest")->activeSelf() ? TextOf("Quest/Title") : "");
    }

    std::string TextOf(const char* path) { return panel->object().Find(path)->Get<Label>()->text(); }

    Ref<QuestPanel> panel;
};

TEST_F(QuestPanelTest, TheMainStoryComesFirst)
{
    Open();
    // Main quests come first in their own order and Tea follows; with nothing chosen beforehand,
    // the first row is the one shown.
    EXPECT_EQ(Listed(), "Long Song Tea :The Long Way");
    panel->object().Find("Done")->Get<SelectableNotifying>()->Select();
    // No quest is completed yet, so this tab lists nothing and the page beside it is hidden.
    EXPECT_EQ(Listed(), ":");
    // Sing is Song's only task, so completing it ends the quest. This happens while the other tab
    // is showing, and going back to Under Way lists the quests afresh without it.
    Quests::SetQuestTaskStatus("Song", "Sing", QuestTaskStatus::Completed);
    panel->object().Find("Under Way")->Get<SelectableNotifying>()->Select();
    EXPECT_EQ(Listed(), "Long Tea :The Long Way");
}

TEST_F(QuestPanelTest, TellsHowMuchOfATaskIsDone)
{
    // Has to come before opening, as it decides which quest is shown then. The order of the list
    // stays the same.
    panel->PreSetQuestInfo("Tea");
    Open();
    EXPECT_EQ(Listed(), "Long Song Tea :Tea");
    // Joins the text of the task rows now in the panel, each followed by a semicolon, so a missing
    // or extra row shows up as well as a wrong text.
    auto tasks = [&] {
        std::string text;
        for (QuestTaskInfo* task : panel->object().GetAllInChildren<QuestTaskInfo>())
            text += task->Get<Label>()->text() + ";";
        return text;
    };
    EXPECT_EQ(tasks(), "Bring pears (0/3);"); // the others are still to come
    InventorySaveDataManager::AddItem(ItemIdTransitionHelper::GetItemId("Pear"), 5);
    // Shows the panel again so that its rows take in the changed bag. Five pears count as no more
    // than the three needed, giving 3/3 and not 5/3.
    panel->Show();
    EXPECT_EQ(tasks(), "Bring pears (3/3);");
    UIController::instance()->OnCancel(false);
    Play(0.5f);
    Open();
    // The earlier choice of Tea held for one opening only; the next one starts at the first row
    // again.
    EXPECT_EQ(Listed(), "Long Song Tea :The Long Way");
}
