/*
 * Measures whole frames while 200 walkers move about a walled yard. BuildYard writes a small set
 * of content files, starts the managers and a new game, then lays out the blocks and bakes the
 * navigation surface. Walkers are placed and sent by Somewhere, which needs that bake. The
 * benchmark's argument tells how many walkers are steered through a callback; the others get a new
 * target whenever they have arrived.
 */
#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/run/Random.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"

#include <benchmark/benchmark.h>

/// A level that is only a yard with 60 walls.
static void BuildYard()
{
    PerRunBase::ResetAll();
    Files::Path folder = std::filesystem::temp_directory_path() / "walkers-bench";
    Files::SetPersistentData(folder);
    Files::SetContent(folder);
    // These files are written before the managers exist and the new game starts: the settings name
    // the level Yard, which names a scene without objects.
    Files::Write(folder / "catalogue.json",
                 R"({"folders": {"Assets/1. Scenes/": "", "Assets/6. Settings/": ""}})");
    Files::Write(folder / "Game Settings.asset.json",
                 R"({"type": "GameSettings", "startLevel": {"level": "Yard"}})");
    Files::Write(folder / "JumpSettings.asset.json", R"({"type": "JumpSettings"})");
    Files::Write(folder / "Yard.asset.json", R"({"type": "SingleLevelSettings", "scene": "Yard Scene"})");
    Files::Write(folder / "Yard Scene.scene.json", R"({"objects": []})");
    SceneObject& managers = SceneObject::Create("Managers");
    managers.Add<GameManager>();
    managers.Add<LevelManager>();
    managers.Add<SpawnManager>();
    SaveManager::NewGame(0);
    // Gives up after 1000 frames, 20 seconds of game time, so a level that never gets ready can't
    // hang the benchmark.
    for (int i = 0; i < 1000 && !LevelManager::isReady(); ++i)
        PlayFrame(0.02f);

    SceneObject& yard = SceneObject::Create("Yard");
    auto add = [&](Vector3 center, Vector3 size, float angle) {
        SceneObject& block = SceneObject::Create("Block", &yard);
        block.SetLayer(Layers::Named("Ground"));
        block.transform().SetPose(center, Math::Euler({0, angle, 0}));
        block.Add<BoxCollider>().SetSize(size);
    };
    // The ground's centre at -0.5 and height of 1 put its top at y = 0, where the walls, 2 high
    // around y = 1, stand.
    add({0, -0.5f, 0}, {80, 1, 80}, 0);
    for (int i = 0; i < 60; ++i)
        add({Random::Range(-38.0f, 38.0f), 1, Random::Range(-38.0f, 38.0f)},
            {Random::Range(1.0f, 6.0f), 2, 0.5f}, Random::Range(0.0f, 180.0f));
    // Baked last, when the ground and the walls are all in place.
    yard.Add<NavigationSurface>().Bake();
}

static Vector3 Somewhere()
{
    return Navigation::Nearest({Random::Range(-38.0f, 38.0f), 0, Random::Range(-38.0f, 38.0f)}, 5).position;
}

/// Whole frames without drawing. Half of them may be steered like the hero, the others follow paths.
static void FrameOfTwoHundredWalkers(benchmark::State& state)
{
    BuildYard();
    std::vector<CharacterMoverNavmesh*> walkers;
    std::vector<Vector2> directions(200);
    for (int i = 0; i < 200; ++i) {
        SceneObject& walker = SceneObject::Create("Walker");
        walker.transform().SetPosition(Somewhere());
        walker.Add<CapsuleCollider>().SetCenter({0, 1, 0});
        walker.Add<NavigationAgent>();
        walkers.push_back(&walker.Add<CharacterMoverNavmesh>());
        // The callback keeps a reference to directions, which has its full size from the start and
        // outlives the loop. With 0 nobody is steered, with 200 everybody.
        if (i < state.range(0))
            walkers.back()->SetInput(&walker, [&directions, i] { return directions[size_t(i)]; });
    }
    for (int i = 0; i < 40; ++i)
        PlayFrame(0.02f);
    for (auto _ : state) {
        for (size_t i = 0; i < walkers.size(); ++i) {
            // About one walker in a hundred turns in a frame, so about two of the 200.
            if (Random::Range(0, 100) == 0)
                directions[i] =
                    Math::Normalize(Vector2(Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)));
            if (int(i) >= state.range(0) && walkers[i]->isAtTarget())
                walkers[i]->SetTarget(Somewhere());
        }
        PlayFrame(0.02f);
    }
    Scenes::Quit();
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfTwoHundredWalkers)->ArgName("steered")->Arg(0)->Arg(200)->Unit(benchmark::kMillisecond);
