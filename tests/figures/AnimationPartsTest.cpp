/*
 * Builds small scenes from JSON text, runs frames and checks what the animation components did to
 * animator parameters, transforms, shader values and particles. The fixture authors the shared
 * controllers, clips and materials; a test adds its scene, in some cases with the shared actor,
 * and drives it by levers, dispatched messages or direct calls. Components find their objects by
 * the names and paths in the JSON, so whoever renames an object must change these too. Two tests
 * save a scene and begin another with that state, which is why both are made from the same text
 * with the same guid.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/render/Renderer.h"
#include "figures/BaseCharacterAnimation.h"
#include "figures/drivers/GhostCharacterAnimation.h"
#include "figures/drivers/RootMotion.h"
#include "figures/drivers/SawhorseCharacterAnimation.h"
#include "figures/ground/SurfaceData.h"
#include "figures/props/MovementAnimationController.h"
#include "scripting/Scripted.h"
#include "tunes/TuneEffect.h"

#include <set>

/// A condition that the test decides.
struct Lever : Component, INotifyingInteractionRequirement {
    bool isSatisfied() const override { return isOn; }
    Event<>& onChanged() override { return changed; }
    void Set(bool on)
    {
        // The state is stored before the event goes out, so a listener that asks isSatisfied from
        // its handler gets the new value.
        isOn = on;
        changed();
    }

    bool isOn = false;
    Event<> changed;
};
COMPONENT(Lever);

class AnimationPartsTest : public World {
protected:
    AnimationPartsTest()
    {
        // Hop carries "root" by 2 along x and turns it by 30 degrees in a round of one second. The
        // root motion tests calculate their expected places from these numbers, so a change here
        // changes them too. Ice is left out of Surfaces on purpose of the last test, which needs
        // an unlisted material.
        Author(
            {{"Puppet.json", R"({"type": "AnimatorController",
            "parameters": [{"name": "isOn"}, {"name": "isHiding"}, {"name": "hidingBlocked"}, {"name": "trigger"},
                           {"name": "is-happy"}, {"name": "angle", "kind": "Float"}],
            "layers": [{"states": [{"name": "Rest"}]}]})"},
             {"Hop.json", R"({"type": "AnimationClip", "duration": 1, "loop": true, "tracks": [
            {"path": "root", "field": "position", "keys": [[0, [0, 0, 0]], [1, [2, 0, 0]]], "ease": "Linear"},
            {"path": "root", "field": "rotation", "keys": [[0, [0, 0, 0]], [1, [0, 30, 0]]], "ease": "Linear"}]})"},
             {"Hopper.json",
              R"({"type": "AnimatorController", "layers": [{"states": [{"name": "Hop", "clip": "Hop"}]}]})"},
             {"Wood.json", R"({"type": "PhysicsMaterial"})"},
             {"Ice.json", R"({"type": "PhysicsMaterial"})"},
             {"Surfaces.json", R"({"type": "SurfaceData", "woodMaterial": "Wood"})"}});
    }

    /// A character with a controller, below whatever else the test authors.
    static constexpr const char* actor =
        R"({"name": "Actor", "components": {"Animator": {"controller": "Puppet"}, "BaseCharacterAnimation": {"anim": ["Actor"]}}})";
};

TEST_F(AnimationPartsTest, AStateFollowsConditions)
{
    // Both setters listen to Left, but one needs both levers and the other inverts Left alone.
    // With both off, isOn is false and isHiding true; Left alone clears isHiding and leaves isOn
    // false; with Right as well, isOn becomes true.
    std::string authored = std::string(R"({"name": "Room", "components": {
        "AnimationBoolSetter": {"requirements": ["Left", "Right"], "logic": "All", "boolName": "isOn", "animators": ["Actor"]},
        "NotifiedAnimationBoolSetter": {"requirements": ["Left"], "invert": true, "boolName": "isHiding", "animators": ["Actor"]}},
        "children": [{"name": "Left", "components": {"Lever": {}}}, {"name": "Right", "components": {"Lever": {}}}, )") +
                           actor + "]}";
    SceneObject& room = Make(authored.c_str());
    BeginLevel(room);
    auto& animator = *room.Find("Actor")->Get<Animator>();
    Frames();
    EXPECT_FALSE(animator.GetBool("isOn"));
    EXPECT_TRUE(animator.GetBool("isHiding"));
    room.Find("Left")->Get<Lever>()->Set(true);
    Frames();
    EXPECT_FALSE(animator.GetBool("isOn"));
    EXPECT_FALSE(animator.GetBool("isHiding"));
    room.Find("Right")->Get<Lever>()->Set(true);
    Frames();
    EXPECT_TRUE(animator.GetBool("isOn"));
}

TEST_F(AnimationPartsTest, WhoComesBackHasHisHabitsAgain)
{
    SceneObject& room = Make((std::string(R"({"name": "Room", "components": {
        "TimedAnimationTrigger": {"anim": "Actor", "triggerName": "isOn", "timings": [0.1, 0.2]}}, "children": [)") +
                              actor + "]}")
                                 .c_str());
    auto& animator = *room.Find("Actor")->Get<Animator>();
    for (int round = 0; round < 2; ++round) {
        // Half a second is well past both timings, 0.1 and 0.2.
        Play(0.5f);
        EXPECT_TRUE(animator.GetBool("isOn")) << round;
        room.SetActive(false);
        // Clearing the bool while the room is off makes the second round count: it can pass only
        // if the timings run again after the room is switched on.
        animator.SetBool("isOn", false);
        room.SetActive(true);
    }
}

TEST_F(AnimationPartsTest, AShyCreatureComesOutForMusicAndStaysOut)
{
    std::string authored =
        std::string(R"({"name": "Den", "components": {"GuidComponent": {"guid": "den"}, "TuneEffect": {},
        "CreepHideBehaviour": {"creepAnimation": "Actor", "tuneEffect": "Den", "animationEventSource": "Actor",
            "tuneIndicatorTransform": "Den/Wheel"}},
        "children": [{"name": "Wheel"}, )") +
        actor + "]}";
    SceneObject& den = Make(authored.c_str());
    BeginLevel(den);
    const Transform& wheel = den.Find("Wheel")->transform();
    auto& animator = *den.Find("Actor")->Get<Animator>();
    EXPECT_TRUE(animator.GetBool("isHiding"));
    EXPECT_EQ(wheel.localScale().x, 0);
    NAnimationEvent peek;
    // The wheel waits for this mark and doesn't grow by itself. The mark is dispatched to the
    // actor, because the behaviour names it as its animationEventSource.
    peek.eventName = "PEEK_START";
    Messenger::Dispatch(peek, den.Find("Actor"));
    Play(0.5f);
    EXPECT_EQ(wheel.localScale().x, 1);

    // No frame runs between this and the check, so the creature must come out within the call.
    den.Get<TuneEffect>()->SetComplete(true, nullptr);
    EXPECT_FALSE(animator.GetBool("isHiding"));
    // Made from the same text, the second den has the same guid and takes over the state of the
    // first. There the tune is complete from the start, so the creature must not hide again.
    SceneObject& later = Make(authored.c_str());
    BeginLevel(later, SavedState(den));
    EXPECT_FALSE(later.Find("Actor")->Get<Animator>()->GetBool("isHiding"));
}

TEST_F(AnimationPartsTest, PushedThingsRoll)
{
    SceneObject& boulder = Make(R"({"name": "Boulder", "components": {"MeshRenderer": {},
        "BoulderAnimationController": {"visualRadius": 0.5, "rockRenderer": "Boulder", "body": "Boulder"}}})");
    Play(0.2f);
    // A move of 1 over a radius of 0.5 is a roll of 1 / 0.5 = 2 radians. Going to the right turns
    // it about z in the negative sense, hence -2 below.
    boulder.Get<MovementAnimationController>()->OnMoved({1, 0, 0});
    EXPECT_EQ(boulder.Get<MeshRenderer>()->overrides.Vector("_RockRotation"), Vector4(0, 0, -2, 0));
    Vector3 top = boulder.transform().rotation() * Math::up; // it has rolled to the right, by two radii
    // Up turned by -2 radians about z has x = sin 2, about 0.91.
    EXPECT_NEAR(top.x, std::sin(2.0f), 1e-3f);

    SceneObject& log = Make(R"({"name": "Log", "components": {"MeshRenderer": {},
        "LogAnimationController": {"logRenderer": "Log", "framerate": 50}}})");
    Frames();
    auto roll = [&] { return log.Get<MeshRenderer>()->overrides.Float("_LogRoll"); };
    // A whole roll takes a way of 2 pi. The two moves of pi / 2 add up to pi, which shows as 0.5.
    log.Get<MovementAnimationController>()->OnMoved({0, 0, Math::pi / 2});
    Frames();
    log.Get<MovementAnimationController>()->OnMoved({0, 0, Math::pi / 2});
    EXPECT_NEAR(roll(), 0.5f, 1e-3f);
    Frames();
    // Going back by 1.5 pi leaves a sum of -0.5 pi, a quarter of a roll on the other side of the
    // start. It shows as 0.25, not as a negative number.
    log.Get<MovementAnimationController>()->OnMoved({0, 0, -1.5f * Math::pi});
    EXPECT_NEAR(roll(), 0.25f, 1e-3f);
}

TEST_F(AnimationPartsTest, WhatMusicBroughtDownHasLandedAfterALoadToo)
{
    // The cave is moved, turned and scaled by uneven numbers, so positions that pass through its
    // transform are rounded. Whoever decides that the stone has landed by comparing positions for
    // exact equality may fail here.
    const char* cave =
        R"({"name": "Cave", "position": [47.1, -12.3, 38.7], "rotation": [0, 33, 0], "scale": [1.3, 1.3, 1.3],
        "children": [
        {"name": "Stone", "position": [0.1, 3.3, 0.2], "components": {"MeshRenderer": {}, "GuidComponent": {"guid": "stone"},
            "TuneEffect": {}, "TuneToggleMover": {"tuneEffect": "Stone", "movingObject": "Stone", "startPoint": "High", "endPoint": "Low"},
            "StalactiteVFXAnimation": {"tuneToggleMover": "Stone", "meshRenderer": "Stone", "stalactiteDripParticles": "Drops",
                "stalactiteImpactParticles": "Dust"}}},
        {"name": "High", "position": [0.1, 3.3, 0.2]}, {"name": "Low", "position": [0.17, 0.1, 0.3]},
        {"name": "Drops", "components": {"ParticleSystem": {}}},
        {"name": "Dust", "components": {"ParticleSystem": {"rateOverTime": 0}}}]})";
    Json saved;
    // The first round starts without a saved state and completes the tune itself; the second
    // starts from what the first saved and must find the stone already down.
    for (bool isLoaded : {false, true}) {
        SceneObject& scene = Make(cave);
        BeginLevel(scene, saved);
        auto& drops = *scene.Find("Drops")->Get<ParticleSystem>();
        // Before any frame has run, a loaded cave must already have stopped dripping.
        EXPECT_EQ(drops.emits, !isLoaded);
        if (!isLoaded)
            scene.Find("Stone")->Get<TuneEffect>()->SetComplete(true, nullptr);
        Play(1.1f);
        EXPECT_FALSE(drops.emits);
        // Dust has a rate of zero, so its particles can come only from the impact. After a load
        // nothing falls, and there must be none.
        EXPECT_EQ(scene.Find("Dust")->Get<ParticleSystem>()->count() > 0, !isLoaded);
        EXPECT_EQ(scene.Find("Stone")->Get<MeshRenderer>()->overrides.Float("_materialProperty"), 1);
        saved = SavedState(scene);
        // The old scene goes before the next round makes another with the same names and guid.
        DestroyNow(&scene);
    }
}

TEST_F(AnimationPartsTest, AGhostGrowsAStepAtATime)
{
    SceneObject& made = Make(R"({"name": "Ghost", "components": {"GhostCharacterAnimation": {
            "ghostSmallRenderer": "Ghost/Small", "ghostMediumRenderer": "Ghost/Medium", "ghostLargeRenderer": "Ghost/Large",
            "ghostIdleObjectSmall": "Ghost/Hum", "ghostIdleObjectLarge": "Ghost/Roar"}}, "children": [
        {"name": "Small", "components": {"MeshRenderer": {}}}, {"name": "Medium", "components": {"MeshRenderer": {}}},
        {"name": "Large", "components": {"MeshRenderer": {}}}, {"name": "Hum"}, {"name": "Roar"}]})");
    auto& ghost = *made.Get<GhostCharacterAnimation>();
    // Joins the names of the enabled renderers, then adds the sound object that is active. Two
    // sizes shown at once would give a longer text, such as "SmallMedium", and fail the
    // comparison.
    auto seen = [&] {
        std::string names;
        for (MeshRenderer* each : made.GetAllInChildren<MeshRenderer>())
            names += each->enabled() ? each->name() : "";
        return names + (made.Find("Roar")->activeSelf()  ? " roars"
                        : made.Find("Hum")->activeSelf() ? " hums"
                                                         : "");
    };
    auto mark = [&](const char* name) {
        NAnimationEvent message;
        message.eventName = name;
        Messenger::Dispatch(message, &made);
    };
    Frames();
    ghost.SetGhostGrowth(GhostSize::Small);
    // Asking for the small size shows it at once; the steps after it wait for marks.
    EXPECT_EQ(seen(), "Small hums");
    mark("GROWTH_CHANGE");
    mark("GROWTH_CHANGE"); // not yet
    EXPECT_EQ(seen(), "Medium hums");
    // This mark ends the step. Until it comes, a further GROWTH_CHANGE is ignored, so an animation
    // that repeats the mark can't skip a size.
    mark("GROWTH_COMPLETE");
    mark("GROWTH_CHANGE");
    EXPECT_EQ(seen(), "Large roars");
    // Setting a size works from any size and needs no marks, so a large ghost becomes small again
    // directly.
    ghost.SetGhostGrowth(GhostSize::Small);
    EXPECT_EQ(seen(), "Small hums");
}

TEST_F(AnimationPartsTest, AnObjectGoesAsFarAsItsAnimationSays)
{
    SceneObject& cart = Make(R"({"name": "Cart", "rotation": [0, 90, 0], "components": {
            "SkeletonRootMotionRelay": {"targetTransformToMove": "Cart", "skeletonAnimator": "Cart/Figure"}},
        "children": [{"name": "Figure", "components": {"Animator": {"controller": "Hopper"}}, "children": [{"name": "root"}]}]})");
    Play(2.5f); // over the end of two rounds
    // The cart is turned by 90 degrees, so the clip's x axis points along the world's -z. At 2 a
    // round, 2.5 rounds lead to -5. The jump of the looping clip back to its first key must not
    // count as a move, and the clip's own turning must not bend the way.
    EXPECT_NEAR(cart.transform().position().z, -5, 0.1f);
}

TEST_F(AnimationPartsTest, WhatAnAnimationMovesIsOffered)
{
    SceneObject& figure =
        Make(R"({"name": "Figure", "rotation": [0, 90, 0], "scale": [2, 2, 2], "components": {
        "Animator": {"controller": "Hopper"}, "RootMotionHelper": {"animator": "."}}, "children": [{"name": "root"}]})");
    auto& helper = *figure.Get<RootMotionHelper>();
    Transform& moved = figure.transform();
    // The second pass plays backwards from where the first ended, so it has to lead back to the
    // origin and to 90 degrees.
    for (float speed : {1.f, -1.f}) {
        figure.Get<Animator>()->speed = speed;
        for (int i = 0; i < 100; ++i) { // two rounds, the second in a new direction
            Frames();
            // DeltaMove is added to the world position as it is, so it must already contain the
            // figure's rotation and scale. Both deltas are read before SetPose changes the
            // transform that they relate to.
            moved.SetPose(moved.position() + helper.DeltaMove(), helper.DeltaRotate() * moved.rotation());
        }
        bool isAway = speed > 0;
        // The scale of 2 makes a round 4 long. The first goes along -z to (0, 0, -4). The second
        // starts 30 degrees further round and adds 4 * (-0.5, 0, -0.866), about (-2, 0, -3.46),
        // which gives (-2, 0, -7.46). Two turns of 30 on top of 90 make the 150 below.
        EXPECT_LT(glm::distance(moved.position(), isAway ? Vector3(-2, 0, -7.46f) : Math::zero), 0.2f);
        EXPECT_NEAR(moved.euler().y, isAway ? 150 : 90, 1);
    }
    figure.Get<Animator>()->speed = 0;
    Frames(2);
    // The last move must not stay on offer once the animator stands still, or whoever adds it each
    // frame would drift on.
    EXPECT_EQ(helper.DeltaMove(), Math::zero);
}

TEST_F(AnimationPartsTest, ManyOfAKindDontMoveAsOne)
{
    Author({{"Walk.json", R"({"type": "AnimationClip", "duration": 1, "loop": true, "tracks": []})"},
            {"Crowd.json", R"({"type": "AnimatorController", "parameters": [
                {"name": "hat", "kind": "Int"}, {"name": "isTall"}, {"name": "RandomSpeed", "kind": "Float"}],
                "layers": [{"states": [{"name": "Walk", "clip": "Walk"}]}]})"}});
    std::set<int> hats, times;
    int tall = 0;
    for (int i = 0; i < 30; ++i) {
        // At speed 0 the clip doesn't advance, so the time read below is the random start itself
        // and not time that has passed.
        SceneObject& one = Make(R"({"components": {"Animator": {"controller": "Crowd", "speed": 0},
            "AnimationRandomInt": {"minValue": 3, "maxValue": 4, "parameterName": "hat"},
            "AnimationRandomBool": {"chanceOfTrue": 0.5, "parameterName": "isTall"},
            "AnimationRandomStartSpeed": {"medianSpeed": 2, "randomnessPercentage": 20},
            "AnimationRandomStartTime": {}}})");
        Frames();
        auto& animator = *one.Get<Animator>();
        hats.insert(animator.GetInteger("hat"));
        tall += animator.GetBool("isTall");
        // The percentage is the whole width of the spread: 20 percent of 2 is 0.4, which is 0.2 to
        // either side, from 1.8 to 2.2.
        EXPECT_NEAR(animator.GetFloat("RandomSpeed"), 2, 0.2f);
        times.insert(int(animator.current().time * 1000));
    }
    // Both bounds belong to the range. Thirty figures make it very unlikely that one of the two
    // numbers is missing by chance.
    EXPECT_EQ(hats, (std::set{3, 4}));
    EXPECT_GT(tall, 3);
    // For a fair coin about 15 of 30 are expected; the wide limits keep chance from failing the
    // test.
    EXPECT_LT(tall, 27);
    // Start times are compared in whole milliseconds. A few of the thirty may coincide, but a
    // common start would leave a single entry.
    EXPECT_GT(times.size(), 20u);
}

TEST_F(AnimationPartsTest, TheGroundTellsWhatItIs)
{
    auto& surfaces = *Assets::Load<SurfaceData>("Surfaces");
    EXPECT_EQ(surfaces.GetSurface(Assets::Load<PhysicsMaterial>("Wood")), OrvanelStepSurface::Wood);
    // A material that the data doesn't list counts as grass, and so does no material at all.
    EXPECT_EQ(surfaces.GetSurface(Assets::Load<PhysicsMaterial>("Ice")), OrvanelStepSurface::Grass);
    EXPECT_EQ(surfaces.GetSurface(nullptr), OrvanelStepSurface::Grass);
}
