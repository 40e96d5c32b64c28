/*
 * Checks that the walkable ground follows the state of the parks by switching between baked
 * meshes. Each test first bakes them from a sleeping meadow, then builds the meadow again and
 * completes parks. The result is measured by how far a path from south to north gets: to the gap,
 * to the fence or to the end.
 */
#include "ai/LevelNavMeshController.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ParkMessages.h"
#include "engine/Authored.h"
#include "engine/assets/Assets.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationWorldTest.h"
#include "progress/parks/ParkReference.h"

/// A meadow whose plank comes with the first park, and whose fence goes with the second.
class LevelGroundTest : public NavigationWorldTest {
protected:
    LevelGroundTest()
    {
        Author({{"First.asset.json", R"({"type": "ParkReference", "guid": "1"})"},
                {"Second.asset.json", R"({"type": "ParkReference", "guid": "2"})"}});
    }

    /// As the tool does before the game is played.
    void Bake(const char* needsFirst)
    {
        std::string problem;
        SceneObject& meadow = MakeMeadow(false, needsFirst);
        EXPECT_TRUE(meadow.Get<LevelNavMeshController>()->WriteBaked(problem)) << problem;
        // The baking meadow and its state must be gone before the test builds its own. The ear
        // joins last, so it counts only updates after the baking.
        DestroyNow(&meadow);
        PerRunBase::ResetAll();
        Files::SetContent(folder / "content");
        Messenger::AddListener<NNavMeshUpdated, &Ear::OnUpdated>(&ear);
    }

    // The second argument is pasted into the JSON without quotes, so it has to be the text true or
    // false.
    static SceneObject& MakeMeadow(bool isAwake, const char* needsFirst)
    {
        std::string authored = R"({"name": "Meadow", "components": {
            "NavigationSurface": {"baked": "0.navmesh"},
            "LevelNavMeshController": {
                "parks": [{"park": "First", "onlyAfterwards": ["Plank"], "branchCalculationIfIncomplete": )" +
                               std::string(needsFirst) + R"(},
                    {"park": "Second", "onlyBefore": ["Fence"]}],
                "calculatedMeshes": [{"permutationDescriptor": "10", "data": "10.navmesh"},
                    {"permutationDescriptor": "01", "data": "01.navmesh"},
                    {"permutationDescriptor": "11", "data": "11.navmesh"}]}},
            "children": [
                {"name": "South", "position": [0, -0.5, -5], "scale": [4, 1, 8], "components": {"BoxCollider": {}}},
                {"name": "North", "position": [0, -0.5, 5], "scale": [4, 1, 8], "components": {"BoxCollider": {}}},
                {"name": "Plank", "active": false, "position": [0, -0.5, 0], "scale": [2, 1, 4],
                    "components": {"BoxCollider": {}}},
                {"name": "Fence", "position": [0, 1, 3], "scale": [4, 2, 0.3], "components": {"BoxCollider": {}}}]})";
        // The ground leaves a gap from z -1 to 1, which the plank bridges from -2 to 2. The fence
        // then blocks the north at 3. Each digit of a descriptor stands for one park in order:
        // "10" means the first is complete and the second is not.
        ObjectBuilder builder("test");
        SceneObject& meadow = builder.Add(Json::Parse(authored));
        builder.Finish();
        if (isAwake)
            meadow.Awaken();
        return meadow;
    }

    /// How far north one gets.
    static float Reach()
    {
        NavigationPath path;
        Navigation::FindPath({0, 0, -8}, {0, 0, 8}, {}, path);
        // When the goal can't be reached, the path ends where walking stops, and its last corner
        // tells how far that is.
        return path.corners.back().z;
    }

    struct Ear : Object {
        void OnUpdated() { ++updates; }
        int updates = 0;
    } ear;
};

TEST_F(LevelGroundTest, FollowsWhatTheHeroHasDone)
{
    Bake("true");
    MakeMeadow(true, "true");
    Frames();
    // Without the plank one stops at the gap. Loading the first mesh isn't announced as an update.
    EXPECT_LT(Reach(), 0);
    EXPECT_EQ(ear.updates, 0);
    Assets::Load<ParkReference>("First")->SetStatus(ParkStatus::Complete);
    // Asked without running a frame, so the mesh has to change within SetStatus. The near face of
    // the fence is at 2.85, and the walker keeps some clearance from it.
    EXPECT_NEAR(Reach(), 2.5f, 0.4f);
    EXPECT_EQ(ear.updates, 1);
    Assets::Load<ParkReference>("Second")->SetStatus(ParkStatus::Complete);
    EXPECT_NEAR(Reach(), 8, 0.01f);
}

TEST_F(LevelGroundTest, WhatShouldNotMatterYetChangesNothing)
{
    Bake("false");
    auto& controller = *MakeMeadow(true, "false").Get<LevelNavMeshController>();
    Assets::Load<ParkReference>("Second")->SetStatus(ParkStatus::Complete);
    // With branching off, the incomplete first park ends the permutation, so the second park's
    // digit shows only in the full one. The mesh stays, and no update is sent.
    EXPECT_EQ(controller.GetPermutation(), "0");
    EXPECT_EQ(controller.GetFullPermutation(), "01");
    EXPECT_EQ(ear.updates, 0);
    Assets::Load<ParkReference>("First")->SetStatus(ParkStatus::Complete);
    // Now both digits count, and the park completed earlier takes effect together with this one.
    EXPECT_NEAR(Reach(), 8, 0.01f);
}

TEST_F(LevelGroundTest, WhatStandsInTheWayStaysThere)
{
    Bake("true");
    MakeMeadow(true, "true");
    // At 6 wide, the boards close off the whole slab of 4, so there is no way around them.
    SceneObject& boards =
        Make(R"({"position": [0, 0.5, -5], "components": {"NavigationObstacle": {"size": [6, 1, 0.4]}}})");
    Frames(2);
    EXPECT_NEAR(Reach(), -5.5f, 0.2f);
    Assets::Load<ParkReference>("First")->SetStatus(ParkStatus::Complete);
    // The obstacle has to be cut into the new mesh during the change itself, or a path could pass
    // through it until the next frame.
    EXPECT_NEAR(Reach(), -5.5f, 0.2f) << "at once";
    Frames(2);
    EXPECT_NEAR(Reach(), -5.5f, 0.2f);
    boards.SetActive(false);
    Frames(2);
    // Removing the boards opens the way up to the fence, which shows that the first park's mesh
    // was in use underneath.
    EXPECT_NEAR(Reach(), 2.5f, 0.4f);
}
