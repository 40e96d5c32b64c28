/*
 * Renders small scenes and compares single pixels. The fixture sets up an orthographic camera, a
 * box mesh and an opaque and a transparent green material. A test changes the scene and calls
 * At(), which saves the next frame as a PNG, reads it back and returns one pixel as text. Each
 * call runs a frame of its own, so consecutive calls show the effect of what was changed between
 * them.
 */
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Drawing.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "engine/run/Log.h"
#include "engine/window/Screen.h"

/// Small pictures of a plain scene, looked at pixel by pixel.
class PictureTest : public World {
protected:
    PictureTest()
    {
        Screen::SetSize(80, 40);
        camera.orthographic = true;
        // This is half the height of the view: 4 units on 40 pixels. The origin is at pixel (40,
        // 20), and a box at x = 2 is centred on pixel 60.
        camera.orthographicSize = 2; // 10 pixels a unit
        camera.background = Camera::Background::Color;
        plain.shader = "Plain";
        plain.values.SetColor("_Color", {0, 1, 0});
        // Copied after the shader and the colour are set, so it differs from plain in its
        // transparency alone.
        clear = plain.Copy();
        clear->transparent = true;
    }

    template <class T>
    static T& Add(Vector3 place)
    {
        SceneObject& object = SceneObject::Create("Thing");
        object.transform().SetPosition(place);
        return object.Add<T>();
    }

    MeshRenderer& AddBox(Vector3 place, Material& material)
    {
        MeshRenderer& renderer = Add<MeshRenderer>(place);
        renderer.mesh = &box;
        renderer.materials = {&material};
        return renderer;
    }

    /// What stands at a place of the next frame, as "r g b" in tenths.
    std::string At(float x, float y)
    {
        Files::Path file = testing::TempDir() + "picture-" +
                           testing::UnitTest::GetInstance()->current_test_info()->name() + ".png";
        // Asked for before the frame runs, because it is the coming frame that gets saved.
        Drawing::SavePicture(file);
        Frames();
        std::string problem;
        // An unreadable file becomes empty data. The decoder then fails, and its problem is
        // returned in place of a colour, so the failed comparison shows the reason.
        std::unique_ptr<Texture> picture = Texture::FromPng(Files::Read(file).value_or(""), problem);
        if (!picture)
            return problem;
        Color color = picture->Pixel(int(x), int(y));
        // Rounding to tenths hides the steps of 8-bit channels: a half is stored as 127 or 128 of
        // 255 and gives 5 either way.
        auto digit = [](float share) { return std::to_string(int(share * 10 + 0.5f)); };
        return digit(color.r) + " " + digit(color.g) + " " + digit(color.b);
    }

    Mesh box{std::vector<MeshShape>{MeshShape()}};
    Material plain;
    std::unique_ptr<Material> clear;
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
};

TEST_F(PictureTest, ValuesComeFromTheRendererThenTheMaterial)
{
    AddBox({-2, 0, 5}, plain);
    MeshRenderer& overridden = AddBox({0, 0, 5}, plain);
    overridden.overrides.SetColor("_Color", {1, 0, 0});
    MeshRenderer& own = AddBox({2, 0, 5}, plain);
    // The renderer gets a material of its own here; the box on the left still uses the shared one
    // and has to stay green.
    own.OwnMaterial().values.SetColor("_Color", {0, 0, 1});
    // A negative scale reverses the winding of the triangles, so without a correction the front
    // faces would be taken for back faces.
    own.transform().SetLocalScale({-1, 1, 1}); // a mirrored thing is not inside out
    EXPECT_EQ(At(20, 20), "0 10 0");
    EXPECT_EQ(At(40, 20), "10 0 0");
    EXPECT_EQ(At(60, 20), "0 0 10");
    EXPECT_EQ(At(40, 35), "0 0 0");

    overridden.color.a = 0; // faded away
    EXPECT_EQ(At(40, 20), "0 0 0");

    clear->values.SetColor("_Color", {1, 0, 0, 0.5f});
    // Each further material draws the same mesh once more over the one before. Red at a half over
    // full blue leaves half of each.
    own.materials = {&plain, clear.get()}; // a second layer of paint
    EXPECT_EQ(At(60, 20), "5 0 5");
}

