/*
 * Plays small chase scenes and reads back positions, progress, flags and saved records. The scenes
 * are JSON whose components find one another by object path; PlayedScene gives the fixture its
 * helpers, and the hero is teleported or pushed between stretches of playing. Tests of persistence
 * take the saved state from the living scene, destroy it and begin the same JSON with that state,
 * in this order. The mapping of number ranges is checked alone, without a scene.
 */
#include "player/PlayedScene.h"

#include "characters/chase/SkarrowCharacterController.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "presentation/PainterlyLightSource.h"
#include "progress/achievements/AchievementManager.h"

TEST(FloatMapperTest, MapsIntoItsSecondRangeOnly)
{
    struct Bounds4 {
        float fromMin, fromMax, toMin, toMax, value, mapped;
    };
    // Value 1 is halfway through 0..2, so it maps to 1 + 0.5 * (0.5 - 1) = 0.75; the target range
    // may run downwards. Values outside the source range stop at the nearer end (7 gives 0.5, -2
    // gives 3) whether or not clamping is asked for. The last row has a source range of no width,
    // which has to give toMin instead of a division by zero.
    for (auto [fromMin, fromMax, toMin, toMax, value, mapped] : {Bounds4{0, 2, 1, 0.5f, 1, 0.75f},
                                                                 {0, 2, 1, 0.5f, 7, 0.5f},
                                                                 {0, 1, 3, 4, -2, 3},
                                                                 {1, 1, 3, 4, 5, 3}})
        for (bool clamp : {false, true})
            EXPECT_FLOAT_EQ((FloatMapperData{fromMin, fromMax, toMin, toMax}.Map(value, clamp)), mapped);
}

class ChaseTest : public PlayedScene {
protected:
    // Several scenes rely on the hero starting at the origin: an object without a position lies
    // right under him.
    ChaseTest() : PlayedScene({60, 30}, {0, 0, 0}) {}
};

// Everything lies on the x axis: the Skarrow at -12, the fires at -10 and -3, the hero at 0.
// Neither fire sets startLit, so both burn from the start. The Nose, with radius 20, reaches the
// hero and both fires from the first frame.
static const char* const wood = R"({"name": "Wood", "children": [
    {"name": "Skarrow", "position": [-12, 0, 0], "components": {
        "CapsuleCollider": {"center": [0, 1, 0]}, "NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 4},
        "SkarrowCharacterController": {"mover": "Skarrow", "fireSpotDettector": "Skarrow/Nose", "followDistance": 1,
            "outOfScreenSpeedModifier": 2}},
        "children": [
            {"name": "Nose", "components": {"SphereCollider": {"radius": 20, "isTrigger": true}, "SkarrowFireSpotDettector": {}}},
            {"name": "Breath", "components": {"SphereCollider": {"radius": 6, "isTrigger": true},
                "SkarrowInnerRadiusZone": {"outerRadiusCollider": "Skarrow/Breath"}}}]},
    {"name": "Near", "position": [-3, 0, 0], "components": {"GuidComponent": {"guid": "near"},
        "SphereCollider": {"isTrigger": true}, "FireSpot": {}}},
    {"name": "Far", "position": [-10, 0, 0], "components": {"GuidComponent": {"guid": "far"},
        "SphereCollider": {"isTrigger": true}, "FireSpot": {}}}]})";

TEST_F(ChaseTest, TheSkarrowStaysWhereTheLightOfHisFireBeginsAndCatchesHimWithoutIt)
{
    Begin(wood);
    auto& breath = On<IProgressProvider>("Skarrow/Breath");
    // From -12 to -5 are 7 units, about 1.75 seconds at speed 4, so the rest of the time shows
    // that he stays there. At -5 the hero is within the 6 units of Breath, which is why progress
    // is above 0 but not yet 1.
    Play(5);
    EXPECT_NEAR(PlaceOf("Skarrow").x, -5, 0.3f); // past the fire that is far from him
    EXPECT_NEAR(breath.progress(), 0.25f, 0.1f);

    On<FireSpot>("Near").Extinguish();
    // Long enough for the Skarrow to reach the hero, yet short enough that the level has not begun
    // again, so the state of being caught can still be examined.
    Play(1.5f);
    EXPECT_EQ(breath.progress(), 1);
    EXPECT_EQ(SkarrowCharacterController::deathCounter(), 1);
    // Taken before the push, so that any movement the input still causes would show up as a
    // distance.
    Vector3 caught = mover->position();
    Push({1, 0});
    Play(0.5f);
    EXPECT_LT(glm::distance(mover->position(), caught), 0.01f);

    // A Ref turns false when its object is destroyed, which proves that the old level is gone. The
    // death counter has to outlive the level, and the same catch must not count twice.
    Ref<SceneObject> level = scene;
    Play(3); // it begins anew
    EXPECT_FALSE(level);
    EXPECT_EQ(SkarrowCharacterController::deathCounter(), 1);
}

