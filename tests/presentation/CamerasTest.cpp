/*
 * Checks the cameras and what they do to the scene: framing, fading what stands in the way,
 * sheared projection, picture shape, shakes, groups and the valley view. Tests of the level camera
 * call AddGameCamera first, then place objects, let time pass and read colours or viewport
 * positions. That camera stands on the negative z side, so objects at negative z can come between
 * it and the hero. The remaining tests build single components and compare them with computed
 * numbers.
 */
#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/camera/CameraBrain.h"
#include "engine/camera/TargetGroup.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/run/Log.h"
#include "engine/window/Screen.h"
#include "presentation/CameraGroup.h"
#include "presentation/CameraShaker.h"
#include "presentation/CameraShearer.h"
#include "presentation/ClearSight.h"
#include "presentation/MainVirtualCamera.h"
#include "presentation/ShearCamera.h"
#include "ui/layout/CameraRatioRestrictor.h"

class CamerasTest : public World {
protected:
    /// The camera of the levels, behind somebody at the origin.
    void AddGameCamera()
    {
        Files::SetContent(CONTENT_DIR);
        Clone(*Assets::Load<SceneObject>("templates/GameCamera"));
        hero = &Make(R"({"name": "Hero", "components": {"AddToCameraGroup": {}}})");
        // Lets the camera settle, since later checks take its present place as the resting one.
        Frames(100);
    }

    static void ExpectNear(Vector2 a, Vector2 b, float most = 1e-3f)
    {
        EXPECT_LT(glm::distance(a, b), most) << a.x << " " << a.y << ", not " << b.x << " " << b.y;
    }

    SceneObject* hero = nullptr;
};

TEST_F(CamerasTest, TheGameCameraShowsTheHeroUprightAndWhatLiesAhead)
{
    AddGameCamera();
    Camera& camera = *Camera::main();
    ExpectNear(camera.WorldToViewport({0, 1, 0}), {0.5f, 0.41f}, 0.01f);
    EXPECT_GT(camera.transform().position().y, 3); // it looks down, yet what is upright stays so
    // Two points of one upright line, five apart in height, must share their x; a camera that was
    // simply tilted down would make the line lean.
    EXPECT_NEAR(camera.WorldToViewport({4, 0, 3}).x, camera.WorldToViewport({4, 5, 3}).x, 1e-4f);

    for (int i = 0; i < 100; ++i) {
        hero->transform().SetPosition({0.08f * float(i), 0, 0});
        Frames();
    }
    // He ends at 0.08 * 99 = 7.92 and left of the middle, because the view leads in the direction
    // of his walk.
    EXPECT_LT(camera.WorldToViewport(hero->transform().position()).x, 0.5f); // more is seen where he goes
}

TEST_F(CamerasTest, WhatHidesTheHeroGrowsPaleHoweverNear)
{
    AddGameCamera();
    const char* pillar = R"({"name": "Pillar", "components": {"MeshRenderer": {"mesh": "meshes/Column"}}})";
    // Three equal pillars differ in place and owner alone: before him, behind him, and as his own
    // child, which must stay opaque.
    SceneObject &near = Make(pillar), &behind = Make(pillar), &own = Make(pillar);
    SceneObject& pine = Make( // he stands among its branches
        R"({"name": "Pine", "position": [0, 0, -0.8], "components": {"MeshRenderer": {"mesh": "meshes/Pine"}}})");
    near.transform().SetPosition({0, 1, -0.9f});
    behind.transform().SetPosition({0, 1, 1.5f});
    own.SetParent(hero);
    Play(1);
    EXPECT_LT(near.Get<MeshRenderer>()->color.a, 0.3f);
    EXPECT_LT(pine.Get<MeshRenderer>()->color.a, 0.3f);
    EXPECT_EQ(behind.Get<MeshRenderer>()->color.a, 1);
    EXPECT_EQ(own.Get<MeshRenderer>()->color.a, 1);
}

