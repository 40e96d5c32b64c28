/*
 * Times whole frames of a scene in which bees and ducklings follow a leader walking in a circle.
 * The setup plays frames until the level is ready, removes what only serves drawing, and spawns
 * the creatures one per frame. After 120 more frames to get them moving, the timed loop carries on
 * with the same walk. The run without creatures gives the cost of the scene itself, to be
 * subtracted from the other.
 */
#include "ai/TuneFollower.h"
#include "ai/agents/Agent.h"
#include "core/save/SaveManager.h"
#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/run/Random.h"
#include "levels/LevelManager.h"
#include "presentation/ClearSight.h"

#include <benchmark/benchmark.h>

static constexpr float frameTime = 1 / 60.0f;

/// Somebody whom they follow round a clearing.
static void Lead(SceneObject& leader, int frame)
{
    // Worked out from the frame number alone, so no error adds up and the leader stays 9 from the
    // centre.
    leader.transform().SetPosition(Math::AngleAxis(float(frame) * 0.6f, Math::up) * Vector3(0, 0, 9));
}

/// Ducklings and bees that follow somebody through the clearing, without drawing.
static void FrameOfSmallCreatures(benchmark::State& state)
{
    PerRunBase::ResetAll();
    Files::Path data = std::filesystem::temp_directory_path() / "creatures-bench";
    std::filesystem::remove_all(data);
    Files::SetPersistentData(data);
    Files::SetContent(CONTENT_DIR);
    Scenes::Load("Small Creatures");
    // Waits for at most 6000 frames, which is 100 seconds of game time.
    for (int i = 0; i < 6000 && !LevelManager::isReady(); ++i)
        PlayFrame(frameTime);

    for (Camera* each : Scenes::GetAll<Camera>())
        Destroy(each);
    for (ClearSight* each : Scenes::GetAll<ClearSight>()) // only changes what is drawn
        Destroy(each);
    SceneObject& leader = SceneObject::Create("Leader");
    Lead(leader, 0);
    for (int i = 0; i < state.range(0); ++i) {
        // Odd numbers give ducklings and even ones bees, so 200 creatures are 100 of each.
        const char* kind = i % 2 ? "templates/creatures/Lost Duckling" : "templates/creatures/Honey Bee";
        Vector3 place{Random::Range(-12.0f, 12.0f), 0, Random::Range(-10.0f, 10.0f)};
        Agent& agent = Agent::Spawn(Assets::Load<Agent>(kind), std::to_string(i), place, Math::identity);
        PlayFrame(frameTime);
        agent.Get<TuneFollower>()->StartFollow(&leader);
    }
    int frame = 0;
    for (; frame < 120; ++frame) {
        Lead(leader, frame);
        PlayFrame(frameTime);
    }
    for (auto _ : state) {
        Lead(leader, ++frame);
        PlayFrame(frameTime);
    }
    Scenes::Quit();
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfSmallCreatures)->ArgName("creatures")->Arg(0)->Arg(200)->Unit(benchmark::kMillisecond);
