/*
 * Plays small authored scenes of creatures on the ground: a circling crab, a mole at a hole,
 * butterflies, mice, a ghost, a fleeing hare and a crab mother. Each test begins a scene from
 * JSON, stirs it by moving objects, calling methods by name or completing tune effects, then lets
 * frames run and checks places, visibility and animation values. ShownCreature takes the place of
 * the animation and records what it is told. Where an outcome has to outlast a saved game, GoOn is
 * called with the same scene text and the checks are made again.
 */
#include "player/PlayedScene.h"

#include "ai/DettectionZones.h"
#include "core/messages/LevelMessages.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Describe.h"
#include "levels/spawning/SpawnableSpawner.h"
#include "player/UnseenAnimation.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneEmitter.h"

/// What a creature is to show.
struct ShownCreature : UnseenAnimation {
    void SetMoveSpeedAndDirection(float speed, Vector3, bool) override { shownSpeed = speed; }
    // A bool is stored as 1 or 0, so that flags, floats and trigger counts share one map. A name
    // used for two of these kinds would overwrite or add to the same entry.
    void SetState(std::string_view name, bool state) override { states[std::string(name)] = state; }
    void SetFloat(std::string_view name, float value) override { states[std::string(name)] = value; }
    // Counts the calls: the map creates a new entry as 0, so the first trigger leaves 1.
    void SetTrigger(std::string_view name) override { states[std::string(name)] += 1; }

    float shownSpeed = 0;
    // Reading a name that was not set adds it as 0, so a check for 1 then fails in the ordinary
    // way and does not crash.
    std::map<std::string, float> states;
};
COMPONENT(ShownCreature);

class CreaturesTest : public PlayedScene {
protected:
    CreaturesTest()
        : PlayedScene({30, 30}, {-10, 0, -10}, {{"catalogue.json", R"({
                          "folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"},
                          "labels": {"Spawnables": ["templates/spawnables/"]}})"}})
    {
    }
};

// ---- The crab that circles ----

static const char* const crab = R"({"name": "Beach", "children": [
    {"name": "Crab", "position": [3, 0, 0], "components": {
        "GuidComponent": {"guid": "crab"}, "NavigationAgent": {}, "ShownCreature": {},
        "CharacterMoverNavmesh": {"anim": "Crab", "walkMoveSpeed": 2},
        "CirclingCrab": {"lureReactor": "Lure", "sleepReactor": "Sleep", "sleepProgressTrigger": "Sleep", "mover": "Crab",
            "circlingCenter": "Beach", "runOffPosition": "Hole", "circlingRadius": 2, "pickupable": "Shell",
            "holdable": "Held", "navmeshObstacleAfterComplete": "Hole"}}},
    {"name": "Lure", "components": {"TuneEffect": {"behaviour": "Infinite"}}},
    {"name": "Sleep", "components": {"TuneEffect": {"playTime": 2}}},
    {"name": "Hole", "position": [8, 0.3, 3], "components": {"NavigationObstacle": {"enabled": false}}},
    {"name": "Shell", "position": [3, 0, 0]}, {"name": "Held"}]})";

