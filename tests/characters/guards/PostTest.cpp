#include "GuardWorld.h"

#include "characters/guards/GuardAlert.h"

#include <gmock/gmock.h>

// Guards who stand, look around and patrol.

static const char* const sentry = R"(
begins: Stands

Stands:
    keeps his post
    standingSearch: {"angles": [-60, 60], "duration": 0.4, "wait": 0.2}
    standingSearchStartRotationDirection: Clockwise
)";

static const char* const lighthouse =
    "begins: Stands\n\n"
    "Stands:\n"
    "    keeps his post and looks around\n"
    "    searchPattern: {\"type\": \"AngleListGuardSearchPattern\", \"angles\": ["
    "{\"angle\": 90, \"waitTime\": 0.5}, {\"angle\": 350, \"useClosestAngle\": true}, {\"angle\": 0}]}\n";

static const char* const stroller = R"(
begins: Walks

Walks:
    walks his round
    standingSearch: [-30, 30]
    when another guard calls -> Looks

Looks:
    looks all around
    degrees: 120
    duration: 0.2
    then -> Walks
)";

class PostTest : public GuardWorld {
protected:
    PostTest()
        : GuardWorld({{"minds/Sentry.mind", sentry},
                      {"minds/Lighthouse.mind", lighthouse},
                      {"minds/Stroller.mind", stroller}})
    {
    }

    /// Where he looks at most to the left and to the right, from forward.
    std::pair<float, float> LookingAround(const ParkGuardNewAI& guard, float seconds)
    {
        float least = 0, most = 0;
        for (int i = 0; i < int(seconds / 0.02f); ++i) {
            Frames();
            float heading = Math::DeltaAngle(0, Heading(guard));
            least = std::min(least, heading);
            most = std::max(most, heading);
        }
        return {least, most};
    }
};

TEST_F(PostTest, ASentryLooksFromSideToSideAndComesBackWhenPushedAway)
{
    ParkGuardNewAI& guard = AddGuard("Sentry");
    Play(0.44f);
    EXPECT_NEAR(Heading(guard), 60, 1);
    auto [left, right] = LookingAround(guard, 2);
    EXPECT_NEAR(left, -60, 1);
    EXPECT_NEAR(right, 60, 1) << "never the long way round, behind him";

    guard.mover()->SetPosition({3, 0, 0}, Math::identity, true);
    Play(1);
    EXPECT_NEAR(glm::length(guard.mover()->position()), 0, 0.01f);
    EXPECT_LT(LookingAround(guard, 2).first, -50);
}

TEST_F(PostTest, APatternTurnsAsItIsWritten)
{
    ParkGuardNewAI& guard = AddGuard("Lighthouse");
    Play(1.1f);
    EXPECT_NEAR(Heading(guard), 90, 0.1f);
    Play(0.45f);
    EXPECT_NEAR(Heading(guard), 90, 0.1f) << "he rests there";
    auto [left, right] = LookingAround(guard, 1.2f);
    EXPECT_NEAR(left, -10, 0.5f) << "the short way to 350";
    EXPECT_LE(right, 90);
    auto [_, round] = LookingAround(guard, 4);
    EXPECT_GT(round, 170) << "and from there to 0 as written, all the way round";
}

static const char* const way =
    R"({"name": "Way", "components": {"PatrolPattern": {"isLooping": LOOPS, "patrolPoints": [
    "Way/A", {"target": "Way/B", "waitRange": [0.5, 0.5], "facingDirection": 180}, "Way/C"]}}, "children": [
    {"name": "A", "position": [0, 0, 2]}, {"name": "B", "position": [2, 0, 2]}, {"name": "C", "position": [2, 0, 0]}]},)";

TEST_F(PostTest, APatrolGoesRoundOrThereAndBack)
{
    for (bool loops : {true, false}) {
        ParkGuardNewAI& guard = AddGuard(
            "Stroller", {0, 0, 0}, R"({"Walks": {"components": {"PatrolBehaviour": {"patterns": ["Way"]}}}})",
            std::regex_replace(way, std::regex("LOOPS"), loops ? "true" : "false"));
        std::string visited;
        for (int i = 0; i < 500; ++i) {
            Frames();
            for (SceneObject* point : guard.object().parent()->Find("Way")->children())
                if (glm::distance(point->transform().position(), guard.mover()->position()) < 0.15f &&
                    (visited.empty() || visited.back() != point->name()[0]))
                    visited += point->name();
        }
        EXPECT_TRUE(visited.starts_with(loops ? "ABCABC" : "ABCBABC")) << visited;
        DestroyNow(&guard.object());
    }
}

TEST_F(PostTest, ASearchGoesOnceAllAround)
{
    ParkGuardNewAI& guard = AddGuard("Stroller");
    ParkGuardNewAI& other = AddGuard("Stroller", {5, 0, 0});
    guard.mover()->SetRotation(Math::Euler({0, 100, 0}));
    Messenger::Dispatch(NGuardAlert{.guard = &other});
    std::vector<int> headings;
    for (int i = 0; i < 100; ++i) {
        Frames();
        int heading = Math::Round(Heading(guard));
        if (State(guard) == "Looks" && (headings.empty() || headings.back() != heading))
            headings.push_back(heading);
    }
    EXPECT_THAT(headings, testing::ElementsAre(120, 240, 0, 120));
    EXPECT_EQ(State(guard), "Walks");
}
