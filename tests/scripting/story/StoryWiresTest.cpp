/*
 * Joins authored components to the quest and inventory managers and checks both directions: what a
 * level or a visitor changes in them, and what requirements and notifiers then answer. The fixture
 * sets up items and one quest of two linked tasks before any object is made. Most tests make an
 * object, start it with `BeginLevel` or a message, and read the result from the managers or from
 * `StoryAsker`. The state of quests and inventory lives in static managers, so steps within a test
 * build on each other.
 */
#include "core/contracts/Contracts.h"
#include "core/levels/LevelStart.h"
#include "core/messages/StoryMessages.h"
#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "scripting/DialogueRequirement.h"
#include "scripting/Scripted.h"

#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

// Holds requirements as a level would author them and gives their answers in that order, so "yn"
// means that the first is met and the second isn't.
struct StoryAsker : Component {
    std::string Answers() const
    {
        std::string answers;
        for (const auto& each : requirements)
            answers += each->isSatisfied() ? 'y' : 'n';
        return answers;
    }

    DialogueRequirements requirements;
};
// Lets the JSON of a test name this component and fill its requirements.
COMPONENT(StoryAsker).field("requirements", &StoryAsker::requirements);

class StoryWiresTest : public World {
protected:
    // The order matters: the assets must exist before the item lookup is built, the lookup before
    // the pear is fetched, and the quest settings before the quest manager starts.
    StoryWiresTest()
    {
        // "Ask" is where the quest begins and links to "Meet", so finishing the one has an effect
        // on the other. The label makes everything under items/ an `ItemId`.
        Author({{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}, "layers": ["Default", "Player"]})"},
                {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "p"})"},
                {"settings/Quests.asset.json", R"({"type": "QuestMasterSettings"})"},
                {"quests/Song.quest.json", R"({"type": "QuestSettings", "tasks": [
                    {"taskName": "Ask", "isEntry": true, "links": ["Meet"]}, {"taskName": "Meet"}]})"}});
        ItemIdTransitionHelper::Initialize();
        pear = ItemIdTransitionHelper::GetItemId("Pear");
        QuestManager::Initialise(QuestMasterSettings::instance());
    }
    ~StoryWiresTest() override { Scenes::Quit(); }

    // Looks only into the quest "Song".
    static QuestTaskStatus StatusOf(const char* task)
    {
        return QuestSaveDataManager::GetQuestTaskStatus("Song", task);
    }

    Ref<ItemId> pear;
};

// Starting the level unlocks "Ask", and the effect then completes it. A `QuestStatus` requirement
// asks for exactly the given status, so "Unlocked" no longer holds once the task is completed and
// the answers swap from "yn" to "ny".
TEST_F(StoryWiresTest, ALevelMovesQuestsAndAsksForThem)
{
    SceneObject& made = Make(R"({"components": {
            "SetQuestStatusOnStart": {"quests": [{"task": "Song/Ask", "status": "Unlocked"}]},
            "StoryAsker": {"requirements": [
                {"type": "QuestStatus", "quest": "Song/Ask", "status": "Unlocked"},
                {"type": "QuestStatus", "quest": "Song/Ask", "status": "Unlocked", "invert": true}]},
            "CompleteQuestTaskTriggerEffect": {"questTask": "Song/Ask"},
            "QuestInteractionRequirement": {"questRef": "Song/Ask"}},
        "children": [{"name": "Meeting", "components": {"QuestChangedNotifier": {"taskReference": "Song/Meet"}}}]})");
    // Taken from the child, because the parent has a requirement of its own, about "Ask".
    auto* meeting = made.Find("Meeting")->Get<INotifyingInteractionRequirement>();
    int changes = 0;
    meeting->onChanged().Add(nullptr, [&] { ++changes; });

    BeginLevel(made);
    EXPECT_EQ(made.Get<StoryAsker>()->Answers(), "yn");
    EXPECT_FALSE(made.Get<IInteractionRequirement>()->isSatisfied());
    // The listener was there before the level began, so unlocking "Ask" is no news about "Meet".
    EXPECT_EQ(changes, 0);

    made.Get<ITriggerEffect>()->Trigger();
    EXPECT_EQ(made.Get<StoryAsker>()->Answers(), "ny");
    EXPECT_TRUE(made.Get<IInteractionRequirement>()->isSatisfied());
    // Completing "Ask" reaches "Meet" through the link. That is a change but not yet a completion,
    // so the requirement is still open until "Meet" is completed itself.
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(meeting->isSatisfied());
    QuestManager::SetQuestTaskStatus({"Song", "Meet"}, QuestTaskStatus::Completed, false);
    EXPECT_TRUE(meeting->isSatisfied());
}

