/*
 * Checks what rays, swept balls, capsules and whole bodies meet, against distances that can be
 * worked out by hand. Each test places colliders and queries them straight away, with no frame in
 * between, so the physics side has to pick up changes by itself. Queries for several hits fill a
 * buffer of the caller's and return how many they wrote, and only that part of the buffer is read.
 */
#include "Make.h"

#include "engine/assets/Assets.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/render/Mesh.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class QueryTest : public World {
protected:
    // Keeps the order of the hits, so comparing with ElementsAre also checks that the nearest
    // comes first.
    static std::vector<std::string> Names(std::span<Hit> hits)
    {
        std::vector<std::string> names;
        for (const Hit& hit : hits)
            names.push_back(hit.collider->name());
        return names;
    }
};

TEST_F(QueryTest, CastsTellWhereTheyMeetEachForm)
{
    Make("Box", {0, 0, 10}).SetSize({4, 2, 2});
    Make<SphereCollider>("Sphere", {10, 0, 10}).SetRadius(2);
    Make<CapsuleCollider>("Capsule", {20, 0, 10}).SetHeight(6);
    SceneObject& turned = Make("Turned", {30, 0, 10}).object();
    turned.transform().SetLocalEuler({0, 45, 0});
    turned.transform().SetLocalScale({2, 1, 2});
    // Scaled to 1000 wide and set 1500 away, for casts that are given no greatest distance.
    SceneObject& far = Make("Far", {0, 0, 1500}).object();
    far.transform().SetLocalScale({1000, 1000, 1});

    struct Case {
        const char* name;
        Ray ray;
        float radius, distance;
        Vector3 point, normal;
    };
    // Turned is 2 by 2 seen from above and stands at 45 degrees, so its edge reaches half a
    // diagonal, the root of 2, towards the ray.
    float corner = std::sqrt(2.0f);
    for (const Case& each : {
             // The distance is how far the ball's centre travels, the point is where it touches.
             // In the second case the ball goes from height 5 to the top at 1, less its radius:
             // 3.5. The direction there has length 3, so it must be normalised first. The second
             // capsule ray, at height 2, meets the straight part, which ends at 3 - 0.5 = 2.5.
             Case{"Box", {{1.9f, 0, 0}, {0, 0, 1}}, 0, 9, {1.9f, 0, 9}, {0, 0, -1}},
             Case{"Box", {{0, 5, 10}, {0, -3, 0}}, 0.5f, 3.5f, {0, 1, 10}, {0, 1, 0}},
             Case{"Sphere", {{10, 0, 0}, {0, 0, 1}}, 0, 8, {10, 0, 8}, {0, 0, -1}},
             Case{"Sphere", {{14, 0, 10}, {-1, 0, 0}}, 1, 1, {12, 0, 10}, {1, 0, 0}},
             Case{"Capsule", {{20, 9, 10}, {0, -1, 0}}, 0, 6, {20, 3, 10}, {0, 1, 0}},
             Case{"Capsule", {{20, 2, 0}, {0, 0, 1}}, 0.25f, 9.25f, {20, 2, 9.5f}, {0, 0, -1}},
             Case{"Turned",
                  {{30, 0, 0}, {0, 0, 1}},
                  0.5f,
                  10 - corner - 0.5f,
                  {30, 0, 10 - corner},
                  {0, 0, -1}},
             Case{"Far", {{300, 300, 0}, {0, 0, 1}}, 0, 1499.5f, {300, 300, 1499.5f}, {0, 0, -1}},
         }) {
        SCOPED_TRACE(each.name);
        auto hit = each.radius > 0 ? Physics::SphereCast(each.ray, each.radius) : Physics::RayCast(each.ray);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->collider->name(), each.name);
        EXPECT_NEAR(hit->distance, each.distance, 1e-3f);
        ExpectNear(hit->point, each.point, 2e-3f);
        ExpectNear(hit->normal, each.normal, 2e-2f);
    }
    // The face is at 9, so a reach of 8.9 falls short. The next ray passes beside the half width
    // of 2, and a ray without a direction meets nothing.
    EXPECT_FALSE(Physics::RayCast({{1.9f, 0, 0}, {0, 0, 1}}, 8.9f));
    EXPECT_FALSE(Physics::RayCast({{2.1f, 0, 0}, {0, 0, 1}}, 20));
    EXPECT_FALSE(Physics::RayCast({{0, 0, 0}, {0, 0, 0}}));
}

