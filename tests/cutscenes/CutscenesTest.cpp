/*
 * Plays cutscenes authored as JSON for a hero on a small floor, and checks the order of the steps,
 * what is blocked meanwhile and what can begin one. The test steps write to one shared string as
 * they run and are cleaned up, so an expected text is a log of calls. A typical test makes a
 * controller, queues it, ends a waiting step by hand and compares the string. Steps that don't
 * wait run through within the queueing call, while walks and moves need played time.
 */
#include "audio/MusicManager.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/SomePark.h"
#include "cutscenes/IngameCutsceneController.h"
#include "engine/animation/Animator.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/screens/UIController.h"
#include "player/HeroWorld.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "screens/hud/BlackBarsPanel.h"
#include "scripting/DialogueRequirement.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"

// Being static, it outlives a single test, so the fixture empties it. A word marks the start of a
// step and a full stop its cleanup: "a.b" means that a is over and b still runs.
static std::string seen;

/// Says a word, and is over at once unless it waits.
struct Say : CutsceneStep {
    void RunStep(IngameCutsceneController&) override
    {
        seen += word;
        // The step may be over before RunStep returns, so whoever runs it can't count on a later
        // frame to go on: a chain of such steps is through within one call.
        if (!waits)
            Complete();
    }
    void Cleanup() override { seen += "."; }

    std::string word;
    bool waits = false;
};
COMPONENT(Say).base<CutsceneStep>().field("word", &Say::word).field("waits", &Say::waits);

// Brackets the step it hangs below: the opening comes before the step's word and the closing after
// its full stop, as in "(two.)". This shows when add-ons are run and cleaned up.
struct Murmur : Component, ICutsceneStepAddon {
    void RunStep(IngameCutsceneController&) override { seen += "("; }
    void Cleanup() override { seen += ")"; }
};
COMPONENT(Murmur);

class CutscenesTest : public HeroWorld {
protected:
    // Both music events loop the same sound file, so they are told apart by their event and not by
    // their sound. The floor comes before the hero, who is put down on it.
    CutscenesTest()
        : HeroWorld({{"pans/Mill.asset.json", R"({"type": "CameraPannerReference", "guid": "mill"})"},
                     {"Song.ogg", *Files::Read(Files::Path(CONTENT_DIR) / "sounds/ui/click.ogg")},
                     {"Music.sounds.json", R"({"type": "SoundBank", "events": [
                         {"path": "event:/Music/Cave", "files": ["Song.ogg"], "loop": true},
                         {"path": "event:/Music/Bonfire", "files": ["Song.ogg"], "loop": true}]})"}})
    {
        seen.clear();
        AddFloor({0, 0, 0}, 40, 20).Bake();
        Begin({0, 0, 0});
        Make(R"({"name": "Screens", "components": {"UIController": {}},
                 "children": [{"name": "Letterbox", "components": {"BlackBarsPanel": {"panelType": "Permanent"}}}]})");
        UIController::instance();
    }

    // Asks for the new cutscene with the scene's hero as its player. If nothing else is in the
    // queue, the steps up to the first waiting one have run when this returns. The text in steps
    // is a JSON array; more goes in front of that key, so it has to end with a comma if it is
    // given.
    static IngameCutsceneController& Queue(const char* name, const char* steps, const char* more = "")
    {
        auto& cutscene = *Make(("{\"name\": \"" + std::string(name) +
                                "\", \"components\": {\"IngameCutsceneController\": {" + more +
                                "\"steps\": " + steps + "}}}")
                                   .c_str())
                              .Get<IngameCutsceneController>();
        cutscene.TryQueueCutscene(Scenes::Get<PlayerCharacter>());
        return cutscene;
    }

    // Ends a waiting step from outside. The index counts the steps that exist, so a null entry has
    // no number: in [one, null, two, three] the step two is 1.
    static void End(IngameCutsceneController& cutscene, int step = 0)
    {
        cutscene.object().GetAllInChildren<CutsceneStep>()[step]->Complete();
    }

    static bool AreBarsShown() { return UIController::Find<BlackBarsPanel>()->isShowing(); }
    // Looks at moving alone; other interactions could still be blocked when this is true.
    bool IsHeroFree() const { return hero->interactionBlocker()->IsAllowed(PlayerInteraction::Move); }
};

