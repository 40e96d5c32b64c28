/*
 * Plays small scenes with animals, a plant and ghosts, and checks how they react to tunes, to
 * people near them and to each other. Each test writes its scene as JSON, in which components
 * refer to objects by name or path, and Begin sets it going. Tunes aren't really played: Win
 * completes them directly. Where a reaction has to last, GoOn takes the same scene up again and
 * the test looks at the result once more. Tests that run several variants destroy the scene after
 * each, so that nothing of it meets the next.
 */
#include "player/PlayedScene.h"

#include "ai/Scares.h"
#include "core/messages/StoryMessages.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "movement/mover/DistanceCollisionChecker.h"
#include "player/UnseenAnimation.h"
#include "tunes/TuneEffect.h"

/// What a creature is to show.
struct ShownCharacter : UnseenAnimation {
    // Keeps the last value for each name, so that a test can read what the creature would show. A
    // name that was never set reads as false, because operator[] adds it with that value.
    void SetState(std::string_view name, bool state) override { states[std::string(name)] = state; }

    std::map<std::string, bool> states;
};
COMPONENT(ShownCharacter);

class SmallCharactersTest : public PlayedScene {
protected:
    SmallCharactersTest() : PlayedScene({40, 40}, {-15, 0, -15}) {}

    // Completes the effect at once, with null in place of whoever would have played the tune.
    void Win(const char* effect) const { On<TuneEffect>(effect).SetComplete(true, nullptr); }
};

// ---- To music ----

TEST_F(SmallCharactersTest, ATuneSendsItAwayForGood)
{
    const char* glade = R"({"name": "Glade", "children": [
        {"name": "Hare", "components": {"GuidComponent": {"guid": "hare"}, "NavigationAgent": {}, "CharacterMoverNavmesh": {},
            "TuneRunaway": {"mover": "Hare", "tuneEffect": "Tune", "runToTarget": "Burrow"}}},
        {"name": "Tune", "components": {"TuneEffect": {}}}, {"name": "Burrow", "position": [6, 0, 0]}]})";
    Begin(glade);
    Win("Tune");
    Play(0.4f);
    EXPECT_GT(PlaceOf("Hare").x, 1);
    // Only 0.4 s of the run have passed, yet after GoOn the hare has to be at the Burrow, with its
    // tune still complete.
    GoOn(glade);
    EXPECT_LT(glm::distance(PlaceOf("Hare"), PlaceOf("Burrow")), 0.2f);
    EXPECT_TRUE(On<TuneEffect>("Tune").isComplete());
}

struct TrapListener : Object {
    TrapListener() { Messenger::AddListener<NFlyTrapStartSleep, &TrapListener::OnSleep>(this); }
    // Adds one identifier for each message, so the text shows how often the trap announced its
    // sleep: twice gives "trap trap ".
    void OnSleep(NFlyTrapStartSleep& message) { traps += message.identifier + " "; }
    std::string traps;
};

TEST_F(SmallCharactersTest, AFlyTrapThatSleepsLetsPeoplePass)
{
    const char* glade = R"({"name": "Glade", "children": [
        {"name": "Trap", "components": {"GuidComponent": {"guid": "trap"}, "NavigationObstacle": {}, "ShownCharacter": {},
            "FlyTrap": {"tuneEffect": "Tune", "navMeshObstacle": "Trap", "sleepEnabled": true, "tuneSleepReactor": "Tune", "anim": "Trap"}}},
        {"name": "Tune", "components": {"TuneEffect": {}}}]})";
    TrapListener listener;
    Begin(glade);
    EXPECT_TRUE(scene->Find("Tune")->activeSelf());
    Win("Tune");
    // The first round checks the trap right after the tune, the second after GoOn, where it has to
    // sleep again and announce it once more.
    for (const char* told : {"trap ", "trap trap "}) {
        EXPECT_TRUE(On<ShownCharacter>("Trap").states["isSleeping"]);
        EXPECT_FALSE(On<NavigationObstacle>("Trap").enabled());
        EXPECT_EQ(listener.traps, told);
        if (listener.traps == "trap ")
            GoOn(glade);
    }
    // The sleeping trap has switched off the tune's object, which was active before.
    EXPECT_FALSE(scene->Find("Tune")->activeSelf());
}

TEST_F(SmallCharactersTest, OneTuneLuresItOutAndAnotherSendsItToSleepAgain)
{
    Begin(R"({"name": "Glade", "components": {"GuidComponent": {"guid": "glade"},
        "OnProgressActivateObject": {"lureReactor": "Lure", "sleepReactor": "Sleep", "activateObject": "Owl"}},
        "children": [{"name": "Lure", "components": {"TuneEffect": {}}}, {"name": "Sleep", "components": {"TuneEffect": {}}},
            {"name": "Owl", "active": false}]})");
    // The second turn shows that both tunes work again after use, for which the Lure must have
    // lost its completion when the Sleep was won.
    for (int turn = 0; turn < 2; ++turn) {
        Win("Lure");
        EXPECT_TRUE(scene->Find("Owl")->activeSelf());
        Win("Sleep");
        EXPECT_FALSE(scene->Find("Owl")->activeSelf());
        EXPECT_FALSE(On<TuneEffect>("Lure").isComplete());
    }
}

// ---- Ghosts ----

