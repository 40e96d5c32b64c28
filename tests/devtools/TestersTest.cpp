#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Describe.h"

using TestersTest = World;

static void Call(SceneObject& object, const char* type, const char* call)
{
    for (Component* each : object.components())
        if (each->type().name == type)
            each->type().FindCall(call)->call(static_cast<Object*>(each), {});
}

TEST_F(TestersTest, BramwistlesSceneEndsWhereItBegan)
{
    SceneObject& stage = Make(R"({"name": "Stage", "children": [
        {"name": "Bramwistle", "position": [1, 0, 0], "components": {"BaseCharacterAnimation": {}},
         "children": [{"name": "Body"}]},
        {"name": "Window", "position": [2, 0, 0]},
        {"name": "Inside", "position": [3, 0, 0]},
        {"name": "Outside", "position": [5, 0, 0]},
        {"name": "House", "components": {"Animator": {}}}
    ], "components": {"BramwistleAnimationTester": {
        "characterAnim": "./Bramwistle", "windowPosition": "./Window", "doorStartPosition": "./Inside",
        "doorEndPosition": "./Outside", "houseAnim": "./House"}}})");
    Frames();
    Transform& bramwistle = stage.Find("Bramwistle")->transform();
    std::vector<float> places;
    for (int step = 0; step < 7; ++step) {
        Call(stage, "BramwistleAnimationTester", "Step");
        Play(1);
        places.push_back(bramwistle.position().x);
    }
    EXPECT_EQ(places, (std::vector<float>{2, 2, 5, 5, 1, 2, 2}));
}

TEST_F(TestersTest, WhoTriesOutStepsGoesWhereTheKeysLead)
{
    SceneObject& walker = Make(R"({"name": "Walker", "components": {"PlayerMoveTest": {}}})");
    InputFeed::Press("<Keyboard>/w");
    InputFeed::Press("<Keyboard>/d");
    Play(1);
    EXPECT_NEAR(walker.transform().position().x, 2, 0.05f);
    EXPECT_NEAR(walker.transform().position().z, 2, 0.05f);
}
