/*
 * Checks that stepped animation and particles advance about sixteen times a second instead of on
 * each frame, and that no playing time is lost. The fixture authors a figure whose part moves
 * evenly, so its position stands for the time played. The tests run frames, compare position or
 * particle count before and after, and switch rendering off and on to see what rests meanwhile and
 * what is made up for afterwards.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "figures/stepping/AnimationStepper.h"

class SteppingTest : public World {
protected:
    SteppingTest()
    {
        // Linear keys from 0 to 1000 over a duration of 1000 make x equal to the seconds played,
        // so a step of 1/16 second shows as a way of 0.0625.
        Author(
            {{"Spin.json", R"({"type": "AnimationClip", "duration": 1000,
                    "tracks": [{"path": "Part", "field": "position", "keys": [[0, [0, 0, 0]], [1000, [1000, 0, 0]]], "ease": "Linear"}]})"},
             {"Spinner.json",
              R"({"type": "AnimatorController", "layers": [{"states": [{"name": "Spin", "clip": "Spin"}]}]})"}});
    }

    static SceneObject& AddFigure()
    {
        return Make(R"({"name": "Figure", "components": {"Animator": {"controller": "Spinner"},
                "AnimationStepper": {"anims": ["Figure"]}},
            "children": [{"name": "Part", "components": {"MeshRenderer": {}}, "children": [
                {"name": "Copy", "components": {"MeshRenderer": {},
                    "RenderExistingSkeletonMesh": {"referenceRenderer": "Figure/Part"}}}]}]})");
    }
    static float played(SceneObject& figure) { return figure.Find("Part")->transform().localPosition().x; }
};

TEST_F(SteppingTest, AFigureMovesSixteenTimesASecondAndCatchesUpAfterAPause)
{
    SceneObject& figure = AddFigure();
    auto& part = *figure.Find("Part")->Get<MeshRenderer>();
    int steps = 0;
    // Fifty frames of 0.02 seconds make one second: about 16 of them move the part and the others
    // must leave it exactly where it was.
    for (int i = 0; i < 50; ++i) {
        float before = played(figure);
        Frames();
        float way = played(figure) - before;
        EXPECT_TRUE(way == 0 || std::abs(way - 1.0f / 16) < 1e-4f) << way;
        steps += way > 0;
    }
    EXPECT_NEAR(steps, 16, 1);

    float before = played(figure);
    part.SetEnabled(false);
    Play(1);
    EXPECT_EQ(played(figure), before);
    part.SetEnabled(true);
    // A single frame has to bring the whole second that passed while the renderer was off, not
    // just one step of 1/16.
    Frames();
    EXPECT_NEAR(played(figure) - before, 1, 0.1f);
    EXPECT_TRUE(figure.Find("Part/Copy")->Get<MeshRenderer>()->enabled());

    auto& stepper = *figure.Get<AnimationStepper>();
    Play(0.3f);
    before = played(figure);
    // No frame runs between the two readings, so the whole step must come from this call.
    stepper.ForceStep();
    EXPECT_NEAR(played(figure) - before, 1.0f / 16, 1e-4f);
    stepper.SetForceRenderingOff(true);
    before = played(figure);
    Play(12);
    stepper.SetForceRenderingOff(false);
    Frames();
    EXPECT_GT(played(figure), before + 5); // what it missed out of sight
}

TEST_F(SteppingTest, FewFiguresMoveInTheSameFrameAndNoneWaitsLong)
{
    std::vector<SceneObject*> crowd;
    for (int i = 0; i < 5; ++i)
        crowd.push_back(&AddFigure());
    Play(0.5f);
    std::vector<float> last, waited(crowd.size(), 0);
    for (SceneObject* each : crowd)
        last.push_back(played(*each));
    int most = 0;
    for (int frame = 0; frame < 100; ++frame) {
        Frames();
        int moved = 0;
        for (size_t i = 0; i < crowd.size(); ++i) {
            // The exchange stores the new position and hands back the one of the frame before, so
            // a difference means that this figure stepped just now.
            bool moves = std::exchange(last[i], played(*crowd[i])) != played(*crowd[i]);
            waited[i] = moves ? 0 : waited[i] + 0.02f;
            moved += moves;
            EXPECT_LT(waited[i], 0.28f);
        }
        most = std::max(most, moved);
    }
    EXPECT_LE(most, 3);
    // Half a second before the loop and 100 frames of 0.02 seconds in it make 2.5.
    EXPECT_NEAR(played(*crowd[0]), 2.5f, 0.3f); // no time is lost
}

TEST_F(SteppingTest, ParticlesMoveInStepsAndRestOutOfSight)
{
    // At 100 particles a second, an unstepped system would gain two in each frame. The long
    // lifetime and high maximum keep the count from falling or stopping by itself.
    SceneObject& smoke = Make(R"({"name": "Smoke", "components": {
        "ParticleSystem": {"rateOverTime": 100, "lifetime": 100, "maximum": 100000},
        "ParticleSystemStepper": {"particleSystems": ["Smoke"]}}})");
    auto& particles = *smoke.Get<ParticleSystem>();
    auto& stepper = *smoke.Get<CullableAnimation>();
    int steps = 0;
    for (int i = 0; i < 50; ++i) {
        int before = particles.count();
        Frames();
        steps += particles.count() > before;
    }
    EXPECT_NEAR(steps, 16, 1);
    stepper.SetForceRenderingOff(true);
    // The count is read only after six hidden seconds, so the test does not demand that emission
    // stops at once, just that it has stopped by then.
    Play(6);
    int hidden = particles.count();
    EXPECT_TRUE(particles.renderingOff);
    Play(1);
    EXPECT_EQ(particles.count(), hidden);
    stepper.SetForceRenderingOff(false);
    Play(0.2f);
    EXPECT_GT(particles.count(), hidden);
    EXPECT_FALSE(particles.renderingOff);
}
