#include "SceneryWorld.h"
#include "engine/render/Material.h"
#include "engine/render/RenderMyCustomPass.h"
#include "engine/render/Renderer.h"
#include "presentation/PainterlyLightSource.h"
#include "tunes/TuneEffect.h"

class ProgressVisualsTest : public SceneryWorld {
protected:
    TuneEffect& tune() const { return *thing->GetInChildren<TuneEffect>(true); }
};

static const char* const hill = R"({"name": "Hill",
    "components": {"GuidComponent": {"guid": "hill"}, "Animator": {}, "MeshRenderer": {},
        "Anthill": {"tuneListener": "Hill/Tune", "hillRenderer": "Hill", "hillAnimator": "Hill", "hillColliders": "Hill/Slope",
            "antsFleeing": "Hill/Fleeing", "antsReturning": "Hill/Returning", "tuneTargetGO": "Hill/Tune"}},
    "children": [{"name": "Tune", "components": {"TuneEffect": {}}}, {"name": "Slope"},
        {"name": "Fleeing", "components": {"ParticleSystem": {"playsAtOnce": false}}},
        {"name": "Returning", "components": {"ParticleSystem": {"playsAtOnce": false}}}]})";

TEST_F(ProgressVisualsTest, AnAnthillMovesInStepsUntilItIsEmpty)
{
    Begin(hill);
    auto shown = [&] { return life().GetFloat("hillProgress"); };
    tune().OnProgressChanged()(0.5f, 0.5f);
    EXPECT_EQ(Particles("Fleeing"), 1);
    EXPECT_EQ(shown(), 0);
    PlayFrame(0.05f);
    EXPECT_EQ(shown(), 0); // an eighth of a second is a step
    PlayFrame(0.1f);
    EXPECT_EQ(shown(), 0.5f);
    tune().OnProgressChanged()(0.4f, -0.1f);
    EXPECT_EQ(Particles("Returning"), 1);

    tune().SetComplete(true, nullptr);
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(shown(), 1);
        EXPECT_EQ(thing->Get<MeshRenderer>()->overrides.GetColor("_Ant_Color"), (Color{0, 0, 0, 0}));
        EXPECT_FALSE(thing->Find("Slope")->activeSelf());
        GoOn(hill);
    }
    EXPECT_FALSE(thing->Find("Tune")->activeSelf());
}

TEST_F(ProgressVisualsTest, FirefliesLightTheirLampWhileSomethingIsComplete)
{
    Begin(R"({"name": "Pole", "components": {
        "TuneEffect": {}, "PainterlyLightSource": {"intensity": 1},
        "FireflyPole": {"completable": "Pole", "lightSource": "Pole"}}})");
    auto& light = *thing->Get<PainterlyLightSource>();
    EXPECT_EQ(light.GetIntensity(), 4);
    tune().SetComplete(true, nullptr);
    Play(0.2f);
    EXPECT_GT(light.GetIntensity(), 6); // fast at first
    Play(0.4f);
    EXPECT_EQ(light.GetIntensity(), 8);
    tune().ResetProgress(true);
    Play(0.6f);
    EXPECT_EQ(light.GetIntensity(), 4);
}

TEST_F(ProgressVisualsTest, SurfacesFollowAProgress)
{
    Begin(R"({"name": "Stone", "components": {"TuneEffect": {}, "MeshRenderer": {},
        "RendererMaterialProgressVisual": {"progressProvider": "Stone", "renderer": "Stone",
            "materialProperty": "_Glow", "fromValue": 2, "toValue": 6}}})");
    auto value = [&] { return thing->Get<MeshRenderer>()->OwnMaterial().values.Float("_Glow"); };
    EXPECT_EQ(value(), 0); // as it is, until something changes
    for (auto [progress, expected] : {std::pair(0.5f, 4.0f), {1.2f, 6.0f}}) {
        tune().OnProgressChanged()(progress, 0.1f);
        EXPECT_EQ(value(), expected);
    }
}

TEST_F(ProgressVisualsTest, TheWholePictureFollowsAProgressWhenItHasAMaterial)
{
    const char* spring =
        R"({"name": "Spring", "components": {"TuneEffect": {}, "PostProcessMaterialProgress": {
        "progressProvider": "Spring", "materialProperty": "_Drained", "fromValue": 1, "toValue": 0}}})";
    Begin(spring);
    tune().OnProgressChanged()(0.5f, 0.5f);
    Material picture;
    RenderMyCustomPass::SetMaterial(&picture);
    tune().OnProgressChanged()(0.75f, 0.25f);
    EXPECT_EQ(picture.values.Float("_Drained"), 0.25f);
}

TEST_F(ProgressVisualsTest, ASignDissolvesOnceAndIsGoneLater)
{
    const char* sign = R"({"name": "Sign",
        "components": {"TuneEffect": {}, "Animator": {},
            "DisappearingSignAnimation": {"trigger": "Sign", "signAnimator": "Sign", "signRenderers": ["Sign/Board"]}},
        "children": [{"name": "Board", "components": {"SpriteRenderer": {}}}]})";
    Begin(sign);
    auto& board = *thing->GetInChildren<SpriteRenderer>();
    tune().SetComplete(true, nullptr);
    EXPECT_TRUE(Took("dissolve"));
    Play(1);
    EXPECT_GT(board.overrides.Float("_Dissolve"), 0.2f);
    Play(1.1f);
    EXPECT_EQ(board.overrides.Float("_Dissolve"), 1);

    SceneObject& later = Make(sign);
    later.Get<TuneEffect>()->SetComplete(false, nullptr);
    BeginLevel(later);
    EXPECT_FALSE(later.Find("Board")->activeSelf());
}
