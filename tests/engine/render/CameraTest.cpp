/*
 * Checks the camera's mathematics, the choice of what it draws and the shape of generated meshes.
 * Points are sent to the screen and back through a ray, and bounds are held against the frustum.
 * Watcher components record which camera is about to render them. The mesh test needs no world: it
 * measures each closed shape by its volume.
 */
#include "engine/render/Camera.h"
#include "engine/World.h"
#include "engine/object/Scene.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/window/Screen.h"

#include <functional>

#include <gmock/gmock.h>

// The label tells in a failure which of several cases went wrong.
static void ExpectNear(Vector3 actual, Vector3 expected, const char* what)
{
    EXPECT_LT(glm::distance(actual, expected), 0.01f)
        << what << ": " << actual.x << ", " << actual.y << ", " << actual.z;
}

TEST_F(World, PlacesOnTheScreenLeadBackIntoTheWorld)
{
    Screen::SetSize(1000, 500);
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.transform().SetPose({3, 2, -5}, Math::Euler({20, 30, 0}));

    struct Case {
        const char* what;
        std::function<void()> set;
    };
    // The cases run in this order on one camera and build on each other: the lens shift is still
    // set when the viewport is halved, and the own projection starts from both. The last case has
    // to reset the projection, or the sheared matrix would stay in force.
    for (const Case& each : std::initializer_list<Case>{
             {"plain", [] {}},
             {"lens shift",
              [&] {
                  camera.lensShift = {0.2f, -0.1f};
              }},
             {"half the screen",
              [&] {
                  camera.viewport = {0.5f, 0, 0.5f, 1};
              }},
             {"own projection",
              [&] {
                  Matrix4 sheared = camera.projection();
                  // glm counts columns first, so this changes how much x depends on depth and puts
                  // the view off centre.
                  sheared[2][0] -= 0.3f;
                  camera.SetProjection(sheared);
              }},
             {"orthographic",
              [&] {
                  camera.ResetProjection();
                  camera.orthographic = true;
              }},
         }) {
        each.set();
        Vector3 world = camera.transform().ToWorld({1, 0.5f, 7});
        Vector3 screen = camera.WorldToScreen(world);
        // The depth on the screen is the distance ahead of the camera in world units, the 7 from
        // above, and not a value squeezed into 0 to 1.
        EXPECT_NEAR(screen.z, 7, 0.001f) << each.what;
        Ray ray = camera.ScreenRay({screen.x, screen.y});
        // The dot product gives the distance along the ray to the place nearest to the point. If
        // the ray is right, that place is the point itself.
        ExpectNear(ray.At(glm::dot(world - ray.origin, ray.direction)), world, each.what);
        EXPECT_TRUE(camera.frustum().Sees({world, Vector3(0.1f)})) << each.what;
    }
}

TEST_F(World, ThePictureIsRightWayRound)
{
    Screen::SetSize(1000, 500);
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    ExpectNear(camera.WorldToScreen({0, 0, 5}), {500, 250, 5}, "ahead");
    EXPECT_GT(camera.WorldToScreen({1, 0, 5}).x, 500);
    EXPECT_GT(camera.WorldToScreen({0, 1, 5}).y, 250);
    EXPECT_LT(camera.WorldToScreen({0, 0, -5}).z, 0);
    EXPECT_FALSE(camera.frustum().Sees({{0, 0, -5}, {1, 1, 1}}));
    EXPECT_FALSE(camera.frustum().Sees({{50, 0, 5}, {1, 1, 1}}));
    // The second vector is the reach to each side of the centre. With 50 the box extends from x =
    // 50 back to 0, into the view, though its centre is as far out as before.
    EXPECT_TRUE(camera.frustum().Sees({{50, 0, 5}, {50, 1, 1}}));

    // A lens moved right shows more of what is there, so things wander left.
    camera.lensShift.x = 0.5f;
    // The shift counts in widths of the picture: 0.5 of 1000 pixels moves the middle from 500 to
    // 0.
    EXPECT_NEAR(camera.WorldToScreen({0, 0, 5}).x, 0, 0.01f);
}

