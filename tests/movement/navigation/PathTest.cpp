/*
 * Walks and measures small authored paths, mostly a square with sides of 2, so that the expected
 * numbers can be worked out by hand. Progress counts one unit for each leg, and normalised
 * progress spreads 0 to 1 over the whole way: four legs when the path is looping, three when it is
 * open. Further tests cover paths with no waypoint or just one, a graph of patrol nodes, and two
 * walkers who share one group controller and move on together.
 */
#include "movement/navigation/Path.h"

#include "engine/Authored.h"
#include "engine/World.h"
#include "movement/navigation/PathFollowController.h"
#include "movement/navigation/PatrollNodeGraph.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

/// Four corners of a square of 2 by 2.
class PathTest : public World {
protected:
    // The settings are pasted in before "waypoints", so they must be empty or end with a comma.
    // The object stands at height 5 and its children 5 below it, which puts the corners at world
    // height 0.
    static Path& Square(const char* settings)
    {
        std::string authored = R"({"name": "Path", "position": [0, 5, 0], "components": {"Path": {)" +
                               std::string(settings) +
                               R"("waypoints": ["Path/0", "Path/1", "Path/2", "Path/3"]}},
            "children": [{"name": "0", "position": [0, -5, 0]}, {"name": "1", "position": [2, -5, 0]},
                         {"name": "2", "position": [2, -5, 2]}, {"name": "3", "position": [0, -5, 2]}]})";
        return *Make(authored.c_str()).Get<Path>();
    }

    // GetNextWaypoint moves the index on by reference. It starts at 0, so the first name is that
    // of the waypoint after "0".
    static std::string Walk(const Path& path, int steps)
    {
        std::string names;
        for (int index = 0; steps-- > 0;)
            names += path.GetNextWaypoint(index)->name();
        return names;
    }
};

TEST_F(PathTest, IsWalkedRoundThereAndBackOrFromTheStartAgain)
{
    EXPECT_EQ(Walk(Square(""), 6), "123012");
    EXPECT_EQ(Walk(Square(R"("looping": false, "pingPong": true, )"), 8), "12321012");
    // Without looping and without ping-pong the walker still goes on from "3" to "0"; only the
    // distances and points treat such a path as open.
    EXPECT_EQ(Walk(Square(R"("looping": false, )"), 5), "12301");
}

TEST_F(PathTest, FindsThePointOfAProgress)
{
    // On the round path 3.5 is halfway from corner 3 back to corner 0, 4.5 wraps to 0.5, and -0.5
    // wraps to 3.5. Normalised, 0.625 of four legs is 2.5, but 0.5 of the open path's three legs
    // is 1.5. The open path clamps: -1 gives its first corner and 4 its last.
    Path &round = Square(""), &open = Square(R"("looping": false, )");
    struct {
        const Path& path;
        float progress;
        bool isNormalised;
        Vector3 point;
    } cases[] = {
        {round, 3.5f, false, {0, 0, 1}},  {round, 4.5f, false, {1, 0, 0}}, {round, -0.5f, false, {0, 0, 1}},
        {round, 0.625f, true, {1, 0, 2}}, {open, -1, false, {0, 0, 0}},    {open, 4, false, {0, 0, 2}},
        {open, 0.5f, true, {2, 0, 1}},    {open, 1, true, {0, 0, 2}},
    };
    for (const auto& each : cases)
        EXPECT_TRUE(Math::Same(each.path.GetPointAtProgress(each.progress, each.isNormalised), each.point))
            << each.progress;

    // So little below 0 that it becomes a whole round.
    EXPECT_EQ(round.GetPointAtProgress(-1e-9f, false), Vector3(0));
    // The same for normalised progress, where a float can't tell 1 - 1e-9 from 1.
    EXPECT_EQ(round.GetPointAtProgress(-1e-9f, true), Vector3(0));
}

TEST_F(PathTest, KnowsHowFarSomebodyIs)
{
    Path &round = Square(""), &open = Square(R"("looping": false, )");
    // The nearest point is (0, 0, 0.5) on the closing leg, which runs from z = 2 to 0: three
    // quarters along, so 3.75.
    EXPECT_EQ(round.GetClosestProgress({-1, 0, 0.5f}, false), 3.75f);
    // Halfway along the third leg is 2.5, and 2.5 of 4 legs is 0.625. The height of 3 changes
    // nothing.
    EXPECT_EQ(round.GetClosestProgress({1, 3, 2.5f}, true), 0.625f);
    EXPECT_EQ(open.GetClosestProgress({-4, 0, 3}, false), 3) << "beyond its end";
    EXPECT_EQ(open.GetClosestPoint({2, 0, 1}), 1) << "the first of two at the same distance";

    // The distances are worked out here before GetProgressDistance is asked for them.
    round.CalculateDistances();
    open.CalculateDistances();
    // Each leg is 2 long: 3.75 gives 7.5, and 4.25 wraps to 0.25 and gives 0.5. The open path ends
    // at 3 legs, so 7 is held at 6.
    EXPECT_EQ(round.GetProgressDistance(3.75f, false), 7.5f);
    EXPECT_EQ(round.GetProgressDistance(4.25f, false), 0.5f);
    EXPECT_EQ(open.GetProgressDistance(0.5f, true), 3);
    EXPECT_EQ(open.GetProgressDistance(7, false), 6);
}

