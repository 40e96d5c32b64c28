#include "cutscenes/sequence/FullscreenCutsceneSequence.h"

#include "core/messages/CutsceneMessages.h"
#include "cutscenes/CutscenePanel.h"
#include "cutscenes/CutsceneVideoManager.h"
#include "dialogue/stage/CutsceneDialoguePanel.h"
#include "dialogue/stage/CutsceneSpeechBubblePanel.h"
#include "dialogue/stage/StageWorld.h"
#include "engine/Authored.h"
#include "engine/render/ShaderValues.h"
#include "engine/run/Stopwatch.h"
#include "engine/sequence/Director.h"
#include "engine/video/VideoPlayer.h"
#include "input/InputMessages.h"

/// On the screen of cutscenes, with dialogues of two lines in both forms.
class FullscreenCutsceneSequenceTest : public StageWorld {
protected:
    FullscreenCutsceneSequenceTest()
        : StageWorld("Brannock:\n    One.\nOrvanel:\n    Two.\n",
                     {{"CutsceneVideos/Film.webm", *Files::Read("tests/engine/video/Counting.webm")},
                      {"dialogues/Grave.dialogue",
                       "importance: Critical\n\nBrannock:\n    One.\nOrvanel:\n    Two.\n"},
                      {"Plain.asset.json", R"({"type": "AnimationClip", "duration": 5})"},
                      {"Talks.asset.json", R"({"type": "AnimationClip", "duration": 4, "events": [
                          {"time": 0.2, "call": "TriggerDialogue", "with": 1}, {"time": 1, "call": "TryPauseVideo"}]})"},
                      {"Filmed.asset.json", R"({"type": "AnimationClip", "duration": 3, "events": [
                          {"time": 0, "call": "PlayVideoSequence", "with": "./Film"},
                          {"time": 1, "call": "PauseAll", "with": "./Film"}]})"}})
    {
        Stopwatch::SetVirtual(0.001f); // films are there in time
        panel = &AddScreen<CutscenePanel>("templates/screens/Cutscene");
        panel->Initialise();
    }

    /// Shows one with that timeline and these clips of its loop track, until it plays.
    void Begin(const std::string& timeline, const std::string& loops, const std::string& fields = "")
    {
        std::string authored = R"({"name": "Tale",
            "components": {
                "RectTransform": {},
                "Director": {"clip": ")" +
                               timeline + R"("},
                "FullscreenCutsceneSequence": {)" +
                               fields + R"(
                    "cutSceneVariantsData": {"enableVideos": true, "nintendoSwitch": {"FileName": "Film"}}},
                "FullscreenCutsceneDialogueTrigger": {"dialogues": ["Talk", "Grave"]},
                "SequenceLoopTrack": {"clips": [)" +
                               loops + R"(]},
                "MaterialTrackAsset": {"clips": [
                    {"start": 0, "end": 4, "easeIn": 2, "value": 2, "shaderProperty": "_One"},
                    {"start": 0, "end": 4, "easeOut": 1, "value": 4, "shaderProperty": "_Other"}]}
            },
            "children": [
                {"name": "Picture", "components": {"RectTransform": {}, "RawImage": {}}},
                {"name": "Film", "components": {"VideoPlayer": {}, "StreamedVideoLoader": {"textureObj": "Picture"}}}
            ]})";
        SceneObject& original = Make(authored.c_str());
        Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = &original});
        Play(0.5f);
        cutscene = dynamic_cast<FullscreenCutsceneSequence*>(panel->currentCutscene());
        ASSERT_TRUE(cutscene);
    }
    double time() const { return cutscene->Get<Director>()->time(); }

    CutscenePanel* panel;
    Ref<FullscreenCutsceneSequence> cutscene;
};

