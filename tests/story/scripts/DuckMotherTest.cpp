/*
 * Follows a duck mother and her ducklings from the nest to the water once a quest task is
 * completed. The fixture bakes a floor and keeps the hero far off; Begin makes the level, either
 * new or from a saved state. One test sends the quest messages itself and then loads the result,
 * the other completes the task in the quest data while no level exists. Positions and the fence in
 * front of the nest tell how far the move has got.
 */
#include "ai/AgentZones.h"
#include "core/messages/StoryMessages.h"
#include "engine/assets/Assets.h"
#include "player/HeroWorld.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"

class DuckMotherTest : public HeroWorld {
protected:
    // Both quests have a task called Swim, so a zone that compared only the task's name would be
    // caught out.
    DuckMotherTest()
        : HeroWorld({{"Duck.template.json", R"({"name": "Duck", "components": {
              "Agent": {"type": "Duckling"}, "SphereCollider": {"radius": 0.2}, "TuneEffect": {},
              "RigidBody": {"isKinematic": true}, "CharacterMoverRigidbody": {"walkMoveSpeed": 3}}})"},
                     {"settings/Quests.asset.json", R"({"type": "QuestMasterSettings"})"},
                     {"quests/Ducks.quest.json", R"({"type": "QuestSettings", "tasks": [
                         {"taskName": "Find", "isEntry": true, "links": ["Swim"]}, {"taskName": "Swim"}]})"},
                     {"quests/Geese.quest.json", R"({"type": "QuestSettings", "tasks": [
                         {"taskName": "Swim", "isEntry": true}]})"}})
    {
        AddFloor({0, 0, 0}, 60, 60).Bake();
        HeroWorld::Begin({25, 0, 25});
    }

    // Hides the Begin of HeroWorld, which is why the constructor names that one in full. The nest
    // has one place and the water two, fewer than the three ducklings of the first test.
    void Begin(const Json& saved = {})
    {
        level = &Make(R"({"name": "Level", "children": [
            {"name": "Nest", "components": {"GuidComponent": {"guid": "nest"},
                "BoxCollider": {"isTrigger": true, "size": [8, 2, 8]},
                "DuckMotherQuestZone": {"agentType": "Duckling", "agentEnterMode": "MoveToPositions",
                    "spawnAgentTemplate": "asset:Duck", "positions": ["Straw"], "waterPositions": ["Reeds", "Lily"],
                    "motherWaterPosition": "Deep", "motherNestPosition": "Top", "questTask": "Ducks/Swim",
                    "duckMotherMover": "Mother", "nestBlocker": "Fence"}}},
            {"name": "Mother", "position": [1, 0, 0], "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 3}}},
            {"name": "Fence"}, {"name": "Top", "position": [0, 0, 2]}, {"name": "Straw", "position": [-2, 0, 0]},
            {"name": "Deep", "position": [12, 0, 0]}, {"name": "Reeds", "position": [10, 0, 3]},
            {"name": "Lily", "position": [10, 0, -3]}]})");
        BeginLevel(*level, saved);
        Frames();
    }

    // Only sends the message; the quest data isn't changed by this helper. The zone must therefore
    // act on the message's own contents.
    static void Tell(const char* quest, const char* task, QuestTaskStatus status)
    {
        auto* settings = Assets::Load<QuestSettings>(std::string("quests/") + quest);
        Messenger::Dispatch(
            NQuestTaskStatusChanged{.quest = settings, .taskGuid = task, .taskStatus = status});
    }
    static Vector3 PlaceOf(const char* duckling)
    {
        return Agent::TryGetAgent(duckling)->transform().position();
    }
    Vector3 mother() const { return level->Find("Mother")->transform().position(); }
    bool isFenced() const { return level->Find("Fence")->activeInHierarchy(); }

    SceneObject* level = nullptr;
};

TEST_F(DuckMotherTest, SheLeadsTheDucklingsToTheWaterForGood)
{
    Begin();
    // They appear inside the nest's box, which reaches to z = -4, and 0.2 seconds apart, so that
    // they come in a known order: a gets the first place in the water, b the second.
    for (const char* id : {"a", "b", "c"}) {
        Agent::Spawn(Assets::Load<Agent>("Duck"), id, {0, 0, -3}, Math::identity);
        Play(0.2f);
    }
    Play(3);
    // None of these three may start the move: another task of the quest, the right task merely
    // unlocked, and a task of the same name in another quest.
    Tell("Ducks", "Find", QuestTaskStatus::Completed);
    Tell("Ducks", "Swim", QuestTaskStatus::Unlocked);
    Tell("Geese", "Swim", QuestTaskStatus::Completed);
    Play(1);
    EXPECT_LT(glm::distance(mother(), {0, 0, 2}), 0.2f);
    EXPECT_LT(glm::distance(PlaceOf("c"), {-2, 0, 0}), 0.6f);
    EXPECT_TRUE(isFenced());

    Tell("Ducks", "Swim", QuestTaskStatus::Completed);
    // At a speed of 3 she covers at most 4.5 in this time, so she must be on her way, not yet at
    // 12. The fence is down while they walk and up again after they arrive.
    Play(1.5f);
    EXPECT_FALSE(isFenced());
    EXPECT_GT(mother().x, 2);
    EXPECT_LT(mother().x, 8) << "she walks";
    Play(5);
    EXPECT_TRUE(isFenced());
    auto check = [&] {
        EXPECT_LT(glm::distance(mother(), {12, 0, 0}), 0.2f);
        EXPECT_LT(glm::distance(PlaceOf("a"), {10, 0, 3}), 0.6f);
        EXPECT_LT(glm::distance(PlaceOf("b"), {10, 0, -3}), 0.6f);
        EXPECT_LT(glm::distance(PlaceOf("c"), {10, 0, -3}), 0.6f) << "they share the last place";
    };
    check();

    Json saved = SavedState(*level);
    // The ducklings are removed one by one, so those found after loading can only come from the
    // saved state.
    for (Agent* each : Agent::GetAll())
        DestroyNow(&each->object());
    DestroyNow(level);
    Begin(saved);
    // No time has been played since loading, so everyone must be put in place at once instead of
    // walking there again.
    check();
    EXPECT_FALSE(isFenced());
    EXPECT_FALSE(Agent::TryGetAgent("a")->Get<TuneEffect>()->reacting());
}

TEST_F(DuckMotherTest, WhatWasDoneElsewhereCountsToo)
{
    // Unlike the other test, this one works with the stored quest status, so the quests have to be
    // set up first.
    QuestManager::Initialise(QuestMasterSettings::instance());
    QuestSaveDataManager::UnlockQuest("Ducks");
    Begin();
    // Saved before the task is done, so this state knows nothing of a move. The zone must look up
    // the task when the level begins and put the mother in the water right away.
    Json saved = SavedState(*level);
    DestroyNow(level);
    QuestSaveDataManager::SetQuestTaskStatus("Ducks", "Swim", QuestTaskStatus::Completed);
    Begin(saved);
    EXPECT_LT(glm::distance(mother(), {12, 0, 0}), 0.2f);
}
