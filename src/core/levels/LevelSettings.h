#pragma once

#include "core/lifetime/SceneReferenceField.h"
#include "engine/assets/Asset.h"
#include "engine/math/Math.h"

#include <optional>
#include <vector>

class Scene;
class SceneObject;

/// The name of a level's asset without a number that only sorts it: "Forest" of "03 Forest".
std::string LevelNameOf(const std::string& assetName);

/// What designers say of a level: its scenes, and how it is shown.
class LevelSettings : public Asset {
public:
    SceneObject* overridePlayerTemplate() const { return _overridePlayerTemplate; }
    bool isDarkLevel() const { return _isDarkLevel; }
    const std::string& mapType() const { return _mapType; }
    const std::string& overrideMapPosition() const { return _overrideMapPosition; }
    float waterLine() const { return _waterLine; }
    /// Builds for players are to leave it out.
    bool ignoredFromBuild() const { return _ignoreFromBuild; }
    /// For pictures with fewer points.
    float lowDefRenderScale() const { return _lowDefRenderScale; }
    std::string levelName() const { return LevelNameOf(name()); }

    virtual bool ContainsScene(const Scene& scene) const = 0;
    /// By which the scene's state is saved; none for a scene of another level.
    virtual std::optional<std::string> GetSceneIdentifier(const Scene& scene) const = 0;
    /// The scenes that come first; the first of them becomes the active one.
    virtual std::vector<std::string> GetMainScenes() const = 0;
    /// Those that follow before the player is placed.
    virtual std::vector<std::string> GetStartScenes(const std::string& levelStartScene) const = 0;

private:
    friend struct Description<LevelSettings>;

    Ref<SceneObject> _overridePlayerTemplate;
    bool _isDarkLevel = false;
    std::string _mapType;
    std::string _overrideMapPosition; // a place on the map shown in place of the player's own
    float _waterLine = -1;
    bool _ignoreFromBuild = false;
    float _lowDefRenderScale = 0.8f;
};

/// One fixed set of scenes.
class SingleLevelSettings : public LevelSettings {
public:
    struct SceneGroup {
        std::string name;
        std::vector<SceneReferenceField> scenes;
    };

    bool ContainsScene(const Scene& scene) const override;
    std::optional<std::string> GetSceneIdentifier(const Scene& scene) const override;
    std::vector<std::string> GetMainScenes() const override;
    std::vector<std::string> GetStartScenes(const std::string& levelStartScene) const override;

    const SceneReferenceField& scene() const { return _scene; }
    std::vector<SceneReferenceField> allScenes() const;
    /// The group that the scene is in; none for a main scene.
    const SceneGroup* TryGetArea(const std::string& sceneName) const;

private:
    friend struct Description<SingleLevelSettings>;

    void Check(FieldReader& reader) const;

    SceneReferenceField _scene;
    std::vector<SceneReferenceField> _additionalScenes;
    std::vector<SceneGroup> _areaGroups;
};

/// One cell of an open world.
struct LevelChunkData {
    int x = 0;
    int y = 0;
    SceneReferenceField scene;

    glm::ivec2 position() const { return {x, y}; }
};

/// Cells that are loaded together.
struct ChunkGroup {
    std::vector<Vector2> chunks;

    bool Contains(glm::ivec2 cell) const;
};

/// An open world: a parent scene, and a grid of chunks of which those near the player are loaded. A cell's x
/// grows with the world's, its y grows as the world's z falls; the start chunk stands at the world's origin.
class ChunkedLevelSettings : public LevelSettings {
public:
    bool ContainsScene(const Scene& scene) const override;
    std::optional<std::string> GetSceneIdentifier(const Scene& scene) const override;
    std::vector<std::string> GetMainScenes() const override;
    std::vector<std::string> GetStartScenes(const std::string& levelStartScene) const override;

    /// In cells.
    glm::ivec2 sceneGridSize() const { return glm::ivec2(_sceneGridSize); }
    const SceneReferenceField& sceneParent() const { return _sceneParent; }
    Vector2 levelLoadRectangle() const { return _levelLoadRectangle; }
    Vector2 levelUnloadRectangle() const { return _levelUnloadRectangle; }
    const std::vector<LevelChunkData>& chunks() const { return _chunks; }
    const std::vector<ChunkGroup>& chunkGroups() const { return _chunkGroups; }

    /// None when the settings name no start chunk that exists.
    const LevelChunkData* chunkDataStart() const { return GetChunkData(_sceneStart.sceneName); }
    const LevelChunkData* GetChunkData(const std::string& sceneName) const;
    const LevelChunkData* GetChunkData(glm::ivec2 cell) const;

    glm::ivec2 CellAt(float worldX, float worldZ) const;
    Vector3 PositionOf(glm::ivec2 cell) const;

private:
    friend struct Description<ChunkedLevelSettings>;

    void Check(FieldReader& reader) const;
    glm::ivec2 StartCell() const;

    Vector2 _sceneGridSize{20, 20};
    Vector2 _sceneWorldChunkSize{20, 20};
    SceneReferenceField _sceneParent;
    SceneReferenceField _sceneStart;
    Vector2 _levelLoadRectangle{10, 10};
    Vector2 _levelUnloadRectangle{120, 90};
    std::vector<LevelChunkData> _chunks;
    std::vector<ChunkGroup> _chunkGroups;
};
