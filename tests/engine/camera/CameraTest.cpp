/*
 * Checks how virtual cameras steer the one real camera. Each frame the brain chooses among the
 * enabled virtual cameras, or blends between two, and hands position and lens to the camera beside
 * it. Components for following, framing and limits sit on the virtual camera's object and shape
 * its pose from its target. The tests move the hero, run frames, and then compare positions or
 * project points back into the picture, where 0 to 1 spans the width.
 */
#include "engine/render/Camera.h"
#include "engine/World.h"
#include "engine/camera/CameraBrain.h"
#include "engine/camera/CameraImpulse.h"
#include "engine/camera/CameraStages.h"
#include "engine/camera/TargetGroup.h"
#include "engine/object/SceneObject.h"
#include "engine/run/Time.h"

class CameraTest : public World {
protected:
    VirtualCamera& Add(const char* name, Vector3 position)
    {
        auto& camera = SceneObject::Create(name).Add<VirtualCamera>();
        camera.transform().SetPosition(position);
        return camera;
    }

    static void ExpectAt(const Transform& transform, Vector3 position, float near = 0.01f)
    {
        // On failure the position reached is printed, as the distance alone would not tell which
        // way it is off.
        EXPECT_LT(glm::distance(transform.position(), position), near)
            << transform.position().x << " " << transform.position().y << " " << transform.position().z;
    }

    // Members are set up in this order, so screen has to stand before the camera and brain that
    // are added to it.
    SceneObject& screen = SceneObject::Create("Camera");
    Camera& camera = screen.Add<Camera>();
    CameraBrain& brain = screen.Add<CameraBrain>();
    SceneObject& hero = SceneObject::Create("Hero");
};

TEST_F(CameraTest, TheBrainGoesOverToTheBestCamera)
{
    VirtualCamera& wide = Add("Wide", {0, 0, 0});
    VirtualCamera& near = Add("Near", {10, 0, 0});
    near.SetEnabled(false);
    wide.lens.fieldOfView = 60;
    near.lens.fieldOfView = 20;
    int updates = 0;
    CameraBrain::onUpdated().Add(&brain, [&](CameraBrain&) { ++updates; });
    Frames();
    ExpectAt(screen.transform(), {0, 0, 0}); // the first one at once
    EXPECT_EQ(updates, 1);

    brain.blendTime = 1;
    near.SetEnabled(true); // as good, but newer
    Play(0.5f);
    // Halfway through a blend of 1 second: x is 5 between 0 and 10, and the field of view 40
    // between 60 and 20.
    ExpectAt(screen.transform(), {5, 0, 0});
    EXPECT_NEAR(camera.fieldOfView, 40, 0.1f);
    near.SetEnabled(false); // turns back from where it is
    Frames();
    // The way back starts at the blended 5, not at near's own 10. The wider tolerance allows for
    // the one frame already travelled.
    ExpectAt(screen.transform(), {5, 0, 0}, 0.05f);
    Play(1);
    ExpectAt(screen.transform(), {0, 0, 0});
    EXPECT_FALSE(brain.isBlending());

    near.priority = 5;
    near.SetEnabled(true);
    Frames();
    // Being newer decides only between equals: with a priority of 5, near ranks behind wide's
    // default.
    EXPECT_EQ(brain.active(), &wide);
}

TEST_F(CameraTest, FollowsAndLooksWithDampingAndSettlesWhenTold)
{
    VirtualCamera& follower = Add("Follower", {50, 50, 50});
    auto& follow = follower.object().Add<CameraFollow>();
    follow.offset = {0, 10, -10};
    follower.object().Add<CameraLookAt>();
    follower.follow = &hero;
    Frames();
    // The first frame goes straight to the target plus offset, without damping from 50, 50, 50.
    // From 10 up and 10 back the view falls at 45 degrees, hence the -0.7071 below.
    ExpectAt(screen.transform(), {0, 10, -10});
    EXPECT_NEAR(camera.transform().forward().y, -0.7071f, 1e-3f);

    hero.transform().SetPosition({10, 0, 0});
    Play(0.5f);
    ExpectAt(screen.transform(), {9, 10, -10}); // 99% in a second, 90% in half of it
    hero.transform().SetPosition({100, 0, 0});
    // Ten seconds in one step leave next to nothing of the way. No frame runs, so only the
    // follower has moved and the screen is not looked at.
    follower.Step(10);
    ExpectAt(follower.transform(), {100, 10, -10});

    follower.object().Add<CameraLimits>().most.x = 80;
    Frames();
    ExpectAt(screen.transform(), {80, 10, -10});
}