TEST_F(CamerasTest, WhatTheCameraBumpsIntoVanishesWithWhatHangsOnIt)
{
    AddGameCamera();
    SceneObject& post =
        Make(R"({"name": "Post", "components": {"MeshRenderer": {"mesh": "meshes/Column"}}, "children": [
        {"name": "Light", "position": [9, 0, 0], "components": {"MeshRenderer": {"mesh": "meshes/Column"}}}]})");
    post.transform().SetPosition(Camera::main()->transform().position() + Vector3(2, 0, 0));
    Play(1);
    // The light hangs nine units off, away from the camera, yet it must vanish completely with its
    // post.
    for (MeshRenderer* part : post.GetAllInChildren<MeshRenderer>())
        EXPECT_EQ(part->color.a, 0) << part->object().name();
}

TEST_F(CamerasTest, SoDoRopes)
{
    AddGameCamera();
    const char* rope =
        R"({"name": "Rope", "components": {"LineRenderer": {"points": [[0, -2, 0], [0, 4, 0]], "width": 0.5}}})";
    SceneObject &close = Make(rope), &between = Make(rope), &beside = Make(rope);
    close.transform().SetPosition(Camera::main()->transform().position() + Vector3(2, 0, 0));
    // The points are local, so this rope reaches from y = 1 - 2 = -1 to 1 + 4 = 5 and crosses the
    // view of him.
    between.transform().SetPosition({0, 1, -3});
    beside.transform().SetPosition({3, 1, -3});
    Play(1);
    EXPECT_EQ(close.Get<LineRenderer>()->color.a, 0);
    EXPECT_LT(between.Get<LineRenderer>()->color.a, 0.3f);
    EXPECT_EQ(beside.Get<LineRenderer>()->color.a, 1);
}

TEST_F(CamerasTest, AFigureIsSeenThroughAsOneAndOnlyWhereItHidesTheHero)
{
    AddGameCamera();
    SceneObject& somebody = Make(R"({"name": "Somebody", "components": {"Animator": {}}, "children": [
        {"name": "Body", "components": {"MeshRenderer": {"mesh": "meshes/Column"}}},
        {"name": "Hat", "position": [0, 9, 0], "components": {"MeshRenderer": {"mesh": "meshes/Column"}}}]})");
    // parts[0] is the body and parts[1] the hat, nine units up; the hat does not hide him but must
    // take the body's alpha.
    std::vector<MeshRenderer*> parts = somebody.GetAllInChildren<MeshRenderer>();
    somebody.transform().SetPosition({0.9f, 1, -0.9f});
    Play(1);
    EXPECT_EQ(parts[0]->color.a, 1);
    somebody.transform().SetPosition({0, 1, -0.9f});
    Play(1);
    EXPECT_LT(parts[0]->color.a, 0.5f);
    EXPECT_EQ(parts[1]->color.a, parts[0]->color.a);
    EXPECT_TRUE(parts[0]->overrides.Has("_Opening")); // it is whole around that
    // Figures on this layer are not seen through, and the override from before has to be taken off
    // as well as the alpha restored.
    somebody.SetLayer(Layers::Named("Guard"));
    Play(1);
    EXPECT_EQ(parts[0]->color.a, 1);
    EXPECT_TRUE(parts[0]->overrides.all().empty());
    somebody.SetLayer(0);
    somebody.transform().SetPosition({0, 1, -0.35f}); // he stands for the hero
    Play(1);
    EXPECT_EQ(parts[0]->color.a, 1);
}

TEST_F(CamerasTest, TheGameCameraKeepsAboveTheGround)
{
    AddGameCamera();
    Make(
        R"({"name": "Hill", "layer": "Ground", "position": [0, 0, -14], "components": {"SphereCollider": {"radius": 9}}})");
    Play(4);
    Vector3 eye = Camera::main()->transform().position();
    // The hill's radius is 9, so more than 9.5 from its centre keeps the eye over half a unit off
    // the slope.
    EXPECT_GT(glm::distance(eye, Vector3(0, 0, -14)), 9.5f);
    ExpectNear(Camera::main()->WorldToViewport({0, 1, 0}), {0.5f, 0.41f}, 0.1f);
}