TEST_F(QueryTest, MeshesAreMetOnTheirTriangles)
{
    // It rises along z, from 0 to 10.
    Mesh mesh({{{-5, 0, -5}}, {{5, 0, -5}}, {{-5, 10, 5}}, {{5, 10, 5}}}, {0, 2, 1, 1, 2, 3});
    auto& slope = Make<MeshCollider>("Slope", Math::zero);
    slope.SetMesh(&mesh);
    // The height is now 2.5 + z / 2, so the ray at z = 2 should land at 3.5.
    slope.transform().SetLocalScale({1, 0.5f, 1}); // now 5 high
    slope.transform().SetLocalPosition({100, 0, 0});

    auto down = Physics::RayCast({{101, 20, 2}, {0, -1, 0}});
    ASSERT_TRUE(down);
    ExpectNear(down->point, {101, 3.5f, 2});
    ExpectNear(down->normal, Math::Normalize(Vector3(0, 2, -1)), 1e-2f);
    EXPECT_FALSE(Physics::RayCast({{106, 20, 2}, {0, -1, 0}}));

    auto ball = Physics::SphereCast({{101, 20, 2}, {0, -1, 0}}, 1);
    ASSERT_TRUE(ball);
    // A ball of radius 1 touches the slope at its side, not its lowest point. Its centre then is
    // the root of 1 + 0.5 * 0.5 above the surface, measured straight up.
    EXPECT_NEAR(ball->distance, 20 - 3.5f - std::sqrt(1.25f), 1e-3f);

    Collider* found[4];
    EXPECT_EQ(Physics::OverlapSphere(found, {100, 2.5f, 0}, 0.1f), 1);
    // The centre is 1.5 above the slope, but 1.5 / sqrt(1.25), about 1.34, away from it, which is
    // still more than the radius.
    EXPECT_EQ(Physics::OverlapSphere(found, {100, 4, 0}, 1), 0);
    // From (0, 2.5) in y and z to (3, 1) is a step of (3, -1.5), square to the slope.
    ExpectNear(slope.ClosestPoint({100, 0, 2.5f}), {100, 3, 1});
}

TEST_F(QueryTest, CastsLeaveOutWhatTheyStartInAndWhatIsNotAsked)
{
    Make("Around", Math::zero).SetSize(Vector3(4));
    Make("Volume", {0, 0, 5}).SetTrigger(true);
    Make("Wall", {0, 0, 10}).object().SetLayer(Layers::Named("Wall"));
    Make("Last", {0, 0, 15});
    Ray ray{Math::zero, Math::forward};

    Hit hits[8];
    auto all = [&](LayerMask layers) {
        return Names(std::span(hits, size_t(Physics::RayCastAll(hits, ray, 20, layers))));
    };
    // The ray starts inside Around, and Volume is a trigger, so neither is reported.
    EXPECT_THAT(all({}), ElementsAre("Wall", "Last"));
    EXPECT_THAT(all({Layers::Mask("Wall")}), ElementsAre("Wall"));
    // Two colliders are in the way, but the count never goes beyond the room in the buffer.
    EXPECT_EQ(Physics::RayCastAll(std::span(hits, 1), ray, 20), 1);
    EXPECT_EQ(Physics::SphereCast(ray, 0.5f)->collider->name(), "Wall");

    // A lying capsule comes down on both boxes at once: 9 - 0.1 - 0.5 = 8.4 for each. Equal
    // distances have no set order, hence the unordered comparison.
    int count = Physics::CapsuleCastAll(hits, {0, 9, 4}, {0, 9, 16}, 0.1f, {0, -1, 0}, 20);
    EXPECT_THAT(Names(std::span(hits, size_t(count))), UnorderedElementsAre("Wall", "Last"));
    EXPECT_NEAR(hits[0].distance, 8.4f, 1e-3f);
    EXPECT_EQ(Physics::CapsuleCastAll(hits, {0, 9, 10}, {0, 9, 10}, 0.1f, {0, -1, 0}),
              1); // no longer than a ball
}

