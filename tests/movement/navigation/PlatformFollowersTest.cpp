/*
 * Moves platforms about on a navigation world and checks what goes along with them: objects lying
 * on top, children switched on and off by movement, and the walkable ground itself. The platforms
 * are moved by setting their transforms, and the frames played afterwards let the components
 * notice the change. The exception is a loaded position, after which the ground must be right
 * without a frame.
 */
#include "engine/Authored.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationWorldTest.h"
#include "movement/mover/MoverSavers.h"
#include "movement/navigation/MovingPlatform.h"

class PlatformFollowersTest : public NavigationWorldTest {
protected:
    SceneObject& raft =
        Make(R"({"name": "Raft", "components": {"BoxCollider": {"size": [4, 1, 4]}, "MovingPlatform": {}}})");

    void Drift(Vector3 by)
    {
        raft.transform().SetPosition(raft.transform().position() + by);
        Frames();
    }

    // Made inactive and activated only after it has been placed, so that the follower starts where
    // it is meant to lie.
    SceneObject* Crate(float height)
    {
        SceneObject& crate =
            Make(R"({"name": "Crate", "active": false, "components": {"MovingPlatformFollower": {}}})");
        crate.transform().SetPosition({1, height, 0});
        crate.SetActive(true);
        return &crate;
    }
};

TEST_F(PlatformFollowersTest, WhatLiesOnAPlatformGoesAlongUntilItIsDisabled)
{
    // The raft's top is at 0.5, half its height of 1. One crate is 0.1 above it, the other 0.35.
    SceneObject *lying = Crate(0.6f), *above = Crate(0.85f);
    Drift({0.05f, 0, 1});
    EXPECT_EQ(lying->transform().position(), Vector3(1.05f, 0.6f, 1));
    EXPECT_EQ(above->transform().position(), Vector3(1, 0.85f, 0)) << "it looks less than 0.3 down";

    // The crate lies 1 beside the raft's centre, so if it were turned along, it would visibly
    // swing round.
    raft.transform().SetEuler({0, 90, 0});
    Frames();
    EXPECT_EQ(lying->transform().position(), Vector3(1.05f, 0.6f, 1))
        << "who stands on a turning platform stays";

    lying->SetActive(false);
    Drift({1, 0, 0});
    EXPECT_EQ(lying->transform().position(), Vector3(1.05f, 0.6f, 1));
}

TEST_F(PlatformFollowersTest, ThingsAppearWhileAPlatformMoves)
{
    SceneObject& ferry = Make(R"({"name": "Ferry",
        "components": {"MovingPlatform": {},
                       "MovingPlatformTransformActivator": {
                           "platform": "Ferry", "enableOnMove": ["Ferry/Wake"], "disableOnMove": ["Ferry/Rope"]}},
        "children": [{"name": "Wake", "active": false}, {"name": "Rope"}]})");
    auto isShown = [&](const char* name) { return ferry.Find(name)->activeSelf(); };
    // The first round sets the place where the ferry already is; movement comes with the second
    // and third.
    for (int i = 0; i < 3; ++i) {
        ferry.transform().SetPosition({float(i), 0, 0});
        Frames();
    }
    EXPECT_TRUE(isShown("Wake") && !isShown("Rope"));
    Frames(2);
    EXPECT_TRUE(!isShown("Wake") && isShown("Rope"));

    ferry.transform().SetPosition({9, 0, 0});
    Frames();
    EXPECT_TRUE(ferry.Get<MovingPlatform>()->isMoving());
    // Switched off in mid-movement, so the moving state has to end here and not with a later
    // standstill.
    ferry.SetActive(false);
    EXPECT_FALSE(ferry.Get<MovingPlatform>()->isMoving()) << "it would hold the hero for ever";
}

TEST_F(PlatformFollowersTest, TheGroundGoesWhereItsPlatformIs)
{
    // Level, the bridge reaches from x = 16 to 24 with its top at 0.5, so (23, 0.5, 0) starts out
    // as ground.
    SceneObject& bridge = Make(R"({"name": "Bridge", "position": [20, 0, 0], "components": {
        "BoxCollider": {"size": [8, 1, 2]}, "NavigationSurface": {}, "MovingPlatform": {"surface": "Bridge"},
        "PositionSaver": {"movingPlatform": "Bridge"}}})");
    auto isGround = [](Vector3 place) { return bool(Navigation::Nearest(place, 0.2f)); };
    // Turns by 0.1 degrees a frame. The angle is set afresh from 0 on each call, so the second
    // turn starts level and not from the tipped position.
    auto turnSlowly = [&](Vector3 axis, float degrees) {
        for (float angle = 0; angle < degrees; angle += 0.1f) {
            bridge.transform().SetRotation(Math::AngleAxis(angle, axis));
            Frames();
        }
    };
    turnSlowly(Math::forward, 30); // it tips
    // At 3 from the middle, 30 degrees shift the surface by 3 * sin 30 = 1.5, far more than the
    // 0.2 that isGround allows.
    EXPECT_TRUE(isGround(bridge.transform().ToWorld({3, 0.5f, 0})));
    EXPECT_FALSE(isGround({23, 0.5f, 0}));
    turnSlowly(Math::up, 90); // it swings aside
    EXPECT_TRUE(isGround({20, 0.5f, 3}));
    EXPECT_FALSE(isGround({23, 0.5f, 0}));

    JSONSaveData elsewhere;
    elsewhere.SetVector3("position", {20, 0, 50});
    // Loading changes only the position. The bridge still lies along z, so its ground at 3 from
    // the middle is now at z = 53.
    bridge.Get<PositionSaver>()->Load(elsewhere);
    EXPECT_TRUE(isGround({20, 0.5f, 53})) << "the hero is put on it next";
}
