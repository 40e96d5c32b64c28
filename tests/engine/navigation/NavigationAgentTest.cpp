/*
 * Checks how an agent plans and plays a walk over baked ground. Each test puts agents on a floor
 * of 30 by 30, gives them destinations and lets time pass, then reads the path and nextPosition.
 * The path is there as soon as SetDestination or Warp returns; changes of the ground are taken up
 * while time runs.
 */
#include "engine/navigation/NavigationAgent.h"

#include "NavigationWorldTest.h"

class NavigationAgentTest : public NavigationWorldTest {
protected:
    NavigationAgentTest() { AddFloor({0, 0, 0}, 30, 30).Bake(); }

    // The position is set before the agent is added, because the agent takes its place on the
    // ground from it.
    static NavigationAgent& AddAgent(Vector3 position)
    {
        SceneObject& object = SceneObject::Create("Agent");
        object.transform().SetPosition(position);
        return object.Add<NavigationAgent>();
    }
};

TEST_F(NavigationAgentTest, ItPlaysToWalkButNeverMovesItsObject)
{
    NavigationAgent& agent = AddAgent({-5, 0, 0});
    agent.SetDestination({5, 0, 2});
    EXPECT_EQ(agent.path().status, PathStatus::Complete);
    EXPECT_EQ(agent.pathEnd(), Vector3(5, 0, 2));
    Play(1);
    EXPECT_GT(agent.nextPosition().x, -4);
    EXPECT_LT(agent.nextPosition().x, 0);
    // A stopped agent keeps its path, so it goes on to the end once the flag is cleared.
    agent.isStopped = true;
    Vector3 there = agent.nextPosition();
    Play(1);
    EXPECT_EQ(agent.nextPosition(), there);
    agent.isStopped = false;
    Play(6);
    EXPECT_EQ(agent.nextPosition(), Vector3(5, 0, 2));
    // Only nextPosition has walked; moving the object is left to whoever uses the agent.
    EXPECT_EQ(agent.transform().position(), Vector3(-5, 0, 0));
}

TEST_F(NavigationAgentTest, AClearedPathStaysClearedUntilADestinationIsSet)
{
    NavigationAgent& agent = AddAgent({0, 0, 0});
    // Without speed the agent stays put, and only the state of its path can change.
    agent.speed = 0;
    agent.SetDestination({5, 0, 2});
    agent.ClearPath();
    Navigation::AddLink({{0, 0, 0}, {1, 0, 0}}); // the ground changes
    Play(1);
    EXPECT_EQ(agent.path().status, PathStatus::Invalid);
    // The destination is still remembered, but it no longer leads to a new path by itself.
    EXPECT_EQ(agent.destination(), Vector3(5, 0, 2));
    agent.SetDestination({5, 0, 2});
    EXPECT_EQ(agent.path().status, PathStatus::Complete);
}

TEST_F(NavigationAgentTest, PutElsewhereItGoesToTheSameDestinationFromThere)
{
    NavigationAgent& agent = AddAgent({0, 0, 0});
    agent.SetDestination({5, 0, 2});
    agent.Warp({-9, 0, 0});
    EXPECT_EQ(agent.path().corners.front(), Vector3(-9, 0, 0));
    EXPECT_EQ(agent.pathEnd(), Vector3(5, 0, 2));
    // With the path cleared, a warp doesn't bring it back.
    agent.ClearPath();
    agent.Warp({9, 0, 0});
    EXPECT_EQ(agent.path().status, PathStatus::Invalid);
}

TEST_F(NavigationAgentTest, ItFindsAWayWhenTheGroundChanges)
{
    NavigationAgent& agent = AddAgent({0, 0, 0});
    agent.speed = 0;
    // The floor ends at 15, so nothing leads to 40 yet. The second floor from 35 to 45 and the
    // link complete the way, and the agent notices without being asked again.
    agent.SetDestination({40, 0, 0});
    EXPECT_EQ(agent.path().status, PathStatus::Invalid);
    AddFloor({40, 0, 0}, 10, 10).Bake();
    Navigation::AddLink({{14, 0, 0}, {36, 0, 0}});
    Play(0.5f);
    EXPECT_EQ(agent.path().status, PathStatus::Complete);
}

TEST_F(NavigationAgentTest, DisabledItDoesNothing)
{
    NavigationAgent& agent = AddAgent({0, 0.4f, 0});
    // Starting 0.4 above the floor, it is set down onto it.
    EXPECT_EQ(agent.nextPosition(), Vector3(0, 0, 0));
    EXPECT_TRUE(agent.isOnMesh());
    agent.SetEnabled(false);
    agent.SetDestination({3, 0, 0});
    agent.Warp({4, 0, 0});
    EXPECT_FALSE(agent.isOnMesh());
    EXPECT_EQ(agent.path().status, PathStatus::Invalid);
    // Neither the destination nor the warp had an effect while disabled.
    EXPECT_EQ(agent.nextPosition(), Vector3(0, 0, 0));

    // Five units up is too far from the ground to be set down; a warp to a point on the floor
    // helps.
    agent.transform().SetPosition({0, 5, 0});
    agent.SetEnabled(true);
    EXPECT_FALSE(agent.isOnMesh());
    agent.Warp({4, 0, 0});
    EXPECT_TRUE(agent.isOnMesh());
}

TEST_F(NavigationAgentTest, ItCrossesLinksAndCanBeSpared)
{
    // This floor begins at 17 and the first ends at 15; only the link from 14 to 18 bridges the
    // gap.
    AddFloor({22, 0, 0}, 10, 10).Bake();
    Navigation::AddLink({{14, 0, 0}, {18, 0, 0}});
    NavigationAgent& agent = AddAgent({13, 0, 0});
    // Faces the way it will walk, along x.
    agent.transform().SetEuler({0, 90, 0});
    agent.SetDestination({20, 0, 0});
    // Stops in the frame in which the link is entered, with 200 frames as a limit.
    for (int i = 0; i < 200 && !agent.isOnLink(); ++i)
        Frames();
    ASSERT_TRUE(agent.isOnLink());
    EXPECT_FALSE(agent.surface());
    // Puts the agent down at the link's far end, from where it walks on by itself.
    agent.CompleteLink();
    EXPECT_NEAR(agent.nextPosition().x, 18, 1e-3f);
    EXPECT_TRUE(agent.surface());
    Play(3);
    EXPECT_EQ(agent.nextPosition(), Vector3(20, 0, 0));
}

TEST_F(NavigationAgentTest, AgentsThatMeetGiveWay)
{
    // They walk towards each other on almost the same line, 0.05 apart.
    NavigationAgent& one = AddAgent({-4, 0, 0});
    NavigationAgent& other = AddAgent({4, 0, 0.05f});
    // Lets them turn practically at once, so slow turning doesn't affect the result.
    one.angularSpeed = other.angularSpeed = 10000;
    one.SetDestination({4, 0, 0});
    other.SetDestination({-4, 0, 0.05f});
    float nearest = 100;
    for (int i = 0; i < 300; ++i) {
        Frames();
        // Looks at every frame, since the closest moment lies somewhere on the way.
        nearest = std::min(nearest, glm::distance(one.nextPosition(), other.nextPosition()));
    }
    EXPECT_GT(nearest, 0.5f);
    EXPECT_EQ(one.nextPosition(), Vector3(4, 0, 0));
    EXPECT_EQ(other.nextPosition(), Vector3(-4, 0, 0.05f));
}
