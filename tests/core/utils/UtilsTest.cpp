#include "core/utils/BuildVersionManager.h"
#include "core/utils/CameraUtils.h"
#include "core/utils/ObjectPool.h"
#include "core/utils/StringUtils.h"
#include "engine/World.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"

using UtilsTest = World;

TEST_F(UtilsTest, TheMaskThatCameLastDecides)
{
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    CameraUtils::SetCulling("A", {1});
    CameraUtils::SetCulling("B", {2});
    CameraUtils::SetCulling("A", {4});
    EXPECT_EQ(camera.cullingMask.bits, 2u);
    CameraUtils::ResetCulling("B");
    EXPECT_EQ(camera.cullingMask.bits, 4u);
    CameraUtils::ResetCulling("A");
    EXPECT_EQ(camera.cullingMask.bits, ~0u);
}

TEST_F(UtilsTest, PlacesOnTheScreen)
{
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.transform().SetPosition({3, 0, -10});
    EXPECT_TRUE(CameraUtils::IsOnScreen({3, 0, 0}));
    EXPECT_NEAR(CameraUtils::DistanceFromScreenCenter({3, 0, 0}), 0, 1e-4f);
    EXPECT_FALSE(CameraUtils::IsOnScreen({3, 6, 0}));
    EXPECT_TRUE(CameraUtils::IsOnScreen({3, 6, 0}, 0.5f));
    Vector3 pixel = camera.WorldToScreen({4, 1, 2});
    EXPECT_LT(glm::distance(CameraUtils::ScreenToWorldPosition(pixel, 2), Vector3(4, 1, 2)), 0.01f);
}

TEST_F(UtilsTest, TextsWithoutTags)
{
    EXPECT_EQ(StringUtils::GetHtmlStrippedText("\u201CHi\u201D <b>you</b>\u2026 it\u2019s > <lost"),
              "\"Hi\" you... it's  ");
}

TEST_F(UtilsTest, BuildInformationKeepsDefaults)
{
    Author({{"buildInfo.txt", R"({"mainVersion": "1.2"})"}});
    EXPECT_EQ(BuildVersionManager::GetBuildInfo().mainVersion, "1.2");
    EXPECT_EQ(BuildVersionManager::GetBuildInfo().gitBranch, "unknown");
    Files::Write(Files::content() / "buildInfo.txt", R"({"gitCommit": "abc"})");
    EXPECT_EQ(BuildVersionManager::GetBuildInfo().mainVersion, "1.2");
    EXPECT_EQ(BuildVersionManager::GetBuildInfo(true).gitCommit, "abc");
}

struct Row : Component {};

TEST_F(UtilsTest, RowsAreMadeOnceAndHandedOutAgain)
{
    SceneObject& list = SceneObject::Create("List");
    SceneObject& original = SceneObject::Create("Row");
    ObjectPool<Row> pool(list, original.Add<Row>(), 2);
    int made = 0;
    pool.OnInstantiated.Add(nullptr, [&](Row&) { ++made; });
    pool.Fill();
    EXPECT_EQ(made, 2);
    EXPECT_EQ(list.children().size(), 2u);
    EXPECT_FALSE(list.children()[0]->activeSelf());

    Row& first = pool.Spawn();
    pool.Spawn();
    Row& third = pool.Spawn(); // it grows
    EXPECT_EQ(third.name(), "Row_2");
    EXPECT_TRUE(third.object().activeInHierarchy());

    pool.Despawn(first);
    pool.Despawn(first);
    pool.Despawn(third);
    EXPECT_FALSE(first.object().activeSelf());
    EXPECT_EQ(&pool.SpawnFromEnd(), &third);
    EXPECT_EQ(&pool.Spawn(), &first);
    pool.Reset();
    EXPECT_TRUE(pool.actives().empty());
    EXPECT_EQ(made, 3);
}
