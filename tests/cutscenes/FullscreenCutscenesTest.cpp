/*
 * Loads the managers and the interface of the game and plays full-screen cutscenes on its own
 * panel, driven by the messages that prepare, start and unload them. A listener counts how often
 * an end is announced, and many checks compare this count. Two templates are used: a storyboard
 * that runs out by itself and a film that is ended by a tap. Time has to be played between the
 * messages, since presses and endings depend on it.
 */
#include "core/messages/CutsceneMessages.h"
#include "core/messages/LevelMessages.h"
#include "cutscenes/CutscenePanel.h"
#include "cutscenes/CutsceneVideoManager.h"
#include "cutscenes/FullscreenCutscene.h"
#include "cutscenes/Letterbox.h"
#include "dialogue/DialogueManager.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "input/InputMessages.h"
#include "screens/hud/InGameHudPanel.h"

/// One that a tap ends once it is ready, and that can't be skipped by holding.
struct TestFilm : FullscreenCutscene {
    // Shared by all films and kept from one test to the next, so a test that sets it to false has
    // to set it back.
    inline static bool isReady = true;
    bool ReadyToFadeToBlack() const override { return isReady; }
    bool CancelEnabled() const override { return true; }
    // The panel is looked up among the parents, so the film has to hang below it before it is
    // played.
    void InternalPlay() override { GetInParents<CutscenePanel>()->SetCanHoldToSkip(false); }
};
COMPONENT(TestFilm).base<FullscreenCutscene>();

/// On the game's own screen.
class FullscreenCutscenesTest : public World {
protected:
    FullscreenCutscenesTest()
    {
        Files::SetContent(CONTENT_DIR);
        for (const char* scene : {"Main - Managers", "Main - Interface"}) {
            // Loading takes several frames, so each scene is waited for; the panel can't be found
            // before the interface is there.
            Scenes::Load(scene);
            while (Scenes::isLoading())
                Frames();
        }
        panel = Scenes::Get<CutscenePanel>();
        // The frames last 5 + 11 = 16 seconds: the tests find the tale still running after 16 and
        // its end announced by 18.
        tale = &Make(R"({"name": "Tale", "components": {"RectTransform": {}, "Image": {},
                                 "FullscreenCutsceneStoryboard": {"frames": [{"frameTime": 5}, {"frameTime": 11}]}}})");
        Messenger::AddPersistentListener<NCutsceneComplete, &Ear::Hear>(&ear);
        film = &Make(
            R"({"name": "Film", "components": {"RectTransform": {}, "TestFilm": {"earlyComplete": true}}})");
    }

    struct Ear : Object {
        void Hear()
        {
            ++heard;
            // The wish is cleared before the message goes out, so the end of the next cutscene
            // doesn't start it yet again.
            if (SceneObject* next = std::exchange(wantsNext, nullptr))
                Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = next});
        }
        int heard = 0;
        SceneObject* wantsNext = nullptr;
    } ear;

    CutscenePanel* panel = nullptr;
    SceneObject* tale = nullptr;
    SceneObject* film = nullptr;
};

TEST_F(FullscreenCutscenesTest, WhoeverWaitsForOneHearsOfItsEndOnce)
{
    // Without a template the end is announced at once, so that nobody waits for a cutscene that
    // doesn't come.
    Messenger::Dispatch(CStartCutscene{});
    EXPECT_EQ(ear.heard, 1) << "there was none";
    Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = tale});
    Play(16);
    EXPECT_EQ(ear.heard, 1);
    Play(2);
    EXPECT_EQ(ear.heard, 2);
    EXPECT_FALSE(panel->isSeen() || panel->currentCutscene());

    // Left on the screen after its last frame, it isn't announced as over until the panel is
    // hidden.
    Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = tale, .autoHideCutscene = false});
    Play(20);
    EXPECT_EQ(ear.heard, 2);
    panel->Hide();
    Play(1);
    EXPECT_EQ(ear.heard, 3);
}

TEST_F(FullscreenCutscenesTest, WhatWasSeenIsSaved)
{
    CutsceneVideoManager::SetCutsceneCompleted("The Storm(Clone)");
    Json saved = Json::Object();
    CutsceneVideoManager::Save(saved);
    // Empties the memory, so that the last answer can only come from what was saved.
    CutsceneVideoManager::Load({});
    EXPECT_FALSE(CutsceneVideoManager::HasCutsceneCompleted("The Storm(Clone)"));
    CutsceneVideoManager::Load(saved);
    EXPECT_TRUE(CutsceneVideoManager::HasCutsceneCompleted("The Storm(Clone)"));
}