TEST_F(CreaturesTest, ACrabCirclesWithItsCatchUntilItSleeps)
{
    Begin(crab);
    // Measured from the world's origin, which is also the centre of the circle, because Beach is
    // authored without a position.
    auto distance = [&] { return glm::length(PlaceOf("Crab")); };
    // Looked up at each call and not kept, because GoOn begins the scene again from its text
    // further down.
    auto show = [&] { return scene->Find("Crab")->Get<ShownCreature>(); };
    EXPECT_FALSE(isShown("Held"));
    Call("Crab", "TriggerCircling");
    Play(0.5f);
    EXPECT_TRUE(isShown("Held"));
    EXPECT_FALSE(isShown("Shell"));
    Play(2);

    // All the way round, at its radius.
    auto travel = [&](float seconds) {
        // Adds up the step of each frame, since the straight line from start to end would
        // understate a curved way. A frame counts as 0.02 seconds, so travel(3) takes about 150 of
        // them, and in each one the crab must also be within 0.25 of radius 2.
        float way = 0;
        for (Vector3 last = PlaceOf("Crab"); seconds > 0; seconds -= 0.02f) {
            Frames();
            way += glm::distance(last, PlaceOf("Crab"));
            last = PlaceOf("Crab");
            EXPECT_NEAR(distance(), 2, 0.25f);
        }
        return way;
    };
    float usual = travel(3);
    // At a walkMoveSpeed of 2, three seconds make 6 units.
    EXPECT_NEAR(usual, 6, 0.3f);
    auto& hero = SceneObject::Create("Musician").Add<TuneEmitter>();
    scene->Find("Lure")->Get<TuneEffect>()->StartTuneEffect(Tune::Lure, 0, hero);
    // The lure doubles the pace: about 12 units in the same three seconds, still on the same
    // circle.
    EXPECT_NEAR(travel(3), 2 * usual, 0.5f);
    scene->Find("Lure")->Get<TuneEffect>()->StopTuneEffect(Tune::Lure, hero);
    // Two seconds at the old pace are two thirds of the three-second way, so about 4 units. This
    // shows that the doubling ends with the tune.
    EXPECT_NEAR(travel(2), usual * 2 / 3, 0.3f);

    GoOn(crab);
    EXPECT_TRUE(isShown("Held"));
    Play(1);
    // The sum is not needed here; the call is made for the radius check inside it, now on the
    // continued game.
    travel(1);

    Call("Crab", "SetCirklingCenter", Json::Object({{"target", "Beach/Hole"}, {"heightOffset", 1}}));
    // This form names a centre and no height, so the offset of 1 from the call before has to
    // persist. Beach is at the origin, hence the expected point is exactly Math::up.
    Call("Crab", "SetCirklingCenter", "Beach");
    EXPECT_EQ(On<CharacterMover>("Crab").targetOverrider()->position(), Math::up) << "as high as before";

    auto& sleep = *scene->Find("Sleep")->Get<TuneEffect>();
    // Raises the progress event by hand, so that the value is exactly 0.5 and can be compared
    // without a tolerance.
    sleep.OnProgressChanged()(0.5f, 0.1f);
    EXPECT_EQ(show()->states["sleepyState"], 0.5f);
    // Completes the lullaby at once, with no emitter, instead of playing through its playTime of 2
    // seconds.
    sleep.SetComplete(true, nullptr);
    Play(0.9f);
    EXPECT_TRUE(isShown("Shell"));
    EXPECT_FALSE(isShown("Held"));
    // The catch has to be put down where the crab is at that moment, before the crab walks off to
    // its hole.
    EXPECT_LT(glm::distance(PlaceOf("Shell"), PlaceOf("Crab")), 0.3f);
    // The hole is about 8.5 from the centre, so even from the far side of the circle the straight
    // way is about 10.5 units, a little over 5 seconds at speed 2.
    Play(6);
    EXPECT_EQ(show()->states["isSleeping"], 1);
    // The first pass looks at the crab that has just walked there, the second at the one brought
    // back by GoOn, which must already lie in the hole.
    for (int round = 0; round < 2; ++round) {
        EXPECT_LT(glm::distance(PlaceOf("Crab"), PlaceOf("Hole")), 0.35f);
        EXPECT_FALSE(scene->Find("Lure")->Get<TuneEffect>()->reacting());
        GoOn(crab);
        EXPECT_EQ(show()->states["isSleeping"], 1);
    }
}

TEST_F(CreaturesTest, ACrabGoesOnRoundAHeroWhoComesAfterIt)
{
    std::string text = crab;
    // The 25 is the length of the piece searched for, quotes included, so the two must be changed
    // together. If the crab's text no longer held that piece, find would return npos and replace
    // would throw.
    text.replace(text.find(R"("circlingCenter": "Beach")"), 25, R"("circleAroundPlayer": true)");
    Begin(text.c_str());
    Call("Crab", "TriggerCircling");
    Play(1);
    Json saved = SavedState(*scene);
    // Scene and hero both go, so that the crab is loaded from its saved state while there is no
    // hero to circle round.
    DestroyNow(scene);
    DestroyNow(&hero->object());

    scene = &Make(text.c_str());
    // The state is put back before the message and the first frames, so the crab is already
    // circling when the level begins.
    SaveDataUtils::LoadSaveables(saved, scene->GetAllInChildren<ISaveable>(true));
    Messenger::Dispatch(NStartChunkLoaded{});
    Frames(3);
    BeginLevel(*scene);
    // Fetched afresh, because the hero known before was destroyed above.
    Scenes::Get<PlayerCharacter>()->Teleport({5, 0, 5});
    Play(6);
    EXPECT_NEAR(glm::distance(PlaceOf("Crab"), {5, 0, 5}), 2, 0.3f);
}

