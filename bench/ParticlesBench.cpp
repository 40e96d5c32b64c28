#include "engine/object/SceneObject.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"

#include <benchmark/benchmark.h>

/// 10,000 living particles with all that moves them, some of which come and go in every frame. They cost at most 1 ms
/// of a frame.
static void FrameOfParticles(benchmark::State& state)
{
    PerRunBase::ResetAll();
    auto& leaves = SceneObject::Create("Leaves").Add<ParticleSystem>();
    leaves.maximum = 10'000;
    leaves.rateOverTime = 4000;
    leaves.lifetime = {2, 4};
    leaves.gravity = 0.1f;
    leaves.drag = 1;
    leaves.turbulence = 1;
    leaves.prewarm = true;
    PlayFrame(0.016f);
    for (auto _ : state)
        PlayFrame(0.016f);
    state.counters["living"] = leaves.count();
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfParticles)->Unit(benchmark::kMicrosecond);