TEST_F(PictureTest, ThingsDrawnTogetherLookAsTheyDoAlone)
{
    auto add = [&](float x) -> MeshRenderer& {
        MeshRenderer& bare = Add<MeshRenderer>({x, 0, 5});
        bare.mesh = &box;
        return bare;
    };
    MeshRenderer& turned = add(0);
    turned.overrides.SetColor("_Color", {1, 0.6f, 0});
    turned.transform().SetLocalScale({-1, 0.5f, 1});
    turned.transform().SetEuler({30, 20, 0});
    // Remembered while the box is the only thing drawn. Its mirrored, uneven scale and its turn
    // would show if they got lost when it is drawn with others.
    std::string alone = At(40, 20);
    EXPECT_NE(alone, "0 0 0");
    int calls = Drawing::LastCost().calls;

    add(2);
    EXPECT_EQ(At(40, 20), alone);
    EXPECT_NE(At(60, 20), alone);
    // The second box has the same mesh and no material either, so both must fit into the same
    // number of draw calls, although one of them overrides its colour.
    EXPECT_EQ(Drawing::LastCost().calls, calls);
}

TEST_F(PictureTest, LinesFaceTheCamera)
{
    LineRenderer& line = Add<LineRenderer>({0, 0, 5});
    line.points = {{-3, 0, 0}, {3, 0, 0}};
    line.width = 1;
    line.color = {1, 0, 0};
    for (float turn : {0, 45, 90}) {
        line.transform().SetEuler({turn, 0, 0});
        // With a width of 1 the line covers rows 15 to 25, whichever way its object is turned
        // about x. A flat strip that turned along would be seen edge-on at 90 degrees.
        EXPECT_EQ(At(60, 23), "10 0 0");
        EXPECT_EQ(At(60, 27), "0 0 0");
    }
}

TEST_F(PictureTest, TransparentThingsAreSortedByDistanceAxisAndOrder)
{
    MeshRenderer& near = AddBox({0, 0, 5}, *clear);
    // Multiplied with the green material this gives a green of 0.5 at half opacity. Over the red
    // sprite that makes 0.5 red and 0.25 green, which is rounded to "5 3 0".
    near.color = {1, 0.5f, 1, 0.5f};
    Texture red(1, 1);
    red.SetPixel(0, 0, {1, 0, 0});
    SpriteRenderer& far = Add<SpriteRenderer>({0, 0.4f, 8});
    far.sprite = &red.wholeSprite();
    far.transform().SetLocalScale({300, 300, 1});
    EXPECT_EQ(At(40, 20), "5 3 0"); // the box over the sprite

    camera.sorting = Camera::Sorting::Axis;
    // Along this axis the sprite at y = 0.4 comes before the box at 0, so it counts as nearer and
    // is drawn last, although it is farther from the camera.
    camera.sortAxis = {0, -1, 0};
    EXPECT_EQ(At(40, 20), "10 0 0"); // the higher one is nearer now
    // The order outranks the axis, so the box is on top again.
    near.sortingOrder = 1;
    EXPECT_EQ(At(40, 20), "5 3 0");
}