TEST_F(CreaturesTest, ACrabThatHasHeardTheLullabyBeforeGivesUpItsCatch)
{
    Begin(crab);
    // The reverse order of the first test: the lullaby is complete before the crab holds anything.
    // Circling must therefore notice a completion that lies in the past, and still end with the
    // shell put down and the crab asleep.
    scene->Find("Sleep")->Get<TuneEffect>()->SetComplete(true, nullptr);
    Call("Crab", "TriggerCircling");
    Play(6);
    EXPECT_TRUE(isShown("Shell"));
    EXPECT_EQ(scene->Find("Crab")->Get<ShownCreature>()->states["isSleeping"], 1);
}

// ---- The hole ----

TEST_F(CreaturesTest, WhoeverStandsThereLooksIntoTheHoleOnce)
{
    Begin(R"({"name": "Glade", "components": {"GuidComponent": {"guid": "glade"}}, "children": [
        {"name": "Nettabo", "components": {"MovingActor": {}, "NavigationAgent": {}, "SphereCollider": {},
            "CharacterMoverNavmesh": {"anim": "Nettabo/Body"}},
            "children": [{"name": "Body", "components": {"ShownCreature": {}}}]},
        {"name": "Hole", "components": {"SphereCollider": {"isTrigger": true, "radius": 2}, "MovingActorDetectionZone": {},
            "SpawnableSpawner": {"spawnableID": "Kettle"},
            "NettaboHole": {"myDetextionZone": "Hole", "spawner": "Hole", "holeEntrancePosition": "In",
                "myExitTargetPosition": "Out", "creepEyes": "Eyes"}}},
        {"name": "In", "position": [2, 0, 0]}, {"name": "Out", "position": [2, 0, 3]}, {"name": "Eyes"}]})");
    auto trigger = [&] { scene->Find("Hole")->Get<ITriggerEffect>()->Trigger(); };
    // A rival goal far off at x = -9. It is given to the mole before the trigger, to show that the
    // hole has its way over another target.
    struct Leader : Object, ITargetOverrider {
        Vector3 position() const override { return {-9, 0, 0}; }
        void OnHitTarget(CharacterMover&) override {}
    } leader;
    auto& mole = *scene->Find("Nettabo")->Get<CharacterMover>();
    mole.SetTargetOverrider(&leader);
    trigger();
    // A second trigger right after the first must not disturb the visit already begun.
    trigger();
    // He is still in sight here, since he has to walk to the entrance first.
    EXPECT_TRUE(isShown("Nettabo/Body"));
    Play(1);
    EXPECT_FALSE(isShown("Nettabo/Body"));
    EXPECT_LT(glm::distance(PlaceOf("Nettabo"), PlaceOf("In")), 0.4f); // not on his way unseen
    // Taken away while he is inside, so that nothing draws him from the exit when he comes out.
    mole.RemoveTargetOverrider(&leader);
    EXPECT_FALSE(isShown("Eyes"));
    Play(3);
    EXPECT_TRUE(isShown("Nettabo/Body"));
    EXPECT_LT(glm::distance(PlaceOf("Nettabo"), PlaceOf("Out")), 0.3f);
    EXPECT_TRUE(scene->Find("Hole")->Get<SpawnableSpawner>()->hasSpawned());
    // On the first visit he was out of sight one second after the trigger. Now he must be in view
    // two seconds after it, as the hole is looked into only once.
    trigger();
    Play(2);
    EXPECT_TRUE(isShown("Nettabo/Body"));
}