TEST_F(FullscreenCutscenesTest, AFingerHasToStayToSkipIt)
{
    Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = tale});
    Play(2);
    for (float held : {0.2f, 2.3f, 2.7f}) {
        panel->OnPointerDown({});
        Play(held);
        panel->OnPointerUp({});
        Play(0.5f);
        // The comparison yields 0 or 1: the two shorter presses end nothing, and the long one ends
        // the tale once. Only 8.7 seconds have been played by then, so it can't have run out by
        // itself.
        EXPECT_EQ(ear.heard, held > 2.5f);
    }
}

TEST_F(FullscreenCutscenesTest, OneThatWasPreparedServesOnce)
{
    SceneObject &owner = SceneObject::Create("Owner"), &other = SceneObject::Create("Other");
    Messenger::Dispatch(CPreloadCutscene{.cutsceneTemplate = tale, .owner = &owner});
    Messenger::Dispatch(CPreloadCutscene{.cutsceneTemplate = tale, .owner = &other});
    // These turn empty when their object is destroyed, which the last check relies on. The copies
    // lie in the cache in the order they were asked for.
    Ref prepared = panel->object().Find("Preloading cache")->children()[0];
    Ref unused = panel->object().Find("Preloading cache")->children()[1];
    for (bool isFirst : {true, false}) {
        Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = tale, .owner = &owner});
        // The first start takes the copy prepared for this owner; the second finds it used up and
        // gets a new one.
        EXPECT_EQ(&panel->currentCutscene()->object() == prepared.get(), isFirst);
        Play(1);
        EXPECT_TRUE(panel->currentCutscene()->isPlaying());
    }
    Messenger::Dispatch(NLevelUnloading{});
    Frames();
    EXPECT_FALSE(prepared || unused);
}

TEST_F(FullscreenCutscenesTest, OnlyThePlayersOwnPressesCountAndNoneInTheFirstSecond)
{
    auto tap = [&] {
        panel->OnPointerDown({});
        panel->OnPointerUp({});
        Play(0.1f);
    };
    Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = film});
    Play(0.8f);
    // Comes 0.8 seconds after the start, too early to count; otherwise the film would be over
    // before the checks below.
    tap();
    Play(1);
    FullscreenCutscene& cutscene = *panel->currentCutscene();
    // The film has ruled out holding, so this message must not end it.
    Messenger::Dispatch(NUiInputCancelHoldPerformed{});
    EXPECT_TRUE(cutscene.isPlaying());

    cutscene.PauseForInput();
    Play(0.1f);
    const SceneObject& hint = *panel->object().Find("Going On");
    EXPECT_TRUE(hint.activeSelf());
    tap(); // only lets it go on
    EXPECT_TRUE(cutscene.isPlaying() && !cutscene.isPaused() && !hint.activeSelf());
    tap();
    EXPECT_EQ(ear.heard, 1);

    Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = tale});
    Play(2);
    Messenger::Dispatch(NUiInputCancelHoldPerformed{}); // it forbids nothing
    Play(1);
    EXPECT_EQ(ear.heard, 2);
}

TEST_F(FullscreenCutscenesTest, TheNextOneNeverGoesWithTheLast)
{
    TestFilm::isReady = false;
    Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = film});
    Play(1);
    EXPECT_FALSE(panel->isSeen());
    Ref late = panel->currentCutscene();
    // The first film isn't ready and waits unseen. This start replaces it without announcing an
    // end, which is why a single end is counted below.
    Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = film});
    TestFilm::isReady = true;
    Play(2);
    EXPECT_FALSE(late);
    ear.wantsNext = tale;
    panel->currentCutscene()->Complete();
    Play(2);
    EXPECT_EQ(ear.heard, 1);
    // The tale was started while the end of the film was being announced, so clearing away the
    // film must not take the tale along.
    EXPECT_TRUE(panel->currentCutscene() && panel->currentCutscene()->isPlaying());
    Play(18);
    EXPECT_EQ(ear.heard, 2);
}

TEST_F(FullscreenCutscenesTest, TheDisplayComesBackOnlyAfterTheDialogueThatFollowsACutscene)
{
    const RootPanel& display = *Scenes::Get<InGameHudPanel>();
    Letterbox::Show();
    Play(1);
    DialogueManager::TryTriggerDialogue(DialogueReference("Rehearsal"), nullptr);
    Letterbox::Hide();
    Play(2);
    // Makes sure that there is a dialogue to wait for; without one, a hidden display would prove
    // nothing.
    EXPECT_TRUE(DialogueManager::isAnyQueuedOrRunning());
    EXPECT_FALSE(display.isSeen());
}