TEST_F(CutscenesTest, StepsFollowEachOtherWhileTheHeroStandsAndNothingIsSaved)
{
    auto& cutscene = Queue("Meeting", R"([
        {"type": "Say", "word": "one"},
        null,
        {"name": "Two", "components": {"Say": {"word": "two", "waits": true}},
         "children": [{"components": {"Murmur": {}}}, {"active": false, "components": {"Murmur": {}}}]},
        {"type": "Say", "word": "three"}])");
    // The null is passed over, and of the two add-ons below Two the inactive one stays silent,
    // hence the single bracket.
    EXPECT_EQ(seen, "one.(two");
    EXPECT_TRUE(AreBarsShown());
    // All three must be false: a running cutscene holds the hero, isn't satisfied yet and makes
    // Save refuse.
    EXPECT_FALSE(IsHeroFree() || cutscene.isSatisfied() || SaveManager::Save());
    cutscene.TryQueueCutscene(hero); // once more, in vain
    End(cutscene, 1);
    // Ending Two cleans up the step, then its add-on, and runs the last step to its end in the
    // same call. The vain request left no second run, which would have added another "one.".
    EXPECT_EQ(seen, "one.(two.)three.");
    EXPECT_TRUE(IsHeroFree() && cutscene.isSatisfied() && SaveManager::Save());
    EXPECT_FALSE(AreBarsShown());

    cutscene.TryQueueCutscene(nullptr); // again, and without a hero
    // A finished cutscene can be played anew, and being satisfied is taken back until the new run
    // is over. With no hero given, there is nobody to hold.
    EXPECT_FALSE(cutscene.isSatisfied());
    EXPECT_TRUE(IsHeroFree());
    End(cutscene, 1);
    EXPECT_TRUE(cutscene.isSatisfied());
}

TEST_F(CutscenesTest, OneWithoutStepsIsOverWithinTheCall)
{
    // With no step to wait for, the run has to end itself; otherwise the hero would stay blocked
    // and saving would be refused from then on.
    EXPECT_TRUE(Queue("Nothing", "[]").isSatisfied());
    EXPECT_TRUE(Queue("Gaps", "[null, null]").isSatisfied());
    EXPECT_TRUE(IsHeroFree() && SaveManager::Save());
}

TEST_F(CutscenesTest, TheBarsStayAndTheMusicWaitsForTheLastOfSeveral)
{
    static const char* const waits = R"([{"type": "Say", "waits": true}])";
    // This is the music that has to come back. It is changed to the cave during the cutscene, so
    // that a return can be told from music that was left alone.
    MusicManager::PlayMusic("music_bonfire", true);
    std::string before = MusicManager::CurrentEvent();
    ASSERT_NE(before, "");
    auto& first = Queue("First", waits);
    MusicManager::PlayMusic("music_cave", true);
    std::string during = MusicManager::CurrentEvent();
    // Asking for a running one again must add nothing to the queue; an extra run would still be
    // waiting when the bars are checked at the end.
    first.TryQueueCutscene(hero);
    auto& second = Queue("Second", waits);
    End(first);
    EXPECT_TRUE(AreBarsShown());
    // Leaves time for a change of music to come through: if the end of the first cutscene had
    // brought the old music back, it would show by now.
    Play(10);
    EXPECT_EQ(MusicManager::CurrentEvent(), during);
    End(second);
    EXPECT_FALSE(AreBarsShown());
    Play(10);
    EXPECT_EQ(MusicManager::CurrentEvent(), before);
}