// Both visitors stand at the same place with the same body and collider; they differ in their
// layer alone. The first must leave the quest untouched, the second completes the task straight
// from `Locked` and gets the two pears.
TEST_F(StoryWiresTest, OnlyTheHeroSetsOffAPlace)
{
    SceneObject& place = Make(R"({"components": {"BoxCollider": {"isTrigger": true},
        "QuestTaskTrigger": {"taskReference": "Song/Ask", "status": "Completed"},
        "AddInventoryOnPlayerEnter": {"items": [{"item": "items/Pear", "ammount": 2}]}}})");
    SceneObject& somebody =
        Make(R"({"components": {"RigidBody": {"isKinematic": true}, "SphereCollider": {}}})");
    Frames(2);
    EXPECT_EQ(StatusOf("Ask"), QuestTaskStatus::Locked);
    // Taken away first, so that what follows can come from the hero alone.
    DestroyNow(&somebody);
    Make(R"({"layer": "Player", "components": {"RigidBody": {"isKinematic": true}, "SphereCollider": {}}})");
    Frames(2);
    EXPECT_EQ(StatusOf("Ask"), QuestTaskStatus::Completed);
    EXPECT_EQ(InventorySaveDataManager::Count(pear), 2);
    // The place goes while the hero is still standing in it, which has to pass without trouble.
    DestroyNow(&place);
}

// The items are a least amount, not a gift: a hero with 1 pear is filled up to 2, and one with 5
// keeps 5. They wait for the message, so making the object gives nothing.
TEST_F(StoryWiresTest, WhoeverBeginsInALevelHasWhatHeNeedsThere)
{
    Make(
        R"({"components": {"DebugAddInventoryOnStart": {"items": [{"item": "items/Pear", "ammount": 2}]}}})");
    EXPECT_EQ(InventorySaveDataManager::Count(pear), 0);
    for (int held : {2, 5}) {
        // Sets the pears held before the message: 1 when 2 are expected, 5 otherwise.
        InventorySaveDataManager::Load(Json::Parse("{\"Pear\": " + std::to_string(held == 2 ? 1 : 5) + "}"));
        Messenger::Dispatch(NStartedWithEditorSpawnPoint{});
        EXPECT_EQ(InventorySaveDataManager::Count(pear), held);
    }
}

// Of the five pears one goes to somebody else and doesn't count. Two for "Loma" are below the 3
// asked for; the next makes it 3, which is enough, and the `lessThan` requirement turns over at
// the same moment.
TEST_F(StoryWiresTest, GiftsAreCountedAndRemembered)
{
    const char* authored = R"({"name": "Loma", "components": {"GuidComponent": {"guid": "x"},
        "AddInventoryOnStart": {"items": [{"item": "items/Pear", "ammount": 5}]},
        "ItemsGivenTracker": {"receiverID": "Loma", "itemId": "items/Pear"},
        "StoryAsker": {"requirements": [{"type": "ItemReceiverCount", "itemTracker": "Loma", "minCount": 3},
            {"type": "ItemReceiverCount", "itemTracker": "Loma", "minCount": 3, "lessThan": true}]}}})";
    // Both have the same guid, so what the first has saved can be given to the second.
    SceneObject &before = Make(authored), &after = Make(authored);
    BeginLevel(before);
    InventorySaveDataManager::TryRemoveItem(pear, 1, "Brannock");
    InventorySaveDataManager::TryRemoveItem(pear, 2, "Loma");
    EXPECT_EQ(before.Get<StoryAsker>()->Answers(), "ny");
    int changes = 0;
    before.Get<IChangeNotifier>()->onChanged().Add(nullptr, [&] { ++changes; });
    InventorySaveDataManager::TryRemoveItem(pear, 1, "Loma");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(before.Get<StoryAsker>()->Answers(), "yn");
    BeginLevel(after, SavedState(before));
    // No gift was made to the second object since it began, so its count can only come from the
    // saved state.
    EXPECT_EQ(after.Get<StoryAsker>()->Answers(), "yn");
}
