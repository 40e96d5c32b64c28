/*
 * Checks how zones in a level choose and shape the camera's view: switched by a lever, blended by
 * how deep the hero stands, held behind a limit, or widened to a point of interest. The hero is
 * mostly just a position message, while colliders stand in for him where triggers matter.
 * BeginLevel starts the zones that depend on an activator, and frames or seconds are then played
 * because blending and triggers take time.
 */
#include "core/contracts/Contracts.h"
#include "core/messages/PlayerMessages.h"
#include "engine/World.h"
#include "engine/camera/CameraBrain.h"
#include "engine/camera/TargetGroup.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/object/Describe.h"
#include "presentation/CameraBrainController.h"
#include "scripting/Scripted.h"

struct Lever : Component, IActiveStateProvider {
    Event<>& OnActiveChanged() override { return onActiveChanged; }
    bool isActive() const override { return isOn; }
    void Set(bool on)
    {
        isOn = on;
        onActiveChanged();
    }

    Event<> onActiveChanged;
    bool isOn = false;
};
COMPONENT(Lever);

class CameraZonesTest : public World {
protected:
    // Tells listeners where the hero is but moves no object, so triggers do not notice it.
    static void HeroAt(float x, float z)
    {
        Messenger::Dispatch(NPlayerPositionChange{.position = {x, 0, z}});
    }
};

TEST_F(CameraZonesTest, AZoneShowsItsViewWhileItIsActive)
{
    SceneObject& brain = Make(
        R"({"name": "Eye", "components": {"Camera": {}, "CameraBrain": {}, "CameraBrainController": {"brain": "Eye"}}})");
    SceneObject& zone = Make(R"({"name": "Zone", "components": {"Lever": {}, "CameraZone": {
            "activator": "Zone", "camera": "Zone/View", "cameraInDuration": 3, "cameraOutDuration": 0.5}},
        "children": [{"name": "View", "components": {"VirtualCamera": {}}}]})");
    auto& view = *zone.Find("View")->Get<VirtualCamera>();
    // The view was authored switched on, and the zone has already switched it off although the
    // level has not begun.
    EXPECT_FALSE(view.enabled()) << "a level would begin with it";
    BeginLevel(zone);
    EXPECT_FALSE(view.enabled());
    zone.Get<Lever>()->Set(true);
    EXPECT_TRUE(view.enabled());
    // The brain takes the duration of the change at hand: 3 seconds on the way in and 0.5 on the
    // way out.
    EXPECT_EQ(brain.Get<CameraBrain>()->blendTime, 3);
    zone.Get<Lever>()->Set(false);
    EXPECT_FALSE(view.enabled());
    EXPECT_EQ(brain.Get<CameraBrain>()->blendTime, 0.5f);
}