// ---- Small ones ----

TEST_F(CreaturesTest, SomeButterfliesRiseWhenTheHeroComes)
{
    Begin(R"({"name": "Patch", "position": [-10, 0, -6], "components": {
        "SphereCollider": {"isTrigger": true}, "ButterflyFlowers": {"butterflies": ["A", "B", "C", "D"]}},
        "children": [{"name": "There", "position": [0, 1, 0]}, {"name": "Here", "position": [3, 1, 0]},
            {"name": "A", "components": {"Butterfly": {"waypoints": ["There", "Here"]}}},
            {"name": "B"}, {"name": "C"}, {"name": "D"}]})");
    // Each bool adds 1 or 0, so the sum is the number of butterflies in sight.
    auto count = [&] { return isShown("A") + isShown("B") + isShown("C") + isShown("D"); };
    // The number that rises may differ from visit to visit, so the visit is repeated 20 times. One
    // to three are right each time; none or all four would fail.
    for (int round = 0; round < 20; ++round) {
        EXPECT_EQ(count(), 0);
        hero->Teleport({-10, 0, -6});
        Frames(3);
        int out = count();
        EXPECT_TRUE(out >= 1 && out <= 3) << out;
        hero->Teleport({-10, 0, -10});
        Frames(3);
        // Put away by hand, so that the next round starts from a count of 0.
        for (const char* each : {"A", "B", "C", "D"})
            scene->Find(each)->SetActive(false);
    }
    scene->Find("A")->SetActive(true);
    // Naming There again at the end shows that the route goes back to its first waypoint after the
    // last.
    for (const char* waypoint : {"There", "Here", "There"}) {
        int frames = 0;
        // The frame is counted only while the waypoint is still out of reach, so frames gets to
        // 150, about 3 seconds, only when the time has run out, and the check below then fails.
        while (glm::distance(PlaceOf("A"), PlaceOf(waypoint)) > 0.1f && ++frames < 150)
            Frames();
        EXPECT_LT(frames, 150);
    }
}

TEST_F(CreaturesTest, OneMouseAfterTheOtherRunsOnceTheWayIsFree)
{
    // The boards are 40 units deep and stand at x = 5, across the way to the cheese at x = 9. Only
    // First is authored with canMove; Second gets its turn through First's nextMouse.
    Begin(R"({"children": [
        {"name": "First", "position": [0, 0, 0], "components": {"NavigationAgent": {}, "MouseController": {
            "targetPos": "Cheese", "nextMouse": "Second", "canMove": true, "agent": "First"}}},
        {"name": "Second", "position": [-1, 0, 0], "components": {"NavigationAgent": {}, "MouseController": {
            "targetPos": "Cheese", "agent": "Second"}}},
        {"name": "Cheese", "position": [9, 0, 0]},
        {"name": "Boards", "position": [5, 0, 0], "components": {"NavigationObstacle": {"size": [0.5, 2, 40]}}}]})");
    Play(3);
    EXPECT_LT(PlaceOf("First").x, 0.5f);
    scene->Find("Boards")->SetActive(false);
    Play(2);
    EXPECT_GT(PlaceOf("First").x, 1);
    // Compared exactly, because the second mouse must not have stirred at all while the first is
    // already on its way.
    EXPECT_EQ(PlaceOf("Second").x, -1);
    Play(4);
    EXPECT_LT(glm::distance(PlaceOf("First"), PlaceOf("Cheese")), 1.5f);
    Play(5);
    EXPECT_LT(glm::distance(PlaceOf("Second"), PlaceOf("Cheese")), 1.5f);
}