TEST_F(CamerasTest, TheGameCameraDoesNotRiseOverSmallThings)
{
    AddGameCamera();
    float before = Camera::main()->transform().position().y;
    // The box tops out at 1 + 3 / 2 = 2.5 between him and the camera, and must not change the
    // camera's height.
    Make(
        R"({"name": "Step", "layer": "Ground", "position": [0, 1, -3], "components": {"BoxCollider": {"size": [3, 3, 2]}}})");
    Play(4);
    EXPECT_NEAR(Camera::main()->transform().position().y, before, 0.1f);
}

TEST_F(CamerasTest, WhatHidesTheHeroGrowsPale)
{
    AddGameCamera();
    SceneObject& wall = Make(R"({"name": "Wall", "position": [0, 1.5, -3], "scale": [3, 3, 0.2],
        "components": {"MeshRenderer": {"mesh": "meshes/Box", "color": [1, 1, 1, 0.9]}}})");
    SceneObject& beside = Make(R"({"name": "Beside", "position": [6, 1.5, -3],
        "components": {"MeshRenderer": {"mesh": "meshes/Box"}}})");
    Play(1);
    // Fading scales the authored alpha instead of replacing it: 0.9 * 0.22 = 0.198.
    EXPECT_NEAR(wall.Get<MeshRenderer>()->color.a, 0.9f * 0.22f, 1e-3f);
    EXPECT_EQ(beside.Get<MeshRenderer>()->color.a, 1);
    beside.transform().SetPosition(Camera::main()->transform().position() + Vector3(2, 0, -1));
    Play(1);
    EXPECT_EQ(beside.Get<MeshRenderer>()->color.a, 0);
    wall.transform().SetPosition({0, 1.5f, 3});
    Play(1);
    // In the clear again, the wall must return to its own 0.9 and not to 1.
    EXPECT_FLOAT_EQ(wall.Get<MeshRenderer>()->color.a, 0.9f);
}

TEST_F(CamerasTest, ARoomStaysWholeAroundWhoIsInIt)
{
    AddGameCamera();
    SceneObject& room =
        Make(R"({"name": "Room", "components": {"MeshRenderer": {"mesh": "meshes/hut/Room"}}})");
    for (Vector3 place : {Vector3(0, 0, 0), Vector3(1, 0, 2.35f), Vector3(-2.7f, 0, 2.1f)}) {
        room.transform().SetPosition(place); // he comes nearer to its front wall
        Play(1);
        EXPECT_EQ(room.Get<MeshRenderer>()->color.a, 1);
    }
    room.transform().SetPosition({0, 0, -6});
    Play(1);
    EXPECT_LT(room.Get<MeshRenderer>()->color.a, 0.3f);
}

TEST_F(CamerasTest, TheFieldOfViewKeepsThePicturesHeight)
{
    auto& camera = SceneObject::Create("View").Add<VirtualCamera>();
    auto& shear = camera.object().Add<ShearCamera>();
    auto& framing = camera.object().Add<ShearFramingTransposer>();
    camera.lens.fieldOfView = 90;
    // The height is 2 * distance * tan(angle / 2); at 90 degrees the tangent is 1, so 20 means a
    // distance of 10.
    EXPECT_NEAR(shear.heightAtFocus(), 20, 1e-4f);
    shear.SetFieldOfView(40);
    EXPECT_NEAR(shear.heightAtFocus(), 20, 1e-4f);
    // To keep the height of 20 at 40 degrees, the distance must grow to 10 / tan(20 degrees),
    // about 27.5.
    EXPECT_GT(framing.distance, 27);
}