TEST_F(SmallCharactersTest, GhostsScareWhoIsNear)
{
    for (const char* ghost : {R"("Ghost": {})", R"("GhostScareZone": {})"}) {
        Begin((std::string(R"({"name": "Glade", "children": [
            {"name": "Guard", "position": [5, 0, 0], "components": {"SphereCollider": {}, "GhostScareTarget": {}}},
            {"name": "Ghost", "components": {"SphereCollider": {"isTrigger": true}, )") +
               ghost + "}}]}")
                  .c_str());
        // The guard stands in the ghost, then 5 away, then in it again, so the fright has to end
        // on leaving and come back on return.
        for (float x : {0.f, 5.f, 0.f}) {
            scene->Find("Guard")->transform().SetPosition({x, 0, 0});
            Frames(3);
            EXPECT_EQ(On<GhostScareTarget>("Guard").scared(), x == 0) << ghost;
        }
        // The guard still stands at 0 and hasn't left, so the fright must end because the ghost is
        // gone.
        scene->Find("Ghost")->SetActive(false);
        EXPECT_FALSE(On<GhostScareTarget>("Guard").scared()) << ghost;
        DestroyNow(scene);
    }
}

// ---- Ways to walk ----

TEST_F(SmallCharactersTest, TheyGoRoundOrFollowTheHero)
{
    for (const char* patroller : {"SimplePatroller", "SimpleTargetOverriderPatroller"}) {
        Begin((std::string(R"({"name": "Glade", "children": [
            {"name": "Hen", "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 4}, ")") +
               patroller + R"(": {"mover": "Hen", "patrolPoints": ["A", "B"]}}},
            {"name": "A", "position": [3, 0, 0]}, {"name": "B", "position": [0, 0, 3]}]})")
                  .c_str());
        std::string places;
        for (int i = 0; i < 300; ++i) {
            Frames();
            // A place is noted within 0.3 of it, and again only after another place. Many frames
            // beside A still give one "A". Comparing with the first letter is enough, as the names
            // are single letters.
            for (const char* each : {"A", "B"})
                if (glm::distance(PlaceOf("Hen"), PlaceOf(each)) < 0.3f &&
                    (places.empty() || places.back() != *each))
                    places += each;
        }
        EXPECT_EQ(places.substr(0, 4), "ABAB") << patroller;
        DestroyNow(scene);
    }

    Begin(
        R"({"name": "Hen", "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 4}},
        "children": [{"name": "Near", "components": {"SphereCollider": {"radius": 3, "isTrigger": true},
            "FollowPlayerZone": {"mover": "Hen"}}}]})");
    // At 2 the hero is inside the radius of 3, which makes the hen follow. She has to go on
    // following when he is then far outside it.
    hero->Teleport({2, 0, 0});
    Frames(3);
    hero->Teleport({8, 0, 8});
    // The way is about 11.3 long, which takes under 3 s at speed 4, so the hen has long settled at
    // her distance when it is measured.
    Play(6);
    EXPECT_NEAR(glm::distance(scene->transform().position(), mover->position()), 1.5f, 0.4f);
    auto& zone = On<ITargetOverrider>("Near");
    // Height doesn't count: 1.5 to the side and 9 up is still close and gives the slow 0.2, while
    // 2.5 to the side gives full speed.
    EXPECT_FLOAT_EQ(zone.GetSpeedEase(mover->position() + Vector3(1.5f, 9, 0)), 0.2f);
    EXPECT_FLOAT_EQ(zone.GetSpeedEase(mover->position() + Vector3(2.5f, 0, 0)), 1);
}

TEST_F(SmallCharactersTest, TwoWhoMeetHeadOnGetPast)
{
    const std::string walker =
        R"("components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 2}},
        "children": [{"name": "Room", "components": {"BoxCollider": {"isTrigger": true}, "DistanceCollisionChecker": {}}}]})";
    Begin((R"({"name": "Path", "children": [{"name": "West", "position": [-3, 0, 0], )" + walker +
           R"(, {"name": "East", "position": [3, 0, 0], )" + walker + "]}")
              .c_str());
    // Both walk the same line in opposite directions. The 6 units take 3 s at speed 2, so 8 s
    // leave time to get round each other.
    On<CharacterMoverNavmesh>("West").SetTarget({3, 0, 0});
    On<CharacterMoverNavmesh>("East").SetTarget({-3, 0, 0});
    Play(8);
    EXPECT_GT(PlaceOf("West").x, 2.5f);
    EXPECT_LT(PlaceOf("East").x, -2.5f);
}

TEST_F(SmallCharactersTest, WhoGivesWayWaitsUntilTheOtherHasGone)
{
    Begin(R"({"name": "Path", "children": [
        {"name": "Polite", "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 2}},
            "children": [{"name": "Room", "components": {"BoxCollider": {"isTrigger": true},
                "DistanceCollisionChecker": {"letterOthersPass": true}}}]},
        {"name": "Busy", "position": [1, 0, 0], "children": [{"name": "Room", "components": {"BoxCollider": {"isTrigger": true},
            "DistanceCollisionChecker": {}}}]}]})");
    // The two rooms overlap from the start, but only the one that lets others pass reports it.
    // Otherwise both could wait for each other.
    auto& polite = On<DistanceCollisionChecker>("Polite/Room");
    EXPECT_TRUE(polite.isTooCloseToOthers());
    EXPECT_FALSE(On<DistanceCollisionChecker>("Busy/Room").isTooCloseToOthers());
    // The target lies away from Busy, and still Polite stays where it is as long as the other is
    // too close.
    On<CharacterMoverNavmesh>("Polite").SetTarget({-5, 0, 0});
    Play(1);
    EXPECT_LT(glm::length(PlaceOf("Polite")), 0.05f);
    // Polite has to forget a neighbour that is destroyed inside its room, or it would wait
    // forever.
    DestroyNow(scene->Find("Busy")); // it never leaves
    EXPECT_FALSE(polite.isTooCloseToOthers());
    Play(4);
    EXPECT_LT(PlaceOf("Polite").x, -4.5f);
}
