/*
 * Streams the chunk scenes of an open world around the player. OnLoadStartLevelComplete takes in
 * the first chunk, then GoTo requests its surroundings and places the player. The names still
 * awaited sit in _chunksLoadInitial, and OnChunkLoaded strikes them off until OnStartReached can
 * finish the start. From then on OnPlayerPositionChanged repeats the streaming step as the player
 * moves. _chunksLoaded records what is present, so a chunk has to be in it before anything looks
 * it up by cell. Saving is left to the containers inside the scenes.
 */
#include "levels/loading/ActiveLevelManagerChunked.h"

#include "core/levels/LevelAssetManager.h"
#include "core/levels/SpawnPointSearch.h"
#include "core/messages/LevelMessages.h"
#include "engine/run/Log.h"
#include "levels/LevelManager.h"
#include "levels/loading/SceneSaveDataContainer.h"

#include <algorithm>

ActiveLevelManagerChunked::ActiveLevelManagerChunked(ChunkedLevelSettings& settings, LevelStart start)
    : ActiveLevelHandler(std::move(start)), _settings(&settings)
{
    Scenes::onActivated().Add(this, &ActiveLevelManagerChunked::PlaceChunk);
}

// ---- Asking ----

bool ActiveLevelManagerChunked::CellRectangle::Contains(glm::ivec2 cell) const
{
    // Both corners belong to the rectangle, which matches the inclusive loops in SetPosition.
    return cell.x >= min.x && cell.x <= max.x && cell.y >= min.y && cell.y <= max.y;
}

ActiveLevelManagerChunked::CellRectangle ActiveLevelManagerChunked::CellsAround(Vector3 position,
                                                                                Vector2 size) const
{
    // The minimum corner is taken at the larger z, so this relies on the cell row growing as z
    // falls. With plain signs the rows would come out reversed and the loop in SetPosition would
    // run over nothing.
    return {_settings->CellAt(position.x - size.x / 2, position.z + size.y / 2),
            _settings->CellAt(position.x + size.x / 2, position.z - size.y / 2)};
}

Scene* ActiveLevelManagerChunked::LoadedAt(glm::ivec2 cell) const
{
    for (const ChunkInfo& chunk : _chunksLoaded)
        if (chunk.data.position() == cell)
            return chunk.scene;
    return nullptr;
}

Scene* ActiveLevelManagerChunked::curentCenterScene() const
{
    return LoadedAt(_settings->CellAt(_positionPrev.x, _positionPrev.z));
}

SceneObject* ActiveLevelManagerChunked::GetRootAt(Vector3 position) const
{
    // Null both when no chunk is loaded at the position and when its scene has no roots.
    Scene* scene = LoadedAt(_settings->CellAt(position.x, position.z));
    return scene && !scene->roots().empty() ? scene->roots().front() : nullptr;
}

ISaveDataContainer* ActiveLevelManagerChunked::GetSaveDataContainer(const Scene& scene) const
{
    return SceneSaveDataContainer::Of(scene);
}

// ---- The start ----

void ActiveLevelManagerChunked::OnLoadStartLevelComplete(Scene* scene)
{
    // The parent scene awakes before the start chunk is even registered.
    for (const Scene* open : Scenes::open())
        if (open->path() == _settings->sceneParent().scenePath)
            CallCriticalAwakes(*open);

    const LevelChunkData* data = scene ? _settings->GetChunkData(scene->name()) : nullptr;
    // A start scene that isn't a chunk has no cell to stream around, so the level counts as loaded
    // at once. The same happens when no scene came at all, so that the start doesn't wait for
    // ever.
    if (!data) {
        if (scene)
            CallCriticalAwakes(*scene);
        else
            Log::Error("the level \"" + _settings->levelName() + "\" has no scene to start in");
        SetLoadedAllScenesComplete();
        return;
    }

    // Registered before GoTo, whose requests would otherwise not find this chunk under its cell.
    // The spawn point is needed early too, since GoTo falls back on it when there is no saved
    // position.
    AddChunk(*data, *scene);
    _spawnPoint = FindSpawnPoint(*scene);
    GoTo(_start.position ? Place{*_start.position} : _spawnPoint);
    // A saved position can lie far from the start chunk, and then GoTo has already unloaded it.
    if (Ref<Scene> stillThere = scene)
        CallCriticalAwakes(*stillThere);
    // With nothing requested, no OnChunkLoaded will come to finish the start.
    if (_chunksLoadInitial.empty())
        OnStartReached();
}

