/*
 * Checks three helpers of the hero on a small baked floor: one that finds a place to drop what is
 * held, one that remembers footsteps to find a spot out of view, and one that picks the ledge to
 * climb. Objects are built from JSON, placed, and then asked for a result. The floor is baked
 * before any obstacle exists, so walls and shelves affect the casts but not the navigation mesh.
 */
#include "HeroWorld.h"

#include "engine/assets/ObjectBuilder.h"
#include "engine/render/Camera.h"
#include "player/aids/FootStepTracker.h"
#include "player/aids/JumpInteractDetector.h"
#include "player/aids/RaycastPositionSource.h"

// A spot that can be climbed as long as isFree is set; the other answers are the plainest the
// interface allows.
struct Ledge : Component, IJumpInteractSpot {
    bool isFree = true;

    void OnGrab(IInteractor&) override {}
    bool OnRelease(IInteractor&, bool) override { return true; }
    std::optional<Vector3> releasePosition() const override { return {}; }
    SceneObject& sceneObject() override { return object(); }
    const std::vector<Ref<IHighlight>>& highlights() override { return none; }
    bool interactable() const override { return isFree; }
    float movementWaitTime() const override { return 0; }

    // highlights() returns a reference, so the empty list has to live as long as the ledge.
    std::vector<Ref<IHighlight>> none;
};

/// Small things that help the hero, on ten units of ground.
class AidsTest : public NavigationWorldTest {
protected:
    AidsTest() { AddFloor({0, 0, 0}, 10, 10).Bake(); }

    static SceneObject& Make(const std::string& json)
    {
        ObjectBuilder builder("test");
        SceneObject& made = builder.Add(Json::Parse(json));
        builder.Finish();
        made.Awaken();
        return made;
    }
};

TEST_F(AidsTest, ThingsAreDroppedWhereTheyCanBeReached)
{
    // Drops are aimed 1.5 ahead of the hand. Player is among the layers that are hit and also
    // among the blockers: the cast has to see such an object before it can refuse the place.
    SceneObject& hand = Make(R"({"name": "Hand", "position": [0, 1, 0],
        "components": {"RaycastPositionSource": {"raycheckOrigin": "Hand/Ahead", "rayRadius": 0.1, "navMeshCheckRadius": 0.1,
            "layers": ["Default", "Ground", "Water", "Player"], "dropBlockerLayers": ["Player"]}},
        "children": [{"name": "Ahead", "position": [0, 0, 1.5]}]})");
    auto& drop = *hand.Get<RaycastPositionSource>();
    struct Case {
        const char* around; // what stands there
        Vector3 hand;
        const char* outcome;
        Vector3 place;
    };
    // A place of zero means that none may be found, and a null outcome leaves the message
    // unchecked. The floor ends at z = 5: a hand at 3.4 aims at 4.9, above the floor but with no
    // mesh near enough, and one at 30 aims past the floor. A wall at 1.3 has its near face at 1.2,
    // so the drop moves back to about 1. Of the two alternatives, Near at 0.6 + 1 = 1.6 wins over
    // Far at 3.6. The nest puts the drop on the ground right below itself.
    const Case cases[] = {
        {nullptr, {0, 1, 0}, "ok", {0, 0, 1.5f}},
        {nullptr, {0, 1, 3.4f}, "No hit on navmesh", {}},
        {nullptr, {0, 1, 30}, "Spherecast no hit downwards", {}},
        {R"({"name": "Wall", "position": [0, 1, 0.7], "components": {"BoxCollider": {"size": [3, 1, 0.2]}}})",
         {0, 1, 0},
         "Spherecast hit too close",
         {}},
        {R"({"name": "Wall", "position": [0, 1, 1.3], "components": {"BoxCollider": {"size": [3, 1, 0.2]}}})",
         {0, 1, 0},
         "ok",
         {0, 0, 1}},
        {R"({"name": "Shelf", "position": [0, 0.2, 1.5], "layer": "Player",
             "components": {"BoxCollider": {"size": [0.4, 0.4, 0.4]}}})",
         {0, 1, 0},
         "Hit object in drop blocker layers",
         {}},
        {R"({"name": "Shelf", "position": [0.6, 0.2, 1.5], "layer": "Player",
             "components": {"BoxCollider": {"size": [0.4, 0.4, 0.4]},
                            "AlternateDropPositions": {"dropPositions": ["Shelf/Far", "Shelf/Near"]}},
             "children": [{"name": "Far", "position": [3, 0, 0]}, {"name": "Near", "position": [1, 0, 0]}]})",
         {0, 1, 0},
         nullptr,
         {1.6f, 0.2f, 1.5f}},
        {R"({"name": "Nest", "position": [0.3, 1, 1], "components": {
             "SphereCollider": {"radius": 0.2, "isTrigger": true}, "DropSnapRaycastPosition": {"maxDistance": 2}}})",
         {0, 1, 0},
         "ok - snap point",
         {0.3f, 0, 1}},
    };
    for (const Case& each : cases) {
        SceneObject* around = each.around ? &Make(each.around) : nullptr;
        hand.transform().SetPosition(each.hand);
        Vector3 place;
        bool isFound = drop.GetDropPosition(place, false, false);
        if (each.outcome)
            EXPECT_STREQ(drop.debugMessage(), each.outcome);
        EXPECT_EQ(isFound, each.place != Math::zero) << drop.debugMessage();
        if (isFound)
            EXPECT_LT(glm::distance(place, each.place), 0.16f) << place.x << " " << place.y << " " << place.z;
        // Left standing, the obstacle would get in the way of the next case.
        if (around)
            DestroyNow(around);
    }
}