TEST_F(CutscenesTest, OneThatGoesInItsMiddleLeavesNothingBehind)
{
    auto& lost = Queue("Lost", R"([{"type": "Say", "waits": true}, {"type": "Say", "word": "never"}])");
    auto& waiting = Queue("Waiting", R"([{"type": "Say", "word": "never"}])");
    // The queued one goes first, while the other still runs, so its turn would come after it is
    // gone. Destroying the running one must then not stumble over it, and has to free the hero,
    // the bars and saving.
    DestroyNow(&waiting.object());
    DestroyNow(&lost.object());
    Frames(2);
    EXPECT_TRUE(IsHeroFree() && SaveManager::Save());
    EXPECT_FALSE(AreBarsShown());

    auto& left = Queue("Left", R"([{"type": "Say", "waits": true}, {"type": "Say", "word": "never"}])");
    Messenger::Dispatch(NLevelUnloading{});
    EXPECT_FALSE(AreBarsShown());
    // A step that ends after the level began to unload must not start the next one. The single
    // full stop is all that the three cutscenes wrote, and no "never" was said.
    End(left);
    EXPECT_EQ(seen, ".");
}

TEST_F(CutscenesTest, OneThatIsTakenOutOfTheQueueMayBeAskedForAgain)
{
    auto& first = Queue("First", R"([{"type": "Say", "waits": true}])");
    auto& waiting = Queue("Waiting", R"([{"type": "Say", "word": "later"}])");
    // The predicate accepts each entry, so the waiting cutscene is dropped without having run. Its
    // controller has to learn of this: if it still took itself for queued, it would turn down the
    // next request, as a running one does.
    BlockingEventsManager::RemoveAll<EventQueueElement>([](const EventQueueElement&) { return true; });
    End(first);
    EXPECT_TRUE(SaveManager::Save());
    waiting.TryQueueCutscene(hero);
    EXPECT_EQ(seen, ".later.");
    EXPECT_TRUE(SaveManager::Save());
}

TEST_F(CutscenesTest, TheHeroWhoBeganItWalksToAMark)
{
    // The first move has neither mover nor target and is over without a walk, even while time
    // stands still. The later ones get their mover through the Walk object, where the hero who
    // began the cutscene is known. Cloud lies far beyond the floor and can't be reached.
    SceneObject& stage = Make(R"({"name": "Stage", "children": [
        {"name": "Mark", "position": [4, 0, 0], "rotation": [0, 180, 0]}, {"name": "Cloud", "position": [90, 0, 0]},
        {"name": "Walk", "components": {"IngameCutsceneTriggerEffect": {"cutscene": "Walk"}, "IngameCutsceneController": {
            "steps": [{"type": "CutsceneMoveCharacter"}, {"type": "Say", "word": "nobody"},
                {"type": "CutsceneMoveCharacter", "moverProvider": "Walk", "target": "Mark", "setTargetRotationOnEnd": true},
                {"type": "Say", "word": "there", "waits": true},
                {"type": "CutsceneMoveCharacter", "moverProvider": "Walk", "target": "Cloud"}]}}}]})");
    stage.Find("Walk")->Get<ITriggerEffect>()->Trigger();
    Time::SetScale(0); // a pause isn't a standstill
    // A walk also ends when the hero gets no further, and with time stopped he doesn't move at
    // all. Were these frames taken for being stuck, the step would end here and "there" would be
    // said too early.
    Frames(20);
    Time::SetScale(1);
    EXPECT_EQ(seen, "nobody.");
    Play(2);
    EXPECT_EQ(seen, "nobody.there");
    EXPECT_LT(glm::distance(mover->position(), Vector3(4, 0, 0)), 0.25f);
    // The mark is turned by 180 degrees about the upright axis, which takes forward from +z to -z.
    // The hero takes over this direction because the step sets setTargetRotationOnEnd.
    EXPECT_LT(mover->forward().z, -0.99f);
    End(*stage.Find("Walk")->Get<IngameCutsceneController>(), 3);
    Play(6); // as far as he comes
    EXPECT_TRUE(IsHeroFree());
    // The target has to be taken off the mover even if it wasn't reached, or it would go on
    // steering the hero after the cutscene.
    EXPECT_FALSE(mover->hasTargetOverrider());
}

