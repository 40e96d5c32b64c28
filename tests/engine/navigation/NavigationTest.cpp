/*
 * Checks the questions one can ask of walkable ground: the nearest point, the point below, rays
 * and paths. Most tests build floors and blocks, bake them, and compare the answers with values
 * worked out from the sizes. Blocks belong to the floor's object and must be in place before
 * Bake(). A surface moved later keeps its ground where it was until FollowTransform() is called.
 * Walkable ground ends a walker's radius of 0.3 before an edge or a wall, and the tolerances of
 * about 0.16 allow for the coarseness of the baked edge.
 */
#include "engine/navigation/Navigation.h"

#include "NavigationWorldTest.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/OffMeshLink.h"
#include "engine/run/Random.h"

#include "engine/object/Describe.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"

#include <gmock/gmock.h>

// Compares by distance, so a single tolerance covers all three coordinates.
MATCHER_P2(IsNear, point, tolerance, "")
{
    return glm::distance(arg, Vector3(point)) <= tolerance;
}

class NavigationTest : public NavigationWorldTest {
protected:
    // Adds up the legs between corners; a path with one corner or none has length 0.
    static float Length(const NavigationPath& path)
    {
        float length = 0;
        for (size_t i = 1; i < path.corners.size(); ++i)
            length += glm::distance(path.corners[i - 1], path.corners[i]);
        return length;
    }

    // Leaves the result of FindPath aside, since the tests read the status from the path. The
    // default mask allows all areas.
    static NavigationPath PathOf(Vector3 from, Vector3 to, AreaMask areas = {})
    {
        NavigationPath path;
        Navigation::FindPath(from, to, areas, path);
        return path;
    }
};

TEST_F(NavigationTest, TheNearestPointLiesExactlyOnTheGround)
{
    NavigationSurface& floor = AddFloor({100, 2, 0}, 20, 20);
    SceneObject& ramp = AddBlock(floor.object(), {0, 0, 0}, {6, 0.2f, 12});
    ramp.transform().SetEuler({-20, 0, 0}); // climbs forwards
    floor.Bake();

    NavigationPoint flat = Navigation::Nearest({106, 2.4f, 3}, 0.5f);
    EXPECT_THAT(flat.position, IsNear(Vector3(106, 2, 3), 1e-4f));
    EXPECT_NEAR(flat.distance, 0.4f, 1e-4f);
    EXPECT_EQ(flat.surface, &floor);
    // The floor is 0.4 below the point, just out of reach of 0.39.
    EXPECT_FALSE(Navigation::Nearest({106, 2.4f, 3}, 0.39f));

    Vector3 slope = Navigation::Nearest({100, 3.5f, 3}, 1).position;
    // At z = 3 the middle of the ramp is 3 · tan 20° = 1.092 above 2. Half its thickness, 0.1
    // measured upright, adds 0.1 / cos 20° = 0.106, so the surface is at 3.198.
    EXPECT_NEAR(slope.y, 2 + 3 * std::tan(glm::radians(20.0f)) + 0.1f / std::cos(glm::radians(20.0f)), 0.02f);

    // What came from the ground comes back unchanged, also at its edge.
    Vector3 edge = Navigation::Nearest({111, 2, 1.2345f}, 2).position;
    // The floor ends at 110, less the radius of 0.3.
    EXPECT_NEAR(edge.x, 109.7f, 0.16f);
    EXPECT_EQ(Navigation::Nearest(edge, 0.001f).position, edge);
}

TEST_F(NavigationTest, WhoComesDownAStepFindsTheGroundBelow)
{
    NavigationSurface& floor = AddFloor({0, 0, 0}, 20, 20);
    AddBlock(floor.object(), {0, 0, 0}, {4, 0.5f, 4});
    floor.Bake();

    // The block ends at x = 2 with its top at 0.5. The points pass over that edge at half its
    // height, where ground must be found straight below and not off to the side.
    for (float x = 1.9f; x < 2.4f; x += 0.05f) {
        Vector3 point(x, 0.25f, 0.1f);
        NavigationPoint below = Navigation::Below(point);
        ASSERT_TRUE(below) << x;
        EXPECT_THAT(below.position, IsNear(Vector3(x, below.position.y, 0.1f), 0.01f));
    }
    // Too far above the level floor, and beyond its end at 10.
    EXPECT_FALSE(Navigation::Below({5, 0.4f, 0}));
    EXPECT_FALSE(Navigation::Below({11, 0, 0}));
}

