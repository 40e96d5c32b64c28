/*
 * Plays authored scenes of bees and a bird that react to music: a bee that pollinates, a bee that
 * swarms round the hero, and a bird that charges when the tune ends. PlayTo starts and stops tune
 * effects for one musician object shared by the whole test, and the tests then run frames and
 * compare the places of named objects. The charge tests first watch the bird for a few frames to
 * learn its direction, then put something in its way. Outcomes meant to last are checked a second
 * time after GoOn.
 */
#include "player/PlayedScene.h"

#include "ai/AgentZones.h"
#include "ai/TuneFollower.h"
#include "characters/creatures/BirdMissile.h"
#include "characters/creatures/PollinatingBee.h"
#include "characters/creatures/SwarmingBee.h"
#include "characters/guards/ParkGuardBirdTarget.h"
#include "engine/physics/RigidBody.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneEmitter.h"

/// What flies: bees, butterflies and birds.
class FlyersTest : public PlayedScene {
protected:
    FlyersTest() : PlayedScene({60, 60}, {-15, 0, -15}) {}

    float Distance(const char* one, const char* other) const
    {
        return glm::distance(PlaceOf(one), PlaceOf(other));
    }
    // Starting and stopping go through the same emitter, so a stop ends what that musician began.
    // The effect is looked up by name at each call, which keeps this usable after GoOn.
    void PlayTo(const char* effect, bool starts)
    {
        auto& tune = On<TuneEffect>(effect);
        starts ? tune.StartTuneEffect(Tune::Lure, 0, musician())
               : tune.StopTuneEffect(Tune::Lure, musician());
    }
    // Made on the first call and reused afterwards. Tests that want the musician at a certain
    // place call this first and move the object.
    TuneEmitter& musician()
    {
        if (!_musician)
            _musician = &SceneObject::Create("Musician").Add<TuneEmitter>();
        return *_musician;
    }

private:
    // GoogleTest builds a new fixture for each test, so every test starts without a musician.
    TuneEmitter* _musician = nullptr;
};

// ---- Bees that pollinate ----

static const char* const orchard = R"({"name": "Orchard", "children": [
    {"name": "Bee", "position": [6, 1, 0], "components": {
        "GuidComponent": {"guid": "bee"}, "Agent": {"type": "Bee"}, "SphereCollider": {"radius": 0.2},
        "RigidBody": {"isKinematic": true}, "CharacterMoverRigidbody": {"walkMoveSpeed": 4}, "TuneEffect": {"behaviour": "Instant"},
        "TuneFollower": {"mover": "Bee", "tuneEffect": "Bee"},
        "PollinatingBee": {"agent": "Bee", "tuneFollower": "Bee", "mover": "Bee"}}},
    {"name": "Flower", "position": [0, 1, 0], "components": {
        "GuidComponent": {"guid": "flower"}, "SphereCollider": {"isTrigger": true, "radius": 3},
        "BeePollinatingZone": {"agentType": "Bee", "agentEnterMode": "MoveToPositions", "allowOnlyOneAgent": true,
            "keepAgentsOutsideTrigger": false, "rb": "Fruit"}}},
    {"name": "Other", "position": [0, 1, 0], "active": false, "components": {
        "GuidComponent": {"guid": "other"}, "SphereCollider": {"isTrigger": true, "radius": 3},
        "BeePollinatingZone": {"agentType": "Bee", "agentEnterMode": "MoveToPositions", "allowOnlyOneAgent": true,
            "keepAgentsOutsideTrigger": false}}},
    {"name": "Fruit", "position": [0, 3, 0], "components": {"RigidBody": {"isKinematic": true}, "SphereCollider": {}}}]})";