TEST_F(FullscreenCutsceneSequenceTest, ASectionRepeatsUntilItsDialogueIsOver)
{
    for (const char* dialogue : {"Talk", "Grave"}) {
        Begin("Plain", R"({"start": 0.5, "end": 1.5, "jumpSkipMarker": 3, "triggerDialogueAtStart": ")" +
                           std::string(dialogue) + "\"}");
        CutsceneView* view = panel->cutsceneSpeechBubblePanel();
        if (dialogue == std::string("Grave"))
            view = panel->cutsceneDialoguePanel();
        for (int line = 0; line < 2; ++line) {
            Play(1);
            EXPECT_TRUE(view->isShowing());
            EXPECT_TRUE(time() >= 0.5 && time() < 1.5) << time();
            GoOn(*view);
        }
        EXPECT_GE(time(), 3);
        Play(3);
        EXPECT_FALSE(cutscene || panel->isSeen());
    }
    EXPECT_TRUE(CutsceneVideoManager::HasCutsceneCompleted("Tale(Clone)"));
}

TEST_F(FullscreenCutsceneSequenceTest, ASectionRepeatsUntilThePlayerHasHeldTheAction)
{
    Begin("Plain", R"({"start": 0.5, "end": 1.5, "loopWithoutDialogue": true, "jumpOnComplete": false})");
    Play(1);
    cutscene->PauseForHold();
    Play(5);
    EXPECT_TRUE(time() >= 0.5 && time() < 1.5) << time();
    Messenger::Dispatch(NUiInputSubmitHoldPerformed{});
    Play(1.2f);
    EXPECT_GT(time(), 1.5);
}

TEST_F(FullscreenCutsceneSequenceTest, ItWaitsForADialogueAndGoesOnByItself)
{
    Begin("Talks", "");
    Play(5);
    EXPECT_NEAR(time(), 1, 0.03);
    GoOn(*panel->cutsceneDialoguePanel());
    EXPECT_NEAR(time(), 1, 0.03);
    Messenger::Dispatch(NUiInputAnyPerformed{}); // the last line is still there
    Play(1);
    EXPECT_NEAR(time(), 1, 0.03);
    GoOn(*panel->cutsceneDialoguePanel());
    EXPECT_GT(time(), 1.1);
    Play(4);
    EXPECT_FALSE(panel->isSeen());

    Begin("Talks", ""); // left in the middle of it
    Play(5);
    panel->currentCutscene()->Complete();
    Play(2);
    EXPECT_FALSE(panel->isSeen() || panel->currentCutscene());
}

TEST_F(FullscreenCutsceneSequenceTest, ItsFilmStaysInStep)
{
    for (float frameRate : {20.f, 30.f, 144.f}) {
        Begin("Filmed", R"({"start": 1.5, "end": 2, "loopWithoutDialogue": true, "jumpOnComplete": false})");
        auto& film = *cutscene->GetInChildren<VideoPlayer>();
        double farthest = 0, latest = 0;
        auto watch = [&](float seconds) {
            for (float passed = 0; passed < seconds; passed += 1 / frameRate) {
                PlayFrame(1 / frameRate);
                if (film.isPlaying())
                    farthest = std::max(farthest, std::abs(film.time() - time()));
                latest = std::max(latest, time());
            }
        };
        watch(2);
        EXPECT_NEAR(time(), 1, 0.051);
        EXPECT_FALSE(film.isPlaying());
        Messenger::Dispatch(NUiInputAnyPerformed{});
        watch(3);
        EXPECT_TRUE(film.isPlaying());
        EXPECT_LT(latest, 2);
        EXPECT_LT(farthest, 0.04) << "at " << frameRate;

        double share =
            std::min(time() / 2, 1.0); // how far the first one has come; the last one's name counts
        EXPECT_NEAR(ShaderValues::global().Float("_Other"), 4 + 2 * share, 0.1);
        cutscene->Complete();
        Play(1);
    }
}

TEST_F(FullscreenCutsceneSequenceTest, ARepeatingFilmGoesOnUntilThePlayerHasSeenEnough)
{
    Begin("Filmed", "", R"("loopVideo": true,)");
    Play(2);
    Messenger::Dispatch(NUiInputAnyPerformed{});
    Play(20);
    EXPECT_TRUE(cutscene->isPlaying());
    EXPECT_TRUE(cutscene->GetInChildren<VideoPlayer>()->isPlaying());
    Messenger::Dispatch(NUiInputCancelPerformed{});
    Play(2);
    EXPECT_FALSE(panel->isSeen());
}
