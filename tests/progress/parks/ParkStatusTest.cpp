#include "core/contracts/Contracts.h"
#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "progress/parks/ParkReference.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "scripting/DialogueRequirement.h"
#include "scripting/Scripted.h"

struct ParkAsker : Component {
    DialogueRequirements requirements;
};
COMPONENT(ParkAsker).field("requirements", &ParkAsker::requirements);

class ParkStatusTest : public World {
protected:
    ParkStatusTest()
    {
        Author({{"catalogue.json", R"({})"},
                {"parks/North.asset.json", R"({"type": "ParkReference", "guid": "n"})"},
                {"parks/South.asset.json", R"({"type": "ParkReference", "guid": "s"})"},
                {"settings/Quests.asset.json", R"({"type": "QuestMasterSettings"})"},
                {"quests/Song.quest.json", R"({"type": "QuestSettings", "tasks": [
                    {"taskName": "Ask", "isEntry": true, "links": ["Meet"]}, {"taskName": "Meet"}]})"}});
        QuestManager::Initialise(QuestMasterSettings::instance());
        north = Assets::Load<ParkReference>("parks/North");
        south = Assets::Load<ParkReference>("parks/South");
    }

    /// As parks do it: everybody hears of it before it is stored.
    static void Complete(ParkReference& park)
    {
        Messenger::Dispatch(NParkStatusChanged{.id = park.parkId(), .status = ParkStatus::Complete});
        park.SetStatus(ParkStatus::Complete);
    }

    Ref<ParkReference> north, south;
};

TEST_F(ParkStatusTest, LevelsAskHowFarTheHeroIsInAPark)
{
    SceneObject& made = Make(R"({"components": {
        "ParkAsker": {"requirements": [{"type": "ParkStatus", "park": "parks/North", "status": "Complete"},
                                       {"type": "ParkStatus", "park": "parks/North", "status": "Complete", "invert": true},
                                       {"type": "ParkStatus", "invert": true}]},
        "ParkInteractionRequirement": {"parkReference": "parks/North", "requiredStatus": "Complete"}}})");
    auto answers = [&] {
        std::string all;
        for (const auto& each : made.Get<ParkAsker>()->requirements)
            all += each->isSatisfied() ? 'y' : 'n';
        return all + (made.Get<IInteractionRequirement>()->isSatisfied() ? 'y' : 'n');
    };
    EXPECT_EQ(answers(), "nynn");
    north->SetStatus(ParkStatus::Complete);
    EXPECT_EQ(answers(), "ynny");
    PersistentDataManager::ClearData(); // another saved game
    EXPECT_EQ(answers(), "nynn");
}

TEST_F(ParkStatusTest, ThingsAppearAndGoWithParks)
{
    SceneObject& all = Make(R"({"children": [
        {"name": "Always", "active": false, "components": {"ParkElementToggler": {}}},
        {"name": "After both", "components": {"ParkElementToggler": {
            "parkReferences": ["parks/North", "parks/South"], "isShowingIfParkComplete": true}}},
        {"name": "Before", "components": {"ParkElementToggler": {"parkReferences": ["parks/North", "parks/South"]}}},
        {"name": "On screen", "components": {"GUIParkElementToggler": {
            "parkReferences": ["parks/South"], "isShowingIfParkComplete": true}}}]})");
    auto shown = [&] {
        std::string names;
        for (SceneObject* each : all.children())
            names += each->activeSelf() ? each->name() + ";" : "";
        return names;
    };
    BeginLevel(all);
    EXPECT_EQ(shown(), "Always;Before;");
    Complete(*north);
    EXPECT_EQ(shown(), "Always;Before;");
    Complete(*south);
    EXPECT_EQ(shown(), "Always;After both;On screen;");
}

TEST_F(ParkStatusTest, ThingsAppearWithQuestTasks)
{
    SceneObject& all = Make(R"({"children": [
        {"name": "After", "components": {"QuestElementToggler": {
            "questTaskReferences": ["Song/Ask", "Song/Meet"], "isShowingIfQuestTasksComplete": true}}},
        {"name": "Before", "components": {"QuestElementToggler": {"questTaskReferences": ["Song/Ask", "Song/Meet"]}}}]})");
    BeginLevel(all);
    auto isAfter = [&] {
        EXPECT_NE(all.Find("After")->activeSelf(), all.Find("Before")->activeSelf());
        return all.Find("After")->activeSelf();
    };
    EXPECT_FALSE(isAfter());
    for (const char* task : {"Ask", "Meet"}) {
        EXPECT_FALSE(isAfter());
        QuestSaveDataManager::SetQuestTaskStatus("Song", task, QuestTaskStatus::Unlocked);
        QuestSaveDataManager::SetQuestTaskStatus("Song", task, QuestTaskStatus::Completed);
    }
    EXPECT_TRUE(isAfter());
}
