/*
 * Sends the hero through a cluttered garden, by random input and by paths, and checks in each
 * frame that he keeps to the ground. BuildGarden() has to run before Begin(), so that there is
 * baked ground to start on. The long random walk uses HasWay() to tell a walker who is rightly
 * held by an edge from one who is stuck. A last test swaps the garden for a single post and a
 * wall, where the right outcome is known exactly.
 */
#include "player/HeroWorld.h"

#include "engine/run/Random.h"
#include "engine/run/Time.h"

/// A garden with everything that a walker can get caught in: walls at all angles, pockets, posts, narrow
/// gaps, slopes, and terraces to jump.
class WalkTest : public HeroWorld {
protected:
    static void BuildGarden()
    {
        NavigationSurface& garden = AddFloor({0, 0, 0}, 40, 40);
        SceneObject& root = garden.object();
        // A fixed seed, so that a failure can be met again in the same garden.
        Random::Seed(4);
        for (int i = 0; i < 30; ++i) // walls, many of them crossing
            AddBlock(root, {Random::Range(-18.0f, 18.0f), 1, Random::Range(-18.0f, 18.0f)},
                     {Random::Range(1.0f, 5.0f), 2, 0.4f}, {0, Random::Range(0.0f, 180.0f), 0});
        for (int i = 0; i < 25; ++i)
            AddBlock(root, {Random::Range(-18.0f, 18.0f), 1, Random::Range(-18.0f, 18.0f)}, {0.5f, 2, 0.5f},
                     {0, Random::Range(0.0f, 90.0f), 0});
        AddBlock(root, {25, 1, 0}, {12, 1, 10}, {0, 0, 15}); // up a hill
        AddBlock(root, {35, 2.05f, 0}, {10, 1, 10});
        // The tops lie at 0.7 and 1.4, with a gap of 1 between the floor's edge at x = -20 and the
        // first terrace.
        AddBlock(root, {-24, 0.2f, 0}, {6, 1, 10}); // terraces
        AddBlock(root, {-28, 0.9f, 0}, {4, 1, 10});
        garden.Bake();
    }
};

/// Whether a walker at `place` that pushes in a direction has somewhere to go: ahead, or along the edge.
static bool HasWay(Vector3 place, Vector3 push)
{
    // `push` must have length 1: the ray looks 0.3 ahead.
    NavigationHit edge = Navigation::Raycast(place, place + push * 0.3f);
    if (!edge)
        return true;
    // Starts 0.02 off the edge, or the second ray could hit the very edge it should run along.
    Vector3 along = Math::ProjectOnPlane(push, edge.normal), inside = place + edge.normal * 0.02f;
    // The length of `along` is the sine of the angle to the normal, so a push within about 17
    // degrees of head-on counts as held.
    return glm::length(along) > 0.3f && !Navigation::Raycast(inside, inside + Math::Normalize(along) * 0.3f);
}

TEST_F(WalkTest, TenMinutesAtRandomNeverLeaveTheGroundNorGetStuck)
{
    BuildGarden();
    Begin({0, 0, 0});
    Random::Seed(11);
    Vector3 push{0};
    double turnAt = 0;
    float way = 0, highest = 0, stuckFor = 0;
    int jumps = 0;
    mover->onIsJumpingChanged().Add(nullptr, [&](bool starts) { jumps += starts; });
    // Ten minutes at 50 frames a second.
    for (int frame = 0; frame < 10 * 60 * 50; ++frame) {
        if (Time::now() >= turnAt) {
            push = Math::AngleAxis(Random::Range(0.0f, 360.0f), Math::up) * Math::forward;
            Push({push.x, push.z});
            (Random::Range(0, 20) == 0 ? InputFeed::Press : InputFeed::Release)("<Gamepad>/buttonSouth");
            turnAt = Time::now() + Random::Range(0.1f, 3.0f);
            // One frame for the new direction to take effect before steps are measured.
            Frames();
        }
        Vector3 before = mover->position();
        Frames();
        Vector3 step = mover->position() - before;
        way += glm::length(step);
        highest = std::max(highest, before.y);
        if (!mover->isJumping()) {
            ASSERT_LT(OffGround(), 0.01f) << "after " << frame;
        }
        // A walking frame covers 4 / 50 = 0.08, so under 0.01 is standing. Any frame that moves,
        // jumps or has no way sets the time back to 0.
        bool isStuck = !mover->isJumping() && glm::length(step) < 0.01f && HasWay(before, push);
        stuckFor = isStuck ? stuckFor + Time::delta() : 0;
        ASSERT_LT(stuckFor, 0.8f) << before.x << " " << before.y << " " << before.z << " to " << push.x << " "
                                  << push.z;
    }
    // Walking without a stop would make 600 * 4 = 2400. These totals keep the test from passing
    // with a hero who hardly moves.
    EXPECT_GT(way, 1500);
    EXPECT_GT(jumps, 10);
    EXPECT_GT(highest, 1);
}

TEST_F(WalkTest, EveryPlaceWithAWayIsReached)
{
    BuildGarden();
    Begin({0, 0, 0});
    int reached = 0;
    for (int i = 0; i < 60; ++i) {
        Vector3 goal =
            Navigation::Nearest({Random::Range(-18.0f, 18.0f), 0, Random::Range(-18.0f, 18.0f)}, 5).position;
        float length = 0;
        // Walls may close a place off; the count at the end makes sure that not too many are
        // skipped.
        if (!mover->HasPathTo(goal, length))
            continue;
        mover->SetTarget(goal);
        // Time for the way at speed 4 with 30 percent and a second to spare: a length of 20 gets
        // 325 + 50 = 375 frames.
        for (int frame = 0; frame < int(length / 4 * 50 * 1.3f) + 50 && !mover->isAtTarget(); ++frame) {
            Frames();
            ASSERT_LT(OffGround(), 0.01f);
        }
        EXPECT_LT(glm::distance(mover->position(), goal), 0.15f) << i << " " << length;
        ++reached;
    }
    EXPECT_GT(reached, 30);
}

TEST_F(WalkTest, StraightAgainstAPostItGoesAroundAndAWallHoldsIt)
{
    NavigationSurface& floor = AddFloor({0, 0, 0}, 20, 20);
    AddBlock(floor.object(), {0, 1, 3}, {0.5f, 2, 0.5f}, {0, 0, 0});
    AddBlock(floor.object(), {0, 1, 7}, {8, 2, 0.5f}, {0, 0, 0});
    floor.Bake();
    Begin({0, 0, 0});
    Push({0, 1});
    Frames(200);
    // Past the post, whose far side is at 3.25, and held by the wall, which begins at 6.75. An x
    // under 1 shows that he didn't slide along the wall to its end at 4.
    EXPECT_GT(mover->position().z, 6);
    EXPECT_LT(mover->position().z, 7);
    EXPECT_LT(std::abs(mover->position().x), 1);
}