TEST_F(World, OnlyWhatACameraSeesIsToldSo)
{
    // Static because a local struct can't use the ordinary variables of the function around it;
    // therefore it also has to be emptied by hand.
    static std::vector<std::string> told;
    told.clear();
    struct Watcher : Component {
        void OnWillRender(Camera& camera) override { told.push_back(name() + " by " + camera.name()); }
    };
    Mesh box({MeshShape()});
    auto add = [&](const char* name, Vector3 place) -> MeshRenderer& {
        SceneObject& object = SceneObject::Create(name);
        object.transform().SetPosition(place);
        object.Add<Watcher>();
        MeshRenderer& renderer = object.Add<MeshRenderer>();
        renderer.mesh = &box;
        return renderer;
    };
    Camera& second = SceneObject::Create("Second").Add<Camera>();
    // Second is created first but renders last because of its greater depth, and its mask leaves
    // it nothing but the birds. First sees the bird as well, so that one is told twice.
    second.depth = 1;
    second.cullingMask.bits = Layers::Mask("Birds");
    SceneObject::Create("First").Add<Camera>();

    add("Seen", {0, 0, 5});
    add("Behind", {0, 0, -5});
    add("Bird", {0, 0, 6}).object().SetLayer(Layers::Named("Birds"));
    add("Off", {0, 0, 5}).renderingOff = true;
    add("Disabled", {0, 0, 5}).SetEnabled(false);
    // The object is behind the camera at z = -5, but bounds that reach 9 to each side come forward
    // to z = 4 and into view.
    add("Widened", {0, 0, -5}).SetBounds({{0, 0, 0}, {9, 9, 9}});
    Frames();
    EXPECT_THAT(told,
                testing::ElementsAre("Seen by First", "Bird by First", "Widened by First", "Bird by Second"));
}

TEST(MeshTest, EveryShapeIsClosedAndFacesOutwards)
{
    using Kind = MeshShape::Kind;
    struct Case {
        MeshShape shape;
        float volume;
    };
    MeshShape hat, board;
    hat.kind = Kind::Turned;
    // Each point is a radius and a height, so this is a cylinder of radius 0.5 and height 1 with a
    // volume of pi / 4. The order of the points must not turn it inside out.
    hat.points = {{0.5f, 1}, {0.5f, 0}}; // authored from the top down
    hat.sides = 128;
    board.kind = Kind::Cut;
    // The 2 by 2 square has an area of 4, the notch takes away a triangle of 1, and a depth of 0.5
    // leaves a volume of 1.5. The reversed copy below must give the same.
    board.points = {{0, 0}, {2, 0}, {2, 2}, {1, 1}, {0, 2}}; // with a notch
    board.size = {1, 1, 0.5f};
    MeshShape turned = board;
    std::reverse(turned.points.begin(), turned.points.end());
    for (const Case& each : std::initializer_list<Case>{
             {{.kind = Kind::Box, .size = {1, 2, 3}, .rotation = Math::Euler({10, 20, 30})}, 6},
             {{.kind = Kind::Ball, .sides = 64}, Math::pi / 6},
             {{.kind = Kind::Column, .sides = 128}, Math::pi / 4},
             {{.kind = Kind::Cone, .sides = 128}, Math::pi / 12},
             {hat, Math::pi / 4},
             {board, 1.5f},
             {turned, 1.5f},
         }) {
        Mesh mesh({each.shape});
        float volume = 0;
        for (size_t i = 0; i < mesh.indices().size(); i += 3) {
            const Mesh::Vertex *a = &mesh.vertices()[mesh.indices()[i]],
                               *b = &mesh.vertices()[mesh.indices()[i + 1]],
                               *c = &mesh.vertices()[mesh.indices()[i + 2]];
            // Adds up the signed tetrahedra between the origin and each triangle. The sum is the
            // volume only if the surface is closed and wound outwards throughout; a missing or
            // flipped face would change it.
            volume += glm::dot(a->position, glm::cross(b->position, c->position)) / 6;
            // The normal has to point to the side from which the winding shows the face. A
            // triangle without area gives 0 and fails too.
            EXPECT_GT(glm::dot(a->normal, glm::cross(b->position - a->position, c->position - a->position)),
                      0);
        }
        EXPECT_NEAR(volume, each.volume, 0.01f) << int(each.shape.kind);
    }
}