TEST_F(CutscenesTest, TheOneInTheHandbookShowsTheMillAndLeadsTheHeroThere)
{
    // The two examples are read from the handbook and joined with the door the hero is led to, so
    // a change in that text can break this test. Each has to be one JSON object, as it becomes an
    // element of the children array.
    SceneObject& scene = Make((R"({"children": [{"name": "Mill Door", "position": [3, 0, 0]}, )" +
                               Example("cutscenes.md", "The Mill Turns") + ", " +
                               Example("cutscenes.md", "View of the Mill") + "]}")
                                  .c_str());
    BeginLevel(scene);
    auto* view = scene.Find("View of the Mill")->Get<VirtualCamera>();
    scene.Find("The Mill Turns")->Get<ITriggerEffect>()->Trigger();
    Vector3 way = Math::Normalize(view->transform().position() - mover->position());
    // The height is dropped from the direction because the hero turns but stays upright. A dot
    // product above 0.99 allows an error of about 8 degrees.
    EXPECT_GT(glm::dot(mover->forward(), Math::Normalize(Vector3(way.x, 0, way.z))), 0.99f);
    Push({-1, 0}); // he stands nevertheless
    Play(3);
    EXPECT_TRUE(view->enabled());
    EXPECT_LT(glm::length(mover->position()), 0.1f);
    // The stick is let go before the cutscene ends; if it were still held, it would lead him away
    // from the door once he is free.
    Push({0, 0});
    Play(8);
    EXPECT_FALSE(view->enabled());
    EXPECT_LT(glm::distance(mover->position(), Vector3(3, 0, 0)), 0.3f);
    EXPECT_TRUE(IsHeroFree());
}

// ---- What begins them ----

static bool isReady = false;

// The answer comes from a flag that the test flips, and nobody is told when it changes. The
// trigger therefore needs a notifier as a reason to ask again.
struct Ready : DialogueRequirement {
    bool isSatisfied() const override { return isReady; }
};
RECORD(Ready).base<DialogueRequirement>();

TEST_F(CutscenesTest, AVolumeBeginsItOnceWhenItsRequirementsHoldWhileTheHeroIsInside)
{
    // Both copies are made from this one text, so they share the guid that ties the saved state to
    // the object.
    static const char* const authored =
        R"({"name": "Volume", "children": [{"name": "Bell", "components": {"TuneEffect": {}}}],
        "components": {"BoxCollider": {"isTrigger": true, "size": [2, 2, 2]}, "GuidComponent": {"guid": "volume"},
            "IngameCutsceneTrigger": {"cutscene": "Volume", "notifiers": ["Bell"], "requirements": [{"type": "Ready"}]},
            "IngameCutsceneController": {"steps": [{"type": "Say", "word": "hello"}]}}})";
    isReady = false;
    SceneObject& volume = Make(authored);
    // The tune is listed as a notifier, so completing it makes the trigger check its requirements
    // again.
    auto ring = [&] { volume.Find("Bell")->Get<TuneEffect>()->SetComplete(true, nullptr); };
    Frames(3); // he stands there before the level begins
    BeginLevel(volume);
    EXPECT_EQ(seen, "");
    isReady = true;
    // The requirement holds now, but ringing must find nobody inside while the hero is switched
    // off. Once he is back he counts as being in the volume, and no further ring is needed.
    hero->object().SetActive(false);
    ring();
    EXPECT_EQ(seen, "");
    hero->object().SetActive(true);
    Frames(3);
    EXPECT_EQ(seen, "hello.");

    Json saved = SavedState(volume);
    DestroyNow(&volume);
    // He stands in the new volume too and the requirement still holds, so it is the loaded state
    // that keeps the cutscene from beginning a second time.
    BeginLevel(Make(authored), saved);
    Frames(3);
    EXPECT_EQ(seen, "hello.");
}

