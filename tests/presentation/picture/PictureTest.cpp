/*
 * Checks what finally reaches the picture: fog by distance and colour tables laid over the whole
 * image. Scenes are rendered into a small texture and a pixel near the middle is compared, while
 * the packing of fog numbers into colours is tested by itself. The later tests also take the
 * effects away again, to see that neither fog nor a level's table outlives its owner.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderMyCustomPass.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "presentation/picture/LinearFogController.h"

class FinalPictureTest : public World {
protected:
    ~FinalPictureTest() override { Scenes::Quit(); }

    static Color Seen(Camera& camera)
    {
        // A fresh texture for each look, so nothing of an earlier picture can be mistaken for the
        // new one.
        Texture picture(16, 16);
        camera.Render(picture);
        return picture.Pixel(8, 8);
    }
};

TEST_F(FinalPictureTest, FogNumbersFillOneChannelAfterTheOther)
{
    struct Case {
        float value, range;
        Color color;
    };
    // Each channel holds a quarter of the range. 100 / 1024 * 4 = 0.390625 stays in red; 300 /
    // 1024 * 4 = 1.171875 fills red and leaves 0.171875 for green. A little above the range the
    // colour stays full, but 1300 and negative values give zeros.
    for (auto [value, range, color] : {Case{100, 1024, {0.390625f, 0, 0, 0}},
                                       {300, 1024, {1, 0.171875f, 0, 0}},
                                       {1, 20, {0.2f, 0, 0, 0}},
                                       {1024, 1024, {1, 1, 1, 1}},
                                       {1279, 1024, {1, 1, 1, 1}},
                                       {1300, 1024, {0, 0, 0, 0}},
                                       {-1, 1024, {0, 0, 0, 0}}}) {
        EXPECT_EQ(LinearFogController::EncodeValueRGBA(value, range), color) << value;
        // Outside the range several values share one colour, as 1279 and 1024 do, so decoding
        // could not give them back.
        if (value >= 0 && value <= range)
            EXPECT_FLOAT_EQ(LinearFogController::DecodeValueRGBA(color, range), value);
    }
}

TEST_F(FinalPictureTest, FogHidesWhatIsFarAndChangesWithItsSettings)
{
    // The wall stands at 50, beyond the 49 where the fog reaches its end colour, so the black wall
    // is seen as pure red.
    SceneObject& scene = Make(R"({"components": {"Atmosphere": {"haze": 0}}, "children": [
        {"name": "Camera", "components": {"Camera": {}}},
        {"name": "Wall", "position": [0, 0, 50], "scale": [90, 90, 1], "components": {"MeshRenderer": {"color": [0, 0, 0]}}},
        {"name": "Fog", "components": {"LinearFogController": {"fogEnabled": true, "startDistance": 0, "maxDistance": 49,
            "startColor": [1, 0, 0, 0], "endColor": [1, 0, 0, 1]}}}]})");
    Mesh wall{std::vector<MeshShape>{MeshShape()}};
    scene.Find("Wall")->Get<MeshRenderer>()->mesh = &wall;
    auto& camera = *scene.Find("Camera")->Get<Camera>();
    auto& fog = *scene.Find("Fog")->Get<LinearFogController>();
    EXPECT_EQ(Seen(camera), (Color{1, 0, 0, 1}));

    // Used just to paint the preset with its own default settings, which fog then takes over.
    LinearFogController clear;
    Texture preset(8, 1);
    preset.SetName("Thin Overlay, Multiply"); // the first mode that is looked for counts
    clear.UpdateFogTexture(&preset);          // begins in 10 metres and ends in 100
    fog.ApplyFromPreset(&preset);
    EXPECT_TRUE(ShaderValues::global().Keyword("GLOAMFOGBLENDMODE_MULTIPLY"));
    EXPECT_FALSE(ShaderValues::global().Keyword("GLOAMFOGBLENDMODE_OVERWRITE"));
    // Black multiplied by any colour stays black, so this shows that the red has gone.
    EXPECT_EQ(Seen(camera), (Color{0, 0, 0, 1}));

    scene.Find("Fog")->SetActive(false);
    EXPECT_FALSE(ShaderValues::global().Keyword("GLOAMFOG_ON"));
}

TEST_F(FinalPictureTest, ATableGivesThePictureOtherColoursAsLongAsItsLevelIsThere)
{
    // Everything that is black becomes blue.
    Author({{"Blue.asset.json", R"({"type": "Material", "values": {"_LutShare": 1}})"}});
    Texture table(256, 16);
    // Sixteen tiles of 16 by 16 lie side by side: red grows within a tile, green along y, and blue
    // falls from tile to tile. Black is looked up at the first pixel of the first tile, which
    // holds 0, 0, 1. The division x / 16 has to stay a whole number.
    for (int x = 0; x < 256; ++x)
        for (int y = 0; y < 16; ++y)
            table.SetPixel(x, y, {float(x % 16) / 15, float(y) / 15, 1 - float(x / 16) / 15});
    auto* blue = Assets::Load<Material>("Blue");
    blue->values.SetTexture("_LutTex", &table);

    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.background = Camera::Background::Color;
    SceneObject& level = Make(R"({"components": {"LutMaterialSetter": {"lutMaterial": "Blue"}}})");
    EXPECT_EQ(Seen(camera), (Color{0, 0, 0, 1}));
    // The table was not there right after Make; the setter hands it over when a frame runs.
    Frames();
    EXPECT_EQ(Seen(camera), (Color{0, 0, 1, 1}));
    RenderMyCustomPass::activeMaterial()->values.SetFloat("_LutShare", 0);
    EXPECT_EQ(blue->values.Float("_LutShare"), 1) << "the level has a copy";

    // The next level is there before the old one goes, as when levels overlap. The old setter must
    // not take away the table of the new one.
    SceneObject& next = Make(R"({"components": {"LutMaterialSetter": {"lutMaterial": "Blue"}}})");
    DestroyNow(&level);
    Frames();
    EXPECT_EQ(Seen(camera), (Color{0, 0, 1, 1}));
    DestroyNow(&next);
    EXPECT_EQ(Seen(camera), (Color{0, 0, 0, 1}));

    Make(R"({"components": {"RenderMyCustomPass": {"materialToBlit": "Blue"}}})");
    EXPECT_EQ(Seen(camera), (Color{0, 0, 1, 1})) << "the game's own, as no level has one";
}
