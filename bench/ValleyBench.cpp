#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scene.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/run/Random.h"
#include "engine/run/Stopwatch.h"
#include "levels/LevelManager.h"

#include <benchmark/benchmark.h>

#include <map>

static constexpr float frameTime = 1 / 60.0f;

/// The real game from its first scene to the main menu.
static void StartGame()
{
    PerRunBase::ResetAll();
    Files::Path data = std::filesystem::temp_directory_path() / "valley-bench";
    std::filesystem::remove_all(data);
    Files::SetPersistentData(data);
    Files::SetContent(CONTENT_DIR);
    Scenes::Load("Main - Splash");
    for (int i = 0; i < 600; ++i)
        PlayFrame(frameTime);
}

static void UntilReady()
{
    for (int i = 0; i < 6000 && !LevelManager::isReady(); ++i)
        PlayFrame(frameTime);
}

static void EnterValley()
{
    SaveManager::NewGame(0);
    UntilReady();
}

static void GoOnWith(const char* save)
{
    SaveManager::LoadFromText(Files::Read(std::string("tests/journeys/saves/") + save + ".json").value());
    UntilReady();
}

static void LeaveGame()
{
    Scenes::Quit();
    PerRunBase::ResetAll();
}

static std::map<std::string, double>& PhaseTimes()
{
    static std::map<std::string, double> times;
    return times;
}

/// A frame of the valley while the hero roams it, without drawing. Tells each phase's share in percent.
static void FrameOfTheValley(benchmark::State& state)
{
    StartGame();
    EnterValley();
    for (int i = 0; i < 120; ++i)
        PlayFrame(frameTime);

    PhaseTimes().clear();
    MeasurePhases([](const char* phase, float seconds) { PhaseTimes()[phase] += seconds; });
    int frame = 0;
    for (auto _ : state) {
        if (frame++ % 90 == 0)
            InputFeed::Set("<Gamepad>/leftStick", {Random::Range(-1.0f, 1.0f), Random::Range(-0.6f, 1.0f)});
        PlayFrame(frameTime);
    }
    MeasurePhases(nullptr);

    double whole = 0;
    for (const auto& [phase, time] : PhaseTimes())
        whole += time;
    for (const auto& [phase, time] : PhaseTimes())
        if (time > 0.005 * whole)
            state.counters[phase + " %"] = 100 * time / whole;
    LeaveGame();
}
BENCHMARK(FrameOfTheValley)->Unit(benchmark::kMillisecond)->MinTime(2);

/// All the work of loading the valley, without the time that the loading screen takes for itself.
static void LoadTheValley(benchmark::State& state)
{
    for (auto _ : state) {
        StartGame();
        Stopwatch work;
        EnterValley();
        state.SetIterationTime(work.seconds());
        LeaveGame();
    }
}
BENCHMARK(LoadTheValley)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);

/// A frame with all who came to the gate, in the thunderstorm, while the hero plays there. Without drawing.
static void FrameOfTheSinging(benchmark::State& state)
{
    StartGame();
    GoOnWith("Everybody Is Coming");
    Messenger::Dispatch(CTeleportPlayer{{}, {0, 0.5f, 92.4f}, {}});
    for (int i = 0; i < 1200; ++i) // until it rains
        PlayFrame(frameTime);
    InputFeed::Press("<Keyboard>/a");
    for (auto _ : state)
        PlayFrame(frameTime);
    LeaveGame();
}
BENCHMARK(FrameOfTheSinging)->Unit(benchmark::kMillisecond)->MinTime(2);

/// The same work for a game in which the whole tale was played.
static void LoadTheWholeTale(benchmark::State& state)
{
    for (auto _ : state) {
        StartGame();
        Stopwatch work;
        GoOnWith("The Whole Tale");
        state.SetIterationTime(work.seconds());
        LeaveGame();
    }
}
BENCHMARK(LoadTheWholeTale)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);