std::string ActiveLevelManagerChunked::FindStartScene() const
{
    Place place;
    const std::string& name = _start.spawnPointName;
    // The chunks are searched only when no scene is given, a spawn point is named and the name
    // can't be resolved already. Place serves merely to receive the result of that test.
    if (!_start.scene.empty() || name.empty() ||
        LevelManager::TryFindSpawnPosition(place.position, place.rotation, name))
        return _start.scene;
    for (const LevelChunkData& chunk : _settings->chunks())
        if (HasSpawnPoint(chunk.scene.scenePath, name))
            return chunk.scene;
    return {};
}

ActiveLevelHandler::Place ActiveLevelManagerChunked::FindSpawnPoint(const Scene& scene) const
{
    // The requested spawn point wins over the chunk's own; when neither is found, the default
    // Place is returned.
    Place place;
    if (std::optional<Place> requested = RequestedSpawnPoint())
        place = *requested;
    else
        LevelManager::TryFindChunkPlayerSpawnPosition(scene, place.position);
    return place;
}

void ActiveLevelManagerChunked::GoTo(const Place& place)
{
    // The list is filled when SetPosition returns, so the load callbacks have to come later than
    // that to be struck off it. Setting _positionPrev makes later movement count from here and
    // moves curentCenterScene along.
    _chunksLoadInitial = SetPosition(place.position);
    _positionPrev = place.position;
    PlacePlayer(place);
}

void ActiveLevelManagerChunked::OnStartReached()
{
    // The flag lets the saved position be judged once. If it is off the ground, GoTo moves the
    // start to the spawn point, and the chunks missing there bring control back here through
    // OnChunkLoaded. On that second pass isSaved is false, so the start completes instead of going
    // round again.
    bool isSaved = _start.position && !std::exchange(_isSavedPlaceSeen, true);
    if (isSaved && IsOffGround(*_start.position, _spawnPoint.position)) {
        GoTo(_spawnPoint);
        if (!_chunksLoadInitial.empty())
            return;
    }
    SetLoadedAllScenesComplete();
}

void ActiveLevelManagerChunked::PlaceChunk(Scene& scene)
{
    // Called for every scene that is activated; those that aren't chunks are left where they are.
    // Just the first root is moved, so the chunk's contents have to hang below it.
    const LevelChunkData* data = _settings->GetChunkData(scene.name());
    if (data && !scene.roots().empty())
        scene.roots().front()->transform().SetPosition(_settings->PositionOf(data->position()));
}

void ActiveLevelManagerChunked::AddChunk(const LevelChunkData& data, Scene& scene)
{
    _chunksLoaded.push_back({data, &scene});
    Messenger::Dispatch(NLevelSceneLoaded{.scene = &scene});
}

// ---- Streaming ----

void ActiveLevelManagerChunked::OnPlayerPositionChanged(Vector3 position)
{
    // Compares the squared distance, so moves shorter than one unit are skipped. _positionPrev
    // stays put meanwhile and small moves add up: after 0.6 the square is 0.36 and nothing
    // happens, after another 0.6 the same way it is 1.44 and the step runs.
    Vector3 way = position - _positionPrev;
    if (glm::dot(way, way) < 1 || isUnloading())
        return;
    SetPosition(position);
    _positionPrev = position;
}