TEST_F(FlyersTest, ABeeRestsOnTheFlowerAndFliesHome)
{
    Begin(orchard);
    auto& flower = On<BeePollinatingZone>("Flower");
    // Left at the origin, just below the flower, so following it brings the bee from x = 6 into
    // the flower's zone of radius 3.
    SceneObject& lure = SceneObject::Create("Lure");
    On<TuneFollower>("Bee").StartFollow(&lure);
    float landed = 0;
    while (!On<PollinatingBee>("Bee").isReturning() && landed < 10) {
        Frames();
        // Adds 0.02 seconds for each frame spent on the flower, so the flight there is not counted
        // and the total is the rest alone, about 2.5 seconds.
        landed += On<PollinatingBee>("Bee").hasLanded() ? 0.02f : 0;
    }
    EXPECT_NEAR(landed, 2.5f, 0.1f);
    EXPECT_LT(Distance("Bee", "Flower"), 0.2f);
    // Leaves the zone two frames to take note that the bee is done.
    Frames(2);
    EXPECT_TRUE(flower.isComplete());
    // Home is 6 units away, or 1.5 seconds at speed 4, so three seconds are ample.
    Play(3);
    EXPECT_LT(glm::distance(PlaceOf("Bee"), {6, 1, 0}), 0.1f);
    EXPECT_FALSE(On<PollinatingBee>("Bee").isPollinating);
    EXPECT_TRUE(AgentSaveManager::IsAgentComplete("bee"));

    flower.OnTreeShakeComplete();
    Play(1);
    // A kinematic body stays at y = 3, so sinking below 2 shows that the shake has set the fruit
    // loose.
    EXPECT_LT(PlaceOf("Fruit").y, 2);
}

TEST_F(FlyersTest, AFlowerWaitsForAnotherBeeWhenTheFirstIsLost)
{
    Begin(orchard);
    SceneObject& lure = SceneObject::Create("Lure");
    On<TuneFollower>("Bee").StartFollow(&lure);
    for (int i = 0; i < 500 && !On<PollinatingBee>("Bee").hasLanded(); ++i)
        Frames();
    // Cloned before the first bee is destroyed, as it is the model for the second.
    SceneObject& second = Clone(*scene->Find("Bee"), {6, 1, 0}, Math::identity, scene);
    // The flower takes only one agent, so the place of the lost bee has to become free or the
    // second could not finish.
    DestroyNow(scene->Find("Bee"));
    BeginLevel(second);
    second.Get<TuneFollower>()->StartFollow(&lure);
    // About 1.5 seconds of flight and 2.5 of rest fit into these six.
    Play(6);
    EXPECT_TRUE(On<BeePollinatingZone>("Flower").isComplete());
}

TEST_F(FlyersTest, ABeeThatWasAtAFlowerFliesHomeWhateverIsPlayed)
{
    Begin(orchard);
    // The flower lies between the bee at x = 6 and the musician at x = -8, so a bee that follows
    // him comes through its zone.
    musician().transform().SetPosition({-8, 0, 0});
    for (int round = 0; round < 2; ++round) {
        PlayTo("Bee", true);
        EXPECT_TRUE(On<TuneFollower>("Bee").isFollowing());
        for (int i = 0; i < 500 && !On<PollinatingBee>("Bee").hasLanded(); ++i)
            Frames();
        // Played once while the bee rests and once more three seconds later. Neither may draw it
        // to the musician: it must end at home.
        PlayTo("Bee", true);
        Play(3);
        PlayTo("Bee", true);
        Play(3);
        EXPECT_LT(glm::distance(PlaceOf("Bee"), {6, 1, 0}), 0.1f);
        PlayTo("Bee", false);
        // The finished flower makes way for a fresh one at the same spot, so the second round
        // shows that the same bee can pollinate again.
        scene->Find("Flower")->SetActive(false);
        scene->Find("Other")->SetActive(true);
    }
    EXPECT_TRUE(On<BeePollinatingZone>("Other").isComplete());
}

// ---- Bees that swarm ----

static const char* const nest = R"({"name": "Meadow", "children": [
    {"name": "Spot", "components": {"SphereCollider": {"isTrigger": true, "radius": 2},
        "AnnoyingInsectController": {"completeTrigger": "Sleep", "swarmingBee": "Bee", "tuneTarget": "Bee"}}},
    {"name": "Bee", "position": [1, 0.5, 0], "components": {
        "GuidComponent": {"guid": "bee"}, "RigidBody": {"isKinematic": true}, "CharacterMoverRigidbody": {"walkMoveSpeed": 8},
        "SphereCollider": {"isTrigger": true}, "TuneTarget": {"sleepReactor": "Sleep"},
        "SwarmingBee": {"lureReactor": "Lure", "sleepReactor": "Sleep", "mover": "Bee", "swarmCenter": "Spot",
            "sleepPosition": "Hole"}}},
    {"name": "Lure", "components": {"TuneEffect": {"behaviour": "Infinite"}}},
    {"name": "Sleep", "components": {"TuneEffect": {"playTime": 2}}},
    {"name": "Hole", "position": [4, 0.5, 0]}]})";

