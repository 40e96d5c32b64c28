/*
 * Tests what the stage directions in square brackets under a line do. Say writes a play with the
 * given directions, loads it beside two quests and an item, and triggers the effects of its first
 * entry. Listeners put each resulting message into seen, whose order is then compared, while
 * pears() tells what is left in the inventory.
 */
#include "core/messages/DialogueMessages.h"
#include "core/messages/StoryMessages.h"
#include "dialogue/DialogueWorld.h"
#include "engine/assets/Assets.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

static std::vector<std::string> seen;

static void OnGiven(NInventoryItemsGiven& message)
{
    seen.push_back(message.receiver + " " + std::to_string(message.numItems));
}
static void OnPopup(CTriggerOpenInstructionPopup& command)
{
    seen.push_back(command.optionalValue);
}
static void OnTask(NQuestTaskStatusChanged& message)
{
    // A task can change to other statuses too; only its completion is written down, so that the
    // expected lists stay short.
    if (message.taskStatus == QuestTaskStatus::Completed)
        seen.push_back(message.taskGuid + " done");
}
static void OnQuest(NQuestUnlocked& message)
{
    seen.push_back(message.quest->guid() + " begins");
}

class EntryEffectsTest : public DialogueWorld {
protected:
    /// What comes of a line with these stage directions.
    std::vector<std::string> Say(const std::string& directions)
    {
        // The joined string lives until the end of this statement, which is long enough since
        // AuthorPlays writes it to a file before it returns.
        AuthorPlays({{"Test", ("Brannock:\n    Well.\n" + directions).c_str()}});
        Files::Write(folder / "content/items/Pear.asset.json", R"({"type": "ItemId", "guid": "pear"})");
        Files::Write(folder / "content/settings/Quests.asset.json", R"({"type": "QuestMasterSettings"})");
        for (const char* quest : {"Song", "Supper"})
            Files::Write(folder / "content/quests" / (std::string(quest) + ".quest.json"), R"({
                "type": "QuestSettings", "title": ["Q"], "description": ["Q"], "completeDescription": ["Q"],
                "tasks": [{"taskName": "Ask", "title": ["Ask"], "isEntry": true}]})");
        // AuthorPlays has already set the content once, but the item and the quests were written
        // after that, so it has to be read again before anything is loaded.
        Files::SetContent(folder / "content");
        QuestSaveDataManager::Initialise(QuestMasterSettings::instance());
        pear = Assets::Load<ItemId>("items/Pear");

        Messenger::AddListener<NInventoryItemsGiven, OnGiven>();
        Messenger::AddListener<CTriggerOpenInstructionPopup, OnPopup>();
        Messenger::AddListener<NQuestTaskStatusChanged, OnTask>();
        Messenger::AddListener<NQuestUnlocked, OnQuest>();
        seen.clear();
        // Every call begins with five more pears, from which the directions give and take.
        InventorySaveDataManager::AddItem(pear, 5);
        Get("Test").entries()[0]->TriggerEntryEffects(Get("Test"));
        return seen;
    }
    int pears() const { return InventorySaveDataManager::Count(pear); }

    ItemId* pear = nullptr;
};

TEST_F(EntryEffectsTest, HappenInTheirOrder)
{
    // The second quest is unlocked after the task of the first, so sorting the effects by kind
    // would break this list. The popup gets its number and delay joined by a comma.
    EXPECT_THAT(Say("    [unlocks Song]\n    [completes Song/Ask]\n    [unlocks Supper]\n    [instructions 3 "
                    "after 1.5 seconds]\n"),
                ElementsAre("Song begins", "Ask done", "Supper begins", "3,1.5"));
}

TEST_F(EntryEffectsTest, GiveAndTake)
{
    // Two of the five pears go to Miller and three stay.
    EXPECT_THAT(Say("    [gives 2 Pear to Miller]\n"), ElementsAre("Miller 2"));
    EXPECT_EQ(pears(), 3);
    // Pears and listeners left over from the first call would change what the second one sees,
    // which expects five pears and a single message.
    PerRunBase::ResetAll();
    // All five are given before three come in. The other way round Miller would get eight and
    // nothing would be left.
    EXPECT_THAT(Say("    [gives all Pear to Miller]\n    [receives 3 Pear]\n"), ElementsAre("Miller 5"));
    EXPECT_EQ(pears(), 3);
}

TEST_F(EntryEffectsTest, AreToldApartByWhatIsSetInThem)
{
    // Called only to author and load the play; the messages it returns don't matter here.
    Say("    [unlocks Song]\n    [completes Song/Ask]\n    [gives all Pear to Miller]\n"
        "    [instructions 3 after 1.5 seconds]\n    [Brannock looks Happy]\n");
    std::vector<std::string> ids;
    for (const auto& effect : Get("Test").entries()[0]->entryEffects())
        ids.push_back(effect->GetId());
    // An id is the type's name followed by its values. Giving all shows as True, with the amount
    // still at 1.
    EXPECT_THAT(ids, ElementsAre("UnlockQuestDialogueEntryEffect Song",
                                 "CompleteQuestTaskDialogueEntryEffect Song/Ask",
                                 "GiveItemDialogueEntryEffect items/Pear True 1 Miller",
                                 "PopupInstructionEntryEffect 3 1.5",
                                 "SetCharacterMoodEntryEffect Brannock Happy"));
}
