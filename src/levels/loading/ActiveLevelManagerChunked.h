#pragma once

#include "levels/loading/ActiveLevelHandler.h"

/// An open world. Chunks are loaded where a small rectangle around the player touches them, and unloaded only
/// when a much larger one doesn't any more. Each chunk's own scene keeps its saved state.
class ActiveLevelManagerChunked : public ActiveLevelHandler {
public:
    ActiveLevelManagerChunked(ChunkedLevelSettings& settings, LevelStart start);

    LevelSettings& levelSettings() const override { return *_settings; }
    Scene* curentCenterScene() const override;
    void OnPlayerPositionChanged(Vector3 position) override;
    void UnloadLevel(bool saving) override;
    SceneObject* GetSpawnParentAt(Vector3 position) const override { return GetRootAt(position); }
    SceneObject* GetRootAt(Vector3 position) const override;
    ISaveDataContainer* GetSaveDataContainer(const Scene& scene) const override;
    void SaveSaveablesData() override {}

protected:
    void OnLoadStartLevelComplete(Scene* scene) override;
    /// The chunk that has the spawn point, which may be far from the level's own start.
    std::string FindStartScene() const override;

private:
    struct ChunkInfo {
        LevelChunkData data;
        Ref<Scene> scene;
    };
    struct CellRectangle {
        glm::ivec2 min, max;
        bool Contains(glm::ivec2 cell) const;
    };

    CellRectangle CellsAround(Vector3 position, Vector2 size) const;
    Scene* LoadedAt(glm::ivec2 cell) const;
    /// Before anything in it starts: saved places in it are places in the world.
    void PlaceChunk(Scene& scene);
    void AddChunk(const LevelChunkData& data, Scene& scene);
    Place FindSpawnPoint(const Scene& scene) const;
    void GoTo(const Place& place);
    void OnStartReached();

    /// One streaming step; answers the scenes that it asked for.
    std::vector<std::string> SetPosition(Vector3 position);
    void UnloadFarChunks(const CellRectangle& kept, const std::vector<const ChunkGroup*>& visibleGroups);
    void RequestChunk(glm::ivec2 cell, std::vector<std::string>& requested);
    void OnChunkLoaded(const LevelChunkData& data, Scene* scene);

    Ref<ChunkedLevelSettings> _settings;
    Vector3 _positionPrev{0};
    std::vector<ChunkInfo> _chunksLoaded;
    std::vector<std::string> _chunksLoadInitial; // the start is reached when none is left
    Place _spawnPoint;
    bool _isSavedPlaceSeen = false;
};