TEST_F(CameraTest, ARoomsWallsFrameThePicture)
{
    VirtualCamera& follower = Add("Follower", {0, 0, 0});
    follower.object().Add<CameraFollow>().offset = {0, 0, -10};
    follower.follow = &hero;
    auto& limits = follower.object().Add<CameraLimits>();
    limits.least.x = -20;
    limits.most.x = 20;
    limits.holdsPicture = true;
    hero.transform().SetPosition({19, 0, 0});
    Frames();
    // The offset alone would put the camera at x 19 and show much beyond the wall at 20. Instead
    // it is held back until the wall stands just inside the edge, leaving only the share named
    // outside beyond it.
    EXPECT_NEAR(camera.WorldToViewport({20, 0, 0}).x, 1 - limits.outside, 1e-3f);

    limits.most.x = -18; // narrower than the picture
    Frames();
    // Walls at -20 and -18 cannot both be kept at the edges, so the camera centres on their
    // middle, -19.
    EXPECT_NEAR(camera.WorldToViewport({-19, 0, 0}).x, 0.5f, 1e-3f);
}

TEST_F(CameraTest, FramingKeepsItsTargetsPlaceInThePicture)
{
    VirtualCamera& framer = Add("Framer", {0, 0, 0});
    framer.transform().SetEuler({30, 20, 0});
    auto& framing = framer.object().Add<CameraFraming>();
    framing.place = {0.25f, 0.6f};
    framer.follow = &hero;
    hero.transform().SetPosition({3, 4, 5});
    Frames();
    Vector3 place = camera.WorldToViewport({3, 4, 5});
    // The third value is the depth: framing keeps its target 10 in front of the camera and leaves
    // the rotation alone.
    EXPECT_LT(glm::distance(place, Vector3(0.25f, 0.6f, 10)), 1e-3f);

    framing.damping = Vector3(100);
    framing.deadZone = {0.1f, 0.1f};
    Vector3 before = screen.transform().position();
    // Moved along the camera's own right, the hero shifts only sideways in the picture and stays
    // within the dead zone, so the camera must not move at all.
    hero.transform().SetPosition(Vector3(3, 4, 5) + framer.transform().right() * 0.1f);
    Frames();
    ExpectAt(screen.transform(), before, 1e-4f);
    hero.transform().SetPosition({300, 4, 5});
    Frames();
    // With a damping of 100 the camera would be left far behind, but the target may stray no more
    // than 0.4 from its place. The extra 0.001 is tolerance.
    EXPECT_LT(std::abs(camera.WorldToViewport({300, 4, 5}).x - 0.25f), 0.401f); // the soft zone holds
    framing.unlimitedSoftZone = true;
    hero.transform().SetPosition({600, 4, 5});
    Frames();
    EXPECT_GT(camera.WorldToViewport({600, 4, 5}).x, 1);
}

TEST_F(CameraTest, AViewThatComesIntoPlayCentresItsTargetOrNot)
{
    for (bool centers : {true, false}) {
        VirtualCamera& framer = Add("Framer", {0, 0, -10});
        auto& framing = framer.object().Add<CameraFraming>();
        // Wide enough to leave the hero at x 1 alone. Only centring on activation brings the
        // camera to 1; otherwise it stays at 0.
        framing.deadZone = {0.5f, 0.5f};
        framing.centerOnActivate = centers;
        framer.follow = &hero;
        hero.transform().SetPosition({1, 0, 0});
        Frames();
        ExpectAt(framer.transform(), {centers ? 1 : 0, 0, -10});
        // Removed at once, so that the next round's framer is the only virtual camera.
        DestroyNow(&framer.object());
    }
}

