#include "cutscenes/sequence/FullscreenCutsceneSequence.h"

#include "core/messages/CutsceneMessages.h"
#include "cutscenes/CutscenePanel.h"
#include "cutscenes/CutsceneVideoManager.h"
#include "dialogue/stage/CutsceneDialoguePanel.h"
#include "dialogue/stage/CutsceneSpeechBubblePanel.h"
#include "dialogue/stage/StageWorld.h"
#include "engine/Authored.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Image.h"
#include "engine/render/ShaderValues.h"
#include "engine/render/Texture.h"
#include "engine/run/Stopwatch.h"
#include "engine/sequence/Director.h"
#include "engine/text/Label.h"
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
                      {"Filmed.asset.json", R"({"type": "AnimationClip", "duration": 3.9, "events": [
                          {"time": 0, "call": "PlayVideoSequence", "with": "./Film"},
                          {"time": 1, "call": "PauseAll", "with": "./Film"}],
                          "tracks": [{"path": "Words", "field": "Label.text", "keys": [)" +
                                                Numbers() + "]}]}"}})
    {
        Stopwatch::SetVirtual(0.001f); // films are there in time
        panel = &AddScreen<CutscenePanel>("templates/screens/Cutscene");
        panel->Initialise();
    }

    /// Words for each picture of the film: its number.
    static std::string Numbers()
    {
        std::string keys;
        for (int frame = 0; frame < 120; ++frame)
            keys +=
                (frame ? ", [" : "[") + std::to_string(frame / 30.0) + ", \"" + std::to_string(frame) + "\"]";
        return keys;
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
                {"name": "Words", "components": {"RectTransform": {}, "Label": {}}},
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

TEST_F(FullscreenCutsceneSequenceTest, FilmSoundAndWordsStayTogether)
{
    for (float frameRate : {20.f, 30.f, 144.f}) {
        SCOPED_TRACE(frameRate);
        Begin("Filmed", R"({"start": 1.5, "end": 2, "loopWithoutDialogue": true, "jumpSkipMarker": 2.6})");
        auto& film = *cutscene->GetInChildren<VideoPlayer>();
        const RawImage& screen = *cutscene->GetInChildren<RawImage>(true);
        const Label& words = *cutscene->GetInChildren<Label>();

        // All three as the player has them before him, see VideoPlayerTest.
        auto seen = [&] {
            int frame = 0;
            for (int bit = 0; bit < 8; ++bit)
                frame |= (screen.texture()->Pixel(bit * 8 + 4, 4).r > 0.5f) << bit;
            return (frame + 0.5) / 30; // the middle of its time
        };
        auto heard = [] { return (1 - Audio::peak().x / 0.7) * 4; };
        auto read = [&] { return (std::stoi(words.text()) + 0.5) / 30; };

        int compared = 0;
        double latest = 0;
        auto watch = [&](float seconds) {
            for (float passed = 0; passed < seconds && cutscene; passed += 1 / frameRate) {
                double before = film.time();
                bool wasPlaying = film.isPlaying();
                PlayFrame(1 / frameRate);
                latest = std::max(latest, time());
                bool isJump = std::abs(film.time() - before - 1 / frameRate) > 0.001;
                if (!wasPlaying || !film.isPlaying() || isJump)
                    continue;
                ++compared;
                EXPECT_NEAR(seen(), read(), 0.04) << time();
                EXPECT_NEAR(heard(), time(), 0.04);
                EXPECT_NEAR(seen(), time(), 0.04);
            }
        };
        watch(2);
        EXPECT_NEAR(time(), 1, 0.051); // waits for the player
        EXPECT_FALSE(film.isPlaying());
        Messenger::Dispatch(NUiInputAnyPerformed{});
        watch(3);
        EXPECT_LT(latest, 2); // repeats
        cutscene->PauseForHold();
        Messenger::Dispatch(NUiInputSubmitHoldPerformed{});
        watch(0.8f);
        EXPECT_GT(time(), 3); // has skipped the rest of that
        EXPECT_GT(compared, frameRate * 4);
        cutscene->Complete();
        Play(1);
    }
}

TEST_F(FullscreenCutsceneSequenceTest, ValuesOfShadersAreMixed)
{
    Begin("Plain", "");
    Play(1);
    EXPECT_NEAR(ShaderValues::global().Float("_Other"), 4 + 2 * time() / 2,
                0.1); // the last one's name counts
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