TEST_F(ChaseTest, NothingIsSavedBetweenItsStartAndItsEnd)
{
    Begin(R"({"name": "Wood", "children": [
        {"name": "Begin", "position": [6, 1, 0], "components": {"BoxCollider": {"isTrigger": true, "size": [1, 2, 4]},
            "SkarrowBeginSegmentTrigger": {"skarrowSpawnPosition": "Lair", "playerRespawnPosition": "Before",
                "skarrowTemplate": "Skarrow", "disableObjectsOnTrigger": ["Birds"]}}},
        {"name": "Lair", "position": [-6, 0, 0]}, {"name": "Before", "position": [3, 0, 0]}, {"name": "Birds"},
        {"name": "Home", "position": [6, 0, 9]},
        {"name": "End", "position": [10, 1, 0], "components": {"BoxCollider": {"isTrigger": true, "size": [1, 2, 8]},
            "SkarrowEndSegmentTrigger": {"skarrowTargetPosition": "Home"}}},
        {"name": "Skarrow", "active": false, "components": {"CapsuleCollider": {"center": [0, 1, 0]}, "NavigationAgent": {},
            "CharacterMoverNavmesh": {}, "SkarrowCharacterController": {"mover": "Skarrow"}}}]})");
    // Reads the level data afresh on each call, because the saved position is expected to change
    // between the checks.
    auto savedPlace = [] {
        return ImmutableJSONSaveData(PersistentDataManager::levelData()).GetVector3("PlayerPosition");
    };
    hero->Teleport({6, 0, 0});
    Frames(3);
    // The clone hangs below the object named as spawn position, so finding it by this path also
    // proves where it was made.
    SceneObject* skarrow = scene->Find("Lair/Skarrow(Clone)");
    ASSERT_TRUE(skarrow);
    EXPECT_FALSE(scene->Find("Birds")->activeSelf());
    EXPECT_LT(glm::distance(savedPlace(), PlaceOf("Before")), 0.01f);
    {
        // The capture lives only in this block, so the text found belongs to this one refused
        // save. The message has to name the segment that blocks saving by its path.
        Log::Capture log;
        EXPECT_FALSE(SaveManager::Save());
        EXPECT_TRUE(log.Has("skarrow segment 'Wood/Begin'")) << log.text;
    }

    // The template is authored inactive, so the test sees to it that the clone is switched on and
    // can run.
    skarrow->SetActive(true);
    // The box of End spans x 9.5 to 10.5, so the hero stands beyond it, and the straight way to
    // him from Lair at -6 leads through it.
    hero->Teleport({16, 0, 0});
    Play(4);
    EXPECT_FALSE(SaveManager::isSavingDisabled());
    EXPECT_LT(glm::distance(savedPlace(), {16, 0, 0}), 0.5f);
    Play(2);
    EXPECT_LT(glm::distance(skarrow->transform().position(), PlaceOf("Home")), 0.4f);
    Call("End", "HideSkarrow");
    EXPECT_FALSE(skarrow->activeSelf());
}