TEST_F(NavigationTest, ARayStopsAtTheEdgeAndTellsItsNormal)
{
    AddFloor({0, 0, 0}, 20, 20).Bake();
    // The edges are asked for and not calculated, because the cases below start and end exactly on
    // them.
    float edge = Navigation::Nearest({12, 0, 0}, 5).position.x;
    float opposite = Navigation::Nearest({-12, 0, 0}, 5).position.x;

    struct Case {
        Vector3 from, to;
        bool isBlocked;
        Vector3 position, normal;
    };
    // In the second case the ray covers 4 in x and 4 in z and meets the edge halfway, at z = 2.
    // Normals point back onto the ground, hence -1 in x. Touching the edge or running along it
    // doesn't block; only leaving does.
    for (const Case& each : {
             Case{{0, 0, 0}, {5, 0, 3}, false, {5, 0, 3}, {}},
             Case{{edge - 2, 0, 0}, {edge + 2, 0, 4}, true, {edge, 0, 2}, {-1, 0, 0}},
             Case{{edge, 0, 0}, {edge + 1, 0, 0}, true, {edge, 0, 0}, {-1, 0, 0}},    // starts on it
             Case{{edge, 0, -3}, {edge, 0, 3}, false, {edge, 0, 3}, {}},              // runs along it
             Case{{0, 0, 0}, {edge, 0, 0}, false, {edge, 0, 0}, {}},                  // ends on it
             Case{{edge, 0, 0}, {opposite, 0, 0.5f}, false, {opposite, 0, 0.5f}, {}}, // from edge to edge
             Case{{edge + 0.05f, 0, 0}, {edge + 1, 0, 0}, true, {edge, 0, 0}, {-1, 0, 0}}, // starts beyond it
         }) {
        SCOPED_TRACE(testing::PrintToString(each.from.x) + " to " + testing::PrintToString(each.to.x));
        NavigationHit hit = Navigation::Raycast(each.from, each.to);
        EXPECT_EQ(hit.isBlocked, each.isBlocked);
        EXPECT_THAT(hit.position, IsNear(each.position, 1e-3f));
        EXPECT_THAT(hit.normal, IsNear(each.normal, 1e-3f));
    }
    // A ray that starts far from any ground counts as a hit.
    EXPECT_TRUE(Navigation::Raycast({50, 0, 0}, {0, 0, 0}));
}

TEST_F(NavigationTest, PathsGoRoundWallsAndEndExactlyThere)
{
    NavigationSurface& floor = AddFloor({0, 0, 0}, 40, 40);
    // The wall runs from z = -16 to 20 on a floor from -20 to 20, which leaves a gap of 4.
    AddBlock(floor.object(), {0, 1, 2}, {1, 2, 36}); // open at the near end
    floor.Bake();

    Vector3 from(-5, 0, 10), to(5.123f, 0, 10.456f);
    NavigationPath path = PathOf(from, to);
    EXPECT_EQ(path.status, PathStatus::Complete);
    EXPECT_EQ(path.corners.front(), from);
    EXPECT_EQ(path.corners.back(), to);
    // The start, two corners round the end of the wall, and the destination.
    EXPECT_EQ(path.corners.size(), 4u);
    // The corners lie about 0.3 off the wall, at x = ±0.8 and z = -16.3. The legs are then 26.6 +
    // 1.6 + 27.1 = 55.3.
    EXPECT_NEAR(Length(path), 55.3f, 0.5f); // with a walker's radius round the wall's end
    // No leg may cross a wall, so a ray along each must pass.
    for (size_t i = 1; i < path.corners.size(); ++i)
        EXPECT_FALSE(Navigation::Raycast(path.corners[i - 1], path.corners[i]));

    // Nine units above the floor there is no ground to go to: the path is invalid and has no
    // corners, unlike a partial one.
    EXPECT_EQ(PathOf(from, {5, 9, 10}).status, PathStatus::Invalid);
    EXPECT_TRUE(PathOf(from, {5, 9, 10}).corners.empty());

    Vector3 buffer[2];
    // Takes as many corners as the buffer holds, here two of four, and answers how many it wrote.
    EXPECT_EQ(path.GetCorners(buffer), 2);
    EXPECT_EQ(buffer[1], path.corners[1]);
}