TEST_F(QueryTest, AnswersFollowObjectsAtOnce)
{
    SceneObject& parent = SceneObject::Create("Parent");
    BoxCollider& box = Make("Box", {0, 0, 5}, &parent);
    Ray ray{Math::zero, Math::forward};
    // Takes the ray by reference, so the later changes to it count. -1 stands for no hit.
    auto distance = [&] {
        auto hit = Physics::RayCast(ray);
        return hit ? hit->distance : -1;
    };
    EXPECT_NEAR(distance(), 4.5f, 1e-3f);
    parent.transform().SetPosition({0, 0, 3});
    EXPECT_NEAR(distance(), 7.5f, 1e-3f);
    parent.transform().SetLocalScale({1, 1, 2}); // 3 + 2 * 5, and 2 deep
    EXPECT_NEAR(distance(), 12, 1e-3f);
    box.SetSize({1, 1, 4});
    // 4 * 2 = 8 deep around 13, so the near face is at 9.
    EXPECT_NEAR(distance(), 9, 1e-3f);
    parent.transform().SetLocalEuler({0, 90, 0}); // heads right
    EXPECT_EQ(distance(), -1);
    ray.direction = Math::right;
    ray.origin = {0, 0, 3};
    // The box now lies at x = 2 * 5 = 10 and reaches 4 towards the ray.
    EXPECT_NEAR(distance(), 6, 1e-3f);
    box.SetEnabled(false);
    EXPECT_EQ(distance(), -1);
    box.SetEnabled(true);
    EXPECT_NEAR(distance(), 6, 1e-3f);
    DestroyNow(&parent);
    EXPECT_EQ(distance(), -1);
}

TEST_F(QueryTest, BodiesSweepWithAllTheirColliders)
{
    SceneObject& cart = SceneObject::Create("Cart");
    RigidBody& body = cart.Add<RigidBody>();
    body.SetKinematic(true);
    Make("Front", {0, 0, 1}, &cart);
    Make("High", {0, 3, 0}, &cart);
    // A trigger ahead of the front must not shorten the sweep.
    Make("Sensor", {0, 0, 2}, &cart).SetTrigger(true);
    Make("Floor", {0, -1, 0}).SetSize({50, 1, 50}); // it stands on that
    Make("Low", {0, 0, 5});
    Make("Beam", {0, 3, 3});
    Make("Beside", {3, 0, 3});

    Hit hits[8];
    int count = Physics::SweepAll(hits, body, Math::forward, 10);
    EXPECT_THAT(Names(std::span(hits, size_t(count))), ElementsAre("Beam", "Low"));
    // High meets Beam after 2.5 - 0.5 = 2, Front meets Low after 4.5 - 1.5 = 3. The floor they
    // touch from the start is not a hit, and Beside is out of the way.
    EXPECT_NEAR(hits[0].distance, 2, 1e-3f);
    EXPECT_NEAR(hits[1].distance, 3, 1e-3f);
}

TEST_F(QueryTest, AuthoredCollidersComeWithTheirMaterial)
{
    Author({{"materials/Wood.asset.json", R"({"type": "PhysicsMaterial", "friction": 0.9})"},
            {"templates/Plank.template.json", R"({"name": "Plank", "layer": "Ground", "components": {
                "BoxCollider": {"size": [4, 1, 1], "material": "materials/Wood"},
                "RigidBody": {"isKinematic": true, "frozen": ["PositionX", "RotationZ"]},
                "MeshCollider": {"mesh": "meshes/Post"}}})"},
            {"meshes/Post.asset.json",
             R"({"type": "Mesh", "shapes": [{"kind": "Box", "position": [0, 5, 0]}]})"}});
    SceneObject* plank = Assets::Load<SceneObject>("templates/Plank");
    ASSERT_TRUE(plank);
    SceneObject& copy = Clone(*plank);
    // At x = 1.9 only a box of the authored width of 4 can be met.
    auto hit = Physics::RayCast({{1.9f, 3, 0}, {0, -1, 0}}, 5, {Layers::Mask("Ground")});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider->material()->name(), "Wood");
    // The hit must belong to the clone, not to the loaded template.
    EXPECT_EQ(hit->collider->body(), copy.Get<RigidBody>());
    EXPECT_EQ(copy.Get<RigidBody>()->frozen(), RigidBody::Freeze::PositionX | RigidBody::Freeze::RotationZ);
    // The ray ends at height 5, far above the plank, so only the mesh collider can answer.
    EXPECT_TRUE(Physics::RayCast({{0.2f, 9, 0.2f}, {0, -1, 0}}, 4));
}
