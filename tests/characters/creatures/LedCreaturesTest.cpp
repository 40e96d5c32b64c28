/*
 * Plays scenes of creatures that are led or helped: ducks that follow up to a limit, ants that
 * take places at a log, mice that wait for a free way, and butterflies that come and go. The
 * creatures are templates given to the fixture as files in memory, and scenes or spawners name
 * them. Followers are led by a plain object put where the test wants it, not by the hero. Much of
 * what is checked is what a continued or reloaded game must bring back, such as grabbed helpers,
 * an unclaimed reward or a butterfly in its zone.
 */
#include "player/PlayedScene.h"

#include "ai/TuneFollower.h"
#include "ai/agents/AgentSpawner.h"
#include "characters/creatures/Helpers.h"
#include "engine/assets/Assets.h"
#include "engine/physics/Collider.h"
#include "tunes/TuneContracts.h"

/// Who follows the hero, and who waits for him to open a way.
class LedCreaturesTest : public PlayedScene {
protected:
    // The scenes refer to these files by name: "asset:Duck" or a template entry "Duck" stands for
    // Duck.template.json, so renaming a file means changing the scenes too. Led Moth builds on
    // Moth and adds a collider and the parts for following music. The ant is spawned by its
    // spawnableID and lies in the folder listed under the Spawnables label.
    LedCreaturesTest()
        : PlayedScene(
              {60, 60}, {-25, 0, -25},
              {{"catalogue.json", R"({
                          "folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"},
                          "labels": {"Spawnables": ["templates/spawnables/"]}})"},
               {"Pear.template.json", R"({"name": "Pear", "components": {"Agent": {"id": "pear"}}})"},
               {"Duck.template.json", R"({"name": "Duck", "components": {"Agent": {}, "NavigationAgent": {},
                         "CharacterMoverNavmesh": {"walkMoveSpeed": 4}, "TuneEffect": {"behaviour": "Instant"},
                         "TuneFollower": {"mover": "Duck", "tuneEffect": "Duck"},
                         "LimitFollowRadius": {"mover": "Duck", "tuneFollower": "Duck", "destroyOnReturn": false}}})"},
               {"Moth.template.json", R"({"name": "Moth", "components": {
                         "Agent": {"type": "FlowerButterflyA"}, "RigidBody": {"isKinematic": true},
                         "CharacterMoverRigidbody": {"walkMoveSpeed": 3},
                         "FlowerButterfly": {"maxSpawnNumber": 2, "timeBeforeEscape": 4}}})"},
               {"Led Moth.template.json",
                R"({"name": "Led Moth", "template": "Moth", "components": {"SphereCollider": {"radius": 0.2},
                         "TuneEffect": {}, "TuneFollower": {}}})"},
               {"templates/spawnables/Ant.template.json", R"({"name": "Ant", "components": {
                         "GuidComponent": {}, "Spawnable": {"spawnableID": "Ant"}, "NavigationAgent": {},
                         "CharacterMoverNavmesh": {"walkMoveSpeed": 4}, "SphereCollider": {"radius": 0.2},
                         "TuneEffect": {"behaviour": "Instant"},
                         "TuneFollower": {"mover": "Ant", "tuneEffect": "Ant"},
                         "Helper": {"mover": "Ant", "follower": "Ant"}}})"}})
    {
    }
};

// ---- How far they follow ----

