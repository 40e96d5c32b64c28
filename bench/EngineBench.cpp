/*
 * Times three mechanisms of the engine, each beside plain C++ that does the same work: an event
 * beside virtual calls, a whole frame beside direct calls of OnUpdate, and message dispatch beside
 * function pointers. Both sides of a pair use the same number of separately allocated receivers:
 * 100,000 counters, 10,000 components or 100 listeners. A change to the work or the number on one
 * side has to be made on the other too, or the ratio loses its meaning.
 */
#include "Allocations.h"
#include "core/bus/Messenger.h"
#include "engine/event/Event.h"
#include "engine/object/Scene.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"

#include <benchmark/benchmark.h>

// Each pair shares its work, so their ratio tells what the engine adds.

struct Counter : Object {
    int count = 0;
    // Virtual, so that the member pointer held by the event also goes through virtual dispatch, as
    // the plain loop does.
    virtual void Add(int value) { count += value; }
};

static void EventDeliveries(benchmark::State& state)
{
    // Declared before the event and therefore destroyed after it, so the event never outlives the
    // counters it points to.
    std::vector<std::unique_ptr<Counter>> counters;
    Event<int> event;
    for (int i = 0; i < 100'000; ++i)
        event.Add(counters.emplace_back(std::make_unique<Counter>()).get(), &Counter::Add);
    for (auto _ : state)
        event(1);
}
BENCHMARK(EventDeliveries)->Unit(benchmark::kMicrosecond);

static void VirtualCalls(benchmark::State& state)
{
    std::vector<std::unique_ptr<Counter>> counters;
    for (int i = 0; i < 100'000; ++i)
        counters.push_back(std::make_unique<Counter>());
    for (auto _ : state)
        for (const auto& counter : counters)
            counter->Add(1);
}
BENCHMARK(VirtualCalls)->Unit(benchmark::kMicrosecond);

struct Ticking : Component {
    // Without this the body would be empty, and the compiler could drop the direct calls
    // altogether.
    void OnUpdate() override { benchmark::DoNotOptimize(this); }
};

static void FrameOfComponents(benchmark::State& state)
{
    PerRunBase::ResetAll();
    for (int i = 0; i < 10'000; ++i)
        SceneObject::Create("Ticking").Add<Ticking>();
    for (auto _ : state)
        PlayFrame(0.001f);
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfComponents)->Unit(benchmark::kMicrosecond);

static void ComponentCalls(benchmark::State& state)
{
    PerRunBase::ResetAll();
    std::vector<Component*> components;
    for (int i = 0; i < 10'000; ++i)
        components.push_back(&SceneObject::Create("Ticking").Add<Ticking>());
    for (auto _ : state)
        for (Component* component : components)
            component->OnUpdate();
    PerRunBase::ResetAll();
}
BENCHMARK(ComponentCalls)->Unit(benchmark::kMicrosecond);

struct NBeat : IMessage {
    int value = 1;
};

struct Listener : Object {
    int count = 0;
    void OnBeat(NBeat& beat) { count += beat.value; }
};

static void DispatchToListeners(benchmark::State& state)
{
    PerRunBase::ResetAll();
    std::vector<std::unique_ptr<Listener>> listeners;
    for (int i = 0; i < 100; ++i)
        Messenger::AddListener<NBeat, &Listener::OnBeat>(listeners.emplace_back(std::make_unique<Listener>()).get());
    NBeat beat;
    // One dispatch before counting keeps whatever is allocated only the first time out of the
    // counter.
    Messenger::Dispatch(beat);
    int64_t before = allocations();
    for (auto _ : state)
        Messenger::Dispatch(beat);
    // The total over all iterations, not a figure per dispatch.
    state.counters["allocations"] = double(allocations() - before);
    // Runs while the listeners are still alive, since their vector dies only at the end of the
    // function.
    PerRunBase::ResetAll();
}
BENCHMARK(DispatchToListeners);

static void FunctionPointerCalls(benchmark::State& state)
{
    std::vector<std::unique_ptr<Listener>> listeners;
    // Each entry pairs a lambda without captures, which converts to a plain function pointer, with
    // its object. The cast back from void* is valid because exactly a Listener* went in.
    std::vector<std::pair<void (*)(void*, NBeat&), void*>> calls;
    for (int i = 0; i < 100; ++i)
        calls.emplace_back([](void* self, NBeat& beat) { static_cast<Listener*>(self)->OnBeat(beat); },
                           listeners.emplace_back(std::make_unique<Listener>()).get());
    NBeat beat;
    for (auto _ : state)
        for (const auto& [call, self] : calls)
            call(self, beat);
}
BENCHMARK(FunctionPointerCalls);
