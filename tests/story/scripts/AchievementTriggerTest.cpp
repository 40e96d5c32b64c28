/*
 * Checks that an achievement trigger counts its own source once and ignores the others. One easel
 * carries the components for several sources, and each case adds the JSON that ties the trigger to
 * one of them. The tests set sources off directly and read the achievement's value, which survives
 * the easel because the manager keeps it. Destroying the easel and making it again, with or
 * without its saved state, stands for loading a game.
 */
#include "ai/AgentZones.h"
#include "cutscenes/IngameCutsceneController.h"
#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "interactables/collectables/Collectable.h"
#include "progress/achievements/AchievementManager.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "scripting/Scripted.h"

/// A trigger that brings an achievement of 10 forward by 2.
class AchievementTriggerTest : public World {
protected:
    // The Player layer must be named here because the collider case looks it up. The manager
    // learns the list of achievements first and then loads an empty save, so the value starts at
    // 0.
    AchievementTriggerTest()
    {
        Author({{"catalogue.json", R"({"layers": ["Default", "Player"]})"},
                {"settings/Quests.asset.json", R"({"type": "QuestMasterSettings"})"},
                {"quests/Perch.quest.json", R"({"type": "QuestSettings", "tasks": [
                    {"taskName": "Bees", "isEntry": true, "links": ["Jump"]}, {"taskName": "Jump"}]})"}});
        QuestManager::Initialise(QuestMasterSettings::instance());
        AchievementCollection tale;
        tale.AchievementList = {{AchievementNames::HelpPainter, 10}};
        AchievementManager::Initialise(tale);
        AchievementManager::Load({});
    }

    // The source is spliced in as the last field of the trigger, so it must be one or more JSON
    // fields without a comma at the end. Leaving out the saved state means a new game.
    SceneObject& Begin(const std::string& source, const Json& saved = {})
    {
        std::string trigger =
            R"({"name": "Easel", "components": {"GuidComponent": {"guid": "e"}, "BoxCollider": {"isTrigger": true},
            "SavedCompleteTriggerEffect": {}, "Collectable": {}, "IngameCutsceneController": {}, "AgentZone": {},
            "AchievementTrigger": {"acheivement": "HelpPainter", "incrementBy": 2, )" +
            source + "}}}";
        SceneObject& level = Make(trigger.c_str());
        BeginLevel(level, saved);
        Frames();
        return level;
    }

    // The list holds a single achievement, so the first one is it.
    static int value() { return AchievementManager::all().front().value; }
    static void Complete(const char* task)
    {
        QuestSaveDataManager::SetQuestTaskStatus("Perch", task, QuestTaskStatus::Completed);
    }
};

static void Finish(SceneObject& easel)
{
    easel.Get<ITriggerEffect>()->Trigger();
}

// Hands the trigger event to each component directly, without waiting for physics. The hero needs
// the Player layer before that, and he is removed afterwards so that he touches nothing later on.
static void Come(SceneObject& easel)
{
    SceneObject& hero = SceneObject::Create("Hero");
    hero.SetLayer(Layers::Named("Player"));
    for (Component* each : easel.GetAll<Component>())
        each->OnTriggerEnter(hero.Add<SphereCollider>());
    DestroyNow(&hero);
}

TEST_F(AchievementTriggerTest, EachSourceCountsOnceInAGame)
{
    const struct {
        const char* source;
        // A plain function pointer, so that cases can be compared with each other below; the
        // lambdas may capture nothing for that reason.
        void (*happens)(SceneObject& easel);
    } cases[] = {
        {R"("completableTrigger": "Easel:SavedCompleteTriggerEffect")", Finish},
        {R"("collectableTrigger": ".")", [](SceneObject& easel) { easel.Get<Collectable>()->OnCollected(); }},
        {R"("cutsceneEndTrigger": ".")",
         [](SceneObject& easel) { easel.Get<IngameCutsceneController>()->onCompleted()(); }},
        {R"("triggerByCollider": true)", Come},
    };
    for (const auto& [source, happens] : cases) {
        AchievementManager::Load({});
        SceneObject& easel = Begin(source);
        // The sources that don't belong to this case go off first and must leave the value at 0.
        for (const auto& other : cases)
            if (other.happens != happens)
                other.happens(easel);
        EXPECT_EQ(value(), 0) << source;
        // Switching the easel off and on must neither lose the source nor listen to it twice. It
        // then happens two times, and the value is 2, not 4.
        easel.SetActive(false);
        easel.SetActive(true);
        happens(easel);
        happens(easel);
        EXPECT_EQ(value(), 2) << source;

        // The state is taken before the easel goes. The achievements are not reset here, so a
        // trigger that forgot it had counted would bring the value to 4.
        Json saved = SavedState(easel);
        DestroyNow(&easel);
        SceneObject& again = Begin(source, saved);
        happens(again);
        EXPECT_EQ(value(), 2) << source;
        DestroyNow(&again);
    }
}

TEST_F(AchievementTriggerTest, ATaskCountsAlsoWhenItWasDoneElsewhere)
{
    constexpr const char* source = R"("triggerByQuest": true, "questTaskReference": "Perch/Jump")";
    QuestSaveDataManager::UnlockQuest("Perch");
    SceneObject& easel = Begin(source);
    // Bees belongs to the same quest but isn't the task referred to, so it doesn't count.
    Complete("Bees");
    EXPECT_EQ(value(), 0);
    Complete("Jump");
    EXPECT_EQ(value(), 2);
    DestroyNow(&easel);
    // The task is already complete when this trigger begins, and without a saved state it doesn't
    // know that it was counted: 2 + 2 = 4.
    Begin(source); // nothing is saved of it
    EXPECT_EQ(value(), 4);
}
