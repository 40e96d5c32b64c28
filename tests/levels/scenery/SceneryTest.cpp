/*
 * Checks components of the scenery: holding an offset or rotation against a turning parent,
 * joining static meshes, limiting the size of things near the camera, and rolling a log that is
 * hit. The tests build objects in code or from JSON, change a transform and then let frames run,
 * since that is when these components act. Joining meshes is different: it is set off by hand
 * through ManualAwake().
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "levels/scenery/FixedRotation.h"
#include "levels/scenery/RollByAngleOnHit.h"

using SceneryTest = World;

// Adds the component first and then reads its fields from JSON, through the same description that
// authored content uses. The values are therefore not there yet while Add<T>() runs, but are in
// place before the next frame.
template <class T>
static T& Add(SceneObject& object, const char* fields)
{
    T& component = object.Add<T>();
    Value::Kind<T>::Read(Json::Parse(fields), component, Value::LoggingReader());
    return component;
}

TEST_F(SceneryTest, WhatStaysLevelIgnoresItsTurningParent)
{
    SceneObject& wheel = SceneObject::Create("Wheel");
    SceneObject& cabin = SceneObject::Create("Cabin", &wheel);
    cabin.transform().SetPosition({0, 2, 0});
    cabin.Add<FixedRelativeRotAndPos>();
    SceneObject& sign = SceneObject::Create("Sign", &wheel);
    Add<FixedWorldRotation>(sign, R"({"directionType": "FixedAngles", "fixedAngle": [0, 90, 0]})");
    // One frame before the wheel moves, so the cabin can take up its offset of (0, 2, 0).
    Frames();
    // An ordinary child would be carried round to about (3.1, 0.7, 0) by this turn and shift. The
    // cabin has to stay 2 above the wheel instead, at (5, 2, 0).
    wheel.transform().SetEuler({0, 0, 70});
    wheel.transform().SetPosition({5, 0, 0});
    Frames();
    EXPECT_LT(glm::distance(cabin.transform().position(), Vector3(5, 2, 0)), 1e-4f);
    EXPECT_LT(Math::Angle(sign.transform().rotation(), Math::Euler({0, 90, 0})), 0.1f);
}

TEST_F(SceneryTest, ARowOfFencesIsDrawnAsOnePieceInItsPlace)
{
    Author({{"Board.asset.json", R"({"type": "Mesh", "shapes": [{"size": [2, 1, 0.2]}]})"}});
    SceneObject& row = Make(
        R"({"position": [5, 0, 0], "scale": [2, 2, 2], "components": {"StaticBatching": {}}, "children": [
        {"name": "A", "components": {"MeshRenderer": {"mesh": "Board", "color": [1, 0, 0]}}},
        {"name": "B", "position": [3, 0, 0], "scale": [-1, 1, 1], "components": {"MeshRenderer": {"mesh": "Board"}}},
        {"name": "Ghost", "components": {"MeshRenderer": {"mesh": "Board", "color": [1, 1, 1, 0.5]}}},
        {"name": "High", "layer": "Wall", "components": {"MeshRenderer": {"mesh": "Board"}}}]})");
    row.Get<IOrvanelBehaviour>()->ManualAwake().Step();

    std::string drawn;
    const MeshRenderer* whole = nullptr;
    for (const MeshRenderer* each : row.GetAllInChildren<MeshRenderer>())
        if (each->enabled()) {
            drawn += each->name() + " ";
            whole = each;
        }
    // A and B have been switched off in favour of the batch. The half transparent one and the one
    // on another layer can't join and are still drawn by themselves.
    ASSERT_EQ(drawn, "Ghost High Static Batch ");
    // With the row's scale of 2, A reaches from 3 to 7. B sits at 5 + 2 * 3 = 11 and reaches from
    // 9 to 13. Height and depth double to 2 and 0.4, half on either side.
    EXPECT_LT(glm::distance(whole->bounds().min(), Vector3(3, -1, -0.2f)), 1e-4f);
    EXPECT_LT(glm::distance(whole->bounds().max(), Vector3(13, 1, 0.2f)), 1e-4f);
    // A's red has moved into the vertices, since pieces of different colours now share one
    // renderer.
    EXPECT_EQ(whole->mesh->vertices().front().color, Color(1, 0, 0));
    for (const Mesh* mesh : {static_cast<const Mesh*>(whole->mesh), &whole->mesh->coarse()}) {
        const std::vector<Mesh::Vertex>& at = mesh->vertices();
        const std::vector<uint32_t>& corners = mesh->indices();
        for (size_t i = 0; i < corners.size(); i += 3) {
            const Mesh::Vertex &a = at[corners[i]], &b = at[corners[i + 1]], &c = at[corners[i + 2]];
            // The cross product of two edges tells which way the triangle faces, and must agree
            // with the stored normal. B's scale of -1 reverses the order of corners, so they have
            // to be swapped when joining; the coarse mesh is held to the same.
            Vector3 front = glm::cross(b.position - a.position, c.position - a.position);
            ASSERT_GT(glm::dot(front, a.normal), 0) << "a mirrored one is not inside out";
        }
    }
}

TEST_F(SceneryTest, ASignCloseToTheCameraLooksNoLargerThanFartherAway)
{
    Make(R"({"name": "Camera", "components": {"Camera": {}}})");
    SceneObject& sign = Make(R"({"name": "Sign", "components": {"NearSizeLimit": {"distance": 8}}})");
    // Nearer than 8 the scale is depth / 8, so 2 gives 0.25; from 8 on it stays 1. The sign stands
    // 3 to the side to show that depth counts and not straight distance, which would be 3.6 and
    // give 0.45.
    for (auto [depth, scale] : {std::pair{2.f, 0.25f}, {8.f, 1.f}, {20.f, 1.f}}) {
        sign.transform().SetPosition({3, 0, depth});
        Frames();
        EXPECT_NEAR(sign.transform().localScale().x, scale, 1e-3f) << depth;
    }
}

TEST_F(SceneryTest, AHitLogRollsAsFarAsItIsToldAndStays)
{
    SceneObject& ground = SceneObject::Create("Ground");
    ground.Add<BoxCollider>().SetSize({40, 1, 40});
    SceneObject& log = SceneObject::Create("Log");
    log.transform().SetPosition({0, 1, 0});
    log.transform().SetEuler({0, 0, 200});
    log.Add<SphereCollider>();
    RigidBody& body = log.Add<RigidBody>();
    Add<RollByAngleOnHit>(log,
                          R"({"angleToRotateBy": 90, "rotationDirection": "Right", "hitLayers": ["Hero"]})");
    Play(1);
    EXPECT_LT(std::abs(log.transform().position().x), 0.05f); // the ground doesn't count

    SceneObject& hero = SceneObject::Create("Hero");
    hero.SetLayer(Layers::Named("Hero"));
    // Touches the log from the left, on a layer listed in hitLayers.
    hero.transform().SetPosition({-0.9f, 1, 0});
    hero.Add<SphereCollider>();
    hero.Add<RigidBody>().SetKinematic(true);
    Play(4);
    // Once the roll is over the body is kinematic, so physics can't move the log any further.
    EXPECT_TRUE(body.isKinematic());
    EXPECT_GT(log.transform().position().x, 0.3f);
    // 200 degrees less the 90 to the right is 110.
    EXPECT_NEAR(log.transform().euler().z, 110, 15);
}
