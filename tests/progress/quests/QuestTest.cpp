#include "progress/quests/QuestManager.h"

#include "core/messages/StoryMessages.h"
#include "engine/World.h"
#include "engine/run/Log.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"

using Quests = QuestSaveDataManager;
using enum QuestTaskStatus;

class QuestTest : public World {
protected:
    QuestTest()
    {
        Author({{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
                {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "pear"})"},
                {"settings/Quests.asset.json", R"({"type": "QuestMasterSettings"})"},
                // Two ways to the end, and a detour that both open.
                {"quests/Song.quest.json", R"({"type": "QuestSettings", "guid": "s", "tasks": [
                    {"taskName": "Ask", "isEntry": true, "links": ["Left", "Right"]},
                    {"taskName": "Left", "links": ["Meet"]},
                    {"taskName": "Right", "links": ["Meet"]},
                    {"taskName": "Meet", "guid": "Meet", "requiresAllTasksComplete": true}]})"},
                {"quests/Pears.quest.json", R"({"type": "QuestSettings", "tasks": [
                    {"taskName": "Pick", "isEntry": true, "itemId": "items/Pear", "countInventory": true, "itemCount": 3,
                     "links": ["Again"]},
                    {"taskName": "Again", "itemId": "items/Pear", "countInventory": true, "itemCount": 3,
                     "links": ["Pick"]}]})"}});
        ItemIdTransitionHelper::Initialize();
        pear = ItemIdTransitionHelper::GetItemId("Pear");
        QuestManager::Initialise(QuestMasterSettings::instance());
        Messenger::AddListener<NQuestUnlocked, &Ear::OnUnlocked>(&ear);
        Messenger::AddListener<NQuestComplete, &Ear::OnComplete>(&ear);
        Messenger::AddListener<NQuestTaskStatusChanged, &Ear::OnTask>(&ear);
    }

    static Json Saved()
    {
        Json record = Json::Array();
        Quests::Save(record);
        return record;
    }

    struct Ear : Object {
        void OnUnlocked(NQuestUnlocked& message)
        {
            heard += message.quest->name() + (message.blockPopup ? " begins quietly;" : " begins;");
        }
        void OnComplete(NQuestComplete& message)
        {
            heard += message.quest->name() + (message.blockPopup ? " ends quietly;" : " ends;");
        }
        void OnTask(NQuestTaskStatusChanged& message)
        {
            heard += message.taskGuid + " " + std::to_string(int(message.taskStatus)) + ";";
        }
        std::string Heard() { return std::exchange(heard, ""); }
        std::string heard;
    } ear;

    Ref<ItemId> pear;
};

TEST_F(QuestTest, TasksLeadOnToTheEnd)
{
    struct {
        const char* task;
        QuestTaskStatus status;
        const char* heard;
    } steps[] = {
        {"Ask", Unlocked, "Song begins;Ask 1;"},
        {"Ask", Unlocked, ""},
        {"Ask", Completed, "Ask 2;Left 1;Right 1;"},
        {"Left", Completed, "Left 2;"}, // the other way is still open
        {"Left", Completed, ""},
        {"Left", Locked, ""},
        {"Right", Completed, "Right 2;Meet 1;"},
        {"Meet", Completed, "Meet 2;Song ends;"},
    };
    for (const auto& step : steps) {
        Quests::SetQuestTaskStatus("Song", step.task, step.status);
        EXPECT_EQ(ear.Heard(), step.heard) << step.task << " " << int(step.status);
    }
    EXPECT_EQ(Quests::GetCompletedQuestGuids(), std::vector<std::string>{"s"});
    EXPECT_FALSE(Quests::SetQuestTaskStatus("Song", "Sing", Completed));
    EXPECT_FALSE(Quests::UnlockQuest("Silence"));
}

TEST_F(QuestTest, WhatWasNeverBegunCanEnd)
{
    Quests::SetQuestTaskStatus("s", "Meet", Completed, true);
    EXPECT_EQ(ear.Heard(), "Meet 2;Song ends quietly;");
    Quests::SetQuestTaskStatus("s", "Sing", Unlocked);
    EXPECT_EQ(Saved().size(), 1u);
}

