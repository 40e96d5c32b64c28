/*
 * Checks that jump links appear between nearby link points, follow the ground and vanish when the
 * gap no longer suits. The fixture puts a point on a meadow and one on an island and lets a
 * manager join them; moving the island or changing its ground is then what the tests vary. Results
 * are read from Navigation, by a path from the hero on the meadow or by the link at a place. Links
 * are renewed as frames run, so the tests let a few pass after a change.
 */
#include "core/messages/LevelMessages.h"
#include "engine/Authored.h"
#include "engine/object/Describe.h"
#include "movement/navigation/DynamicNavMeshLinkPoint.h"
#include "player/HeroWorld.h"

/// A meadow, and an island that drifts beside it. Each has a link point near its edge.
class JumpLinksTest : public HeroWorld {
protected:
    JumpLinksTest()
    {
        AddFloor({0, 0, 0}, 20, 20).Bake(); // ends at z = 10
        island = &AddFloor({0, 0, 14}, 6, 6);
        island->Bake();
        shore = &Make(
            R"({"name": "Shore", "position": [0, 0, 9.5], "components": {"DynamicNavMeshLinkPoint": {}}})");
        // Placed 0.8 above the island; the ray of length 2 finds the ground below. As a child of
        // the island it stays 0.5 inside the edge wherever that drifts.
        beach = &Make(R"({"name": "Beach", "position": [0, 0.8, 11.5], "components": {
            "RaycastedDynamicNavMeshLinkPoint": {"maxRayDistance": 2}}})");
        beach->SetParent(&island->object());
        Make(R"({"components": {"DynamicNavMeshLinkManager": {"area": "Jump"}}})");
        Begin({0, 0, 0});
    }

    void MoveIsland(Vector3 position)
    {
        island->transform().SetPosition(position);
        // The baked surface doesn't move with its object until it is told to.
        island->FollowTransform();
        Frames(3);
    }

    bool IsJoined() const
    {
        float length;
        // Holds as an answer only while the hero is on the meadow, since the path begins where he
        // stands.
        return mover->HasPathTo(island->transform().position(), length);
    }

    NavigationSurface* island = nullptr;
    SceneObject* shore = nullptr;
    SceneObject* beach = nullptr;
};

TEST_F(JumpLinksTest, ComeAndGoWithTheirPoints)
{
    // The gap is 1 at z = 14 and 5 at z = 18, and the highest step that still joins lies between
    // 0.9 and 1.1. Coming back to the first place in between shows that links return after each
    // loss.
    struct {
        Vector3 place;
        bool isJoined;
    } cases[] = {{{0, 0, 14}, true},    {{0, 0, 18}, false},   {{0, 0, 14}, true}, {{0, 1.1f, 14}, false},
                 {{0, 0.9f, 14}, true}, {{0, 0, 5000}, false}, {{0, 0, 14}, true}};
    for (const auto& each : cases) {
        MoveIsland(each.place);
        EXPECT_EQ(IsJoined(), each.isJoined) << each.place.y << " " << each.place.z;
    }
    shore->SetActive(false);
    // Losing a point acts without a frame in between, so nobody is sent over a link whose end is
    // gone; making a link anew may take frames.
    EXPECT_FALSE(IsJoined()) << "at once";
    shore->SetActive(true);
    Frames(2);
    EXPECT_TRUE(IsJoined());
}

TEST_F(JumpLinksTest, SpanOnlyTheGap)
{
    const NavigationLink* link = Navigation::LinkAt({0, 0, 10.5f});
    ASSERT_TRUE(link);
    // The points are at 9.5 and 11.5, but the link ends about 0.3 inside each edge, at 10 and 11,
    // so that what can be walked is walked.
    EXPECT_NEAR(std::min(link->start.z, link->end.z), 9.7f, 0.16f);
    EXPECT_NEAR(std::max(link->start.z, link->end.z), 11.3f, 0.16f);

    Make(R"({"position": [2, 0, 9.5], "components": {"DynamicNavMeshLinkPoint": {}}})");
    Frames(2);
    // Halfway between the two points on the meadow.
    EXPECT_FALSE(Navigation::LinkAt({1, 0, 9.5f})) << "one can walk there";
}

