/*
 * Tests winding up a bucket at a well. A press puts the hero at the crank, and after the winding
 * time the bucket is up and the people appear. Once the quest task is completed, a press drops the
 * bucket again, and it can be wound up anew. The ear notes the well's two events in order, and Dig
 * rebuilds the well from a saved state.
 */
#include "core/contracts/Contracts.h"
#include "core/messages/StoryMessages.h"
#include "dialogue/TalkWorld.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "scripting/Scripted.h"

/// The hero at a well whose task is to be done.
class WellQuestTest : public TalkWorld {
protected:
    WellQuestTest()
    {
        QuestManager::Initialise(QuestMasterSettings::instance());
        Dig();
    }

    void Dig(const Json& saved = {})
    {
        well =
            &Make(R"({"name": "Well", "position": [0, 0, 1], "components": {"GuidComponent": {"guid": "well"},
            "SphereCollider": {"isTrigger": true}, "WellQuest": {"standPosition": "Crank", "bucket": "Bucket",
                "windingTime": 2, "fallingTime": 1, "characterDialogues": "People", "questId": "Water/Draw",
                "endDialogueHitBottom": "Weather", "endDialogueRaised": "Hello"}},
            "children": [{"name": "Crank"}, {"name": "Bucket"}, {"name": "People"}]})");
        BeginLevel(*well, saved);
        Frames(3);
        // Joined only after loading and three frames, so what is raised while a saved well starts
        // goes unheard. The ear belongs to the fixture and keeps what it heard from earlier wells.
        well->Get<ICompleteStateProvider>()->OnComplete().Add(&ear, &Ear::Raise);
        well->Get<ICompleteStateProvider>()->OnCompleteChanged().Add(&ear, &Ear::Change);
    }

    void Press() const
    {
        Frames(3);
        hero->interactor()->OnInteractBegin();
        Frames(2);
        hero->interactor()->OnInteractEnd();
    }
    bool isHeld() const { return mover->hasPositionOverrider(); }
    float height() const { return well->Find("Bucket")->transform().localPosition().y; }

    struct Ear : Object {
        void Raise() { heard += "raised;"; }
        void Change() { heard += "changed;"; }
        std::string heard;
    } ear;
    SceneObject* well = nullptr;
};

TEST_F(WellQuestTest, TheBucketComesUpAndMayBeKickedDownAfterTheTask)
{
    EXPECT_FALSE(well->Find("People")->activeSelf());
    Press();
    EXPECT_TRUE(isHeld());
    // The winding takes 2 seconds, so 2.2 leave a margin.
    Play(2.2f);
    EXPECT_FALSE(isHeld());
    EXPECT_NEAR(height(), -0.25f, 0.01f);
    EXPECT_TRUE(well->Find("People")->activeSelf());
    Press();
    EXPECT_FALSE(isHeld()) << "the task is open";

    Json saved = SavedState(*well);
    DestroyNow(well);
    Dig(saved);
    EXPECT_TRUE(well->Find("Bucket")->activeSelf());
    QuestSaveDataManager::UnlockQuest("Water");
    // This is what adds "changed;", as the winding alone gives just "raised;".
    QuestSaveDataManager::SetQuestTaskStatus("Water", "Draw", QuestTaskStatus::Completed);
    EXPECT_EQ(ear.heard, "raised;changed;");

    Press();
    EXPECT_FALSE(isHeld()) << "he only kicks it";
    // The fall takes 1 second and ends at -10, where the dialogue for the bottom is shown.
    Play(1.2f);
    EXPECT_NEAR(height(), -10, 0.01f);
    EXPECT_EQ(shown(), "Weather ");
    EndBubble();
    saved = SavedState(*well);
    DestroyNow(well);
    Dig(saved);
    EXPECT_NEAR(height(), -10, 0.01f) << "it is down there still";
    // Winding it up a second time brings the other dialogue but neither event again.
    Press();
    Play(2.2f);
    EXPECT_EQ(shown(), "Hello ");
    EXPECT_EQ(ear.heard, "raised;changed;");
}

TEST_F(WellQuestTest, WhoLeavesTheCrankHasRaisedNothing)
{
    Press();
    Play(0.5f);
    Press();
    EXPECT_FALSE(isHeld());
    // Longer than a whole winding, so a crank that went on turning without the hero would show up
    // here.
    Play(2.5f);
    EXPECT_EQ(ear.heard, "");
    EXPECT_FALSE(well->Find("People")->activeSelf());
    Press();
    Play(2.2f);
    EXPECT_EQ(ear.heard, "raised;");
}