TEST_F(NavigationTest, InAVillageEveryStretchOfAPathCanBeWalked)
{
    // It lies on a slope, and its surface is turned against the world.
    NavigationSurface& floor = SceneObject::Create("Village").Add<NavigationSurface>();
    floor.transform().SetPose({100, 0, 0}, Math::Euler({0, 30, 0}));
    SceneObject& slope = AddBlock(floor.object(), {0, 0, 0}, {60, 1, 60});
    for (int i = 0; i < 60; ++i) {
        SceneObject& house = AddBlock(slope, {Random::Range(-28.0f, 28.0f), 1, Random::Range(-28.0f, 28.0f)},
                                      {Random::Range(0.5f, 5.0f), 2, Random::Range(0.5f, 5.0f)});
        house.transform().SetLocalEuler({0, Random::Range(0.0f, 90.0f), 0});
    }
    // Tilted only after the houses have been put on it, so that they lean with it and their local
    // heights stay simple.
    slope.transform().SetLocalEuler({15, 0, 0});
    floor.Bake();

    int complete = 0;
    // Moves a random point onto the ground, so that both ends of each path can be walked on.
    auto somewhere = [] {
        return Navigation::Nearest({Random::Range(80.0f, 120.0f), 0, Random::Range(-20.0f, 20.0f)}, 10)
            .position;
    };
    for (int i = 0; i < 2000; ++i) {
        Vector3 from = somewhere(), to = somewhere();
        NavigationPath path = PathOf(from, to);
        complete += path.status == PathStatus::Complete;
        for (size_t corner = 1; corner < path.corners.size(); ++corner)
            EXPECT_FALSE(Navigation::Raycast(path.corners[corner - 1], path.corners[corner]))
                << i << " " << corner;

        NavigationHit hit = Navigation::Raycast(from, to);
        // If the way is longer than the straight line, or there is none, something must stand in
        // the straight line. Path and ray are checked against each other here.
        if (path.status != PathStatus::Complete || Length(path) > glm::distance(from, to) + 1e-3f) {
            EXPECT_TRUE(hit);
        }
        // Where a ray stops there must still be ground to stand on.
        EXPECT_TRUE(Navigation::Nearest(hit.position, 0.001f));
        if (hit) { // nobody gets into the wall
            // Going on from the hit against the normal must be blocked at once.
            EXPECT_TRUE(Navigation::Raycast(hit.position, hit.position - hit.normal * 0.1f));
        }
    }
    // Without this the loop would also pass if hardly any path were ever found.
    EXPECT_GT(complete, 250);
}

TEST_F(NavigationTest, OneWalksFromSurfaceToSurfaceWhereTheyOverlap)
{
    // Along x the bank ends at 5, the plank reaches from 4 to 8 and the raft begins at 7. Each
    // overlaps the next by 1 and lies 0.1 higher, which can be stepped over.
    NavigationSurface& bank = AddFloor({0, 0, 0}, 10, 10);
    NavigationSurface& plank = AddFloor({6, 0.1f, 1}, 4, 2);
    NavigationSurface& raft = AddFloor({11, 0.2f, 0}, 8, 8);
    for (NavigationSurface* each : {&bank, &plank, &raft})
        each->Bake();
    Vector3 from(-3, 0, -2), to(14, 0.2f, 1);

    NavigationPath path = PathOf(from, to);
    EXPECT_EQ(path.status, PathStatus::Complete);
    // The plank lies a little to the side of the straight line, so a small detour is allowed.
    EXPECT_LT(Length(path), glm::distance(from, to) + 0.6f);
    EXPECT_EQ(PathOf(to, from).status, PathStatus::Complete);
    // At z = 1 the ray runs along the middle of the plank and crosses all three surfaces.
    EXPECT_FALSE(Navigation::Raycast({-3, 0, 1}, to));
    NavigationHit hit = Navigation::Raycast({-3, 0, 1}, {30, 0.2f, 1});
    // The raft ends at 15, less the radius: 14.7. From -3 that makes 17.7.
    EXPECT_THAT(hit.position, IsNear(Vector3(14.7f, 0.2f, 1), 0.16f));
    EXPECT_NEAR(hit.distance, 17.7f, 0.2f);
    EXPECT_TRUE(Navigation::Raycast({-3, 0, -2}, {14, 0.2f, -2})) << "beside the plank";

    plank.transform().SetPosition({6, 0.8f, 1}); // too high to step on
    // The raised plank counts only after this call; then the path ends early and the ray is
    // blocked.
    plank.FollowTransform();
    EXPECT_EQ(PathOf(from, to).status, PathStatus::Partial);
    EXPECT_TRUE(Navigation::Raycast({-3, 0, 1}, to));
}

