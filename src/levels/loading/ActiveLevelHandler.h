#pragma once

#include "core/levels/LevelSettings.h"
#include "core/levels/LevelStart.h"
#include "engine/event/Event.h"
#include "engine/object/Scene.h"

#include <functional>
#include <optional>
#include <set>

class ISaveDataContainer;

/// Owns the scenes of one level from its load to its unload, and is not used again.
///
/// The way of a saved game:
///
/// 1. `SaveManager::Save` sends `CLevelSave`: the level handler writes the saving objects of its scenes into the live
///    tree of the `PersistentDataManager`, and the hero his own record. Then the managers write theirs, and the tree
///    becomes the slot's file.
/// 2. `SaveManager::LoadFromSlot` reads the file and asks for its level by `CLoadLevel`.
/// 3. The `LevelManager` covers the screen and unloads the old level. Only then the saved tree becomes the live one.
/// 4. `LoadParentScene` loads the new level's scenes, and `NStartChunkLoaded` brings the hero into them.
/// 5. `SavedObjects::Read` gives each saving object its record and brings back what was spawned. Then comes
///    `CriticalAwake`.
/// 6. The hero takes his place, the `OrvanelBehaviourInitializer` starts what the level starts, and with `NLevelReady`
///    he can play.
class ActiveLevelHandler : public Object {
public:
    explicit ActiveLevelHandler(LevelStart start) : _start(std::move(start)) {}

    virtual LevelSettings& levelSettings() const = 0;
    /// The scene that the player is in; none between scenes.
    virtual Scene* curentCenterScene() const = 0;
    virtual void OnPlayerPositionChanged(Vector3) {}
    virtual void UnloadLevel(bool saving) = 0;
    /// Below which objects are spawned at a place; none when there is no scene.
    virtual SceneObject* GetSpawnParentAt(Vector3) const { return nullptr; }
    virtual SceneObject* GetRootAt(Vector3) const { return nullptr; }
    virtual ISaveDataContainer* GetSaveDataContainer(const Scene& scene) const = 0;
    virtual void SaveSaveablesData() = 0;

    /// Begins: main scenes, start scenes, saved state, the player's place.
    void LoadParentScene();
    /// Calls back once nothing is being unloaded, at once when that is so.
    void WaitForUnloadComplete(Delegate<> callback);

    /// All scenes are loaded and stand as they were saved.
    Event<> onLoadedAllLevelScenes;

protected:
    /// The rest once the start scenes are there; ends with `SetLoadedAllScenesComplete`. `scene` may be none.
    virtual void OnLoadStartLevelComplete(Scene* scene) = 0;

    void SetLoadedAllScenesComplete() { onLoadedAllLevelScenes(); }

    /// Loads a scene for this level. One that arrives after the level has begun to go is unloaded again.
    void LoadScene(const std::string& sceneName, std::function<void(Scene*)> onLoaded);
    void UnloadScene(const std::string& sceneName);
    /// No scene is wanted any more.
    void StopLoading() { _isUnloading = true; }
    bool isUnloading() const { return _isUnloading; }

    /// The scene to start in; empty for the level's own.
    virtual std::string FindStartScene() const { return _start.scene; }

    struct Place {
        Vector3 position{0};
        Quaternion rotation = Math::identity;
    };
    /// The spawn point that was asked for; none, and a line in the log, when there is no such point.
    std::optional<Place> RequestedSpawnPoint() const;
    /// Whether no ground is near the saved place. The land can have changed since, and the player would hang there
    /// for ever.
    static bool IsOffGround(Vector3 saved, Vector3 spawnPoint);
    static void PlacePlayer(const Place& place);

    const LevelStart _start;

private:
    using BatchCallback = std::function<void(bool success, Scene* main)>;

    /// Calls back once when all have reported; with the scene called `firstScene`, or the first one named.
    void LoadLevelScenes(std::vector<std::string> names, std::string firstScene, BatchCallback callback);
    void DoneUnloadingScene(const std::string& sceneName);

    std::multiset<std::string> _unloadingScenes;
    Event<> _onUnloadedAllLevelScenes;
    bool _isUnloading = false;
};

/// Runs `CriticalAwake` of everything in a scene.
void CallCriticalAwakes(const Scene& scene);
