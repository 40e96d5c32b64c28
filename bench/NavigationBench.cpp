/*
 * Times path queries and moving agents in a random town. Town::Build resets everything, lays a
 * floor, scatters houses and bakes the navigation mesh, from which both benchmarks then draw their
 * walkable points. The first repeats the same hundred queries and also fails if one of them
 * allocates memory. The second drives time and navigation directly instead of playing whole
 * frames, so little else is measured.
 */
#include "Allocations.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/run/PerRun.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"

#include <benchmark/benchmark.h>

/// 200 by 200 metres with 600 houses.
struct Town {
    // Stays 2 metres inside the floor, which reaches 100 metres from the centre on each side.
    static Vector3 Somewhere() { return {Random::Range(-98.0f, 98.0f), 0, Random::Range(-98.0f, 98.0f)}; }

    // Needs the baked mesh, so it may be called only after Build. It moves a random point, which
    // may lie inside a house, to the nearest walkable place.
    static Vector3 SomewhereToWalk() { return Navigation::Nearest(Somewhere(), 10).position; }

    static void Build()
    {
        PerRunBase::ResetAll();
        SceneObject& town = SceneObject::Create("Town");
        town.Add<BoxCollider>().SetSize({200, 1, 200});
        for (int i = 0; i < 600; ++i) {
            SceneObject& house = SceneObject::Create("House", &town);
            house.transform().SetPose(Somewhere() + Vector3(0, 1, 0),
                                      Math::Euler({0, Random::Range(0.0f, 90.0f), 0}));
            house.Add<BoxCollider>().SetSize({Random::Range(1.0f, 8.0f), 2, Random::Range(1.0f, 8.0f)});
        }
        // Comes last, since houses added after the bake would be missing from the mesh.
        town.Add<NavigationSurface>().Bake();
    }
};

static void HundredPathsThroughATown(benchmark::State& state)
{
    Town::Build();
    std::vector<std::pair<Vector3, Vector3>> ways;
    for (int i = 0; i < 100; ++i)
        ways.emplace_back(Town::SomewhereToWalk(), Town::SomewhereToWalk());
    // Shared by all queries, so that the memory it has gained can be used again.
    NavigationPath path;
    auto findAll = [&] {
        for (auto [from, to] : ways)
            Navigation::FindPath(from, to, {}, path);
    };
    // An untimed pass lets the buffers grow to what the longest of these paths needs; only then
    // does the counting start.
    findAll();
    int64_t before = allocations();
    for (auto _ : state)
        findAll();
    if (allocations() != before)
        state.SkipWithError("a query allocated");
    PerRunBase::ResetAll();
}
BENCHMARK(HundredPathsThroughATown)->Unit(benchmark::kMillisecond);

static void FrameOfTwoHundredAgents(benchmark::State& state)
{
    Town::Build();
    std::vector<NavigationAgent*> agents;
    for (int i = 0; i < 200; ++i) {
        SceneObject& object = SceneObject::Create("Agent");
        object.transform().SetPosition(Town::SomewhereToWalk());
        agents.push_back(&object.Add<NavigationAgent>());
        agents.back()->SetDestination(Town::SomewhereToWalk());
    }
    size_t next = 0;
    for (auto _ : state) {
        Time::Advance(0.02f);
        Navigation::Step();
        // The index wraps at 200, so each agent is sent elsewhere once in 200 frames, every 4
        // seconds of game time.
        NavigationAgent& agent = *agents[next++ % agents.size()]; // one of them gets a new goal
        agent.SetDestination(Town::SomewhereToWalk());
    }
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfTwoHundredAgents)->Unit(benchmark::kMillisecond);
