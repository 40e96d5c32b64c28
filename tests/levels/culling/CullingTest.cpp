/*
 * Checks which boxes count as seen by the camera, and what follows for things that take their
 * visibility from a box around them or from a part of a divided group. Tests register volumes,
 * turn or move the view, run frames and read the flags. Finding and applying take one camera
 * update each, so a change normally shows after two frames. The culling system is reached through
 * static calls, so the water line, the pause and the registered volumes are shared by whatever
 * uses it.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/camera/CameraBrain.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "levels/culling/CullableStatics.h"
#include "levels/culling/CullingSystem.h"
#include "levels/culling/InheritedCulling.h"
#include "tunes/TuneTarget.h"

/// A camera at the origin that looks north.
class CullingTest : public World {
protected:
    CullingTest()
    {
        Make(R"({"name": "Eye", "tag": "MainCamera", "components": {"Camera": {}, "CameraBrain": {}}})");
        SceneObject& view = SceneObject::Create("View");
        view.Add<VirtualCamera>();
        eye = &view.transform();
    }

    // Takes the full size and stores half of it: {2, 2, 2} becomes extents of 1. The box is set
    // before registering, and the volume is handed over by reference, so it must live as long as
    // it is registered.
    static DummyVolume& Add(DummyVolume& volume, Vector3 center, Vector3 size)
    {
        volume.box = {center, size / 2.f};
        CullingSystem::AddCullable(volume);
        return volume;
    }

    /// One camera update to test the boxes, one to apply what was found.
    static void Look() { Frames(2); }

    // Belongs to the virtual camera "View", not to the object called "Eye"; moving it is how tests
    // move the picture.
    Transform* eye;
};

TEST_F(CullingTest, BoxesAreSeenWhereTheCameraLooksAndAtOnceAfterACut)
{
    DummyVolume ahead, behind, flat;
    Add(ahead, {0, 0, 20}, {2, 2, 2});
    Add(behind, {0, 0, -20}, {2, 2, 2});
    EXPECT_TRUE(CullingSystem::IsVisible(behind.bounds())); // nothing has been shown yet
    Look();
    EXPECT_TRUE(ahead.isVisible);
    EXPECT_FALSE(behind.isVisible);
    EXPECT_FALSE(CullingSystem::IsVisible(behind.bounds()));

    // Half a turn at once counts as a cut, so a single Frames() must do where Look() runs two.
    eye->SetRotation(Math::AngleAxis(180, Math::up));
    Frames();
    EXPECT_FALSE(ahead.isVisible);
    EXPECT_TRUE(behind.isVisible);
    // Taking a volume out doesn't make it visible again; it keeps the last answer.
    CullingSystem::RemoveCullable(ahead);
    Look();
    EXPECT_FALSE(ahead.isVisible);
}

TEST_F(CullingTest, WhatIsUnderWaterDoesntCount)
{
    eye->SetPosition({0, -30, 0}); // sees 9 metres up and down at these boxes
    DummyVolume deep, tall;
    // At these boxes the view reaches from -39 to -21. The deep box spans -32 to -28, the tall one
    // -35 to 15. With the water at 0, the part of the tall one above it starts far over the
    // picture's upper edge.
    Add(deep, {0, -30, 20}, {2, 4, 2});
    Add(tall, {0, -10, 20}, {2, 50, 2});
    CullingSystem::SetWaterLine(0);
    Look();
    EXPECT_FALSE(deep.isVisible || tall.isVisible);

    // Now the tall box shows between -25 and -21. The deep one is still below the line, but is
    // treated as flat at -25, which is in view.
    CullingSystem::SetWaterLine(-25);
    DummyVolume other;
    Add(other, {0, 0, 20}, {2, 2, 2}); // all are measured again
    Look();
    EXPECT_TRUE(deep.isVisible && tall.isVisible); // the deep one lies flat on the water
}

TEST_F(CullingTest, APauseHidesAllAndGivesBackWhatWasSeen)
{
    DummyVolume ahead, behind, added;
    Add(ahead, {0, 0, 20}, {2, 2, 2});
    Add(behind, {0, 0, -20}, {2, 2, 2});
    Look();
    CullingSystem::CullEverythingAndDisableCulling();
    // The second call must not take the hidden state for what was seen before, or nothing would
    // come back afterwards.
    CullingSystem::CullEverythingAndDisableCulling();
    Add(added, {0, 0, -30}, {2, 2, 2});
    Look();
    EXPECT_FALSE(ahead.isVisible || behind.isVisible || added.isVisible);
    EXPECT_FALSE(CullingSystem::IsVisible(ahead.bounds()));

    CullingSystem::ReenableCulling();
    // A volume added during the pause has not been measured yet and comes back visible; the next
    // look finds it behind the camera.
    EXPECT_TRUE(ahead.isVisible && added.isVisible);
    EXPECT_FALSE(behind.isVisible);
    Look();
    EXPECT_FALSE(added.isVisible);
}

TEST_F(CullingTest, MovingThingsAreSeenWithTheSmallestBoxAroundThem)
{
    DummyVolume wide, small;
    Add(wide, {0, 0, 0}, {100, 100, 100});
    Add(small, {0, 0, -20}, {10, 10, 10});
    Look();
    // Both boxes hold this point and the smaller wins. With a size of 20 along z the small box,
    // from -25 to -15, no longer suffices, so the wide one is chosen. At 200 neither fits and the
    // result is null.
    EXPECT_EQ(CullingSystem::GetBoundingCullable({0, 0, -20}), &small);
    EXPECT_EQ(CullingSystem::GetBoundingCullable({0, 0, -20}, {0, 0, 20}), &wide);
    EXPECT_EQ(CullingSystem::GetBoundingCullable({0, 0, 200}), nullptr);

    InheritedCulling bird;
    bird.Update({{0, 0, -20}, Vector3(1)}, true);
    EXPECT_TRUE(bird.IsVisible()); // it has only just come
    Frames();
    bird.Update({{0, 0, -20}, Vector3(1)}, true);
    EXPECT_FALSE(bird.IsVisible());
    // At z 10 the bird has left the small box and is held by the wide one, which surrounds the
    // camera. These updates come without the second argument, so it gets three frames to notice.
    for (int i = 0; i < 3; ++i, Frames())
        bird.Update({{0, 0, 10}, Vector3(1)});
    EXPECT_TRUE(bird.IsVisible());
    bird.Update({{0, 0, -20}, Vector3(1)});
    // With both boxes gone there is nothing to inherit from, and the bird counts as visible.
    CullingSystem::RemoveCullable(wide);
    CullingSystem::RemoveCullable(small);
    EXPECT_TRUE(bird.IsVisible());
}

TEST_F(CullingTest, WhatStandsAmongStaticThingsRestsWithThem)
{
    DummyVolume wood;
    Add(wood, {0, 0, 20}, {20, 20, 20});
    SceneObject& stone =
        Make(R"({"position": [0, 0, 20], "components": {"TuneTarget": {}, "InheritedCulledObject": {
        "isStatic": true, "tuneTargets": ["."], "sceneObjectsToDeActivate": ["Moss"]}}, "children": [{"name": "Moss"}]})");
    // Seen, hidden and seen again, so that both directions of the change are covered, for the tune
    // target as well as for the moss.
    for (bool isSeen : {true, false, true}) {
        eye->SetRotation(Math::AngleAxis(isSeen ? 0 : 180, Math::up));
        Frames(101); // it looks for its surroundings now and then
        EXPECT_EQ(stone.Get<TuneTarget>()->IsVisible, isSeen);
        EXPECT_EQ(stone.Find("Moss")->activeSelf(), isSeen);
    }
    CullingSystem::RemoveCullable(wood);
}

TEST_F(CullingTest, StaticThingsAreDividedAndHiddenPartByPart)
{
    SceneObject& meadow = Make(R"({"name": "Meadow", "components": {"CullableStatics": {}}, "children": [
        {"name": "Grass", "position": [0, 0, -60], "row": {"count": 25, "to": [0, 0, 60]}, "components": {"SpriteRenderer": {}}}]})");
    Look();
    int hidden = 0;
    for (Renderer* each : meadow.GetAllInChildren<Renderer>()) {
        bool isBehind = each->transform().position().z < -20;
        bool isAhead = each->transform().position().z > 1;
        hidden += each->renderingOff;
        // Grass beyond -20 must be off and grass past 1 must be on. In between either is accepted,
        // because a part may reach across the camera: -60 must be hidden, -10 may be, 10 must not.
        EXPECT_TRUE(isBehind ? each->renderingOff : !isAhead || !each->renderingOff)
            << each->transform().position().z;
    }
    // Without this the loop would also pass if no renderer had been found.
    EXPECT_GT(hidden, 5);
    DestroyNow(&meadow);
    Look();
    // A destroyed meadow must take its boxes along. Either the system is no longer ready or no box
    // is found where grass stood.
    EXPECT_FALSE(CullingSystem::isReady() && CullingSystem::GetBoundingCullable({0, 0, 10}));
}
