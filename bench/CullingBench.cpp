#include "engine/camera/CameraBrain.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/run/PerRun.h"
#include "engine/run/Random.h"
#include "levels/culling/CullableStatics.h"
#include "levels/culling/CullingSystem.h"

#include <benchmark/benchmark.h>

/// 20,000 boxes around a camera that turns: tests them all, waits for it, and tells each whether it is seen. At most
/// 0.3 ms.
static void Cull20000Volumes(benchmark::State& state)
{
    PerRunBase::ResetAll();
    SceneObject& eye = SceneObject::Create("Eye");
    eye.Add<Camera>();
    auto& brain = eye.Add<CameraBrain>();
    std::vector<DummyVolume> volumes(20'000);
    for (DummyVolume& each : volumes) {
        each.box = {{Random::Range(-300.f, 300.f), 0, Random::Range(-300.f, 300.f)}, Vector3(2)};
        CullingSystem::AddCullable(each);
    }
    float angle = 0;
    for (auto _ : state) {
        eye.transform().SetRotation(Math::AngleAxis(angle += 1, Math::up));
        CameraBrain::onUpdated()(brain);
    }
    PerRunBase::ResetAll();
}
BENCHMARK(Cull20000Volumes)->Unit(benchmark::kMicrosecond)->UseRealTime();
