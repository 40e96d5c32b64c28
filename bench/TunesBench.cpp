/*
 * Times whole frames while a harmonica holds one tune, with no targets or with 200 in reach.
 * EnterHut starts each run in a small level, and Make turns a piece of scene text into a living
 * object, used for the stones as well as for the emitter. The targets are made first, then the
 * song starts and 60 frames pass before timing. The tune is never stopped, so it lasts until the
 * scene is torn down.
 */
#include "core/levels/LevelSettings.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "levels/LevelManager.h"
#include "movement/vision/IVisionArea.h"
#include "tunes/TuneEmitter.h"

#include <benchmark/benchmark.h>

// Sees every position, so that sight rules out no target and the number reached depends on
// distance alone.
struct Everywhere : Component, IVisionArea {
    void SetVisible(bool, bool) override {}
    bool IsPositionVisible(Vector3) const override { return true; }
    float MaxExtent(Vector3) const override { return 40; }
    void UpdateFade(float) override {}
};
COMPONENT(Everywhere);

// Waits for the level for at most 500 frames, which is 10 seconds of game time.
static void EnterHut()
{
    PerRunBase::ResetAll();
    Files::SetPersistentData(std::filesystem::temp_directory_path() / "tunes-bench");
    Files::SetContent(CONTENT_DIR);
    SceneObject::Create("Level Manager").Add<LevelManager>();
    LevelManager::LoadLevel(Assets::Load<LevelSettings>("levels/Hut"), {}, false);
    for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
        PlayFrame(0.02f);
}

// Finish has to come before Awaken, so that the object wakes with its references in place. The
// result belongs to the scene and outlives the builder.
static SceneObject& Make(const char* authored)
{
    ObjectBuilder builder("bench");
    SceneObject& made = builder.Add(Json::Parse(authored));
    builder.Finish();
    made.Awaken();
    return made;
}

/// Whole frames, without drawing, while one tune is held that reaches all targets, each with its wheel. They may cost
/// 0.2 ms more than those without targets.
static void FrameOfHeldTune(benchmark::State& state)
{
    EnterHut();
    // Rows of 20 stones, 1 apart: number 25 stands at (5, 0, 1) and the last, 199, at (19, 0, 9),
    // some 21 from the origin and well within the extent of 40. Their long playTime keeps the
    // effect from finishing during the run.
    for (int i = 0; i < state.range(0); ++i)
        Make(R"({"name": "Stone", "components": {
                "SphereCollider": {}, "TuneEffect": {"playTime": 100000},
                "TuneTarget": {"lureReactor": "Stone", "indicatorWheel": "Stone/Wheel"}},
                "children": [{"name": "Wheel", "template": "templates/tunes/Indicator Wheel"}]})")
            .transform()
            .SetPosition({float(i % 20), 0, float(i / 20)});
    auto& emitter = *Make(R"({"name": "Harmonica", "components": {
        "SphereCollider": {"isTrigger": true}, "Everywhere": {},
        "TuneEmitter": {"area": "Harmonica", "collider": "Harmonica"}}})")
                         .Get<TuneEmitter>();
    emitter.StartSong(0);
    for (int i = 0; i < 60; ++i)
        PlayFrame(0.016f);
    for (auto _ : state)
        PlayFrame(0.016f);
    // To be compared with the number of stones; a lower figure means that the tune missed some and
    // the time says too little.
    state.counters["reached"] = double(emitter.tuneReactors().size());
    Scenes::Quit();
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfHeldTune)->Arg(0)->Arg(200)->Unit(benchmark::kMicrosecond);
