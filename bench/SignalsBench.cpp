/*
 * Times frames of a network of gates and relays whose sources either all rest or all change, so
 * the difference is the price of the signals. Stretch writes the scene text for one source and
 * everything that hangs on it, and a hundred such stretches become the children of a single
 * object. Each also listens to the source of the next one, so that together they form a ring.
 */
#include "engine/assets/ObjectBuilder.h"
#include "engine/object/Scene.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"

#include <benchmark/benchmark.h>

/// A stretch of a network around one source that changes in every frame; `next` is the one beside it.
static std::string Stretch(int number, int count, bool isChanging)
{
    // The remainder closes the ring: with 100 stretches, number 99 has 0 beside it.
    std::string own = std::to_string(number), next = std::to_string((number + 1) % count);
    std::string all = R"({"name": "S#", "components": {"TimedTrigger": {"intervals": [)";
    // 0.001 is shorter than the frame of 0.016, so this source changes in each one; 1e9 is far
    // longer than the benchmark runs.
    all += isChanging ? "0.001" : "1e9";
    all += R"(]}}},
        {"name": "And#", "components": {"AndGate": {"triggers": ["S#", "S@"]}}},
        {"name": "Or#", "components": {"OrGate": {"triggers": ["And#", "Not#", "S@"]}}},
        {"name": "Not#", "components": {"NotGate": {"trigger": "S#"}}},
        {"name": "Xor#", "components": {"XorGate": {"triggers": ["Or#", "S#"]}}},
        {"name": "Map#", "components": {"ValueMapper": {"trigger": "Xor#"}}},
        {"name": "Kept#", "components": {"SRLatch": {"setTrigger": "And#", "resetTrigger": "Not#"}}},
        {"name": "Turned#", "components": {"ToggleGate": {"trigger": "S#"}}})";
    // A chain: the first relay listens to Xor and each later one to the relay before it, so a
    // change passes through six in turn.
    for (int i = 0; i < 6; ++i)
        all += R"(, {"name": "Row#-)" + std::to_string(i) + R"(", "components": {"Relay": {"trigger": ")" +
               (i ? "Row#-" + std::to_string(i - 1) : "Xor#") + R"("}}})";
    // With these six receivers a stretch has 8 + 6 + 6 = 20 parts, hence 2,000 in a hundred
    // stretches.
    for (const char* source : {"And#", "Or#", "Map#", "Kept#", "Turned#", "Row#-5"})
        all += R"(, {"components": {"ToggleSceneObjectReceiver": {"trigger": ")" + std::string(source) +
               R"("}}})";
    // Fills in the numbers at the very end, so in stretch 99 "S@" becomes "S0". The text may use
    // neither mark for anything else, and the search ends because digits bring in no new ones.
    for (auto [mark, text] : {std::pair('#', own), std::pair('@', next)})
        for (size_t at; (at = all.find(mark)) != std::string::npos;)
            all.replace(at, 1, text);
    return all;
}

/// Whole frames of a trigger network of 2,000 parts. 100 changing signals may cost 0.2 ms more than none.
static void FrameOfSignals(benchmark::State& state)
{
    PerRunBase::ResetAll();
    std::string parts;
    for (int i = 0; i < 100; ++i)
        parts += (i ? "," : "") + Stretch(i, 100, i < state.range(0));
    ObjectBuilder builder("bench");
    SceneObject& network = builder.Add(Json::Parse("{\"children\": [" + parts + "]}"));
    builder.Finish();
    network.Awaken();
    for (auto _ : state)
        PlayFrame(0.016f);
    state.counters["parts"] = double(network.children().size());
    Scenes::Quit();
    PerRunBase::ResetAll();
}
BENCHMARK(FrameOfSignals)->Arg(0)->Arg(100)->Unit(benchmark::kMicrosecond);