TEST_F(CamerasTest, EditedFramingKeepsItsLimits)
{
    auto& framing = SceneObject::Create("View").Add<ShearFramingTransposer>();
    framing.SetSoftGuideRect({0.5f, 0.4f, 0.2f, 0.4f});
    framing.SetHardGuideRect({0.4f, 0.4f, 0.6f, 0.4f});
    // The bias is the shift between the centres as a share of the spare width: (0.7 - 0.6) / (0.6
    // - 0.2) = 0.25. Both heights are 0.4, so there is no spare height to divide by and the
    // vertical share must be 0.
    ExpectNear(framing.bias, {0.25f, 0});
    ExpectNear(framing.hardGuideRect().center(), {0.7f, 0.6f});
    // A soft zone this wide is cut to 2, and its height of 0.1 draws the dead zone down from 0.4
    // so that it stays no larger.
    framing.SetHardGuideRect({0, 0, 3, 0.1f});
    ExpectNear(framing.softZone, {2, 0.1f});
    ExpectNear(framing.deadZone, {0.2f, 0.1f});
    EXPECT_EQ(framing.bias.x, 0.5f);
    // Both ends are below the least size and in the wrong order; each has to come out at 0.01.
    framing.orthographicSizeRange = {-1, -2};
    framing.Validate();
    EXPECT_EQ(framing.orthographicSizeRange, Vector2(0.01f));
}

TEST_F(CamerasTest, ShearedCamerasKeepTheirFocusInPlace)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    auto& shearer = SceneObject::Create("Focus").Add<CameraShearer>();
    camera.object().SetParent(&shearer.object());
    shearer.SetValues({.verticalAngle = 30, .horisontalAngle = 10, .fov = 40, .heightAtFocus = 5});
    shearer.TriggerUpdate();
    shearer.SetFov(40);
    shearer.TriggerUpdate();
    EXPECT_GT(camera.transform().localPosition().y, 1);
    ExpectNear(camera.WorldToViewport({0, 0, 0}), {0.5f, 0.5f});
    // A height of 5 at the focus puts the upper edge 5 / 2 = 2.5 above it.
    ExpectNear(camera.WorldToViewport({0, 2.5f, 0}), {0.5f, 1});
}

TEST_F(CamerasTest, ThePictureKeepsWithinItsShapes)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    auto& restrictor = camera.object().Add<CameraRatioRestrictor>();
    struct Case {
        int width, height;
        Rect picture;
        int usedWidth, usedHeight, side;
        bool bars;
    };
    // The second screen is too wide: 2000 * 0.9444 gives 1888 whole pixels, and (2000 - 1888) / 2
    // = 56 is left on each side. The third is too narrow: 1000 * 0.9375 = 937.5 is cut to 937, and
    // there is no side space.
    const Case cases[] = {
        {1600, 900, {0, 0, 1, 1}, 1600, 900, 0, false},
        {2000, 1000, {0.0278f, 0, 0.9444f, 1}, 1888, 1000, 56, true},
        {1250, 1000, {0, 0, 1, 0.9375f}, 1250, 937, 0, true},
    };
    for (const Case& each : cases) {
        Screen::SetSize(each.width, each.height);
        Frames();
        ExpectNear(camera.viewport.size(), each.picture.size());
        ExpectNear({camera.viewport.x, camera.viewport.y}, {each.picture.x, each.picture.y});
        EXPECT_EQ(restrictor.GetScreenWidth(), each.usedWidth);
        EXPECT_EQ(restrictor.GetScreenHeight(), each.usedHeight);
        EXPECT_EQ(restrictor.sideSpace(), each.side);
        EXPECT_EQ(restrictor.showBars(), each.bars);
    }

    SceneObject& canvas = Make(
        R"({"name": "Canvas", "components": {"Canvas": {}, "CanvasCameraFitter": {"canvas": "Canvas"}}})");
    struct Ear : Object {
        void Hear(NScreenRatioChanged& message) { heard.push_back(message.size); }
        std::vector<Vector2> heard;
    } ear;
    // The screen still has the last case's size, so the ear first hears 1250 by 937; six frames
    // bring two messages, one for each size.
    Messenger::AddListener<NScreenRatioChanged, &Ear::Hear>(&ear);
    Frames(3);
    Screen::SetSize(1600, 900);
    Frames(3);
    EXPECT_EQ(ear.heard, (std::vector<Vector2>{{1250, 937}, {1600, 900}}));
    EXPECT_EQ(Messenger::Ask<QScreenSizeFromCanvas>().size, Vector2(1600, 900));
    Destroy(&canvas);
}

