/*
 * Times a physics step together with the movement and queries that lead up to it. Ground, trees,
 * trigger volumes and characters are laid out once in regular grids, so every run has the same
 * scene. Each iteration moves every character a little, sends its three queries, and steps the
 * physics once after all have moved.
 */
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/run/PerRun.h"

#include <benchmark/benchmark.h>

/// 200 characters walk among 5,000 things. Each finds its ground and its way, looks around, and is noticed by
/// 100 trigger volumes.
static void CrowdedValley(benchmark::State& state)
{
    PerRunBase::ResetAll();
    auto at = [](const char* name, Vector3 position) -> SceneObject& {
        SceneObject& object = SceneObject::Create(name);
        object.transform().SetPosition(position);
        return object;
    };
    // The box is 1 high around y = -0.5, so the ground's surface lies at 0.
    at("Ground", {100, -0.5f, 100}).Add<BoxCollider>().SetSize({300, 1, 300});
    // Rows of 71 trees, 2.8 apart. Tree 4999 is number 29 of row 70 and stands at x = 81.2, z =
    // 196.
    for (int i = 0; i < 5000; ++i)
        at("Tree", {float(i % 71) * 2.8f, 1, float(i / 71) * 2.8f}).Add<CapsuleCollider>().SetRadius(0.3f);
    for (int i = 0; i < 100; ++i) {
        auto& volume = at("Volume", {float(i % 10) * 20, 1, float(i / 10) * 20}).Add<BoxCollider>();
        volume.SetSize({6, 3, 6});
        volume.SetTrigger(true);
    }
    std::vector<SceneObject*> characters;
    for (int i = 0; i < 200; ++i) {
        characters.push_back(&at("Character", {float(i % 20) * 9 + 1.3f, 1, float(i / 20) * 18}));
        characters.back()->Add<CapsuleCollider>().SetRadius(0.3f);
        characters.back()->Add<RigidBody>().SetKinematic(true);
    }

    // A fixed buffer, overwritten by each query, which therefore reports at most 50 colliders.
    Collider* found[50];
    float way = 0;
    for (auto _ : state) {
        way += 0.05f;
        for (SceneObject* each : characters) {
            Transform& transform = each->transform();
            // The sine turns its sign, so characters walk about 2 metres forth and back in some
            // 126 iterations instead of leaving the valley.
            transform.SetPosition(transform.position() + Vector3(0, 0, std::sin(way) * 0.05f));
            Vector3 eyes = transform.position() + Math::up;
            // The ray starts 2 above the ground and is 3 long, so it reaches the ground.
            // DoNotOptimize keeps queries whose results nobody reads.
            benchmark::DoNotOptimize(Physics::RayCast({eyes, -Math::up}, 3));
            benchmark::DoNotOptimize(Physics::SphereCast({eyes, Math::forward}, 0.2f, 3));
            benchmark::DoNotOptimize(Physics::OverlapSphere(found, eyes, 4));
        }
        Physics::Step();
    }
    PerRunBase::ResetAll();
}
BENCHMARK(CrowdedValley)->Unit(benchmark::kMillisecond);
