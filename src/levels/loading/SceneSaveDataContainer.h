#pragma once

#include "core/save/ISaveDataContainer.h"
#include "core/spawn/SavedObjects.h"

struct NLevelUnloading;

/// Saves and restores one scene of an open world.
class SceneSaveDataContainer : public Component, public ISaveDataContainer {
public:
    /// The container of a loaded scene; none when it has none.
    static SceneSaveDataContainer* Of(const Scene& scene);

    /// By which a scene's record is known: its path below the levels.
    static std::string IdentifierOf(const std::string& scenePath);
    std::string identifier() const;
    void Save();
    void Load(const Json& chunkData) { _objects.Read(chunkData, object()); }

    SceneObject* spawnParent() override { return &object(); }
    void AddSpawnable(Spawnable& spawnable) override { _objects.Add(spawnable); }
    void RemoveSpawnable(Spawnable& spawnable) override { _objects.Remove(spawnable); }

    void OnCreate() override;
    void OnStart() override;

private:
    void OnLevelUnloading(NLevelUnloading& message);

    SavedObjects _objects;
};