TEST_F(ChaseTest, WhoFindsAWayRoundItWasNeverCaught)
{
    AchievementCollection tale;
    tale.AchievementList = {{AchievementNames::NeverCaughtBySkarrow}};
    AchievementManager::Initialise(tale);
    Begin(R"({"name": "Wood", "children": [
        {"name": "Glade", "components": {"SkarrowAvoidedTriggerEffect": {}}},
        {"name": "Skarrow", "position": [-12, 0, 0], "components": {
            "NavigationAgent": {}, "CharacterMoverNavmesh": {}, "SkarrowCharacterController": {"mover": "Skarrow"}}}]})");
    auto& glade = On<IResettableTriggerEffect>("Glade");
    glade.Trigger();
    EXPECT_FALSE(AchievementManager::all()[0].completed()) << "it is still behind him";
    scene->Find("Skarrow")->SetActive(false);
    // Being switched off is not enough: a reset to false leaves the achievement open, and only the
    // reset to true below grants it.
    glade.ResetToState(false);
    EXPECT_FALSE(AchievementManager::all()[0].completed()) << "he wasn't there";
    glade.ResetToState(true);
    EXPECT_TRUE(AchievementManager::all()[0].completed());
}

TEST_F(ChaseTest, BesideHisPathItKeepsToItsOwnUnlessItWasSentAway)
{
    for (bool isSent : {false, true}) {
        Begin(R"({"name": "Wood", "children": [
            {"name": "Beside", "components": {"BoxCollider": {"isTrigger": true, "size": [16, 4, 20]},
                "SkarrowFollowPathZone": {"playerPath": "His", "skarrowPath": "Its"}}},
            {"name": "His", "components": {"Path": {"looping": false, "waypoints": ["A", "B"]}}},
            {"name": "Its", "components": {"Path": {"looping": false, "waypoints": ["C", "D"]}}},
            {"name": "A", "position": [-6, 0, -8]}, {"name": "B", "position": [6, 0, -8]},
            {"name": "C", "position": [-6, 0, 8]}, {"name": "D", "position": [6, 0, 8]},
            {"name": "Skarrow", "position": [-12, 0, 0], "components": {"CapsuleCollider": {"center": [0, 1, 0]},
                "NavigationAgent": {}, "CharacterMoverNavmesh": {}, "SkarrowCharacterController": {"mover": "Skarrow"}}}]})");
        if (isSent)
            On<SkarrowCharacterController>("Skarrow").SetTarget({0, 0, 0});
        hero->Teleport({3, 0, -8});
        Play(4);
        // The hero at x 3 has done 9 of the 12 units of his path, or 0.75. The same share of the
        // other path is -6 + 0.75 * 12 = 3, at z 8. A target set by hand outranks the zone, so
        // then the goal is the origin.
        Vector3 goal = isSent ? Math::zero : Vector3(3, 0, 8);
        EXPECT_LT(glm::distance(PlaceOf("Skarrow"), goal), 0.5f) << isSent;
        // Without this the second round would find two objects of every name.
        DestroyNow(scene);
    }
}

// ---- Fires ----

TEST_F(ChaseTest, AFireIsCompleteWhileItBurnsAndKeepsItsState)
{
    // Both fires start unlit. The effect names both, but the second lies where the hero stands and
    // must stay dark.
    const char* fires =
        R"({"name": "Wood", "components": {"LightFirespiotsEffect": {"fireSpots": ["Fire", "Under Him"]}},
        "children": [
        {"name": "Fire", "position": [5, 0, 0], "components": {"GuidComponent": {"guid": "fire"},
            "SphereCollider": {"isTrigger": true}, "MeshRenderer": {},
            "FireSpot": {"startLit": false, "colliders": "Heat", "fireRenderers": ["Fire"]}}},
        {"name": "Under Him", "components": {"GuidComponent": {"guid": "under"}, "SphereCollider": {"isTrigger": true},
            "FireSpot": {"startLit": false}}},
        {"name": "Heat"}]})";
    Begin(fires);
    auto& fire = On<FireSpot>("Fire");
    int completed = 0, changed = 0;
    fire.OnComplete().Add(&fire, [&] { ++completed; });
    fire.OnCompleteChanged().Add(&fire, [&] { ++changed; });
    // Putting out a fire that does not burn is no change, so listeners must hear nothing.
    fire.Extinguish();
    EXPECT_EQ(changed, 0);
    scene->Get<ITriggerEffect>()->Trigger();
    Play(0.5f);
    EXPECT_TRUE(fire.isComplete() && scene->Find("Heat")->activeSelf());
    EXPECT_FALSE(On<FireSpot>("Under Him").isLitt());
    Play(1);
    scene->Get<ITriggerEffect>()->Trigger(); // it burns on
    Frames();
    // Read shortly after the second Trigger: a flare-up begun anew would show here as another
    // value, and in the counters below as a second event.
    EXPECT_EQ(On<Renderer>("Fire").overrides.Float("_Threshold_Position"), 1);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(changed, 1);

    Json saved = SavedState(*scene);
    DestroyNow(scene);
    Begin(fires, saved);
    // The JSON says startLit false, so only the saved state can make it burn.
    EXPECT_TRUE(On<FireSpot>("Fire").isComplete());
    On<FireSpot>("Fire").Extinguish();
    EXPECT_FALSE(scene->Find("Heat")->activeSelf());
    EXPECT_FALSE(On<FireSpot>("Fire").isComplete());
}