TEST_F(CamerasTest, ShakesFadeAndEndWhereTheyBegan)
{
    SceneObject& shaken =
        Make(R"({"name": "Shaken", "position": [1, 2, 3], "components": {"CameraShaker": {}}})");
    Frames();
    // The rest position must be taken when the shake starts; the one from the first frame would
    // bring it back to {1, 2, 3}.
    shaken.transform().SetPosition({4, 5, 6}); // moved since
    CTriggerCameraShake command{.shakeDuration = 0.5f, .shakeConstraints = Constraints{.y = true}};
    Messenger::Dispatch(command);
    float most = 0;
    for (int i = 0; i < 15; ++i) {
        Frames();
        EXPECT_EQ(shaken.transform().position().y, 5);
        most = std::max(most, std::abs(shaken.transform().position().x - 4));
    }
    EXPECT_GT(most, 0.05f);
    // The time starts over, so at 0.4 of 0.5 seconds it still shakes and at 0.6 it has ended.
    // Taking the displaced place for the rest would leave it off {4, 5, 6}.
    Messenger::Dispatch(command); // once more from the beginning, without another rest
    Play(0.4f);
    EXPECT_NE(shaken.transform().position(), Vector3(4, 5, 6));
    Play(0.2f);
    EXPECT_EQ(shaken.transform().position(), Vector3(4, 5, 6));
}

TEST_F(CamerasTest, AllGroupsFrameTheSameTenAtMost)
{
    SceneObject& group =
        Make(R"({"name": "Group", "components": {"TargetGroup": {}, "CameraGroupController": {}}})");
    Frames();
    std::vector<SceneObject*> targets;
    Log::Capture log;
    for (int i = 0; i < CameraGroupController::TARGET_COUNT + 1; ++i) {
        // Looked at before each addition: the list has to take TARGET_COUNT targets in silence,
        // and the one after that brings the complaint.
        EXPECT_EQ(log.text, "");
        targets.push_back(&Make(R"({"name": "Target", "components": {"AddToCameraGroup": {}}})"));
    }
    EXPECT_TRUE(log.Has("Target list is to small to add new targets."));

    auto isFramed = [&](SceneObject* target, float weight) {
        for (const TargetGroup::Member& each : group.Get<TargetGroup>()->members)
            if (each.target == target && each.weight == weight)
                return true;
        return false;
    };
    EXPECT_FALSE(isFramed(targets.back(), 1));
    // Frees a place, which the rejected target can then take with a weight of 3.
    DestroyNow(targets[4]);
    CameraGroupController::AddTarget(*targets.back(), 3, 1);
    EXPECT_TRUE(isFramed(targets.back(), 3));
    EXPECT_TRUE(isFramed(targets[9], 1));
}

TEST_F(CamerasTest, TheValleyViewLooksFartherInItsMiddle)
{
    SceneObject& view = Make(R"({"name": "Valley View", "components": {
        "SphereCollider": {"radius": 30, "isTrigger": true}, "VirtualCamera": {},
        "CameraValleyPanner": {"distanceMax": 20, "offsetCurve": [[0, 0, 1, 1], [1, 1, 1, 1]],
                               "virtualCameraTarget": "Valley View/Target", "virtualCamera": "Valley View"}},
        "children": [{"name": "Target"}]})");
    EXPECT_FALSE(view.Get<VirtualCamera>()->enabled());
    Make(
        R"({"name": "Hero", "layer": "Player", "components": {"SphereCollider": {}, "RigidBody": {"isKinematic": true}}})");
    Frames(5);
    EXPECT_TRUE(view.Get<VirtualCamera>()->enabled());
    // The share falls off over distanceMax: 1 - 5 / 20 = 0.75 puts the target at {8.75, 7.5, 0}.
    // At 25 he is past 20 but inside the radius of 30, so the share is held at 0 instead of going
    // negative.
    for (auto [x, share] : {std::pair{0.f, 1.f}, {5.f, 0.75f}, {25.f, 0.f}}) {
        Messenger::Dispatch(NPlayerPositionChange{.position = {x, 0, 0}});
        Frames();
        Vector3 target = view.Find("Target")->transform().position();
        EXPECT_LT(glm::distance(target, Vector3(x + 5 * share, 10 * share, 0)), 1e-3f) << x;
    }
}