TEST_F(JumpLinksTest, AreMadeAnewWhenTheGroundHasChanged)
{
    // Local z = -3.4 is 10.6 in the world, so the block reaches from 9.6 to 11.6 and z = 11, where
    // the link crossed before, is now ground.
    AddBlock(island->object(), {0, -0.5f, -3.4f}, {2, 1, 2}); // nearly reaches the shore
    island->Bake();
    // Baking comes first: the message makes the links anew from the ground as it is then.
    Messenger::Dispatch(NNavMeshUpdated{});
    Frames(2);
    EXPECT_FALSE(Navigation::LinkAt({0, 0, 11}));
    EXPECT_TRUE(Navigation::LinkAt({0, 0, 9.9f}));
}

TEST_F(JumpLinksTest, HandPlacedOnesFollowWithTheGround)
{
    SceneObject& ladder =
        Make(R"({"position": [5, 0, 0], "components": {"OffMeshLink": {}, "NavMeshLinkUpdater": {}}})");
    // The link is moved to the new place when the message arrives, and nothing may be left at the
    // old one.
    ladder.transform().SetPosition({-5, 0, 0});
    Messenger::Dispatch(NNavMeshUpdated{});
    Frames(2);
    EXPECT_TRUE(Navigation::LinkAt({-5, 0, 0.5f}));
    EXPECT_FALSE(Navigation::LinkAt({5, 0, 0.5f}));
}

TEST_F(JumpLinksTest, TheHeroIsSentAcrossAndJumps)
{
    int jumps = 0;
    mover->onIsJumpingChanged().Add(nullptr, [&](bool starts) { jumps += starts; });
    mover->SetTarget({0, 0, 14});
    Play(6);
    EXPECT_NEAR(mover->position().z, 14, 0.2f);
    // `starts` is true only at takeoff, so this counts one jump and not its landing.
    EXPECT_EQ(jumps, 1);
}

TEST_F(JumpLinksTest, LeadDownFromAPostOnAllSides)
{
    Make(R"({"name": "Top", "position": [0, 1.5, 0], "components": {"BoxCollider": {"size": [3, 1, 3]},
        "NavigationSurface": {}, "NavMeshBuildOnStart": {"surface": "Top"}}})");
    SceneObject& post = Make(R"({"name": "Post", "position": [0, 2, 0],
        "components": {"NavMeshLinksSetup": {"fans": ["Post/0", "Post/1", "Post/2"],
            "innerRadius": 0.5, "outerRadius": 4, "bottomY": -2, "topY": 0}},
        "children": [
            {"name": "0", "components": {"NavMeshLinksFan": {"links": ["Post/0"]}, "OffMeshLink": {}}},
            {"name": "1", "components": {"NavMeshLinksFan": {"links": ["Post/1"]}, "OffMeshLink": {}}},
            {"name": "2", "components": {"NavMeshLinksFan": {"links": ["Post/2"]}, "OffMeshLink": {}}}]})");
    // The top bakes its ground when it starts, and the links need that ground.
    Frames(2);
    // The length of the path from the middle of the top, at height 2, to a point on the meadow 6
    // away in the given direction.
    auto wayDown = [](float angle) {
        NavigationPath path;
        Navigation::FindPath({0, 2, 0}, Math::AngleAxis(angle, Math::up) * Math::forward * 6.0f, {}, path);
        EXPECT_EQ(path.status, PathStatus::Complete);
        return path.length();
    };
    for (float angle : {0, 120, 240})
        EXPECT_NEAR(wayDown(angle), 2 + std::hypot(3.5f, 2.0f) + 0.5f, 0.1f) << angle;

    Component* fan = post.Find("0")->components().front();
    // Called by name, as the component's type describes it, so the first component of "0" has to
    // be the fan.
    fan->type().FindCall("SetDistance")->call(static_cast<Object*>(fan), 1.5f);
    Frames(2);
    // The link now ends at radius 0.5 + 1.5 = 2, which leaves 4 to walk: 4 + 2.5 + 0.5 = 7.
    EXPECT_NEAR(wayDown(0), 4 + std::hypot(1.5f, 2.0f) + 0.5f, 0.1f);
}