TEST_F(CutscenesTest, AnEffectThatHappensOnceShowsItToItsEnd)
{
    const char* authored = R"({"name": "View", "components": {"GuidComponent": {"guid": "view"},
        "IngameCutsceneTriggerEffect": {"cutscene": "View"},
        "IngameCutsceneController": {"steps": [{"type": "Say", "word": "look", "waits": true}]}}})";
    // Keeps the state of one object whenever a save is announced. The pointer has to lead to a
    // living object by then, which is why it is moved on to each copy as soon as that is made.
    struct Save : Object {
        void OnSave() { record = SavedState(*of); }
        SceneObject* of = nullptr;
        Json record;
    } save;
    Messenger::AddListener<CLevelSave, &Save::OnSave>(&save);
    for (bool isSeenToItsEnd : {false, true}) {
        SceneObject& view = Make(authored);
        save.of = &view;
        view.Get<ITriggerEffect>()->Trigger();
        if (isSeenToItsEnd)
            End(*view.Get<IngameCutsceneController>());
        DestroyNow(&view);
        Frames(3);
        seen.clear();
        save.of = &Make(authored);
        // No Trigger is called on this copy, so "look" in the first pass comes from the state
        // alone: begun but not seen to its end, hence shown again. In the second pass nothing is
        // left to show. The record is handed over as a copy, since a save during loading would
        // overwrite the original.
        BeginLevel(*save.of, Json(save.record));
        Frames(3);
        EXPECT_EQ(seen, isSeenToItsEnd ? "" : "look");
        DestroyNow(save.of);
        Frames(3);
    }
}

TEST_F(CutscenesTest, WhatTheHeroUsesCanShowItAgainAndAgain)
{
    for (bool oneShot : {true, false}) {
        SceneObject& thing =
            Make((std::string(R"({"components": {"IngameCutsceneController": {"steps": [{"type": "Say"}]},
            "IngameCutsceneInteract": {"cutscene": "Object", "oneShot": )") +
                  (oneShot ? "true}}}" : "false}}}"))
                     .c_str());
        auto* use = thing.Get<IActvatable>();
        use->OnInteract(*hero->interactor());
        EXPECT_EQ(use->CanInteract(*hero->interactor()), !oneShot);
        EXPECT_EQ(thing.Get<IngameCutsceneController>()->player(), hero);
        // Asked a second time, the one-shot refuses and the other plays again. The steps have no
        // word, so each run adds a bare full stop: one in the first pass and two in the second.
        use->OnInteract(*hero->interactor());
    }
    EXPECT_EQ(seen, "...");
}

COMPONENT(SomePark);

TEST_F(CutscenesTest, AParkThatBeginsAnewShowsItAgain)
{
    SceneObject& garden = Make(R"({"name": "Garden", "components": {"SomePark": {}}, "children": [
        {"name": "Signs", "components": {"TuneEffect": {}}}, {"name": "Done", "components": {"TuneEffect": {}}},
        {"name": "End", "components": {"IngameCutsceneController": {"steps": [{"type": "Say"}]}, "IngameParkCutsceneActivator": {
            "cutscene": "End", "trigger": "Signs", "resetBlockers": {"_rq": ["Done"]}}}}]})");
    BeginLevel(garden);
    auto* signs = garden.Find("Signs")->Get<TuneEffect>();
    // The first message names no park. It has to leave the garden as it is, although it is sent to
    // the same listeners.
    NParkReset elsewhere, here{.park = garden.Get<IPark>()};
    signs->SetComplete(true, nullptr);
    EXPECT_EQ(seen, ".");
    Messenger::Dispatch(elsewhere);
    EXPECT_TRUE(signs->isComplete());
    // The reset of its own park makes Signs incomplete again, so completing it once more shows the
    // cutscene a second time.
    Messenger::Dispatch(here);
    signs->SetComplete(true, nullptr);
    EXPECT_EQ(seen, "..");
    // Done is listed in resetBlockers: once it is complete, the reset is held back and Signs stays
    // complete.
    garden.Find("Done")->Get<TuneEffect>()->SetComplete(true, nullptr);
    Messenger::Dispatch(here);
    EXPECT_TRUE(signs->isComplete());
}