TEST_F(CameraTest, APictureWithoutPerspectiveZoomsToItsGroup)
{
    auto& group = SceneObject::Create("Group").Add<TargetGroup>();
    group.members = {{&hero, 1, 8}};
    VirtualCamera& framer = Add("Framer", {0, 0, 0});
    framer.object().Add<CameraFraming>();
    framer.follow = &group.object();
    camera.orthographic = true;
    Frames();
    // The group fills 0.8 of the picture: a radius of 8 needs a size of 8 / 0.8 = 10.
    EXPECT_FLOAT_EQ(camera.orthographicSize, 10);
    group.members[0].radius = 0.1f;
    Frames(200);
    // A radius of 0.1 would ask for 0.125, but the zoom stops at 1. The 200 frames let the damping
    // settle.
    EXPECT_NEAR(camera.orthographicSize, 1, 0.01f);
}

TEST_F(CameraTest, AZoomBeginsWithWhatIsSeen)
{
    auto& group = SceneObject::Create("Group").Add<TargetGroup>();
    VirtualCamera& framer = Add("Framer", {0, 0, 0});
    framer.object().Add<CameraFraming>().adjustment = CameraFraming::Adjustment::ZoomOnly;
    framer.follow = &group.object();
    // The group is still empty here, so the zoom has no size to go by until the next frame. It
    // then has to start from the lens, not leap to what the hero would need.
    Frames();
    group.members = {{&hero, 1, 1}}; // who comes only now
    Frames();
    EXPECT_NEAR(camera.fieldOfView, framer.lens.fieldOfView, 5);
}

TEST_F(CameraTest, AGroupIsSeenWhole)
{
    SceneObject& friendly = SceneObject::Create("Friend");
    friendly.transform().SetPosition({40, 0, 0});
    auto& group = SceneObject::Create("Group").Add<TargetGroup>();
    // The null member must not count: the centre stays at (0 + 40) / 2 = 20.
    group.members = {{&hero, 1, 1}, {&friendly, 1, 1}, {nullptr, 1, 1}};
    VirtualCamera& framer = Add("Framer", {0, 0, 0});
    framer.object().Add<CameraFraming>();
    framer.follow = &group.object();
    Frames();
    ExpectAt(group.transform(), {20, 0, 0});
    // With a radius of 1 the group reaches from -1 to 41, which has to fit between 0.1 and 0.9 of
    // the width.
    EXPECT_GE(camera.WorldToViewport({-1, 0, 0}).x, 0.099f);
    EXPECT_LE(camera.WorldToViewport({41, 0, 0}).x, 0.901f);
    DestroyNow(&friendly);
    Frames(200);
    // The destroyed friend drops out of the group, leaving the camera to settle on the hero alone.
    ExpectAt(screen.transform(), {0, 0, -10}, 0.1f);
}

TEST_F(CameraTest, MixesItsPartsByWeight)
{
    auto& mix = SceneObject::Create("Mix").Add<MixingCamera>();
    for (float x : {0.f, 10.f}) {
        SceneObject& part = SceneObject::Create("Part", &mix.object());
        part.Add<VirtualCamera>();
        part.transform().SetPosition({x, 0, 0});
    }
    // Weights go by the order of the children: 0.3 * 0 + 0.7 * 10 = 7. The mix itself is active,
    // not one of its parts.
    mix.SetWeight(0, 0.3f);
    mix.SetWeight(1, 0.7f);
    Frames();
    EXPECT_EQ(brain.active(), &mix);
    ExpectAt(screen.transform(), {7, 0, 0});
}

TEST_F(CameraTest, ImpulsesShakeAndPass)
{
    Add("Still", {0, 0, 0});
    auto& impulse = hero.Add<CameraImpulse>();
    Frames();
    impulse.Generate(0.2f);
    Frames();
    EXPECT_GT(std::abs(screen.transform().position().y), 0.01f);
    Play(0.5f);
    // The narrow tolerance asks that the shake ends entirely, not just fades to something small.
    ExpectAt(screen.transform(), {0, 0, 0}, 1e-6f);
}