TEST_F(NavigationTest, OneWalksUpATiltedPlank)
{
    AddFloor({0, 0, 0}, 10, 10).Bake();
    AddFloor({13, 1.8f, 0}, 8, 8).Bake();
    // Level, it lies 1.04 above the lower floor and 0.76 below the upper one, so it joins neither.
    NavigationSurface& plank = AddFloor({7, 1.04f, 0}, 7, 2);
    plank.Bake();
    Vector3 from(-3, 0, 0), to(14, 1.8f, 0);
    EXPECT_TRUE(Navigation::Raycast(from, to));
    // Half its length is 3.5, so the ends go down and up by 3.5 · sin 20° = 1.2, which brings them
    // close to the floors at 0 and 1.8.
    plank.transform().SetRotation(Math::Euler({0, 0, 20}));
    plank.FollowTransform();
    EXPECT_FALSE(Navigation::Raycast(from, to));
    EXPECT_FALSE(Navigation::Raycast(to, from));
    EXPECT_EQ(PathOf(from, to).status, PathStatus::Complete);
}

TEST_F(NavigationTest, SurfacesApartAreJoinedByLinksOnly)
{
    // The bank ends at 5 and the raft begins at 7, with nothing between them.
    NavigationSurface& bank = AddFloor({0, 0, 0}, 10, 10);
    NavigationSurface& raft = AddFloor({12, 0, 0}, 10, 10);
    bank.Bake();
    raft.Bake();
    Vector3 from(-3, 0, 0), to(14, 0, 1);

    NavigationPath path = PathOf(from, to);
    EXPECT_EQ(path.status, PathStatus::Partial);
    // A partial path ends as near as it can get: at the bank's edge, 5 - 0.3.
    EXPECT_NEAR(path.corners.back().x, 4.7f, 0.16f);

    // Both ends lie on walkable ground, which reaches to 4.7 on one side and begins at 7.3 on the
    // other. The area lets a mask leave the link out.
    int link = Navigation::AddLink({{4.5f, 0, 0}, {7.5f, 0, 0}, 0, 3, false, NavigationAreas::Named("Jump")});
    path = PathOf(from, to);
    EXPECT_EQ(path.status, PathStatus::Complete);
    // The start, the two ends of the link, and the destination.
    ASSERT_EQ(path.corners.size(), 4u);
    EXPECT_THAT(path.corners[1], IsNear(Vector3(4.5f, 0, 0), 1e-3f));
    EXPECT_THAT(path.corners[2], IsNear(Vector3(7.5f, 0, 0), 1e-3f));
    EXPECT_EQ(path.corners.back(), to);
    EXPECT_TRUE(Navigation::LinkAt({6, 0, 0}));
    EXPECT_EQ(PathOf(to, from).status, PathStatus::Partial); // one way only
    EXPECT_EQ(PathOf(from, to, AreaMask().Without(AreaMask::Of("Jump"))).status, PathStatus::Partial);

    // The raft drifts off: its end of the link hangs in the air.
    raft.transform().SetPose({20, 1, 0}, Math::Euler({0, 90, 0}));
    // The object has moved, but its ground is still found at the old place until it is told to
    // follow.
    EXPECT_EQ(Navigation::Nearest({12, 0, 0}, 0.1f).surface, &raft);
    raft.FollowTransform();
    EXPECT_FALSE(Navigation::Nearest({12, 0, 0}, 0.1f));
    EXPECT_EQ(Navigation::Nearest({20, 1, 3}, 0.1f).surface, &raft);
    EXPECT_EQ(PathOf(from, {20, 1, 0}).status, PathStatus::Partial);

    Navigation::RemoveLink(link);
    // Removing a link a second time must do no harm.
    Navigation::RemoveLink(link);
    EXPECT_FALSE(Navigation::LinkAt({6, 0, 0}));

    // Disabling a surface takes its ground away at once.
    raft.SetEnabled(false);
    EXPECT_FALSE(Navigation::Nearest({20, 1, 3}, 0.1f));
}