std::vector<std::string> ActiveLevelManagerChunked::SetPosition(Vector3 position)
{
    CellRectangle load = CellsAround(position, _settings->levelLoadRectangle());

    // A group that reaches into the rectangle is loaded whole.
    std::vector<const ChunkGroup*> visibleGroups;
    for (const ChunkGroup& group : _settings->chunkGroups())
        if (std::any_of(group.chunks.begin(), group.chunks.end(),
                        [&](Vector2 cell) { return load.Contains(cell); }))
            visibleGroups.push_back(&group);

    // The visible groups are passed along so that a group's outlying chunks aren't unloaded here
    // and requested again just below.
    UnloadFarChunks(CellsAround(position, _settings->levelUnloadRectangle()), visibleGroups);

    std::vector<std::string> requested;
    for (int y = load.min.y; y <= load.max.y; ++y)
        for (int x = load.min.x; x <= load.max.x; ++x)
            RequestChunk({x, y}, requested);
    for (const ChunkGroup* group : visibleGroups)
        for (Vector2 cell : group->chunks)
            RequestChunk(cell, requested);
    return requested;
}

void ActiveLevelManagerChunked::UnloadFarChunks(const CellRectangle& kept,
                                                const std::vector<const ChunkGroup*>& visibleGroups)
{
    // Runs backwards because erasing shifts only the entries behind i, which have been dealt with
    // already.
    for (size_t i = _chunksLoaded.size(); i-- > 0;) {
        ChunkInfo chunk = _chunksLoaded[i];
        glm::ivec2 cell = chunk.data.position();
        bool isVisible = std::any_of(visibleGroups.begin(), visibleGroups.end(),
                                     [&](const ChunkGroup* group) { return group->Contains(cell); });
        if (isVisible || kept.Contains(cell))
            continue;
        // Sent while the scene still exists: its SceneSaveDataContainer listens for this message
        // and writes the record.
        Messenger::Dispatch(NLevelChunkUnload{.scene = chunk.scene, .chunkPosition = cell},
                            chunk.scene.get());
        LevelAssetManager::UnloadScene(chunk.data.scene);
        _chunksLoaded.erase(_chunksLoaded.begin() + ptrdiff_t(i));
    }
}

void ActiveLevelManagerChunked::RequestChunk(glm::ivec2 cell, std::vector<std::string>& requested)
{
    // Cells without a chunk are normal at the edge of the world and are passed over. The callback
    // keeps the data pointer, so the settings' chunk entries must stay in place until the load
    // ends.
    const LevelChunkData* data = _settings->GetChunkData(cell);
    if (!data || LoadedAt(cell) || LevelAssetManager::GetIsSceneActive(data->scene))
        return;
    requested.push_back(data->scene);
    LoadScene(data->scene, [this, data](Scene* scene) { OnChunkLoaded(*data, scene); });
}

void ActiveLevelManagerChunked::OnChunkLoaded(const LevelChunkData& data, Scene* scene)
{
    if (scene) {
        AddChunk(data, *scene);
        CallCriticalAwakes(*scene);
    }
    // One that can't be loaded leaves a gap, but the level goes on.
    auto initial = std::find(_chunksLoadInitial.begin(), _chunksLoadInitial.end(), data.scene.sceneName);
    // Not on the list means that ordinary streaming asked for it, and the start isn't waiting.
    if (initial == _chunksLoadInitial.end())
        return;
    _chunksLoadInitial.erase(initial);
    if (_chunksLoadInitial.empty())
        OnStartReached();
}

void ActiveLevelManagerChunked::UnloadLevel(bool)
{
    // Goes through every chunk of the settings rather than _chunksLoaded, so one that was
    // requested but not yet recorded is covered too. The saving flag has no use here, as the
    // scenes' containers do their own saving.
    StopLoading();
    for (const LevelChunkData& chunk : _settings->chunks())
        UnloadScene(chunk.scene);
    UnloadScene(_start.scene); // it need not be one of the chunks
    UnloadScene(_settings->sceneParent());
    _chunksLoaded.clear();
    _chunksLoadInitial.clear();
}
