/*
 * Tests three scripts that clear somebody or something out of a level once the story has moved on.
 * Two of them follow tasks of the small quest authored here, the third a message about a fly trap.
 * The tests take saved states at different moments and rebuild the level from them with GoOn.
 * Since quest progress lives outside the level, an old save can meet a finished task, and the
 * script must then catch up.
 */
#include "core/messages/CharacterMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/physics/Collider.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "scripting/Scripted.h"

class StoryExitsTest : public World {
protected:
    StoryExitsTest()
    {
        // The files must be there before the quest calls below use them. Once isSitting is off,
        // Sits has two ways out: Stands comes first but needs reset as well, so without reset the
        // figure goes to Jumps. The state reached thus tells whether he jumped or was simply put
        // down.
        Author({{"catalogue.json", R"({})"},
                {"settings/Quests.asset.json", R"({"type": "QuestMasterSettings"})"},
                {"quests/Perch.quest.json", R"({"type": "QuestSettings", "tasks": [
                    {"taskName": "Bees", "isEntry": true, "links": ["Jump"]}, {"taskName": "Jump", "links": ["Go"]},
                    {"taskName": "Go"}]})"},
                {"animations/Life.asset.json", R"({"type": "AnimatorController",
                    "parameters": [{"name": "isAfraid", "value": 1}, {"name": "isSitting", "value": 1},
                                   {"name": "reset", "kind": "Trigger"}],
                    "layers": [{"states": [
                        {"name": "Sits", "transitions": [{"to": "Stands", "when": ["!isSitting", "reset"]},
                                                         {"to": "Jumps", "when": ["!isSitting"]}]},
                        {"name": "Jumps"}, {"name": "Stands"}]}]})"}});
        QuestManager::Initialise(QuestMasterSettings::instance());
        QuestSaveDataManager::UnlockQuest("Perch");
    }

    void Begin(const char* authored, const Json& saved = {})
    {
        level = &Make(authored);
        if (auto* animator = level->GetInChildren<Animator>(true))
            animator->SetController(Assets::Load<AnimatorController>("animations/Life"));
        BeginLevel(*level, saved);
        Frames();
    }
    // The saved state must be taken before this call, because the old level is destroyed before
    // Begin makes the new one.
    void GoOn(const char* authored, const Json& saved)
    {
        DestroyNow(level);
        Begin(authored, saved);
    }

    // This changes the quest's progress, not the level, so it outlasts GoOn even with an older
    // save.
    static void Complete(const char* task)
    {
        QuestSaveDataManager::SetQuestTaskStatus("Perch", task, QuestTaskStatus::Completed);
    }
    bool isShown(const char* object) const { return level->Find(object)->activeInHierarchy(); }
    // Reads a parameter of the Animator, whatever the argument's name says; the name of the
    // current state comes from does().
    bool Is(const char* state) const { return level->GetInChildren<Animator>(true)->GetBool(state); }
    float x() const { return level->Find("Pimsey")->transform().position().x; }
    std::string does() const { return level->GetInChildren<Animator>(true)->current().name; }

    SceneObject* level = nullptr;
};

static const char* const hideout = R"({"name": "Level", "children": [{"name": "Nettabo", "components": {
    "GuidComponent": {"guid": "n"}, "NettaboHide": {"completeQuestTask": "Perch/Jump"}}}]})";

TEST_F(StoryExitsTest, SomebodyLeavesWhenATaskIsDone)
{
    Begin(hideout);
    Json before = SavedState(*level);
    Complete("Bees");
    EXPECT_TRUE(isShown("Nettabo"));
    // NettaboHide sits on this very object, so it is inactive when Jump is completed. The rebuilt
    // levels must hide Nettabo all the same, with the late save, the early one or none.
    level->Find("Nettabo")->SetActive(false);
    Complete("Jump");
    Json after = SavedState(*level);
    for (const Json& saved : {after, before, Json()}) { // the level may have been away meanwhile
        GoOn(hideout, saved);
        EXPECT_FALSE(isShown("Nettabo"));
    }
}