TEST_F(FlyersTest, ABeeHoldsTheHeroUntilItHasHadEnough)
{
    Begin(nest);
    auto isHeld = [&] { return !mover->IsAllowing(PlayerInteraction::Move); };
    // Checks the two stages of an approach: after 0.9 seconds the bee is up at a height of about 2
    // and the hero is still free, and two seconds later he cannot move. Playing must remain
    // allowed, since a lullaby is a way to be rid of the bee.
    auto comeIn = [&] {
        hero->Teleport({0, 0, 0});
        Play(0.9f);
        EXPECT_FALSE(isHeld());
        EXPECT_NEAR(PlaceOf("Bee").y, 2, 0.2f);
        Play(2);
        EXPECT_TRUE(isHeld());
        EXPECT_TRUE(mover->IsAllowing(PlayerInteraction::PlayInstrument));
    };
    comeIn();
    Play(10);
    EXPECT_TRUE(isHeld());
    // The approach took 2.9 seconds, so the hero is still held at 12.9 seconds and free by 15.4.
    Play(2.5f);
    EXPECT_FALSE(isHeld());
    Play(2);
    EXPECT_LT(Distance("Bee", "Hole"), 0.3f);

    hero->Teleport({-15, 0, -15});
    Play(1);
    comeIn();
    hero->Teleport({-24, 0, 0}); // the bee comes along
    // Waits at most 6 seconds, which is less than the hold alone lasted above. Being freed here is
    // therefore due to the distance and not to the bee having had enough.
    for (int i = 0; i < 300 && isHeld(); ++i)
        Frames();
    EXPECT_FALSE(isHeld());
}

TEST_F(FlyersTest, ALullabyPutsItToSleepForGood)
{
    Begin(nest);
    hero->Teleport({0, 0, 0});
    Play(3);
    EXPECT_FALSE(mover->IsAllowing(PlayerInteraction::Move));
    PlayTo("Sleep", true);
    // Just over the playTime of 2, so the lullaby completes before it is stopped.
    Play(2.2f);
    PlayTo("Sleep", false);
    EXPECT_TRUE(mover->IsAllowing(PlayerInteraction::Move));
    Play(2);
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(On<SwarmingBee>("Bee").isComplete());
        EXPECT_LT(Distance("Bee", "Hole"), 0.3f);
        hero->Teleport({-15, 0, -15});
        // Two frames away from the spot let his leaving be noticed, so that coming back counts as
        // a new entry. A bee that sleeps for good must not hold him even then, nor in the
        // continued game of the second pass.
        Frames(2);
        hero->Teleport({0, 0, 0});
        Play(3);
        EXPECT_TRUE(mover->IsAllowing(PlayerInteraction::Move));
        GoOn(nest);
    }
}

// ---- Birds ----

static const char* const aviary = R"({"name": "Wood", "children": [
    {"name": "Bird", "position": [0, 0.5, 0], "components": {
        "GuidComponent": {"guid": "bird"}, "RigidBody": {"usesGravity": false}, "CharacterMoverRigidbody": {"walkMoveSpeed": 4},
        "TuneEffect": {"behaviour": "Infinite"}, "SphereCollider": {"isTrigger": true, "radius": 0.8},
        "BirdMissile": {"mover": "Bird", "tuneRellay": "Bird", "maxFlyTime": 1.5, "circlingCenter": "Center",
            "bodyCollisionRellay": "Belly"}},
        "children": [{"name": "Belly", "components": {"SphereCollider": {"radius": 0.2}, "CollisionRelay": {}}}]},
    {"name": "Center", "position": [0, 2, 0]},
    {"name": "Mole", "position": [20, 0, 20], "components": {"GuidComponent": {"guid": "mole"}, "SphereCollider": {"center": [0, 2, 0]},
        "NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 3},
        "BirdRunaway": {"mover": "Mole", "runToTarget": "Hole", "birdTarget": "Mole", "distractTime": 2}}},
    {"name": "Hole", "position": [10, 0, -10]},
    {"name": "Pear", "position": [40, 0, 30], "components": {"GuidComponent": {"guid": "pear"}, "SphereCollider": {},
        "BirdHitObjectMover": {"movingTransform": "Pear", "moveToTarget": "Hole", "moveTime": 0.5}}}]})";