TEST_F(PathTest, AnswersWithHardlyAnyWaypoints)
{
    // With no waypoints at all the path answers with its own position, null for a waypoint and -1
    // for an index or a progress.
    Path& path = SceneObject::Create("Path").Add<Path>();
    path.transform().SetPosition({1, 2, 3});
    path.CalculateDistances();
    int index = 0;
    EXPECT_EQ(path.GetPointAtProgress(0.5f, true), Vector3(1, 2, 3));
    EXPECT_EQ(path.GetProgressDistance(0.5f, true), 0);
    EXPECT_EQ(path.GetNextWaypoint(index), nullptr);
    EXPECT_EQ(path.GetRandomWaypoint(index, 0), nullptr);
    EXPECT_EQ(path.GetClosestPoint({}), -1);
    EXPECT_EQ(path.GetClosestProgress({}, false), -1);

    // The only waypoint is the path's own object. Ping-pong has nowhere to turn to, and skipping
    // index 0 would leave nothing, so both calls still return it.
    Path& single = *Make(R"({"name": "Post", "position": [1, 0, 0],
        "components": {"Path": {"looping": false, "pingPong": true, "waypoints": ["Post"]}}})")
                        .Get<Path>();
    EXPECT_EQ(single.GetNextWaypoint(index), &single.object());
    EXPECT_EQ(single.GetRandomWaypoint(index, 0), &single.object());
    EXPECT_EQ(single.GetPointAtProgress(3, false), Vector3(1, 0, 0));
}

TEST_F(PathTest, ChoosesAnyWaypointButTheSkippedOne)
{
    Path& path = Square("");
    // With a fair choice among three, the chance that 200 draws miss one of them is practically
    // nil.
    int seen[4] = {};
    for (int i = 0; i < 200; ++i) {
        int index;
        path.GetRandomWaypoint(index, 1);
        ++seen[index];
    }
    EXPECT_EQ(seen[1], 0);
    EXPECT_TRUE(seen[0] && seen[2] && seen[3]);
}

TEST_F(PathTest, AGraphTellsWhereToGoFromEachNode)
{
    // The edge from 0 to 7 names a node that doesn't exist and must yield no connection. Edges
    // count in both directions: the one written from 2 to 0 also leads from 0 to 2.
    SceneObject& made = Make(R"({"name": "Graph", "components": {"PatrollNodeGraph": {
        "nodes": ["Graph/0", "Graph/1", "Graph/2"],
        "edges": [{"index1": 0, "index2": 1}, {"index1": 2, "index2": 0}, {"index1": 0, "index2": 7},
                  {"index1": 1, "index2": 2}]}},
        "children": [{"name": "0"}, {"name": "1", "position": [2, 0, 0]}, {"name": "2", "position": [4, 0, 0]}]})");
    const PatrollNodeGraph& graph = *made.Get<PatrollNodeGraph>();
    EXPECT_THAT(graph.GetConnections(0, true, 1), ElementsAre(1, 2));
    // With false, edges that touch the last argument drop out. For 1 that leaves node 2; for 0
    // itself nothing is left, since each of its edges touches it.
    EXPECT_THAT(graph.GetConnections(0, false, 1), ElementsAre(2));
    EXPECT_THAT(graph.GetConnections(0, false, 0), IsEmpty());
    EXPECT_THAT(graph.GetConnections(made.Find("2"), false, made.Find("0")), ElementsAre(made.Find("1")));
    EXPECT_EQ(graph.GetClosestPoint({3.5f, 0, 0}), 2);
    // A measure of one's own replaces the distance; this one looks only at the node's x, so node 0
    // wins although node 2 is nearer.
    EXPECT_EQ(graph.GetClosestPoint({3.5f, 0, 0}, [](Vector3, Vector3 to) { return to.x; }), 0);

    DestroyNow(made.Find("2"));
    // The edge to node 2 is still listed but now leads to a destroyed object.
    EXPECT_THAT(graph.GetConnections(0, true, 1), ElementsAre(1));
}

TEST_F(PathTest, WhoeverWalksInAGroupWaitsForTheOthers)
{
    SceneObject& made = Make(R"({"name": "Way", "components": {"GroupedPatrolController": {},
        "Path": {"waypoints": ["0", "1", "2", "3"]}}, "children": [
            {"name": "0"}, {"name": "1", "position": [2, 0, 0]}, {"name": "2"}, {"name": "3"},
            {"name": "First", "components": {"PathFollowController": {"path": "Way", "groupController": "Way"}}},
            {"name": "Second", "components": {"PathFollowController": {"path": "Way", "groupController": "Way",
                "groupPathOffset": 2}}}]})");
    // Both follow the same four waypoints, Second two ahead of First.
    auto &first = *made.Find("First")->Get<PathFollowController>(),
         &second = *made.Find("Second")->Get<PathFollowController>();
    Frames();
    auto goals = [&] { return first.GetCurentTarget().name() + second.GetCurentTarget().name(); };
    EXPECT_EQ(goals(), "02");
    EXPECT_EQ(first.GetNextPosition({-1, 0, 0}, 9), Vector3(0)); // he is there, and stays
    EXPECT_EQ(goals(), "02");
    // First's arrival above already counted as his share, so this one call moves the whole group
    // on.
    second.SetNextTarget();
    EXPECT_EQ(goals(), "13");

    first.SetNextTarget();
    // First has finished and only Second was missing, so the group moves on at once: to 2, and for
    // Second to 2 + 2 = 4, which wraps to 0.
    made.Find("Second")->SetActive(false);
    EXPECT_EQ(goals(), "20") << "nobody waits for who has gone";
    first.SetNextTarget();
    EXPECT_EQ(goals(), "31");
    made.Find("Second")->SetActive(true);
    first.SetNextTarget();
    EXPECT_EQ(goals(), "31") << "he is back";
    second.SetNextTarget();
    EXPECT_EQ(goals(), "02");
}
