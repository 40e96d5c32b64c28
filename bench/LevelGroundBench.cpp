/*
 * Measures how long a frame takes when the navigation mesh of a whole level is exchanged during
 * play. The setup goes from the splash scene through a new game until the level is ready, picks
 * the surface with the most tiles and reads a second mesh from a file. Each iteration swaps the
 * two meshes, announces it and plays four frames. The benchmark's time is that of all four, while
 * the counter holds the longest single one.
 */
#include "core/messages/LevelMessages.h"
#include "core/save/SaveManager.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Scene.h"
#include "engine/run/Files.h"
#include "engine/run/Frame.h"
#include "engine/run/PerRun.h"
#include "engine/run/Stopwatch.h"
#include "levels/LevelManager.h"

#include <benchmark/benchmark.h>

/// The longest frame around a change of all ground of the valley, without drawing. It has to stay below 16 ms.
static void ValleyChangesItsGround(benchmark::State& state)
{
    PerRunBase::ResetAll();
    Files::Path data = std::filesystem::temp_directory_path() / "ground-bench";
    std::filesystem::remove_all(data);
    Files::SetPersistentData(data);
    Files::SetContent(CONTENT_DIR);
    Scenes::Load("Main - Splash");
    constexpr float frameTime = 1 / 60.0f;
    for (int i = 0; i < 600; ++i)
        PlayFrame(frameTime);
    SaveManager::NewGame(0);
    for (int i = 0; i < 6000 && !LevelManager::isReady(); ++i)
        PlayFrame(frameTime);
    for (int i = 0; i < 60; ++i)
        PlayFrame(frameTime);

    // Only a strictly larger mesh replaces the choice, so the first surface wins a tie.
    NavigationSurface* ground = nullptr;
    for (NavigationSurface* each : Scenes::GetAll<NavigationSurface>())
        if (!ground || each->mesh()->tiles().size() > ground->mesh()->tiles().size())
            ground = each;
    std::string problem;
    // Owns the second mesh for the whole function; the surface and `next` only point to it.
    std::unique_ptr<NavigationMesh> other =
        NavigationMesh::Read(Files::content() / "scenes/Levels/Valley Parent.navmesh", problem);
    NavigationMesh* next = other.get();

    double longest = 0;
    for (auto _ : state) {
        // The swap belongs to frame 0; the three after it catch work that listeners put off.
        for (int frame = 0; frame < 4; ++frame) {
            Stopwatch time;
            if (frame == 0) {
                NavigationMesh* before = ground->mesh();
                // The first iteration puts in the mesh from the file and the second puts the
                // original back. After an even number, such as the 20 set below, the surface holds
                // its own mesh again.
                ground->SetMesh(next);
                next = before;
                Messenger::Dispatch(NNavMeshUpdated{});
            }
            PlayFrame(frameTime);
            longest = std::max(longest, double(time.seconds()));
        }
    }
    state.counters["longest frame in ms"] = 1000 * longest;
    Scenes::Quit();
    PerRunBase::ResetAll();
}
BENCHMARK(ValleyChangesItsGround)->Unit(benchmark::kMillisecond)->Iterations(20);
