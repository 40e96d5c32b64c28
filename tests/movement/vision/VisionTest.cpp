/*
 * Sets up small spheres as targets and walls and checks three ways of seeing: a guard's list of
 * visible targets, a cone that answers for single places and draws itself, and a disc that spreads
 * over the ground around its centre. The guard searches at intervals, so time has to pass or
 * SearchForTargets has to be called before the list changes. The cone and the disc are checked
 * through the vertices or bounds of their meshes.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "movement/vision/FieldOfView.h"
#include "movement/vision/FieldOfViewController.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

// A mark without behaviour, for asking about visible targets by component.
struct Duck : Component {};

class VisionTest : public World {
protected:
    static SceneObject& Put(const char* name, Vector3 place, const char* layer = "Default")
    {
        SceneObject& object = SceneObject::Create(name);
        object.SetLayer(Layers::Named(layer));
        object.transform().SetPosition(place);
        object.Add<SphereCollider>().SetRadius(0.2f);
        return object;
    }

    // A target may be destroyed while it is still listed, so an empty reference becomes "gone"
    // instead of being followed.
    static std::vector<std::string> Seen(const FieldOfView& eyes)
    {
        std::vector<std::string> names;
        for (const Ref<SceneObject>& each : eyes.visibleTargets())
            names.push_back(each ? each->name() : "gone");
        return names;
    }
};

TEST_F(VisionTest, EyesFindWhatIsBeforeThemAndNotHidden)
{
    // An angle of 90 means 45 to either side. "aside" is about 76 degrees off and "far" is 7 away
    // with a radius of 6. "behind" is at distance 1, within the proximity radius of 1.5, where the
    // direction doesn't matter.
    auto& eyes = *Make(R"({"name": "Guard", "components": {"FieldOfView": {
        "viewRadius": 6, "viewAngle": 90, "isCheckingCloseProximity": true, "proximityRadius": 1.5,
        "obstacleMask": ["Wall"], "targetMask": ["Default"]}}})")
                      .Get<FieldOfView>();
    Put("ahead", {0, 0, 4}).Add<Duck>();
    Put("aside", {4, 0, 1});
    Put("far", {0, 0, 7});
    Put("behind", {0, 0, -1});
    Put("hidden", {2, 0, 4});
    // Seen from above, this is exactly halfway from the guard to "hidden".
    SceneObject& wall = Put("wall", {1, 1, 2}, "Wall");

    // Nothing is seen yet after 0.15 seconds; the first search falls between that and 0.25.
    Play(0.15f);
    EXPECT_FALSE(eyes.canSeeTarget());
    Play(0.1f);
    EXPECT_THAT(Seen(eyes), ElementsAre("behind", "ahead"));
    EXPECT_EQ(eyes.GetVisible<Duck>().size(), 1u);
    EXPECT_EQ(eyes.TryGetVisible<Duck>([](Duck&) { return false; }), nullptr);

    // With the wall gone "hidden" becomes the third target. The search is called directly, so the
    // test needn't wait for the next one.
    Destroy(&wall);
    Frames();
    eyes.SearchForTargets();
    EXPECT_EQ(eyes.visibleTargets().size(), 3u);
    eyes.SetEnabled(false);
    EXPECT_THAT(Seen(eyes), IsEmpty());
}

TEST_F(VisionTest, AreasEndAtObstacles)
{
    Put("wall", {0, 0, 3}, "Wall").Get<SphereCollider>()->SetRadius(1);
    auto* cone = Make(R"({"name": "Cone", "components": {"MeshRenderer": {}, "FieldOfViewArea": {
        "viewRadius": 5, "viewAngle": 90, "drawRayCount": 4, "obstacleMask": ["Wall"], "meshRenderer": "Cone"}}})")
                     .Get<FieldOfViewArea>();
    // The wall's near side is at z = 2, so 1.9 is before it and 4.5 behind it. At x = 3 the 45
    // degree edge runs between z = 2.9 and 3.1. The last place is about 5.09 away, just beyond the
    // radius of 5.
    const std::pair<Vector3, bool> places[] = {{{0, 0, 1.9f}, true}, {{0, 0, 4.5f}, false},
                                               {{3, 0, 3.1f}, true}, {{3, 0, 2.9f}, false},
                                               {{0, 0, -1}, false},  {{3.6f, 0, 3.6f}, false}};
    for (const auto& [place, isVisible] : places)
        EXPECT_EQ(cone->IsPositionVisible(place), isVisible) << place.x << ", " << place.z;

    cone->SetVisible(true, false); // drawn from now on
    Frames(2);
    const std::vector<Mesh::Vertex>& rim = cone->Get<MeshRenderer>()->mesh->vertices();
    // Four sections need five rays, and the centre makes six vertices. Vertex 3 is therefore the
    // middle ray and vertex 1 an outermost one, which meets no wall.
    ASSERT_EQ(rim.size(), 6u);
    EXPECT_NEAR(rim[3].position.z, 2, 0.01f); // the middle ray stops at the wall
    EXPECT_NEAR(glm::length(rim[1].position), 5, 0.01f);
}

TEST_F(VisionTest, TheDiscGrowsToTheWallsLiesOnTheGroundAndGoes)
{
    SceneObject& floor = SceneObject::Create("Floor");
    floor.SetLayer(Layers::Named("Ground"));
    // The box is 1 high, so the ground is at -1.
    floor.transform().SetPosition({0, -1.5f, 0});
    floor.Add<BoxCollider>().SetSize({20, 1, 20});
    Put("wall", {0, 0, 3}, "Wall").Get<SphereCollider>()->SetRadius(1);
    SceneObject& music = Make(R"({"name": "Music", "components": {
        "MeshRenderer": {"materials": []}, "FieldOfViewController": {"discMesh": "Music", "centerTransform": "Music",
        "maxDiscRadius": 4, "boneCount": 5, "rayColliderMasks": ["Wall"], "groundMask": ["Ground"]}}})");
    auto& disc = *music.Get<FieldOfViewController>();
    auto& shown = *music.Get<MeshRenderer>();
    disc.SetVisible(false, true);
    Play(0.3f);
    EXPECT_FALSE(shown.enabled());

    disc.SetVisible(true, true);
    Play(0.1f);
    // After 0.1 seconds the disc is still growing and hasn't reached its radius of 4.
    EXPECT_LT(shown.mesh->bounds().extents.x, 3.9f);
    Play(1);
    Vector3 low = shown.mesh->bounds().min(), high = shown.mesh->bounds().max();
    // Full radius backwards, but forwards only to the wall's near side at 3 - 1 = 2. Both heights
    // are that of the ground.
    EXPECT_NEAR(low.z, -4, 0.05f);
    EXPECT_NEAR(high.z, 2, 0.05f);
    EXPECT_NEAR(low.y, -1, 0.1f);
    EXPECT_NEAR(high.y, -1, 0.1f);

    // Shown again before it has finished vanishing; the hiding already begun must not switch the
    // renderer off later.
    disc.SetVisible(false, true);
    Play(0.1f);
    disc.SetVisible(true, true);
    Play(0.3f);
    EXPECT_TRUE(shown.enabled());

    disc.SetVisible(false, false);
    Play(0.3f);
    // The ground is now at 1 and the centre at 2. The mesh is measured from its object, so the
    // right height is again -1; the old ground would give -3.
    music.transform().SetPosition({0, 2, 0});
    floor.transform().SetPosition({0, 0.5f, 0});
    Frames(2);
    disc.SetVisible(true, false); // a beat of the drum on a hill: at once as high as the ground there
    Frames();
    EXPECT_NEAR(shown.mesh->bounds().min().y, -1, 0.1f);

    Material own, alarm, panic;
    shown.materials = {&own};
    // Taking away an override that was never set must change nothing. The second override must not
    // store the first as the original, or the last call would bring back the alarm and not the
    // disc's own material.
    disc.SetMaterialOverride(nullptr);
    disc.SetMaterialOverride(&alarm);
    disc.SetMaterialOverride(&panic);
    EXPECT_EQ(shown.materials[0], &panic);
    disc.SetMaterialOverride(nullptr);
    EXPECT_EQ(shown.materials[0], &own);
}
