#include "GuardWorld.h"

#include "characters/guards/GuardAlert.h"
#include "engine/object/Describe.h"
#include "movement/vision/FieldOfView.h"

COMPONENT(SomePark);

static const char* const watchful = R"(
begins: Walks

Walks:
    stands there
    as Calm

Startled:
    calls the other guards
    then -> Chases

Listens:
    turns to whoever calls
    then -> Walks

Chases:
    runs after the hero
    moveSpeedModifier: 1.5
    when the hero is within 1 -> Scolds
    then -> Walks

Scolds:
    scolds the hero

Calm:
    when he sees the hero -> Startled
    when another guard calls -> Listens
)";

static const char* const listener = R"(
begins: Waits

Waits:
    stands there
    when he sees the hero in the light -> Named
    when another guard calls him by name -> Named
    when another guard calls -> Called

Named:
    stands there

Called:
    stands there
)";

class ChaseTest : public GuardWorld {
protected:
    ChaseTest() : GuardWorld({{"minds/Watchful.mind", watchful}, {"minds/Listener.mind", listener}}) {}
};

TEST_F(ChaseTest, AGuardRunsAfterTheHeroAndCatchesHim)
{
    ParkGuardNewAI& guard = AddGuard("Watchful");
    EXPECT_EQ(guard.park(), park);
    EXPECT_EQ(State(guard), "Walks");
    hero->Teleport({2, 0, 5});
    Play(0.4f);
    EXPECT_EQ(State(guard), "Startled");
    EXPECT_TRUE(guard.CanSeePlayer(*hero));
    EXPECT_NEAR(guard.mover()->position().z, 0, 0.01f) << "he is amazed first";
    Play(0.6f);
    EXPECT_TRUE(guard.isChasingPlayer());
    Play(1.5f);
    EXPECT_EQ(State(guard), "Scolds");
    EXPECT_EQ(park->caught, 1);

    hero->Teleport(farAway);
    NParkReset elsewhere, here{.park = park};
    Messenger::Dispatch(elsewhere);
    Frames(2);
    EXPECT_EQ(State(guard), "Scolds");
    Messenger::Dispatch(here);
    Frames(2);
    EXPECT_EQ(State(guard), "Walks");
    EXPECT_NEAR(glm::length(guard.mover()->position()), 0, 0.1f);
}

TEST_F(ChaseTest, HeGivesUpWhereHeLostSightOfHim)
{
    ParkGuardNewAI& guard = AddGuard("Watchful");
    hero->Teleport({0, 0, 6});
    Play(1.2f);
    ASSERT_TRUE(guard.isChasingPlayer());
    hero->Teleport(farAway);
    guard.fov()->SearchForTargets();
    Play(3);
    EXPECT_EQ(State(guard), "Walks");
    EXPECT_NEAR(guard.mover()->position().z, 6, 0.2f);
}

TEST_F(ChaseTest, HeDoesNotSeeWhoIsHiddenOrBeyondThePark)
{
    AddWall({0, 1, 3}, {2, 2, 0.2f});
    ParkGuardNewAI& guard = AddGuard("Watchful");
    hero->Teleport({0, 0, 6});
    Play(1);
    EXPECT_EQ(State(guard), "Walks") << "behind a wall";

    hero->SetHidden(true);
    hero->Teleport({3, 0, 5});
    Play(1);
    EXPECT_EQ(State(guard), "Walks") << "in a bush";

    park->border = 2;
    hero->SetHidden(false);
    Play(1);
    EXPECT_EQ(State(guard), "Walks") << "outside";

    park->border = 20;
    Play(0.4f);
    EXPECT_EQ(State(guard), "Startled");
}

TEST_F(ChaseTest, OtherGuardsTurnToWhoCalls)
{
    ParkGuardNewAI& caller = AddGuard("Watchful");
    ParkGuardNewAI& near = AddGuard("Watchful", {-5, 0, 0});
    ParkGuardNewAI& far = AddGuard("Watchful", {-15, 0, 0});
    hero->Teleport({4, 0, 5});
    for (int i = 0; i < 60 && State(near) == "Walks"; ++i)
        Frames();
    EXPECT_EQ(State(caller), "Startled");
    EXPECT_EQ(State(near), "Listens");
    Play(0.5f);
    EXPECT_NEAR(Heading(near), 90, 1) << "the hero is too far away, but he sees the caller";
    EXPECT_EQ(Heading(far), 0) << "he sees neither";
}

TEST_F(ChaseTest, HeTurnsToTheHeroOrElseToWhoCallsIfHeCanSeeThem)
{
    struct {
        const char* masks;
        float heading;
    } cases[] = {{R"({})", 180},
                 {R"({"maskPlayer": []})", 90},
                 {R"({"maskPlayer": [], "maskParkElements": []})", 0},
                 {R"({"maskObstacles": ["Player"]})", 90}};
    ParkGuardNewAI& caller = AddGuard("Listener", {5, 0, 0});
    hero->Teleport({0, 0, -5});
    for (const auto& [masks, heading] : cases) {
        ParkGuardNewAI& guard =
            AddGuard("Watchful", {0, 0, 0},
                     std::string(R"({"Listens": {"components": {"AlertedBehaviour": )") + masks + "}}}");
        NGuardAlert alert{.guard = &caller, .player = hero};
        Messenger::Dispatch(alert);
        Play(0.7f);
        EXPECT_NEAR(std::abs(Heading(guard)), heading, 1) << masks;
        DestroyNow(&guard.object());
    }
}

TEST_F(ChaseTest, GuardsHearWhoIsCalledByName)
{
    ParkGuardNewAI& guard = AddGuard("Listener");

    ParkGuardNewAI& other = AddGuard("Listener", {5, 0, 0});
    for (bool isNamed : {true, false}) {
        guard.ResetGuard();
        Frames(2);
        NGuardAlert alert{.guard = &other};
        if (isNamed)
            alert.forcedGuards = {&guard};
        Messenger::Dispatch(alert);
        Frames();
        EXPECT_EQ(State(guard), isNamed ? "Named" : "Called");
    }
}

TEST_F(ChaseTest, AGuardInTheDarkSeesWhoStandsInTheLight)
{
    ParkGuardNewAI& guard = AddGuard("Listener");
    hero->Teleport({0, 0, 5});
    Play(0.5f);
    EXPECT_TRUE(guard.CanSeePlayer(*hero));
    EXPECT_EQ(State(guard), "Waits");
    Make(R"({"name": "Lamp", "position": [0, 0, 5],
        "components": {"SphereCollider": {"radius": 2, "isTrigger": true}, "LightZone": {}}})");
    Play(0.1f);
    EXPECT_EQ(State(guard), "Named");
}
