/*
 * Runs the same tests on two cutscene views, with the name of the template as the parameter.
 * TestCutscene hears both the calls of the view and the message about the received item, so a
 * single string shows the order of waiting, giving and going on. The dialogue already runs when a
 * test begins.
 */
#include "core/messages/StoryMessages.h"
#include "dialogue/stage/CutsceneDialoguePanel.h"
#include "dialogue/stage/CutsceneSpeechBubblePanel.h"
#include "dialogue/stage/StageWorld.h"

#include <gmock/gmock.h>

/// A cutscene that writes down what it is told, and what the hero is given.
struct TestCutscene : Object, IPausingCutscene {
    void SetCanContinue(bool canContinue) override { told += canContinue ? "may " : "waits "; }
    void ContinueFromLoop() override { told += "goes "; }
    void OnReceive() { told += "gives "; }
    std::string told;
};

/// Both panels of a full-screen cutscene.
class CutsceneViewsTest : public StageWorld, public testing::WithParamInterface<const char*> {
protected:
    CutsceneViewsTest()
        : StageWorld(R"(
Brannock:
    One.
Orvanel:
    Two.
Brannock:
    Three.
    [receives Harmonica]
)")
    {
        Messenger::AddListener<NReceiveItem, &TestCutscene::OnReceive>(&cutscene);
        panel = &AddScreen<CutsceneView>("templates/dialogue/" + std::string(GetParam()));
        // The cutscene must be known before the dialogue starts, or it would miss the first "waits
        // ".
        panel->SetFullscreenCutscene(&cutscene);
        panel->TriggerDialogue(dialogue);
        Play(1);
    }

    TestCutscene cutscene;
    // Initialised after the base class has written the dialogue's file and before the
    // constructor's body triggers it.
    std::shared_ptr<DialogueInstance> dialogue = Talk();
    CutsceneView* panel;
};

TEST_P(CutsceneViewsTest, TheCutsceneWaitsForTheLastLine)
{
    for (int line = 0; line < 3; ++line)
        GoOn(*panel);
    // One "waits " for each line, then the harmonica of the last line, and only then leave to
    // continue.
    EXPECT_THAT(cutscene.told, testing::StartsWith("waits waits waits gives may "));
    EXPECT_THAT(cutscene.told, testing::EndsWith("goes "));
    EXPECT_TRUE(dialogue->hasCompleted() && panel->hasFinishedHiding());
}

TEST_P(CutsceneViewsTest, WhoSkipsItMissesNothingOfTheStory)
{
    // Skipped during the first line, while the harmonica belongs to the third: it must be given
    // all the same.
    panel->StopAndHide();
    Play(2);
    EXPECT_TRUE(panel->hasFinishedHiding());
    EXPECT_THAT(cutscene.told, testing::HasSubstr("gives"));
}

INSTANTIATE_TEST_SUITE_P(, CutsceneViewsTest, testing::Values("Cutscene Dialogue", "Cutscene Bubbles"));
