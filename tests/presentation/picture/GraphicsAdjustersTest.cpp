/*
 * Checks that scenery, particles, smoke, water and shader keywords get cheaper on the Low setting
 * and return to what they were on High. The fixture starts each test on High, builds objects with
 * the adjusting components, then changes the setting and looks at once. No frame runs in between,
 * so the components have to react to the assignment itself. Switching a component or its object
 * off while on Low must also give back what it took away.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/run/Log.h"
#include "text/settings/SettingsManager.h"

class GraphicsAdjustersTest : public World {
protected:
    GraphicsAdjustersTest()
    {
        // Basis has the WINDY keyword and Dabs has not, which gives the keyword test one material
        // that can be changed and one that must be reported.
        Author({{"Basis.asset.json", R"({"type": "Material", "values": {"WINDY": true}})"},
                {"Dabs.asset.json", R"({"type": "Material"})"}});
        SettingsManager::Initialise();
        // The setting is static and would otherwise carry over from one test to the next.
        Set(SettingsGraphicEnum::High);
    }
    ~GraphicsAdjustersTest() override { Scenes::Quit(); }

    static void Set(SettingsGraphicEnum graphics) { SettingsManager::graphics = graphics; }

    /// Which children are there, as "101".
    static std::string Shown(const SceneObject& object)
    {
        // One digit for each child in order, so two strings are equal when the same children are
        // shown and not just as many.
        std::string shown;
        for (const SceneObject* each : object.children())
            shown += each->activeSelf() ? '1' : '0';
        return shown;
    }
};

TEST_F(GraphicsAdjustersTest, LowLeavesOutFourOfFiveThingsAndAlwaysTheSame)
{
    // Four fifths of 10 and 5 are whole numbers. Of a single child it would be 0.8, and that one
    // is hidden; an object without children must work too.
    for (auto [count, hidden] : {std::pair(10, 8), {5, 4}, {1, 1}, {0, 0}}) {
        std::string children;
        // The comma goes before each child but the first, which keeps the JSON valid even for a
        // count of 0.
        for (int i = 0; i < count; ++i)
            children += std::string(i ? "," : "") + "{}";
        std::string authored =
            R"({"components": {"SceneObjectDisabler": {"allChildren": true}}, "children": [)";
        SceneObject& meadow = Make((authored + children + "]}").c_str());
        EXPECT_EQ(Shown(meadow), std::string(size_t(count), '1'));
        Set(SettingsGraphicEnum::Low);
        std::string low = Shown(meadow);
        EXPECT_EQ(std::count(low.begin(), low.end(), '0'), hidden) << count;
        Set(SettingsGraphicEnum::High);
        EXPECT_EQ(Shown(meadow), std::string(size_t(count), '1'));
        Set(SettingsGraphicEnum::Low);
        // Compares the whole pattern, so the choice of children must not change when the player
        // goes back and forth.
        EXPECT_EQ(Shown(meadow), low);
        Set(SettingsGraphicEnum::High);
    }
}

TEST_F(GraphicsAdjustersTest, ParticlesAreFewerAndAsBeforeAfterwards)
{
    SceneObject& fire = Make(
        R"({"components": {"ParticlePerformanceAdjuster": {"particles": ["Smoke", "Still"]}}, "children": [
        {"name": "Smoke", "components": {"ParticleSystem": {"rateOverTime": 40, "duration": 2}}},
        {"name": "Still", "components": {"ParticleSystem": {"rateOverTime": 40, "duration": 2, "emits": false}}}]})");
    auto& smoke = *fire.Find("Smoke")->Get<ParticleSystem>();
    auto& still = *fire.Find("Still")->Get<ParticleSystem>();
    // Two rounds, as there are two ways back: by the setting, then by switching the component off.
    // The second also shows that the reduction starts again from 40 and not from an already
    // reduced 10.
    for (int round = 0; round < 2; ++round) {
        Set(SettingsGraphicEnum::Low);
        // Low leaves a quarter of both numbers: 40 becomes 10 and 2 seconds become 0.5.
        EXPECT_EQ(smoke.rateOverTime, 10);
        EXPECT_EQ(smoke.duration, 0.5f);
        EXPECT_EQ(still.rateOverTime, 40) << "it emits nothing of itself";
        EXPECT_EQ(still.duration, 0.5f);
        // Changing the duration must not leave the system stopped.
        EXPECT_TRUE(smoke.isPlaying());
        if (round == 0)
            Set(SettingsGraphicEnum::High);
        else
            fire.components()[0]->SetEnabled(false);
        EXPECT_EQ(smoke.rateOverTime, 40);
        EXPECT_EQ(smoke.duration, 2);
    }
}

TEST_F(GraphicsAdjustersTest, SmokeWaterAndKeywordsFollowTheSetting)
{
    // Must exist before the setting is changed, as the warning about Dabs is looked for in it
    // later.
    Log::Capture log;
    SceneObject& pond = Make(R"({"name": "Pond", "components": {"MeshRenderer": {},
        "FireSpotSmokeDisablers": {"smokeParticles": ["Smoke"]},
        "ShaderParameterDisabler": {"materials": ["asset:Basis", "asset:Dabs"], "shaderBoolProperties": ["WINDY"]},
        "WaterShaderPerformanceAdjuster": {"meshRenderers": ["Pond"], "waterBasisMaterial": "Basis", "waterDabsMaterial": "Dabs"}},
        "children": [{"name": "Smoke"}]})");
    // This is the very material that the pond's component changes, so its keyword can be checked
    // through this pointer.
    auto* basis = Assets::Load<Material>("Basis");
    auto& renderer = *pond.Get<MeshRenderer>();
    for (auto [graphics, isHigh] :
         {std::pair(SettingsGraphicEnum::Low, false), {SettingsGraphicEnum::High, true}}) {
        Set(graphics);
        EXPECT_EQ(pond.Find("Smoke")->activeSelf(), isHigh);
        EXPECT_EQ(basis->values.Keyword("WINDY"), isHigh);
        // Two materials are drawn on High and one on Low.
        EXPECT_EQ(renderer.materials.size(), isHigh ? 2u : 1u);
    }
    EXPECT_TRUE(log.Has("Material Dabs does not have a property named WINDY"));
    Set(SettingsGraphicEnum::Low);
    // Goes while the setting is still Low, so the second material has to come back because of the
    // object and not because of the setting.
    pond.SetActive(false);
    EXPECT_EQ(renderer.materials.size(), 2u);
}
