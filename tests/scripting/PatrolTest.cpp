/*
 * Tests objects that patrol along a list of points or over a graph of nodes. Begin builds a Log,
 * its points, a tune that stops it and the patrol component, and may load a saved state. The tests
 * let time pass and compare the Log's place with what its speed of 3 metres a second gives. They
 * cover the ends of the path, stopping and turning back, slowing near the hero, obstacles in the
 * way, and saves that no longer fit the path.
 */
#include "Scripted.h"
#include "core/messages/PlayerMessages.h"
#include "scripting/movers/ObjectPatroll.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneWorld.h"

static void AnswerAtTheStart(QPlayerPosition& query)
{
    // The hero stands at the start but 30 metres up. With a radius of 1, the Log is slowed there
    // only if height is left out of the distance.
    query.position = {0, 30, 0};
}

/// A log that goes three metres to the east, then three to the north, in a second each.
class PatrolTest : public TuneWorld {
protected:
    // The settings are placed after the default points, so a test can give "patrollPoints" again
    // and have the later one count. The kind is the name of the patrol component, and saved is
    // keyed by guid and then by component.
    void Begin(const std::string& settings, const char* kind = "ObjectPatroll", const Json& saved = {})
    {
        scene = &Make((R"({"children": [
            {"name": "Log", "components": {"SphereCollider": {"radius": 0.5}, "RigidBody": {"isKinematic": true},
                "PlayerRadiusPatrolSpeedModifier": {"speedModifier": 0.5, "radius": 1}}},
            {"name": "A"}, {"name": "B", "position": [3, 0, 0]}, {"name": "C", "position": [3, 0, 3]},
            {"name": "Stop", "components": {"TuneEffect": {}}},
            {"name": "Patrol", "components": {"GuidComponent": {"guid": "patrol"}, ")" +
                       std::string(kind) + R"(": {"movingObject": "Log", "patrollPoints": ["A", "B", "C"],
                        "stopTrigger": "Stop", )" +
                       settings + "}}}]}")
                          .c_str());
        BeginLevel(*scene, saved);
        patrol = scene->Find("Patrol")->Get<ObjectPatroll>();
        Frames(2); // it stands on the first point already
    }
    Vector3 Log() { return scene->Find("Log")->transform().position(); }
    float Yaw() { return scene->Find("Log")->transform().euler().y; }
    TuneEffect& Stop() { return *scene->Find("Stop")->Get<TuneEffect>(); }
    void ExpectNear(Vector3 place)
    {
        // The room of 0.15 allows for the frames played in Begin and for the length of a frame,
        // which is worth some centimetres at this speed.
        EXPECT_LT(glm::distance(Log(), place), 0.15f) << Log().x << ", " << Log().z;
    }

    SceneObject* scene = nullptr;
    ObjectPatroll* patrol = nullptr;
};

TEST_F(PatrolTest, TheEndIsAsDesigned)
{
    // The last point is reached after 2 seconds, so the checks at 2.7 and 3.4 seconds are 2.1 and
    // 4.2 metres beyond it. Loop goes straight back to the first point, a way of about 4.24
    // metres, and is halfway and then nearly there. Teleport begins again at the first point.
    // Pingpong goes back 2.1 metres to z = 0.9, then past the corner to x = 1.8.
    struct {
        const char* end;
        Vector3 second, third; // where it is after so many seconds at the end
    } cases[] = {
        {"Loop", {1.5f, 0, 1.5f}, {0, 0, 0}},
        {"Teleport", {2.1f, 0, 0}, {3, 0, 1.2f}},
        {"Stop", {3, 0, 3}, {3, 0, 3}},
        {"Pingpong", {3, 0, 0.9f}, {1.8f, 0, 0}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.end);
        Begin("\"endBehaviour\": \"" + std::string(each.end) + "\"");
        Play(1.5f);
        ExpectNear({3, 0, 1.5f});
        Play(1.2f);
        ExpectNear(each.second);
        Play(0.7f);
        ExpectNear(each.third);
    }
}

TEST_F(PatrolTest, OnePointIsNoWay)
{
    Begin(R"("endBehaviour": "Pingpong", "patrollPoints": ["B"])");
    Play(3);
    // With a single point the Log is put on it and stays there; with none it stays where it was
    // made.
    ExpectNear({3, 0, 0});
    Begin(R"("patrollPoints": [])");
    Play(1);
    ExpectNear({0, 0, 0});
}

TEST_F(PatrolTest, ATuneHoldsItAndItTurnsBack)
{
    Begin(R"("endBehaviour": "Pingpong")");
    Play(0.5f);
    Stop().SetComplete(true, nullptr);
    EXPECT_FALSE(Stop().reacting());
    Json saved = SavedState(*scene);
    Play(1);
    ExpectNear({1.5f, 0, 0});

    Begin(R"("endBehaviour": "Pingpong")", "ObjectPatroll", saved);
    // The tune has no guid of its own in this scene, so its completion comes back with the state
    // of the patrol.
    EXPECT_TRUE(Stop().isComplete());
    Play(1);
    ExpectNear({1.5f, 0, 0});
    Stop().ResetCompleteness();
    Play(0.25f);
    // Released, it goes back and not on: a quarter of a second at 3 metres a second leads from 1.5
    // to 0.75.
    ExpectNear({0.75f, 0, 0});
    Stop().SetComplete(true, nullptr); // while it heads for the first point: there is none before it
    Stop().ResetCompleteness();
    Stop().SetComplete(true, nullptr);
    Stop().ResetCompleteness();
    Play(4);
    // Turning round twice near the beginning must not leave it stuck on the first point.
    EXPECT_GT(glm::length(Log()), 0.1f);
}

TEST_F(PatrolTest, ItGoesOnWhenItsWayIsShorterThanInTheSave)
{
    Begin(R"("endBehaviour": "Loop")");
    Json saved = SavedState(*scene);
    // The path has three points, so index 5 lies past its end, as if the save came from a longer
    // path.
    saved["patrol"]["ObjectPatroll"].Set("pathIndex", 5);
    Begin(R"("endBehaviour": "Loop")", "ObjectPatroll", saved);
    Play(0.5f);
    EXPECT_GT(glm::length(Log()), 1);
}

TEST_F(PatrolTest, ItTurnsToItsWayAndIsSlowNearTheHero)
{
    Messenger::AddListener<QPlayerPosition, AnswerAtTheStart>();
    Begin(R"("rotateToPath": true, "rotationSpeed": 90, "speedModifiers": ["Log"])");
    Play(0.5f);
    EXPECT_NEAR(Yaw(), 45, 4);
    ExpectNear({0.75f, 0, 0});
    // Half the speed within one metre of the hero. After 0.5 seconds the Log is at 0.75, still
    // inside; by the next check it has left the circle and is back at 3.
    EXPECT_EQ(patrol->GetSpeed(), 1.5f);
    Play(0.5f);
    EXPECT_NEAR(Yaw(), 90, 4);
    EXPECT_EQ(patrol->GetSpeed(), 3);
    patrol->ReturnToBeginning();
    ExpectNear({0, 0, 0});
}

TEST_F(PatrolTest, ItStopsBeforeWhatIsInItsWay)
{
    SceneObject& wall = Make(R"({"position": [2.5, 0, 0], "components": {"BoxCollider": {}}})");
    Begin(R"("collisionBody": "Log")", "ObjectPatrollColliding");
    Play(2);
    EXPECT_NEAR(Log().x, 1.4f, 0.01f); // its own half metre, and a gap
    // The wall moves 0.05 towards a Log that already stands still, and the Log has to give way by
    // as much to keep the gap.
    wall.transform().SetPosition({2.45f, 0, 0});
    Frames(2);
    EXPECT_NEAR(Log().x, 1.35f, 0.01f);
    DestroyNow(&wall);
    Play(1);
    // With the wall gone it goes on by itself, without a new start.
    EXPECT_GT(Log().x, 2.5f);
}

/// A cart on three nodes in a row, a second apart.
TEST_F(PatrolTest, OverAGraphItGoesToAndFroAndOnFromTheNodeInTheSave)
{
    auto begin = [&](const Json& saved) {
        // Sets only scene, which is enough for Log, Yaw and Stop; the member patrol is not set
        // here. A rotationSpeed of 0 turns the Log to its way at once.
        scene = &Make(R"({"children": [{"name": "Log", "position": [1, 0, 0]},
            {"name": "A"}, {"name": "B", "position": [3, 0, 0]}, {"name": "C", "position": [6, 0, 0]},
            {"name": "Stop", "components": {"TuneEffect": {}}},
            {"name": "Patrol", "components": {"GuidComponent": {"guid": "patrol"},
                "PatrollNodeGraph": {"nodes": ["A", "B", "C"], "edges": [{"index1": 0, "index2": 1}, {"index1": 1, "index2": 2}]},
                "ObjectGraphPatroll": {"movingObject": "Log", "patrollGraph": "Patrol", "stopTrigger": "Stop",
                    "rotateToPath": true, "rotationSpeed": 0}}}]})");
        BeginLevel(*scene, saved);
    };
    begin({});
    Play(1.2f); // from the nearest, past the second
    // It starts where it stands, at 1, and goes 3.6 metres in 1.2 seconds. One second later it has
    // gone 1.4 on to the last node and 1.6 back, which is 4.4.
    ExpectNear({4.6f, 0, 0});
    EXPECT_NEAR(Yaw(), 90, 1);
    Json saved = SavedState(*scene);
    Play(1); // nothing leads on from the last
    ExpectNear({4.4f, 0, 0});
    // The difference of angles is used because -90 and 270 are the same direction.
    EXPECT_NEAR(std::abs(Math::DeltaAngle(Yaw(), -90)), 0, 1);
    Stop().SetComplete(true, nullptr);
    Play(1);
    ExpectNear({4.4f, 0, 0});

    begin(saved);
    // The save was made at 4.6, between the second and third node, but it keeps the node and not
    // the place, so the Log is back on the second.
    ExpectNear({3, 0, 0});
    Play(0.5f);
    // Both edges of the middle node are open to it, so only the distance is checked and not the
    // side.
    EXPECT_NEAR(std::abs(Log().x - 3), 1.5f, 0.15f);
    saved["patrol"]["ObjectGraphPatroll"].Set("_originIndex", 7); // there were more nodes
    begin(saved);
    Play(0.5f);
    // Node 7 doesn't exist, so it begins as without a save: from 1, and 1.5 metres on in half a
    // second.
    ExpectNear({2.5f, 0, 0});
}