TEST_F(LedCreaturesTest, FollowersTurnBackAtTheirLimit)
{
    Begin(
        R"({"name": "Pond", "components": {"GuidComponent": {"guid": "pond"}, "StartAgentSpawner": {"agentTemplate": "asset:Duck"},
        "AgentSpawnerRadiusSetter": {"spawner": "Pond", "maxDistanceFromSpawn": 5}}})");
    // The spawned duck is known by the guid of its spawner, not by an id in its template.
    Agent* duck = Agent::TryGetAgent("pond");
    ASSERT_TRUE(duck);
    Play(0.5f);
    SceneObject& leader = SceneObject::Create("Leader");
    leader.transform().SetPosition({0, 0, 20});
    float farthest = 0;
    for (int round = 0; round < 2; ++round) {
        duck->Get<TuneFollower>()->StartFollow(&leader);
        // These 75 frames are 1.5 seconds, or 6 units at speed 4: enough to reach the limit of 5
        // and be let go, but too short to get home. The second round therefore lures the duck
        // while it is still on its way back.
        for (int i = 0; i < 75; ++i) {
            Frames();
            farthest = std::max(farthest, duck->transform().position().z);
        }
        EXPECT_FALSE(duck->Get<TuneFollower>()->isFollowing())
            << "also when it is lured again on its way home";
    }
    // Taken over both rounds, so luring it again may not bring it beyond the limit either.
    EXPECT_NEAR(farthest, 5, 0.3f);
    Play(3);
    EXPECT_LT(glm::length(duck->transform().position()), 0.2f);
    duck->Get<TuneFollower>()->StartFollow(&leader);
    // Half a second covers about 2 of the 5 units, so a duck that started from home must still be
    // following.
    Play(0.5f);
    EXPECT_TRUE(duck->Get<TuneFollower>()->isFollowing()) << "it begins anew";
}

TEST_F(LedCreaturesTest, AFollowerCanBeToldToKeepAway)
{
    Begin(R"({"name": "Pond", "children": [{"name": "Duck", "template": "Duck"}]})");
    SceneObject& leader = SceneObject::Create("Leader");
    scene->Find("Duck")->Get<TuneFollower>()->StartFollow(&leader);
    // The duck keeps 1 unit away at first. The call at the end of the round adds 2 to that and
    // does not replace it, hence 3 in the second round. The leader moves on by 6 each time, so the
    // duck has to walk up and stop anew.
    for (float distance : {1, 3}) {
        leader.transform().SetPosition(leader.transform().position() + Math::forward * 6.0f);
        Play(4);
        EXPECT_NEAR(glm::distance(PlaceOf("Duck"), leader.transform().position()), distance, 0.3f);
        Call("Duck", "AddTuneFollowingDistance", 2);
    }
}

TEST_F(LedCreaturesTest, WhoWasBroughtToAZoneStaysWhenTheHeroLeaves)
{
    Begin(
        R"({"name": "Pond", "children": [{"name": "Duck", "template": "Duck", "position": [0, 0, 6], "components": {
        "SphereCollider": {"radius": 0.2}, "AgentMaxFollowDistanceRespawn": {}}},
        {"name": "Other Duck", "template": "Duck", "position": [1, 0, -9], "components": {"SphereCollider": {"radius": 0.2}}},
        {"name": "Water", "components": {"SphereCollider": {"isTrigger": true, "radius": 3},
            "AgentZone": {"agentCount": 1, "agentEnterMode": "MoveToPositions"}}}]})");
    SceneObject& leader = SceneObject::Create("Leader");
    scene->Find("Duck")->Get<TuneFollower>()->StartFollow(&leader);
    // The leader stands at the origin, in the middle of the water. The duck has 6 units to go, 1.5
    // seconds at speed 4, and then time to settle.
    Play(3);
    // A jump of about 28 units, far enough to set off a duck that still followed.
    leader.transform().SetPosition({20, 0, 20});
    // Set straight into the zone, so this duck gets there without having followed anyone.
    scene->Find("Other Duck")->Get<CharacterMover>()->SetPosition({1, 0, 0}, Math::identity, true);
    Play(1);
    // Has to come first: the next line needs the duck to exist.
    ASSERT_TRUE(scene->Find("Duck"));
    EXPECT_LT(glm::length(PlaceOf("Duck")), 0.6f);
    scene->Find("Other Duck")->Get<TuneFollower>()->StartFollow(&leader);
    Play(1);
    EXPECT_LT(glm::length(PlaceOf("Other Duck")), 0.6f) << "nor is one lured out that never followed anybody";
}

// ---- Helpers ----

