/*
 * Strikes scenery with drum impacts and checks that it gives way step by step and stays so. Begin
 * makes a thing from its JSON, Beat sends impacts to an effect on it or below it, and Took and
 * Particles tell which animation and how many particles followed. Each test then calls GoOn with
 * the same JSON and expects the thing as it was left, with an instant animation where the first
 * time had a played one. Each JSON carries a guid, by which a saved state can be matched to its
 * thing.
 */
#include "SceneryWorld.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Renderer.h"
#include "interactables/scenery/DrumShakingObject.h"
#include "tunes/ImpactCountTuneEffect.h"
#include "tunes/ImpactTuneEffect.h"

class DrumTest : public SceneryWorld {
protected:
    // No time passes between the impacts, so an effect has to count the beats themselves and not
    // the seconds between them.
    void Beat(int times = 1)
    {
        while (times-- > 0)
            thing->GetInChildren<ITuneImpactEffect>(true)->TriggerTuneImpact(Tune::Scare, 0, drummer);
    }
    bool isShown(const char* object) const { return thing->Find(object)->activeInHierarchy(); }

    TuneImpactEmitter& drummer = SceneObject::Create("Drummer").Add<TuneImpactEmitter>();
};

// A playTime of 2 s at 60 beats a minute makes two beats: the first shakes the tree and the second
// completes it.
static const char* const tree = R"({"name": "Tree",
    "components": {"GuidComponent": {"guid": "tree"}, "Animator": {},
        "ImpactTuneEffect": {"playTime": 2, "bpm": 60},
        "DrumShakingObject": {"anim": "Tree", "drumEffect": "Tree", "leafParticles": "Tree/Leaves"}},
    "children": [{"name": "Leaves", "components": {"ParticleSystem": {"playsAtOnce": false}}},
        {"name": "Pear", "position": [0, 5, 0], "components": {
            "SphereCollider": {"isTrigger": true}, "RigidBody": {"isKinematic": true},
            "FallByShake": {"prompt": "Tree/Pear/Prompt", "outerCollider": "Tree/Pear", "fallObject": "Tree", "setReadyToFall": true}},
            "children": [{"name": "Prompt", "active": false}]}]})";

TEST_F(DrumTest, ATreeShakesUntilItDropsItsFruitForGood)
{
    Begin(tree);
    Beat();
    EXPECT_TRUE(Took("shakeTree"));
    EXPECT_EQ(Particles("Leaves"), 10);
    EXPECT_FALSE(Took("transformTree"));
    EXPECT_FALSE(isShown("Pear/Prompt"));
    Beat();
    EXPECT_TRUE(Took("transformTree"));

    // Round 0 looks at the tree just transformed and round 1 at the one that GoOn brought back.
    // Both must show the prompt and drop the pear.
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(isShown("Pear/Prompt"));
        EXPECT_FALSE(thing->Find("Pear")->Get<SphereCollider>()->isTrigger());
        Play(0.5f);
        // The pear hangs at 5. Half a second of free fall is about 1.2 m, so it must be well below
        // 4.5 by now.
        EXPECT_LT(thing->Find("Pear")->transform().position().y, 4.5f);
        GoOn(tree);
        EXPECT_TRUE(Took("reset"));
        // A tree that has dropped its fruit must not answer to another beat.
        Beat();
        EXPECT_FALSE(Took("shakeTree"));
    }
}

// Two impacts for two stages. The second stage has two objects, which go together.
static const char* const heap = R"({"name": "Heap",
    "components": {"GuidComponent": {"guid": "heap"}, "ImpactCountTuneEffect": {"impactCount": 2},
        "ImpactStateController": {"impactListener": "Heap", "stages": [
            {"stageObjects": ["Heap/Top"]}, {"stageObjects": ["Heap/Left", "Heap/Right"]}]}},
    "children": [{"name": "Top"}, {"name": "Left"}, {"name": "Right"}]})";

TEST_F(DrumTest, EachBeatTakesAStageAway)
{
    Begin(heap);
    Beat();
    EXPECT_FALSE(isShown("Top"));
    EXPECT_TRUE(isShown("Left"));
    // The count has to last as well as the objects, or the next beat would begin again with the
    // first stage and leave Right standing.
    GoOn(heap);
    EXPECT_FALSE(isShown("Top"));
    EXPECT_TRUE(isShown("Right"));
    Beat();
    EXPECT_FALSE(isShown("Right"));

    GoOn(heap);
    // Both impacts are used up, and the effect must still know it after loading.
    EXPECT_FALSE(thing->Get<ImpactCountTuneEffect>()->reacting());
}

static const char* const trunk = R"({"name": "Log",
    "components": {"GuidComponent": {"guid": "log"}, "Animator": {},
        "BreakableLog": {"logAnimator": "Log", "trigger": "Log/Beat", "completable": "Log/Beat",
            "woodDustParticles": "Log/Dust", "tuneReactorGO": "Log/Beat"}},
    "children": [{"name": "Beat", "components": {"ImpactTuneEffect": {"playTime": 2, "bpm": 60}}},
        {"name": "Dust", "components": {"ParticleSystem": {"rateOverTime": 50}}}]})";