TEST_F(AidsTest, OthersComeFromBehindOutOfSight)
{
    SceneObject& camera = SceneObject::Create("Camera");
    // Looks straight down from above, so with a size of 2 the view reaches from z = -2 to 2 around
    // the origin.
    camera.transform().SetPose({0, 20, 0}, Math::Euler({90, 0, 0}));
    auto& lens = camera.Add<Camera>();
    lens.orthographic = true;
    lens.orthographicSize = 2;
    SceneObject& hero =
        Make(R"({"name": "Hero", "position": [0, 0, -4], "components": {"FootStepTracker": {}}})");
    Vector3 place;
    // Walks in small steps with a frame after each, because the tracker can only record positions
    // it sees. The hero ends in view, with a trail behind that starts outside it.
    for (float z = -4; z <= 1; z += 0.05f) {
        hero.transform().SetPosition({0, 0, z});
        Frames();
    }
    ASSERT_TRUE(hero.Get<FootStepTracker>()->TryGetPositionCloseOutsideScreen(place));
    // The spot must be out of view but close to its edge, not back where the walk began.
    EXPECT_LT(place.z, -2);
    EXPECT_GT(place.z, -3.2f);
    // Now the view covers the whole trail, so the answer is false. The place is filled in even
    // then, with the oldest step near -4.
    lens.orthographicSize = 20;
    EXPECT_FALSE(hero.Get<FootStepTracker>()->TryGetPositionCloseOutsideScreen(place));
    EXPECT_NEAR(place.z, -4, 0.1f);
}

TEST_F(AidsTest, TheLedgeAheadIsClimbedBeforeANearerOneBehind)
{
    auto& arms = *Make(R"({"name": "Arms", "components": {
        "SphereCollider": {"radius": 2, "isTrigger": true}, "JumpInteractDetector": {}}})")
                      .Get<JumpInteractDetector>();
    // The collider sits on a child while the body and the ledge are on the parent, so the detector
    // has to go from the collider it touches to its body.
    auto add = [&](float z) {
        SceneObject& rock = Make(R"({"name": "Rock", "components": {"RigidBody": {"isKinematic": true}},
            "children": [{"name": "Side", "components": {"SphereCollider": {"radius": 0.1}}}]})");
        rock.transform().SetPosition({0, 0, z});
        return &rock.Add<Ledge>(); // found by the body of the collider
    };
    EXPECT_FALSE(arms.isSatisfied());
    Ledge *behind = add(-0.5f), *ahead = add(1), *farther = add(1.5f);
    // The trigger needs some frames to report the rocks. All three lie within its radius of 2.
    Frames(3);
    EXPECT_EQ(arms.count(), 3);
    // Direction counts before distance: ahead is 1 away and wins over behind at 0.5.
    EXPECT_EQ(arms.GetJumpInteractable(Math::forward), ahead);
    // A ledge that is not interactable is passed over although it is still in reach. With both in
    // front taken, the one behind is better than none.
    ahead->isFree = false;
    EXPECT_EQ(arms.GetJumpInteractable(Math::forward), farther);
    farther->isFree = false;
    EXPECT_EQ(arms.GetJumpInteractable(Math::forward), behind);
}
