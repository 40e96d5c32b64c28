/*
 * Exercises culling masks, screen positions and tag stripping in a bare world. The helpers are
 * given no camera, so a test that needs one makes it first and reads the outcome from it or from
 * the returned value.
 */
#include "core/utils/CameraUtils.h"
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
    // A second request under a known name keeps its place: A becomes 4, but B, asked for later,
    // still decides.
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
    Transform& seen = SceneObject::Create("Seen").transform();
    for (Vector3 place : {Vector3(3, 0, 0), Vector3(3, 6, 0), Vector3(40, 0, 0)}) {
        seen.SetPosition(place);
        EXPECT_EQ(OnScreenChecker::isOnScreen(seen), place == Vector3(3, 0, 0));
    }
    Vector3 pixel = camera.WorldToScreen({4, 1, 2});
    EXPECT_LT(glm::distance(CameraUtils::ScreenToWorldPosition(pixel, 2), Vector3(4, 1, 2)), 0.01f);
}

TEST_F(UtilsTest, TextsWithoutTags)
{
    // The lone > vanishes and the unclosed < swallows the rest, which leaves two spaces at the
    // end.
    EXPECT_EQ(StringUtils::GetHtmlStrippedText("\u201CHi\u201D <b>you</b>\u2026 it\u2019s > <lost"),
              "\"Hi\" you... it's  ");
}