TEST_F(PictureTest, ListsOnTheScreenAreClippedAndKeepTheirOrder)
{
    AddBox({0, 0, 5}, plain);
    Texture glyph(8, 8, Texture::Format::Distance);
    // In this format a pixel says how far inside the shape it is, not its colour. With 255
    // everywhere the whole picture is filled with the list's blue.
    std::vector<uint8_t> inside(64, 255);
    glyph.SetPixels(0, 0, 8, 8, inside.data());
    DrawList below, above;
    below.AddPicture({0, 0, 80, 20}, {0, 0, 1, 1}, nullptr, {1, 1, 1});
    above.AddPicture({0, 0, 40, 20}, {0, 0, 1, 1}, &glyph, {0, 0, 1});
    above.parts[0].isClipped = true;
    // The clip is in the list's own units and passes through the same matrix as the picture: its
    // 10 units end at pixel 20, between the two places looked at.
    above.parts[0].clip = {0, 0, 10, 20};
    struct Painter : Component {
        DrawList *below, *above;
        void OnLateUpdate() override
        {
            // Handed over anew in each frame, and the list given first lies underneath.
            Drawing::OnScreen(*below);
            Drawing::OnScreen(*above, glm::scale(Matrix4(1), {2, 1, 1}));
        }
    };
    Painter& painter = Add<Painter>({});
    painter.below = &below;
    painter.above = &above;
    EXPECT_EQ(At(15, 10), "0 0 10");
    EXPECT_EQ(At(25, 10), "10 10 10"); // cut off at 10 units of 2 pixels
    EXPECT_EQ(At(40, 23), "0 10 0");   // over the list

    // The glyph has been drawn already, so the new pixels must replace what was drawn with before.
    // With nothing inside the shape, the white list below shows.
    std::vector<uint8_t> outside(64, 0);
    glyph.SetPixels(0, 0, 8, 8, outside.data());
    EXPECT_EQ(At(15, 10), "10 10 10");
}

TEST_F(PictureTest, ACameraDrawsOnceIntoATexture)
{
    AddBox({0, 0, 5}, plain);
    camera.backgroundColor = {0, 0, 0, 0};
    Texture picture(20, 20);
    // Draws at once, without a frame. Four units on 20 pixels make 5 pixels a unit, so the box
    // covers 7.5 to 12.5 and the corner shows the clear background.
    camera.Render(picture);
    EXPECT_EQ(picture.Pixel(10, 10), (Color{0, 1, 0, 1}));
    EXPECT_EQ(picture.Pixel(1, 1).a, 0);
}

TEST_F(PictureTest, LightsHaveHalosWhereNothingHidesThem)
{
    camera.backgroundColor = {0, 0, 0, 1};
    MeshRenderer& lamp = AddBox({0, 0, 5}, plain);
    // 13 pixels above the middle are 1.3 units, while the box ends at 0.5; light at this place can
    // come only from the halo.
    auto isLitBeside = [&] { return At(40, 33) != "0 0 0"; };
    EXPECT_FALSE(isLitBeside());
    plain.shader = "Glowing";
    EXPECT_TRUE(isLitBeside());
    MeshRenderer& wall = AddBox({0, 0, 3}, plain);
    wall.materials.clear();
    wall.color = {0, 0, 0};
    // The wall reaches 1 unit up and so does not cover the place at 1.3 itself. If it is dark
    // there, the halo went out because its lamp is hidden.
    wall.transform().SetLocalScale({2, 2, 1});
    EXPECT_FALSE(isLitBeside());
    lamp.transform().SetPosition({0, 0, 1});
    EXPECT_TRUE(isLitBeside());
}

TEST_F(PictureTest, PicturesAreFoundByTheAddressOfTheirDrawing)
{
    Files::SetContent(CONTENT_DIR);
    Sprite* butterfly = Assets::Load<Sprite>("art/Butterfly");
    ASSERT_TRUE(butterfly);
    EXPECT_EQ(butterfly->size(), Vector2(128, 104));
    EXPECT_GT(butterfly->texture()->Pixel(64, 50).a, 0.9f);
}

TEST_F(PictureTest, DamagedPicturesAndUnknownShadersAreReported)
{
    // The signature at the start is that of a real PNG, so the failure has to be noticed in what
    // follows it.
    Author({{"Cut.png", "\x89PNG\r\n\x1a\n...."}});
    Log::Capture log;
    EXPECT_FALSE(Assets::Load<Texture>("Cut"));
    EXPECT_TRUE(log.Has("Cut.png")) << log.text;
    plain.shader = "Sparkling";
    AddBox({0, 0, 5}, plain);
    EXPECT_EQ(At(40, 20), "0 10 0"); // drawn plainly
    EXPECT_TRUE(log.Has("no shader \"Sparkling\"")) << log.text;
}
