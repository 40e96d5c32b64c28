// A frame with a thousand things under way must not ask for memory.

#include "Allocations.h"
#include "engine/object/SceneObject.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/tween/Tween.h"

#include <benchmark/benchmark.h>

static void PlayFrames(benchmark::State& state)
{
    // Both frames run before the count is taken, so what new tweens or routines allocate at their
    // start isn't held against the measured frames.
    PlayFrame(0.02f);
    PlayFrame(0.02f);
    int64_t before = allocations();
    for (auto _ : state)
        PlayFrame(0.02f);
    if (allocations() != before)
        state.SkipWithError("a frame allocated");
    PerRunBase::ResetAll();
}

static void FrameOfThousandTweens(benchmark::State& state)
{
    // Endless loops keep all thousand tweens alive, though one move takes a second, which is 50 of
    // these frames.
    for (int i = 0; i < 1000; ++i)
        Tween::Move(SceneObject::Create("Leaf").transform(), {0, 1, 0}, 1).SetLoops(-1, true);
    PlayFrames(state);
}
BENCHMARK(FrameOfThousandTweens);

static void FrameOfThousandRoutines(benchmark::State& state)
{
    // At 0.02 a frame this wait can't end while measuring, so the routines stay suspended.
    auto wait = []() -> Routine { co_await Seconds{1e9f}; };
    for (int i = 0; i < 1000; ++i)
        Routines::Start(nullptr, wait());
    PlayFrames(state);
}
BENCHMARK(FrameOfThousandRoutines);

static void KillWhereThereIsNothing(benchmark::State& state)
{
    for (int i = 0; i < 1000; ++i)
        Tween::Move(SceneObject::Create("Leaf").transform(), {0, 1, 0}, 1);
    // No stone has a tween, so KillAll finds nothing below, while the leaves' tweens stay under
    // way because no frame is played.
    std::vector<Transform*> still;
    for (int i = 0; i < 1000; ++i)
        still.push_back(&SceneObject::Create("Stone").transform());
    size_t next = 0;
    for (auto _ : state)
        Tween::KillAll(still[++next % still.size()]);
    PerRunBase::ResetAll();
}
BENCHMARK(KillWhereThereIsNothing);