TEST_F(ChaseTest, AFireThatBurnsFromTheStartTellsSoWhoeverStandsThere)
{
    scene = &Make(R"({"name": "Fire", "components": {"GuidComponent": {"guid": "fire"},
        "SphereCollider": {"isTrigger": true}, "FireSpot": {}}})");
    auto& fire = *scene->Get<FireSpot>();
    // Lets the collider notice the hero before the level begins; the listener is added before
    // BeginLevel, or it would miss the event.
    Frames(3);
    ASSERT_EQ(fire.count(), 1);
    bool isTold = false;
    fire.OnCompleteChanged().Add(&fire, [&] { isTold = fire.isComplete(); });
    BeginLevel(*scene);
    EXPECT_TRUE(isTold);
}

TEST_F(ChaseTest, ALightFlaresUpOnceWhenTheSkarrowComes)
{
    const char* lamp = R"({"name": "Wood", "children": [
        {"name": "Steps", "position": [9, 0, 9], "components": {"SphereCollider": {"isTrigger": true}, "SkarrowOuterRadiusZone": {}}},
        {"name": "Lamp", "components": {"GuidComponent": {"guid": "lamp"}, "SphereCollider": {"isTrigger": true},
            "PainterlyLightSource": {"intensity": 2}, "SkarrowFireLight": {"light": "Lamp"}}}]})";
    Begin(lamp);
    auto intensity = [&] { return On<PainterlyLightSource>("Lamp").GetIntensity(); };
    EXPECT_EQ(intensity(), 0);
    // Extinguishing a lamp that has not flared up yet must not use up its single flare.
    Call("Lamp", "Extinguish");
    scene->Find("Steps")->transform().SetPosition({0, 0, 0});
    Play(2);
    EXPECT_EQ(intensity(), 2);

    Json saved = SavedState(*scene);
    DestroyNow(scene);
    Begin(lamp, saved);
    // Steps is back at its distant place in the new scene, so this light comes from the save and
    // not from a fresh flare.
    EXPECT_EQ(intensity(), 2);
    Call("Lamp", "Extinguish");
    Play(5.5f);
    EXPECT_EQ(intensity(), 0);
}

TEST_F(ChaseTest, ATreeBendsAsLongAsTheSkarrowIsAtIt)
{
    Begin(R"({"name": "Wood", "children": [{"name": "Tree", "template": "templates/scenery/Bending Tree"},
        {"name": "Skarrow", "components": {"CapsuleCollider": {}, "NavigationAgent": {}, "CharacterMoverNavmesh": {},
            "SkarrowCharacterController": {"mover": "Skarrow"}}}]})");
    // Moves the character through its mover and gives the trigger and the animator four frames to
    // follow before the flag is read.
    auto isBentBeside = [&](const SceneObject& who, float x) {
        who.Get<CharacterMover>()->SetPosition({x, 0, 0}, Math::identity, true);
        Frames(4);
        return On<Animator>("Tree").GetBool("bent");
    };
    // The hero starts at the tree and has to leave, or he would blur the first two results. At the
    // end he returns while the Skarrow stays at 8, which shows that he alone bends nothing.
    hero->Teleport({9, 0, 9});
    EXPECT_TRUE(isBentBeside(*scene->Find("Skarrow"), 0));
    EXPECT_FALSE(isBentBeside(*scene->Find("Skarrow"), 8));
    EXPECT_FALSE(isBentBeside(hero->object(), 0));
}