static const char* const perch = R"({"name": "Level", "children": [
    {"name": "Pimsey", "position": [0, 3, 0], "components": {"Animator": {}, "BaseCharacterAnimation": {"anim": ["Pimsey"]}}},
    {"name": "Ground", "position": [2, 0, 0]}, {"name": "Exit", "position": [-12, 0, 0]},
    {"name": "Script", "components": {"GuidComponent": {"guid": "s"}, "PimseyGetDown": {"pimseyCharacter": "Pimsey",
        "jumpDownPos": "Ground", "exitScreenPos": "Exit", "beesSleepQuestTask": "Perch/Bees",
        "jumpDownQuestTask": "Perch/Jump", "completeQuestTask": "Perch/Go"}}}]})";

TEST_F(StoryExitsTest, SomebodyOnAPerchComesDownAndWalksAway)
{
    Begin(perch);
    Json before = SavedState(*level);
    // Sends an animation event from one object, then gives the jump 0.6 seconds. A STEP from
    // Pimsey or a JUMP_LIFTOFF from Ground must not move him; his own JUMP_LIFTOFF takes him to
    // Ground at x = 2.
    auto mark = [&](const char* whose, const char* name) {
        SceneObject* target = level->Find(whose);
        Messenger::Dispatch(NAnimationEvent{.target = target, .eventName = name}, target);
        Play(0.6f);
    };
    Complete("Bees");
    EXPECT_FALSE(Is("isAfraid"));
    EXPECT_TRUE(Is("isSitting"));
    Complete("Jump");
    EXPECT_FALSE(Is("isSitting"));
    Frames(2);
    EXPECT_EQ(does(), "Jumps");
    mark("Pimsey", "STEP");
    mark("Ground", "JUMP_LIFTOFF");
    EXPECT_EQ(x(), 0);
    mark("Pimsey", "JUMP_LIFTOFF");
    EXPECT_EQ(x(), 2);

    GoOn(perch, before); // as if all that had happened elsewhere
    EXPECT_FALSE(Is("isAfraid") || Is("isSitting"));
    EXPECT_EQ(x(), 2);
    Frames(2);
    EXPECT_EQ(does(), "Stands") << "he doesn't jump again";

    Complete("Go");
    Json leaving = SavedState(*level);
    // He sets out from x = 2 and is near -5 after 1.75 seconds, about 4 units a second. The 14
    // units to the Exit at -12 thus take some 3.5 seconds, and after 3.75 he is gone.
    Play(1.75f);
    EXPECT_NEAR(x(), -5, 0.3f);
    EXPECT_TRUE(isShown("Pimsey"));
    Play(2);
    EXPECT_FALSE(isShown("Pimsey"));
    for (const Json& saved : {leaving, before}) {
        GoOn(perch, saved);
        EXPECT_FALSE(isShown("Pimsey"));
    }
}

static const char* const thicket = R"({"name": "Level", "children": [
    {"name": "Thorns", "components": {"NavigationObstacle": {}}}, {"name": "Leaves", "components": {"SphereCollider": {}}},
    {"name": "Script", "components": {"GuidComponent": {"guid": "s"},
        "FluteTutorialBlockerHandler": {"colliders": ["Leaves"], "obstacle": "Thorns"}}}]})";

TEST_F(StoryExitsTest, AFlyTrapAsleepOpensTheWay)
{
    Begin(thicket);
    auto isSolid = [&] { return level->Find("Leaves")->Get<SphereCollider>()->enabled(); };
    GoOn(thicket, SavedState(*level));
    EXPECT_TRUE(isShown("Thorns") && isSolid());
    // The obstacle goes at once while the collider stays enabled; it is off in the level rebuilt
    // from the save. No quest task is involved, so the saved state has to carry this over.
    Messenger::Dispatch(NFlyTrapStartSleep{});
    EXPECT_FALSE(isShown("Thorns"));
    EXPECT_TRUE(isSolid());
    GoOn(thicket, SavedState(*level));
    EXPECT_FALSE(isShown("Thorns") || isSolid());
}