static const char* const anthill = R"({"name": "Wood", "children": [
    {"name": "Log", "position": [0, 0, 4], "components": {"GuidComponent": {"guid": "log"}, "RigidBody": {"isKinematic": true},
        "SphereCollider": {"isTrigger": true, "radius": 3}, "HelperSpot2": {
            "helperPositions": ["Left", "Right"], "activateObjects": ["Flag"]}}},
    {"name": "Left", "position": [-1, 0.3, 4], "components": {"HelperPosition": {}}},
    {"name": "Right", "position": [1, 0.3, 4], "components": {"HelperPosition": {}}},
    {"name": "Flag"}]})";

TEST_F(LedCreaturesTest, HelpersTakeTheirPlacesAndKeepThem)
{
    // The log is at z = 4 with a radius of 3, so ants set down at z = 2.5 with x from -1 to 1 are
    // at most about 1.8 away and count as near.
    auto addAnt = [](float x) { return SpawnManager::Spawn("Ant", {x, 0, 2.5f}, Math::identity); };
    Begin(anthill);
    auto spot = [&] { return scene->Find("Log")->Get<HelperSpot2>(); };
    addAnt(0);
    Play(0.5f);
    EXPECT_FALSE(spot()->isSatisfied());
    // Makes three ants for two places, so that one is left over.
    addAnt(1);
    addAnt(-1);
    Play(0.5f);
    EXPECT_TRUE(spot()->isSatisfied());
    // Enough helpers alone do not raise the flag; that happens when they are grabbed.
    EXPECT_FALSE(scene->Find("Flag")->activeSelf());
    spot()->GrabHelpers();
    spot()->SetHelperSpeed(2);
    EXPECT_TRUE(scene->Find("Flag")->activeSelf());
    Play(3);
    for (int round = 0; round < 2; ++round) {
        // Grabbed helpers are children of the log, which is how they are told from the free one.
        // Their order must match helperPositions, also in the continued game, and the size is
        // asserted before the list is indexed.
        std::vector<Helper*> ants = spot()->object().GetAllInChildren<Helper>();
        ASSERT_EQ(ants.size(), 2u);
        EXPECT_LT(glm::distance(ants[0]->transform().position(), PlaceOf("Left")), 0.1f);
        EXPECT_LT(glm::distance(ants[1]->transform().position(), PlaceOf("Right")), 0.1f);
        EXPECT_EQ(Helper::GetAll().size(), 3u) << "one stays free";
        EXPECT_TRUE(spot()->isSatisfied()) << "the hero can push again";
        EXPECT_TRUE(scene->Find("Flag")->activeSelf());
        GoOn(anthill);
        Frames(5);
    }
}

// ---- The mouse puzzle ----

static const char* const mousehole = R"({"name": "Barn", "children": [
    {"name": "First", "position": [0, 0, 0], "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 4}}},
    {"name": "Last", "position": [-1, 0, 0], "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 4}}},
    {"name": "Cheese", "position": [6, 0, 0]},
    {"name": "Boards", "position": [3, 0, 0], "components": {"NavigationObstacle": {"size": [0.5, 2, 70]}}},
    {"name": "Puzzle", "components": {"GuidComponent": {"guid": "mice"}, "MousePuzzleController": {
        "agents": ["First", "Last"], "targetPos": "Cheese", "rewardAgentTemplate": "asset:Pear"}}}]})";

TEST_F(LedCreaturesTest, MiceGoOnceThereIsAWayAndTheRewardWaitsForTheHero)
{
    Begin(mousehole);
    Play(2);
    // The boards are 70 units deep and stand between the mice and the cheese, so the first mouse
    // may shift a little but not set out.
    EXPECT_LT(PlaceOf("First").x, 0.6f);
    scene->Find("Boards")->SetActive(false);
    Play(2);
    EXPECT_FALSE(scene->Find("First")->activeSelf());
    // Two seconds would be enough for its 7 units at speed 4 had it left together with the first,
    // so being still here shows that it waits its turn.
    EXPECT_TRUE(scene->Find("Last")->activeSelf());
    EXPECT_FALSE(Agent::TryGetAgent("pear"));

    GoOn(mousehole);
    // The boards stand again, as the scene has been built anew from its text. The first mouse must
    // stay gone all the same, and the last one needs a free way.
    scene->Find("Boards")->SetActive(false);
    EXPECT_FALSE(scene->Find("First")->activeSelf());
    Play(3);
    ASSERT_TRUE(Agent::TryGetAgent("pear"));

    DestroyNow(&Agent::TryGetAgent("pear")->object()); // the game is left before he has it
    GoOn(mousehole);
    ASSERT_TRUE(Agent::TryGetAgent("pear"));
    // Completing is what settles the reward. Destroyed without it, as above, the pear comes back
    // with the next load; destroyed after it, it does not.
    Agent::TryGetAgent("pear")->Complete();
    DestroyNow(&Agent::TryGetAgent("pear")->object());
    GoOn(mousehole);
    EXPECT_FALSE(Agent::TryGetAgent("pear"));
}

