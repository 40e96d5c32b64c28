#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "levels/scenery/FixedRotation.h"
#include "levels/scenery/RollByAngleOnHit.h"

using SceneryTest = World;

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
    Frames();
    wheel.transform().SetEuler({0, 0, 70});
    wheel.transform().SetPosition({5, 0, 0});
    Frames();
    EXPECT_LT(glm::distance(cabin.transform().position(), Vector3(5, 2, 0)), 1e-4f);
    EXPECT_LT(Math::Angle(sign.transform().rotation(), Math::Euler({0, 90, 0})), 0.1f);
}

TEST_F(SceneryTest, ASignCloseToTheCameraLooksNoLargerThanFartherAway)
{
    Make(R"({"name": "Camera", "components": {"Camera": {}}})");
    SceneObject& sign = Make(R"({"name": "Sign", "components": {"NearSizeLimit": {"distance": 8}}})");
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
    hero.transform().SetPosition({-0.9f, 1, 0});
    hero.Add<SphereCollider>();
    hero.Add<RigidBody>().SetKinematic(true);
    Play(4);
    EXPECT_TRUE(body.isKinematic());
    EXPECT_GT(log.transform().position().x, 0.3f);
    EXPECT_NEAR(log.transform().euler().z, 110, 15);
}