TEST_F(FlyersTest, ABirdCirclesWhileTheHeroPlaysThenChargesAndComesHome)
{
    Begin(aviary);
    hero->Teleport({2, 0, 2});
    musician().transform().SetPosition({2, 0, 2});
    PlayTo("Bird", true);
    Play(4);
    EXPECT_NEAR(PlaceOf("Bird").y, 2, 0.1f);
    // Only x and z are taken, so this is the radius of the circle round Center, about 1, whatever
    // the height.
    EXPECT_NEAR(glm::length(Vector2(PlaceOf("Bird").x, PlaceOf("Bird").z)), 1, 0.3f);
    Vector3 before = PlaceOf("Bird");
    PlayTo("Bird", false);
    EXPECT_TRUE(On<BirdMissile>("Bird").isActive());
    Play(1);
    Vector3 way = PlaceOf("Bird") - before;
    // Twelve units in one second, three times the walkMoveSpeed of 4.
    EXPECT_NEAR(glm::length(way), 12, 0.5f);
    float heading = glm::degrees(std::atan2(way.x, way.z));
    // Accepts only the headings 30, 90, 150 and so on, within one degree. A heading of 90.5 leaves
    // 0.5 and passes; 92 leaves 2 and fails. The angle runs from the z axis towards x.
    EXPECT_NEAR(std::abs(std::remainder(heading - 30, 60)), 0, 1) << heading;
    Play(8);
    // Compared exactly: the bird has to end on its very starting point, not just near it.
    EXPECT_EQ(PlaceOf("Bird"), Vector3(0, 0.5f, 0));
    EXPECT_FALSE(On<BirdMissile>("Bird").isActive());
}

TEST_F(FlyersTest, WhoIsHarassedByABirdRunsAway)
{
    Begin(aviary);
    PlayTo("Bird", true);
    Play(4);
    PlayTo("Bird", false);
    Vector3 before = PlaceOf("Bird");
    Frames(5);
    // A few frames of flight give the direction, and the mole is set 4 units ahead on that line.
    // He stands on the ground, but his collider is centred 2 units up, which is the height at
    // which the bird flies.
    Vector3 ahead = PlaceOf("Bird") + Math::Normalize(PlaceOf("Bird") - before) * 4.0f;
    On<CharacterMover>("Mole").SetPosition({ahead.x, 0, ahead.z}, Math::identity, true);
    Play(1);
    EXPECT_EQ(On<CharacterMover>("Mole").targetPos(), PlaceOf("Hole"));
    EXPECT_LT(Distance("Mole", "Bird"), 4); // it keeps after him
    Play(10);
    EXPECT_EQ(PlaceOf("Bird"), Vector3(0, 0.5f, 0));
}

TEST_F(FlyersTest, WhoRanAwayForAWhileIsBackAfterALoad)
{
    for (bool returns : {false, true}) {
        std::string authored = aviary;
        // The 17 is the length of the setting searched for and has to change with it. The first
        // pass puts the same text back, the second makes the mole one who returns.
        authored.replace(authored.find("\"distractTime\": 2"), 17,
                         returns ? "\"returnAfterDistract\": true" : "\"distractTime\": 2");
        Begin(authored.c_str());
        On<IBirdDistractable>("Mole").SetDistracted(true);
        GoOn(authored.c_str());
        // One who returns must be away from the hole after the load; one who does not must be
        // there.
        EXPECT_EQ(Distance("Mole", "Hole") > 1, returns);
        DestroyNow(scene);
    }
}

TEST_F(FlyersTest, WhatABirdHitsGoesElsewhereForGood)
{
    Begin(aviary);
    PlayTo("Bird", true);
    Play(4);
    PlayTo("Bird", false);
    Vector3 before = PlaceOf("Bird");
    Frames(5);
    Vector3 way = Math::Normalize(PlaceOf("Bird") - before);
    // The pear's collider has no offset, unlike the mole's, so the pear itself is raised to the
    // bird's line. At 12 units a second it is hit after about a quarter of a second, and its
    // moveTime of 0.5 still fits into the 1.5 seconds played.
    scene->Find("Pear")->transform().SetPosition(PlaceOf("Bird") + way * 3.0f);
    Play(1.5f);
    for (int round = 0; round < 2; ++round) {
        EXPECT_LT(Distance("Pear", "Hole"), 0.01f);
        EXPECT_TRUE(On<IInteractionRequirement>("Pear").isSatisfied());
        GoOn(aviary);
    }
}