TEST_F(NavigationTest, AreasAreKeptOut)
{
    NavigationSurface& floor = AddFloor({0, 0, 0}, 20, 20);
    SceneObject& mud = AddBlock(floor.object(), {0, -0.45f, 3}, {2, 1, 14}); // barely higher than the floor
    mud.Add<NavigationArea>();                                               // its name is authored
    // Sets the field through its type description, as authored data would. This has to happen
    // before Bake(), which writes the areas into the ground.
    Type::Of<NavigationArea>().FindField("area")->read(static_cast<Object*>(mud.Get<NavigationArea>()), "Mud",
                                                       Value::LoggingReader());
    floor.Bake();
    AreaMask dry = AreaMask().Without(AreaMask::Of("Mud"));
    Vector3 from(-6, 0, 0), to(6, 0, 0);

    EXPECT_EQ(Navigation::Nearest({0, 0, 0}, 0.2f).area, NavigationAreas::Named("Mud"));
    // The mud is the only ground here, so a mask without it finds nothing.
    EXPECT_FALSE(Navigation::Nearest({0, 0, 0}, 0.2f, dry));
    EXPECT_NEAR(Length(PathOf(from, to)), 12, 0.1f);
    // The mud reaches from x = -1 to 1 and down to z = -4. The way round it is about 6.4 + 2 + 6.4
    // = 14.8 instead of 12.
    EXPECT_GT(Length(PathOf(from, to, dry)), 13);
    // For this mask the mud's border is an edge like any other, with a normal that points back.
    EXPECT_THAT(Navigation::Raycast(from, to, dry).normal, IsNear(Vector3(-1, 0, 0), 1e-3f));
}

TEST_F(NavigationTest, ObstaclesTakeTheirPlaceOutOfTheGround)
{
    NavigationSurface& floor = AddFloor({0, 0, 0}, 30, 30);
    floor.Bake();
    SceneObject& trap = SceneObject::Create("Trap");
    trap.transform().SetPose({3, 0, 3}, Math::Euler({0, 45, 0}));
    trap.transform().SetLocalScale({2, 2, 2});
    trap.Add<NavigationObstacle>();
    // The ground is changed while frames run, not as soon as the obstacle is added.
    Frames(2);
    EXPECT_FALSE(Navigation::Nearest({3, 0, 3}, 0.9f));
    EXPECT_TRUE(Navigation::Nearest({3, 0, 3}, 1.6f)); // half its size and a walker's radius
    EXPECT_TRUE(Navigation::Raycast({0, 0, 3}, {6, 0, 3}));
    // The straight line is blocked, but there is room to walk round.
    EXPECT_EQ(PathOf({0, 0, 3}, {6, 0, 3}).status, PathStatus::Complete);

    // Moving it must do two things: give back the ground at the old place and take it away at the
    // new one.
    trap.transform().SetPosition({-8, 0, -8});
    Frames(3);
    EXPECT_TRUE(Navigation::Nearest({3, 0, 3}, 0.01f));
    EXPECT_FALSE(Navigation::Nearest({-8, 0, -8}, 0.9f));

    trap.SetActive(false);
    Frames(1);
    EXPECT_TRUE(Navigation::Nearest({-8, 0, -8}, 0.01f));
}