TEST_F(CutscenesTest, AThingGoesBackAndLeavesWhatHangsOnItWhereItIs)
{
    for (bool gathers : {false, true}) {
        SceneObject& cart =
            Make((std::string(R"({"name": "Cart", "position": [1, 0, 0], "children": [{"name": "Load"}],
            "components": {"ResetPositionKeepChildren": {"childPosition": [0, 2, 0], "setChildrenLocalPosition": )") +
                  (gathers ? "true}}}" : "false}}}"))
                     .c_str());
        BeginLevel(cart);
        // Load sits at the cart's origin and comes along to x = 5. After the trigger it either
        // keeps that place in the world, or it is gathered at the given local place: the cart's
        // (1, 0, 0) plus (0, 2, 0) gives (1, 2, 0).
        cart.transform().SetPosition({5, 0, 0});
        cart.Get<ITriggerEffect>()->Trigger();
        EXPECT_EQ(cart.transform().position(), Vector3(1, 0, 0));
        EXPECT_EQ(cart.Find("Load")->transform().position(), gathers ? Vector3(1, 2, 0) : Vector3(5, 0, 0));
    }
}

// ---- What they are made of ----

TEST_F(CutscenesTest, StepsAtOnceAreOverWithTheLastOfThem)
{
    // The combined step starts a, b and d together. Null entries, a sequence of nothing but null
    // and a combination without steps count as over at once; if they were waited for, e would not
    // be said.
    Queue("Crowd", R"([
        {"type": "CutsceneCombineStep", "steps": [null, {"type": "Say", "word": "a"},
            {"type": "CutsceneSubSequenceStep", "steps": [null, {"type": "Say", "word": "b", "waits": true}, {"type": "Say", "word": "c"}]},
            {"type": "CutsceneSubSequenceStep", "steps": [null]}, {"type": "CutsceneCombineStep"}, {"type": "Say", "word": "d"}]},
        {"type": "Say", "word": "e"}])");
    EXPECT_EQ(seen, "a.bd.");
    for (Say* each : Scenes::GetAll<Say>())
        if (each->word == "b")
            each->Complete();
    // Ending b writes its full stop, and c follows in the same sequence. That was the last branch
    // still running, so the combination is over and e begins.
    EXPECT_EQ(seen, "a.bd..c.e.");
}

TEST_F(CutscenesTest, AThingIsMovedAndScaledAtOnceButMovedByOneStepOnly)
{
    // Both moves want the same Thing. The later one takes over and the earlier gives up, or its 9
    // seconds would keep the cutscene running beyond the 1.2 played below. Scaling isn't a move
    // and goes on beside them.
    SceneObject& stage = Make(R"({"children": [{"name": "Thing"}, {"name": "There", "position": [4, 0, 0]},
        {"name": "Here", "position": [2, 0, 0]}, {"name": "Play", "components": {"IngameCutsceneController": {"steps": [
            {"type": "CutsceneCombineStep", "steps": [
                {"type": "CutsceneScaleObject", "scaleObject": "Thing", "endScale": [2, 2, 2]},
                {"type": "CutsceneMoveObject", "movingObject": "Thing", "target": "There", "moveDuration": 9},
                {"type": "CutsceneMoveObject", "movingObject": "Thing", "target": "Here"}]}]}}}]})");
    auto* cutscene = stage.Find("Play")->Get<IngameCutsceneController>();
    cutscene->TryQueueCutscene(hero);
    // These two seconds are longer than the steps need, so they would be over by now if they
    // didn't follow the scaled time.
    Time::SetScale(0);
    Play(2);
    EXPECT_FALSE(cutscene->isSatisfied());
    Time::SetScale(1);
    Play(1.2f);
    EXPECT_TRUE(cutscene->isSatisfied());
    EXPECT_EQ(stage.Find("Thing")->transform().position(), Vector3(2, 0, 0));
    EXPECT_EQ(stage.Find("Thing")->transform().localScale(), Vector3(2));
}