TEST_F(DrumTest, ALogJoltsAndBreaks)
{
    Begin(trunk);
    // Reads thing anew at each call, so it can be asked after GoOn too. The requirement is met for
    // as long as the log is whole.
    auto isWhole = [&] { return thing->Get<IInteractionRequirement>()->isSatisfied(); };
    Beat();
    EXPECT_TRUE(Took("impact"));
    EXPECT_TRUE(isWhole());
    EXPECT_FALSE(Took("break"));
    Beat();
    EXPECT_TRUE(Took("break"));
    EXPECT_FALSE(isWhole());
    // Called only to empty the count. At 50 a second, a system still running would add about 25 in
    // the next half second.
    Particles("Dust");
    Play(0.5f);
    EXPECT_EQ(Particles("Dust"), 0);

    GoOn(trunk);
    EXPECT_TRUE(Took("breakInstant"));
    EXPECT_FALSE(isWhole());
    EXPECT_FALSE(isShown("Beat"));
}

static const char* const sand = R"({"name": "Sand",
    "components": {"GuidComponent": {"guid": "sand"}, "Animator": {}, "ImpactTuneEffect": {},
        "Sandpile": {"impactProgress": "Sand", "sandAnimator": "Sand", "sandParticles": "Sand/Grains",
            "smokeParticles": "Sand/Smoke", "sandColliders": "Sand/Pile", "pickupContainer": "Sand/Treasure",
            "tuneTargetGO": "Sand/Target"}},
    "children": [{"name": "Grains", "components": {"ParticleSystem": {"playsAtOnce": false}}},
        {"name": "Smoke", "components": {"ParticleSystem": {"playsAtOnce": false}}},
        {"name": "Pile"}, {"name": "Treasure"}, {"name": "Target"}]})";

TEST_F(DrumTest, SandIsWornAwayFromWhatItHides)
{
    Begin(sand);
    auto& effect = *thing->Get<ImpactTuneEffect>();
    EXPECT_FALSE(isShown("Treasure"));
    // The delta is the second argument that the listeners get. A loss raises nothing, while gains
    // of 0.1, 0.7 and 4 raise 1, 4 and 15 puffs. The last is held down, since in proportion to 0.7
    // it would be about 23.
    struct {
        float delta;
        int smoke;
    } impacts[] = {{-0.5f, 0}, {0.1f, 1}, {0.7f, 4}, {4, 15}};
    for (const auto& [delta, smoke] : impacts) {
        effect.OnProgressChanged()(0.5f, delta);
        // The numbers are those of each impact and not the running sums 1, 5 and 20, so Particles
        // must start afresh each time it is asked.
        EXPECT_EQ(Particles("Smoke"), smoke) << delta;
        EXPECT_EQ(Particles("Grains"), 2 * smoke) << delta;
        EXPECT_EQ(Took("impact"), smoke > 0);
    }
    effect.SetComplete(true, nullptr);
    EXPECT_TRUE(Took("disappear"));
    // Round 0 sees the sand just gone and round 1 the sand as loaded, which is then loaded once
    // more, so a state saved from a loaded pile is tried too.
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(isShown("Treasure"));
        EXPECT_FALSE(isShown("Pile"));
        GoOn(sand);
        EXPECT_TRUE(Took("disappearInstant"));
        // A loaded pile must not play its vanishing a second time.
        EXPECT_FALSE(Took("disappear"));
        EXPECT_FALSE(isShown("Target"));
    }
}

// The effect would take nine impacts but there are three dandelions, so the cluster itself has to
// switch Beat off after the third.
static const char* const dandelions =
    R"({"name": "Meadow", "components": {"GuidComponent": {"guid": "meadow"},
        "DandelionCluster": {"impactListener": "Meadow/Beat", "dandelionParticles": "Meadow/Seeds", "dandelions": ["A", "B", "C"]}},
    "children": [{"name": "Beat", "components": {"ImpactCountTuneEffect": {"impactCount": 9}}},
        {"name": "Seeds", "components": {"ParticleSystem": {"playsAtOnce": false}}},
        {"name": "A", "components": {"MeshRenderer": {}, "Animator": {}, "DandelionAnimation": {"dandelionAnimator": "A", "pappusRenderer": "A"}}},
        {"name": "B", "components": {"MeshRenderer": {}, "Animator": {}, "DandelionAnimation": {"dandelionAnimator": "B", "pappusRenderer": "B"}}},
        {"name": "C", "components": {"MeshRenderer": {}, "Animator": {}, "DandelionAnimation": {"dandelionAnimator": "C", "pappusRenderer": "C"}}}]})";

TEST_F(DrumTest, DandelionsLoseTheirSeedsOneByOne)
{
    // Names the flowers whose renderer is still on, in a fixed order, so the string also tells
    // which went first.
    auto inFlower = [&] {
        std::string left;
        for (const char* each : {"A", "B", "C"})
            left += thing->Find(each)->Get<MeshRenderer>()->enabled() ? each : "";
        return left;
    };
    Begin(dandelions);
    EXPECT_EQ(inFlower(), "ABC");
    Beat(2);
    EXPECT_EQ(inFlower(), "C");
    // Two flowers have gone, so each gave 30 seeds.
    EXPECT_EQ(Particles("Seeds"), 60);
    GoOn(dandelions);
    EXPECT_EQ(inFlower(), "C");
    // The count comes back as well, so that the next beat takes C.
    EXPECT_EQ(thing->GetInChildren<ImpactCountTuneEffect>()->impactCount(), 2);
    Beat();
    EXPECT_EQ(inFlower(), "");
    EXPECT_FALSE(isShown("Beat"));
    GoOn(dandelions);
    EXPECT_FALSE(isShown("Beat"));
}
