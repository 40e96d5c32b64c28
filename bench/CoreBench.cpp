/*
 * Times saving and loading 5000 objects, and a walk through a level whose chunks stream in. Each
 * benchmark starts with BeginRun, which clears per-run state and points saved data at an emptied
 * temporary folder, and ends with another reset so that its objects do not reach the next one. The
 * save and load benchmarks share MakeBarrels and the same path: saveables fill a Json object,
 * which is written as a chunk and then saved to a slot. The walk writes its own scenes and level
 * as text, which name Barrel and Slow as components.
 */
#include "core/levels/LevelSettings.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/Guid.h"
#include "core/save/PersistentDataManager.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Frame.h"
#include "engine/run/Stopwatch.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"

#include <benchmark/benchmark.h>

using Data = PersistentDataManager;

// Load reads the same keys that Save writes, so renaming one has to touch both methods.
struct Barrel : Saver {
    Vector3 position{1, 2, 3};
    bool isOpen = true;

    void Save(SaveData& data) override
    {
        data.SetVector3("position", position);
        data.SetBool("isOpen", isOpen);
    }
    void Load(const SaveData& data) override
    {
        position = data.GetVector3("position");
        isOpen = data.GetBool("isOpen");
    }
};
COMPONENT(Barrel).base<Saver>();

static Files::Path BeginRun()
{
    PerRunBase::ResetAll();
    Files::Path folder = std::filesystem::temp_directory_path() / "lirrowand-bench";
    // Removing a folder that does not exist is no error, so the first run needs no special case.
    std::filesystem::remove_all(folder);
    Files::SetPersistentData(folder);
    return folder;
}

// The pointers do not own the barrels: they belong to the scene objects under Cellar, and must not
// be used after ResetAll.
static std::vector<ISaveable*> MakeBarrels()
{
    std::vector<ISaveable*> barrels;
    SceneObject& cellar = SceneObject::Create("Cellar");
    for (int i = 0; i < 5000; ++i) {
        SceneObject& object = SceneObject::Create("Barrel", &cellar);
        object.Add<GuidComponent>();
        barrels.push_back(&object.Add<Barrel>());
    }
    return barrels;
}

static void SaveOf5000Objects(benchmark::State& state)
{
    BeginRun();
    std::vector<ISaveable*> barrels = MakeBarrels();
    for (auto _ : state) {
        // A fresh object in every round keeps records from piling up, and puts the gathering of
        // the data into the measured time.
        Json records = Json::Object();
        SaveDataUtils::SaveSaveables(records, barrels);
        Data::WriteSaveChunk("Cellar", records);
        Data::Save("SaveSlot0");
    }
    PerRunBase::ResetAll();
}
BENCHMARK(SaveOf5000Objects)->Unit(benchmark::kMillisecond);

static void LoadOf5000Objects(benchmark::State& state)
{
    BeginRun();
    std::vector<ISaveable*> barrels = MakeBarrels();
    // Saving happens once, before the loop, so that only loading is timed.
    Json records = Json::Object();
    SaveDataUtils::SaveSaveables(records, barrels);
    Data::WriteSaveChunk("Cellar", records);
    Data::Save("SaveSlot0");
    for (auto _ : state) {
        Data::Load("SaveSlot0");
        SaveDataUtils::LoadSaveables(Data::ReadSaveChunk("Cellar"), barrels);
    }
    PerRunBase::ResetAll();
}
BENCHMARK(LoadOf5000Objects)->Unit(benchmark::kMillisecond);

/// Takes a millisecond to start.
struct Slow : Component, IOrvanelBehaviour {
    // Spins instead of suspending, so the whole millisecond falls into the one frame that runs it.
    // The 50 slow objects of a chunk would cost at least 50 ms if they all started in the same
    // frame.
    Routine ManualStart() override
    {
        for (Stopwatch spent; spent.seconds() < 0.001f;)
            ;
        co_return;
    }
};
COMPONENT(Slow);

/// Crosses chunks of 200 objects, of which 50 are slow to start, and tells the longest frame.
static void StreamingWalk(benchmark::State& state)
{
    // Lies inside the bench folder, so the next BeginRun deletes it as well.
    Files::Path content = BeginRun() / "content";
    std::string objects, chunks, behaviours;
    for (int i = 0; i < 200; ++i) {
        std::string name = "Thing " + std::to_string(i);
        // Every fourth object, 0, 4, up to 196, also gets Slow, which makes 50 of 200. The first
        // one has no comma before it.
        objects += (i ? ", " : "") +
                   ("{\"name\": \"" + name + "\", \"components\": {\"GuidComponent\": {}, \"Barrel\": {}") +
                   (i % 4 ? "}}" : ", \"Slow\": {}}}");
    }
    for (int i = 0; i < 10; ++i) {
        std::string name = "Chunk " + std::to_string(i);
        Files::Write(
            content / (name + ".scene.json"),
            R"({"objects": [{"name": "Root", "components": {"SceneSaveDataContainer": {}, "LevelChunkManager":
                     {"saveableContainer": "Root"}}, "children": [)" +
                objects + "]}]}");
        // The ten chunks stand in a row along x, with y always 0.
        chunks +=
            (i ? ", " : "") + ("{\"x\": " + std::to_string(i) + ", \"y\": 0, \"scene\": \"" + name + "\"}");
    }
    Files::Write(content / "Parent.scene.json", R"({"objects": []})");
    Files::Write(content / "Walk.asset.json", R"({"type": "ChunkedLevelSettings", "sceneParent": "Parent",
                 "sceneStart": "Chunk 0", "levelUnloadRectangle": [20, 20], "chunks": [)" +
                                                  chunks + "]}");
    Files::SetContent(content);
    SceneObject::Create("Managers").Add<LevelManager>();
    LevelManager::LoadLevel(Assets::Load<LevelSettings>("Walk"), {}, false);
    while (!LevelManager::isReady())
        PlayFrame(0.02f);

    float longest = 0, x = 0;
    for (auto _ : state) {
        // Runs from 1 to 181, then jumps back to 0 in one step. A round takes 182 iterations, so
        // 400 of them make two full rounds and 36 further steps.
        x = x > 180 ? 0 : x + 1;
        // No player object exists here; the message alone tells the level where the player is.
        Messenger::Dispatch(NPlayerPositionChange{.position = {x, 0, 0}});
        for (int i = 0; i < 10; ++i) {
            Stopwatch frame;
            PlayFrame(0.02f);
            // The time of the benchmark covers ten frames per step, so a single hitch would vanish
            // in it. This keeps the worst frame apart; those spent loading the level do not count.
            longest = std::max(longest, frame.seconds());
        }
    }
    state.counters["longestFrameMs"] = longest * 1000;
    PerRunBase::ResetAll();
}
BENCHMARK(StreamingWalk)->Unit(benchmark::kMillisecond)->Iterations(400);