TEST_F(CameraZonesTest, TheDeeperTheHeroIsInAZoneTheMoreOfItsViewIsSeen)
{
    Make(
        R"({"name": "Usual", "components": {"VirtualCamera": {"follow": "Usual"}, "MainVirtualCamera": {}}})");
    Frames();
    // Share is the weight that the zone's own camera ends up with: 0 outside, 0.7 in the core and
    // in proportion between. At x = -8 the hero is 2 inside of 4, so he gets 0.35; at z = 5 he is
    // 1 inside of 2, which gives the same. For the sphere the distance from the middle counts: 7.9
    // and 7.9 make about 11.2, outside the radius of 10 although each number alone is below it.
    struct {
        const char* collider;
        Vector2 place;
        float share;
    } cases[] = {
        // 20 wide, 12 deep; the core begins 4 inside, and 2 along z
        {R"("BoxCollider": {"isTrigger": true, "size": [20, 2, 12]})", {11, 0}, 0},
        {R"("BoxCollider": {"isTrigger": true, "size": [20, 2, 12]})", {-8, 0}, 0.35f},
        {R"("BoxCollider": {"isTrigger": true, "size": [20, 2, 12]})", {0, 5}, 0.35f},
        {R"("BoxCollider": {"isTrigger": true, "size": [20, 2, 12]})", {3, 1}, 0.7f},
        {R"("SphereCollider": {"isTrigger": true, "radius": 10})", {7.9f, 7.9f}, 0},
        {R"("SphereCollider": {"isTrigger": true, "radius": 10})", {0, -8}, 0.35f},
        {R"("SphereCollider": {"isTrigger": true, "radius": 10})", {1, 5}, 0.7f},
    };
    for (const auto& each : cases) {
        SceneObject& zone =
            Make((R"({"name": "Zone", "components": {"Lever": {}, )" + std::string(each.collider) +
                  R"(, "BlendableCameraZone": {"activator": "Zone", "camera": "Zone/Mix",
                "zoneCamera": "Zone/Mix/Own", "defaultCamera": "Zone/Mix/Usual", "zoneBlendDistance": 4,
                "zoneBlendDistanceVerticalMultiplier": 0.5}},
            "children": [{"name": "Mix", "components": {"MixingCamera": {}}, "children": [
                {"name": "Own", "components": {"VirtualCamera": {}}},
                {"name": "Usual", "components": {"VirtualCamera": {}}}]}]})")
                     .c_str());
        // Set without the event, so the zone has to ask for the state itself when the level
        // begins.
        zone.Get<Lever>()->isOn = true;
        BeginLevel(zone);
        HeroAt(each.place.x, each.place.y);
        auto& mix = *zone.Find("Mix")->Get<MixingCamera>();
        Frames(5);
        // Five frames may bring at most half of the final weight, which rules out a jump.
        EXPECT_LE(mix.weight(0), each.share * 0.5f); // it takes its time
        Play(5);
        EXPECT_NEAR(mix.weight(0), each.share, 0.01f)
            << each.collider << " " << each.place.x << " " << each.place.y;
        // The two cameras share a total weight of 1.
        EXPECT_NEAR(mix.weight(1), 1 - each.share, 0.01f);

        zone.Get<Lever>()->Set(false);
        EXPECT_LT(mix.priority, 0);
        // This is the core, where an active zone would move towards 0.7. A zone that is off must
        // keep its weights, so the picture does not shift while another camera takes over.
        HeroAt(0, 0);
        Play(5);
        EXPECT_NEAR(mix.weight(0), each.share, 0.01f);
        // The paths in the JSON begin with the name Zone, so the old zone must be gone before the
        // next one is made.
        DestroyNow(&zone);
    }
}

TEST_F(CameraZonesTest, AFollowerStaysBehindItsZonesLimit)
{
    // The box covers z from -35 to -25, so a follower at -10 is free of the limit.
    Make(R"({"name": "Zone", "position": [0, 0, -30], "components": {
        "BoxCollider": {"isTrigger": true, "size": [10, 4, 10]}, "CameraZMin": {"positionMinZ": -22}}})");
    SceneObject& follower = Make(R"({"components": {"SphereCollider": {}, "SimpleCameraMover": {}}})");
    HeroAt(0, -10);
    EXPECT_EQ(follower.transform().position().z, -10);
    HeroAt(0, -30);
    // The follower goes along with the message at once; the limit takes hold in the frames after
    // it, when the trigger has been felt.
    EXPECT_EQ(follower.transform().position().z, -30);
    Frames(2);
    EXPECT_EQ(follower.transform().position().z, -22);
}

TEST_F(CameraZonesTest, APointIsShownTooWhileSomebodyIsNear)
{
    SceneObject& group = Make(R"({"components": {"TargetGroup": {}, "CameraGroupController": {}}})");
    SceneObject& place = Make(R"({"components": {
        "BoxCollider": {"isTrigger": true, "size": [4, 4, 4]}, "AddToCameraGroupOnTrigger": {"weight": 2}}})");
    // Counts how often the place is a member, and not just whether it is, so that two guests
    // adding it twice would show up as 2.
    auto isShown = [&] {
        Frames(2);
        int count = 0;
        for (const TargetGroup::Member& each : group.Get<TargetGroup>()->members)
            count += each.target == &place;
        return count;
    };
    const char* guest = R"({"layer": "Player", "components": {"SphereCollider": {}}})";
    // Stands inside the box as well, but not on the Player layer, so it does not count as a guest.
    Make(R"({"components": {"SphereCollider": {}}})");
    EXPECT_EQ(isShown(), 0);
    SceneObject &first = Make(guest), &second = Make(guest);
    EXPECT_EQ(isShown(), 1);
    // The box ends 2 from the middle, so 9 is well outside. The place must stay as long as the
    // second guest is there.
    first.transform().SetPosition({9, 0, 0});
    EXPECT_EQ(isShown(), 1);
    // Leaves by being switched off and not by walking away, and has to be counted out all the
    // same.
    second.SetActive(false);
    EXPECT_EQ(isShown(), 0);
}