TEST_F(NavigationTest, AllSolidCollidersMakeTheGroundAndNothingElse)
{
    // Rises by 1 over a depth of 4, so its middle is at 0.5.
    Mesh ramp({{{-2, 0, 0}}, {{-2, 1, 4}}, {{2, 1, 4}}, {{2, 0, 0}}}, {0, 1, 2, 0, 2, 3});
    NavigationSurface& floor = AddFloor({0, 0, 0}, 30, 30);
    // Makes each thing a child of the floor's object, like the blocks in the other tests.
    auto add = [&](Vector3 position) -> SceneObject& {
        SceneObject& object = SceneObject::Create("Thing", &floor.object());
        object.transform().SetPosition(position);
        return object;
    };
    add({0, 0, 5}).Add<MeshCollider>().SetMesh(&ramp);
    add({0, 0, 12}).Add<MeshCollider>().SetMesh(&ramp);
    // A negative scale turns the order of the corners round; the ramp must still count as facing
    // up.
    floor.object().children().back()->transform().SetLocalScale({-1, 1, 1}); // mirrored
    add({-6, 0, 0}).Add<CapsuleCollider>();
    add({6, 0, 0}).Add<SphereCollider>().SetRadius(1);
    // A trigger is not solid and a falling body won't stay, so the floor under both must remain
    // whole.
    add({6, 0, 6}).Add<SphereCollider>().SetTrigger(true);
    add({-6, 0, 6}).Add<BoxCollider>();
    floor.object().children().back()->Add<RigidBody>(); // falls
    floor.Bake();

    // The ramps begin at z = 5 and 12, so z = 7 and 14 are both halfway up.
    EXPECT_NEAR(Navigation::Nearest({0.5f, 0.6f, 7}, 0.3f).position.y, 0.5f, 0.02f);
    EXPECT_NEAR(Navigation::Nearest({0.5f, 0.6f, 14}, 0.3f).position.y, 0.5f, 0.02f);
    EXPECT_FALSE(Navigation::Nearest({-6, 0, 0}, 0.6f));
    EXPECT_FALSE(Navigation::Nearest({6, 0, 0}, 0.8f));
    EXPECT_TRUE(Navigation::Nearest({6, 0, 6}, 0.01f));
    EXPECT_TRUE(Navigation::Nearest({-6, 0, 6}, 0.01f));
}

TEST_F(NavigationTest, BakedFilesGiveTheSameGroundAndDamageIsNoticed)
{
    AddFloor({0, 0, 0}, 10, 10).Bake();
    std::string problem;
    Files::Path file = testing::TempDir() + "ground.navmesh";
    ASSERT_TRUE(Scenes::Get<NavigationSurface>()->mesh()->Write(file, problem)) << problem;

    NavigationSurface& other = SceneObject::Create("Other").Add<NavigationSurface>();
    other.transform().SetPosition({50, 0, 0});
    std::unique_ptr<NavigationMesh> read = NavigationMesh::Read(file, problem);
    ASSERT_TRUE(read) << problem;
    // The surface gets a plain pointer while read keeps the mesh, so read has to outlive its use.
    other.SetMesh(read.get());
    // The ground goes with the surface that shows it: 52 is 2 from the middle of the new place.
    EXPECT_EQ(Navigation::Nearest({52, 0, 1}, 0.1f).position, Vector3(52, 0, 1));
    other.SetMesh(nullptr);
    EXPECT_FALSE(Navigation::Nearest({52, 0, 1}, 0.1f));

    std::string whole = *Files::Read(file);
    // Nothing at all, a few bytes, half, and all but the last byte: each must be refused with a
    // reason.
    for (size_t length : {size_t(0), size_t(7), whole.size() / 2, whole.size() - 1}) {
        Files::Write(file, whole.substr(0, length));
        EXPECT_FALSE(NavigationMesh::Read(file, problem)) << length;
        EXPECT_FALSE(problem.empty());
    }
    // Flips a single bit. The length is right again, so only a look at the content can tell.
    whole[whole.size() / 2] ^= 4;
    Files::Write(file, whole);
    EXPECT_FALSE(NavigationMesh::Read(file, problem));
}