// ---- Butterflies ----

TEST_F(LedCreaturesTest, ButterfliesRiseByChanceAndAreGoneAfterAWhile)
{
    Begin(
        R"({"name": "Flowers", "components": {"GuidComponent": {"guid": "flowers"}, "WanderWithinRadius": {"radius": 3},
        "SphereCollider": {"isTrigger": true}, "ButterflySpawnTrigger": {"butterflies": ["asset:Moth"],
            "butterflyWanderingDefinition": "Flowers"}}})");
    auto& trigger = *scene->Get<AgentSpawner>();
    // The visitor is passed to the trigger by hand, so that the number and timing of visits do not
    // depend on physics.
    Collider& visitor = *Make(R"({"components": {"SphereCollider": {}}})").Get<Collider>();
    auto count = [] { return Agent::GetAll().size(); };
    auto visit = [&](size_t wanted) {
        // A visit brings a butterfly only by chance, so up to 100 are made, 1.1 seconds apart, and
        // the loop ends as soon as enough are there.
        for (int i = 0; i < 100 && count() < wanted; ++i) {
            Play(1.1f);
            size_t before = count();
            trigger.OnTriggerEnter(visitor);
            // Entered twice with no time in between: the pair together may add one butterfly at
            // most.
            trigger.OnTriggerEnter(visitor);
            EXPECT_LE(count(), before + 1) << "never two at once";
        }
    };
    visit(2);
    // This is also the template's maxSpawnNumber.
    EXPECT_EQ(count(), 2u);
    // Ten times the timeBeforeEscape of 4, which leaves room for the flight away as well.
    Play(40);
    EXPECT_EQ(count(), 0u) << "they have flown away";
    visit(1);
    EXPECT_EQ(count(), 1u) << "others may come";
}

TEST_F(LedCreaturesTest, AButterflyInAZoneStaysThereInASavedGame)
{
    const char* meadow = R"({"name": "Meadow", "components": {"GuidComponent": {"guid": "meadow"},
        "SphereCollider": {"isTrigger": true, "radius": 4}, "SavingAgentZone": {"agentType": "FlowerButterflyA",
            "agentEnterMode": "MoveToPositions", "completeAgent": false, "spawnAgentTemplate": "asset:Led Moth"}}})";
    Begin(meadow);
    // Spawned 3 units from the centre and so inside the zone of radius 4, which then draws it to
    // the middle.
    Agent::Spawn(Assets::Load<Agent>("Led Moth"), "moth", {0, 0, 3}, Math::identity);
    Play(2);
    Json saved = SavedState(*scene);
    // The moth is destroyed on its own besides the scene, so that one found under this id after
    // the load can only have been brought back by the saved game.
    DestroyNow(&Agent::TryGetAgent("moth")->object());
    DestroyNow(scene);
    Begin(meadow, saved);
    ASSERT_TRUE(Agent::TryGetAgent("moth"));
    // Five times the timeBeforeEscape of 4. A moth held by a zone must not fly off, so it is
    // asserted again before its place is read.
    Play(20);
    ASSERT_TRUE(Agent::TryGetAgent("moth"));
    EXPECT_LT(glm::length(Agent::TryGetAgent("moth")->transform().position()), 0.6f);
    EXPECT_FALSE(Agent::TryGetAgent("moth")->Get<IBaseTuneEffect>()->reacting()) << "nor asks for music";
}