TEST_F(CutscenesTest, SomebodyOnAPathMovesHisLegsUntilItsEnd)
{
    // From the origin it is 3 units to A and 3 more to B, which takes three seconds at speed 2.
    // After two he is round the corner, with z at 3 and x still growing; after four he has
    // arrived.
    SceneObject& stage = Make(R"({"children": [{"name": "Duck", "template": "templates/people/Duck"},
        {"name": "Way", "components": {"Path": {"waypoints": ["./A", "./B"]}},
         "children": [{"name": "A", "position": [0, 0, 3]}, {"name": "B", "position": [3, 0, 3]}]},
        {"name": "Walk", "components": {"IngameCutsceneController": {"steps": [{"type": "CutsceneMoveObjectPath",
            "movingObject": "Duck", "path": "Way", "speed": 2, "characterAnimation": "Duck/Body"}]}}}]})");
    Transform& duck = stage.Find("Duck")->transform();
    auto speed = [&] { return stage.Find("Duck/Body")->Get<Animator>()->GetFloat("movementSpeed"); };
    stage.Find("Walk")->Get<IngameCutsceneController>()->TryQueueCutscene(hero);
    Play(2);
    EXPECT_NEAR(duck.position().z, 3, 0.01f);
    EXPECT_GT(speed(), 0.1f);
    Play(2);
    EXPECT_EQ(duck.position(), Vector3(3, 0, 3));
    // The speed has to go back to zero with the last waypoint, or the legs would go on walking on
    // the spot.
    EXPECT_NEAR(speed(), 0, 0.01f);
    EXPECT_TRUE(IsHeroFree());
}

TEST_F(CutscenesTest, WhoSpeaksOnHisWayIsGoneWhenBothAreOver)
{
    // The first step has neither mover nor target and is over at once. The second walks the hero
    // to the mark; without a dialogue the walk alone decides when both are over, and then he is
    // switched off.
    SceneObject& stage = Make(R"({"children": [{"name": "Mark", "position": [3, 0, 0]},
        {"name": "Walk", "components": {"IngameCutsceneTriggerEffect": {"cutscene": "Walk"},
            "IngameCutsceneController": {"steps": [{"type": "CutsceneDialogueWhileMove"}, {"type": "Say", "word": "nobody"},
                {"type": "CutsceneDialogueWhileMove", "moverProvider": "Walk", "target": "Mark"}]}}}]})");
    stage.Find("Walk")->Get<ITriggerEffect>()->Trigger(); // there is no dialogue
    Frames(3);
    EXPECT_EQ(seen, "nobody.");
    EXPECT_TRUE(hero->object().activeSelf());
    Play(3);
    EXPECT_FALSE(hero->object().activeSelf());
    EXPECT_LT(glm::distance(mover->position(), Vector3(3, 0, 0)), 0.3f);
}

TEST_F(CutscenesTest, ThatACutsceneCameSoFarIsKept)
{
    // The "." in steps refers to the controller's own object, on which the step sits. Through the
    // guid the second copy takes over what the first one saved, without its cutscene being run.
    static const char* const authored = R"({"components": {"GuidComponent": {"guid": "far"},
        "CutsceneInteractionRequirementStep": {}, "IngameCutsceneController": {"steps": ["."]}}})";
    SceneObject& first = Make(authored);
    EXPECT_FALSE(first.Get<CutsceneStep>()->isComplete);
    first.Get<IngameCutsceneController>()->TryQueueCutscene(hero);
    Json saved = SavedState(first);
    DestroyNow(&first);
    SceneObject& again = Make(authored);
    BeginLevel(again, saved);
    // Casts across from the step to the requirement interface; the result is null if the step's
    // class doesn't implement both.
    auto* requirement = dynamic_cast<IInteractionRequirement*>(again.Get<CutsceneStep>());
    EXPECT_TRUE(requirement->isSatisfied());
}
