/*
 * Times whole frames of a garden level in which guards patrol, with none or 97 added to those it
 * already has. The setup creates the managers, enters the level through a save text and plays
 * until it is ready; then it clones guards and starts them by hand. What only serves drawing is
 * removed after the cloning, so that the clones lose theirs too. Two counters, taken once after
 * the loop, show whether the guards were really busy.
 */
#include "characters/guards/ParkGuardNewAI.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/render/Camera.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/run/Random.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"
#include "movement/vision/FieldOfViewController.h"
#include "presentation/ClearSight.h"

#include <benchmark/benchmark.h>

static constexpr float frameTime = 1 / 60.0f;

/// The garden with so many more guards, who walk their rounds and see each other, without drawing.
static void FrameOfTheGuardedGarden(benchmark::State& state)
{
    PerRunBase::ResetAll();
    Files::SetPersistentData(std::filesystem::temp_directory_path() / "guards-bench");
    Files::SetContent(CONTENT_DIR);
    SceneObject& managers = SceneObject::Create("Managers");
    Scenes::Keep(managers);
    managers.Add<GameManager>();
    managers.Add<LevelManager>();
    managers.Add<SpawnManager>();
    // A save that holds nothing but the level's name is enough to enter it, without any save file.
    SaveManager::LoadFromText(R"({"level": {"LevelIdentifier": "Quiet Garden"}})");
    for (int i = 0; i < 6000 && !LevelManager::isReady(); ++i)
        PlayFrame(frameTime);

    // Gathered before cloning, so only guards of the level serve as models. Cloning takes the
    // first two in turn, so the level must hold at least two.
    std::vector<ParkGuardNewAI*> guards = Scenes::GetAll<ParkGuardNewAI>();
    for (int64_t i = 0; i < state.range(0); ++i) {
        Vector3 somewhere{Random::Range(-16.0f, 16.0f), 0, Random::Range(2.0f, 28.0f)};
        // The random point may lie inside something, so the guard is put at the nearest place on
        // the navigation mesh.
        SceneObject& guard =
            Clone(guards[size_t(i % 2)]->object(), Navigation::Nearest(somewhere, 5).position, Math::identity,
                  guards[0]->object().parent());
        // The clones come after the level has started, so their startup is driven here. All parts
        // of a guard awake before the first of them starts, as a start may rely on its neighbours.
        for (IOrvanelBehaviour* each : guard.GetAllInChildren<IOrvanelBehaviour>(true))
            each->ManualAwake().Step();
        for (IOrvanelBehaviour* each : guard.GetAllInChildren<IOrvanelBehaviour>(true))
            each->ManualStart().Step();
    }
    for (Camera* each : Scenes::GetAll<Camera>())
        Destroy(each);
    for (ClearSight* each : Scenes::GetAll<ClearSight>()) // only changes what is drawn
        Destroy(each);
    for (FieldOfViewController* each : Scenes::GetAll<FieldOfViewController>()) // only shows what they see
        Destroy(each);
    // One second of game time, to let the new guards set off before timing.
    for (int i = 0; i < 60; ++i)
        PlayFrame(frameTime);
    for (auto _ : state)
        PlayFrame(frameTime);

    int walking = 0, seeing = 0;
    for (ParkGuardNewAI* each : Scenes::GetAll<ParkGuardNewAI>()) {
        walking += each->mover()->hasTarget();
        // A guard counts from its second visible target on; a single one is not enough.
        seeing += each->fov()->visibleTargets().size() > 1;
    }
    state.counters["walking"] = walking;
    state.counters["seeing"] = seeing;
    Scenes::Quit();
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfTheGuardedGarden)->ArgName("more")->Arg(0)->Arg(97)->Unit(benchmark::kMillisecond);