TEST_F(QuestTest, WhatWasDoneBeforeItsTimeIsDoneInTime)
{
    Quests::Load(
        Json::Parse(R"([{"guid": "s", "isUnlocked": true, "tasks": [{"guid": "Left", "status": 0}]}])"));
    Quests::SetQuestTaskStatus("s", "Left", Completed);
    Quests::SetQuestTaskStatus("s", "Ask", Completed);
    EXPECT_EQ(ear.Heard(), "Left 3;Ask 2;Left 2;Right 1;");
}

TEST_F(QuestTest, ItemsCompleteTasks)
{
    Quests::UnlockQuest("Pears");
    InventorySaveDataManager::AddItem(pear, 2);
    QuestManager::OnQuestTaskGiveItemsComplete("Pears,Again"); // not yet his task
    EXPECT_EQ(InventorySaveDataManager::Count(pear), 2);
    QuestManager::OnQuestTaskGiveItemsComplete("Pears,Pick");
    EXPECT_EQ(InventorySaveDataManager::Count(pear), 0);
    EXPECT_EQ(ear.Heard(), "Pears begins;Pick 1;");

    InventorySaveDataManager::AddItem(pear, 1); // the two handed over still count
    EXPECT_EQ(ear.Heard(), "Pick 2;Again 1;");
}

TEST_F(QuestTest, WhatWasFoundBeforeTheQuestBeganCounts)
{
    Quests::SetQuestTaskStatus("Pears", "Again", Unlocked); // something else led to it
    InventorySaveDataManager::AddItem(pear, 3);
    EXPECT_EQ(ear.Heard(), "Again 1;");
    Quests::UnlockQuest("Pears");
    EXPECT_EQ(Quests::GetQuestTaskStatus("Pears", "Again"), Completed);
}

TEST_F(QuestTest, ACircleOfTasksThatTheHeroHasDoneEnds)
{
    InventorySaveDataManager::AddItem(pear, 3);
    Quests::UnlockQuest("Pears");
    EXPECT_EQ(ear.Heard(), "Pears begins;Pick 2;Again 2;");
}

struct Hasty : Object {
    void OnUnlocked(NQuestUnlocked& message)
    {
        Quests::SetQuestTaskStatus("Pears", "Again", Unlocked);
        Quests::CompleteQuestTask(*message.quest, "Ask");
    }
};

TEST_F(QuestTest, WhoeverHearsOfAQuestMayChangeTasks)
{
    Hasty hasty;
    Messenger::AddListener<NQuestUnlocked, &Hasty::OnUnlocked>(&hasty); // hears it first
    Quests::UnlockQuest("Song");
    EXPECT_EQ(ear.Heard(), "Again 1;Ask 2;Left 1;Right 1;Song begins;");
    EXPECT_EQ(Quests::GetQuestTaskStatus("s", "Ask"), Completed);
}

TEST_F(QuestTest, TheRecordSurvives)
{
    const char* saved = R"([{"name":"Song","guid":"s","isUnlocked":true,"isCompleted":true,"tasks":)"
                        R"([{"name":"Ask","guid":"Ask","status":3,"itemCounter":2}]},)"
                        R"({"name":"Gone","guid":"g","isUnlocked":false,"isCompleted":false,"tasks":[]}])";
    Quests::Load(Json::Parse(saved));
    EXPECT_EQ(Saved().ToText(0), saved);
    EXPECT_EQ(ear.Heard(), "");
}

TEST_F(QuestTest, ADamagedRecordKeepsWhatCanBeRead)
{
    Log::Capture log;
    Quests::Load(Json::Parse(R"([7, {"tasks": 3}, {"guid": "s", "isUnlocked": true, "tasks": [
        {"guid": "Ask", "status": 99, "itemCounter": -4}, {"guid": "Ask", "status": 2}, null, {"guid": "Left"}]},
        {"guid": "s"}, {"guid": "Pears", "isCompleted": "yes", "tasks": {}},
        {"guid": "Done", "isUnlocked": 5, "isCompleted": "yes", "tasks": [{"guid": "Ask", "status": 2}]}])"));
    EXPECT_TRUE(log.Has("damaged"));
    EXPECT_EQ(Quests::GetQuestTaskStatus("s", "Ask"), Unlocked); // it can still be done
    EXPECT_EQ(Quests::GetQuestTaskItemCounter("s", "Ask"), 0);
    EXPECT_EQ(Quests::GetQuestTaskStatus("s", "Left"), Locked);
    EXPECT_EQ(Quests::GetCompletedQuestGuids(), std::vector<std::string>{"Done"});
    EXPECT_EQ(Saved().size(), 3u);
}