TEST_F(CreaturesTest, AGhostGrowsWithEachOneItScares)
{
    Begin(R"({"children": [
        {"name": "Ghost", "layer": "ScareZone", "components": {
            "SphereCollider": {"isTrigger": true}, "ScareZone": {},
            "ScaryGhost": {"scareZone": "Ghost", "ghost": "Ghost", "maxSize": 2, "patrolling": "Patrol", "dialogue": "Words"}}},
        {"name": "Patrol"}, {"name": "Words", "active": false},
        {"name": "Hare", "layer": "Scarable", "position": [5, 0, 0], "components": {"SphereCollider": {}}},
        {"name": "Bear", "layer": "Unscarable", "position": [5, 0, 0], "components": {"SphereCollider": {}}}]})");
    // Two frames at the origin let the ghost's trigger notice the visitor. The visitor then leaves
    // again, so that its next coming counts as a new one, and 0.3 seconds are left for the ghost
    // to change size.
    auto come = [&](const char* who) {
        scene->Find(who)->transform().SetPosition({0, 0, 0});
        Frames(2);
        scene->Find(who)->transform().SetPosition({5, 0, 0});
        Play(0.3f);
    };
    auto size = [&] { return scene->Find("Ghost")->transform().localScale().x; };
    come("Bear");
    come("Hare");
    EXPECT_EQ(size(), 2);
    come("Bear");
    come("Hare");
    // The Hare has scared twice by now and the patrol goes on. If the Bear counted as well there
    // would have been four scares, and the patrol, which ends with the Hare's third, would already
    // be over.
    EXPECT_TRUE(isShown("Patrol"));
    come("Hare");
    // The third scare leaves the size at maxSize and swaps the patrol for the dialogue.
    EXPECT_EQ(size(), 2);
    EXPECT_FALSE(isShown("Patrol"));
    EXPECT_TRUE(isShown("Words"));
}

TEST_F(CreaturesTest, TheScaredFleeToTheNearerEnd)
{
    Begin(R"({"children": [
        {"name": "Hare", "components": {"NavigationAgent": {}, "SphereCollider": {"radius": 0.2},
            "CharacterMoverNavmesh": {"walkMoveSpeed": 2}, "PatrollingScarable": {"targetPos": "End"}}},
        {"name": "End", "position": [10, 0, 0]},
        {"name": "Fright", "position": [8, 0, 5], "layer": "ScareZone", "components": {"SphereCollider": {"isTrigger": true}}}]})");
    // At speed 2 the hare is at about x = 3.6 after this time, clearly nearer its start at 0 than
    // the end at 10.
    Play(1.8f);
    EXPECT_GT(PlaceOf("Hare").x, 3);
    // The fright appears right on the hare, so the way it flees depends on which end is nearer and
    // not on the side the fright comes from. Here x has to fall.
    scene->Find("Fright")->transform().SetPosition(PlaceOf("Hare"));
    Play(1);
    EXPECT_LT(PlaceOf("Hare").x, 3);
    // Once the fright is gone the hare takes up its patrol again and passes x = 4 on the way to
    // the end.
    scene->Find("Fright")->SetActive(false);
    Play(3);
    EXPECT_GT(PlaceOf("Hare").x, 4);
}

// ---- The crab family ----

static const char* const family =
    R"({"name": "Beach", "components": {"GuidComponent": {"guid": "family"}, "TuneEffect": {},
        "CrabMotherController": {"stopTrigger": "Beach", "progressTrigger": "Beach", "exitPoint": "Sea", "movingObject": "Mother",
            "speed": 2, "crabAnimator": "Mother/Body"}},
    "children": [{"name": "Sea", "position": [4, 0, 0]},
        {"name": "Mother", "children": [{"name": "Body", "components": {"BaseCharacterAnimation": {}}}]}]})";

TEST_F(CreaturesTest, ACrabMotherWhoSetsOutHasArrivedAfterALoad)
{
    Begin(family);
    // The effect sits on the root, which the controller names as its stopTrigger, so completing it
    // sends the mother off.
    scene->Get<TuneEffect>()->SetComplete(true, nullptr);
    Play(1);
    // At speed 2 she is half way to the sea at x = 4. The load below therefore catches her on the
    // road, and must put her at the end and out of sight, not back on her way.
    EXPECT_NEAR(PlaceOf("Mother").x, 2, 0.1f);
    EXPECT_TRUE(isShown("Mother/Body"));
    GoOn(family);
    EXPECT_EQ(PlaceOf("Mother"), PlaceOf("Sea"));
    EXPECT_FALSE(isShown("Mother/Body"));
}
