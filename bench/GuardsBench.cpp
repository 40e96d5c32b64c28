#include "ai/guards/ParkGuardNewAI.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/level/GameManager.h"
#include "core/level/LevelManager.h"
#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/run/Random.h"
#include "player/PlayerCharacter.h"
#include "player/mover/CharacterMoverNavmesh.h"
#include "ai/vision/FieldOfView.h"

#include <benchmark/benchmark.h>

static const char* const mind = R"(
begins: Walks

Walks:
    walks his round
    when he sees the hero -> Startled
    when another guard calls -> Listens
    when he hears the flute -> Listens
    when he hears the drum -> Listens

Startled:
    calls the other guards
    then -> Chases

Chases:
    runs after the hero
    then -> Walks

Listens:
    turns to whoever calls
    then -> Walks
)";

static const char* const guard = R"({"name": "Corner", "children": [
    {"name": "Guard", "layer": "Guard", "components": {
        "CapsuleCollider": {"center": [0, 0.75, 0], "radius": 0.3, "height": 1.5},
        "NavigationAgent": {}, "TuneRelay": {}, "DisableNotifier": {},
        "CharacterMoverNavmesh": {"walkMoveSpeed": 2, "rotationObject": "Guard"},
        "ParkGuardNewAI": {"ai": "Guard/Mind", "mover": "Guard", "fov": "Guard/Sight"}},
        "children": [
            {"name": "Sight", "components": {"FieldOfView": {"viewRadius": 7, "viewAngle": 80,
                "targetMask": ["Player", "Guard"], "obstacleMask": ["Wall"]}}},
            {"name": "Mind", "template": "minds/Guard",
                "parts": {"Walks": {"components": {"PatrolBehaviour": {"patterns": ["Way"]}}}}}]},
    {"name": "Way", "components": {"PatrolPattern": {"isLooping": true,
        "patrolPoints": ["Way/A", {"target": "Way/B", "waitRange": [1, 2], "standingSearch": [-50, 50]}, "Way/C"]}},
        "children": [{"name": "A", "position": [0, 0, 5]}, {"name": "B", "position": [5, 0, 5]}, {"name": "C", "position": [5, 0, 0]}]}]})";

/// A yard with hedges, and guards who walk their rounds in it and see each other.
static void FrameOfGuards(benchmark::State& state)
{
    PerRunBase::ResetAll();
    Files::Path folder = std::filesystem::temp_directory_path() / "guards-bench";
    Files::SetPersistentData(folder);
    Files::SetContent(folder);
    Files::Write(folder / "catalogue.json",
                 R"({"folders": {"Assets/1. Scenes/": "", "Assets/6. Settings/": ""}})");
    Files::Write(folder / "Game Settings.asset.json",
                 R"({"type": "GameSettings", "startLevel": {"level": "Yard"}})");
    Files::Write(folder / "JumpSettings.asset.json", R"({"type": "JumpSettings"})");
    Files::Write(folder / "Yard.asset.json", R"({"type": "SingleLevelSettings", "scene": "Yard Scene"})");
    Files::Write(folder / "Yard Scene.scene.json", R"({"objects": []})");
    Files::Write(folder / "minds/Guard.mind", mind);
    SceneObject& managers = SceneObject::Create("Managers");
    managers.Add<GameManager>();
    managers.Add<LevelManager>();
    managers.Add<SpawnManager>();
    SaveManager::NewGame(0);
    for (int i = 0; i < 1000 && !LevelManager::isReady(); ++i)
        PlayFrame(0.02f);

    SceneObject& yard = SceneObject::Create("Yard");
    auto add = [&](Vector3 center, Vector3 size, float angle, const char* layer) {
        SceneObject& block = SceneObject::Create("Block", &yard);
        block.SetLayer(Layers::Named(layer));
        block.transform().SetPose(center, Math::Euler({0, angle, 0}));
        block.Add<BoxCollider>().SetSize(size);
    };
    add({0, -0.5f, 0}, {80, 1, 80}, 0, "Ground");
    for (int i = 0; i < 60; ++i)
        add({Random::Range(-38.0f, 38.0f), 1, Random::Range(-38.0f, 38.0f)}, {Random::Range(1.0f, 6.0f), 2, 0.5f},
            Random::Range(0.0f, 180.0f), "Wall");
    yard.Add<NavigationSurface>().Bake();

    for (int i = 0; i < state.range(0); ++i) {
        ObjectBuilder builder("bench");
        SceneObject& corner = builder.Add(Json::Parse(guard));
        builder.Finish();
        corner.transform().SetPosition(
            Navigation::Nearest({Random::Range(-35.0f, 30.0f), 0, Random::Range(-35.0f, 30.0f)}, 5).position);
        corner.Awaken();
        PlayFrame(0.02f);
        PlayFrame(0.02f);
        for (IOrvanelBehaviour* each : corner.GetAllInChildren<IOrvanelBehaviour>(true))
            each->ManualAwake().Step();
        for (IOrvanelBehaviour* each : corner.GetAllInChildren<IOrvanelBehaviour>(true))
            each->ManualStart().Step();
    }
    for (int i = 0; i < 40; ++i)
        PlayFrame(0.02f);
    for (auto _ : state)
        PlayFrame(0.02f);
    int walking = 0, seeing = 0;
    for (ParkGuardNewAI* each : Scenes::GetAll<ParkGuardNewAI>()) {
        walking += each->mover()->hasTarget();
        seeing += each->fov()->visibleTargets().size() > 1;
    }
    state.counters["walking"] = walking;
    state.counters["seeing"] = seeing;
    Scenes::Quit();
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfGuards)->ArgName("guards")->Arg(0)->Arg(100)->Unit(benchmark::kMillisecond);
