#pragma once

#include "core/save/ISaveable.h"
#include "core/spawn/Spawnable.h"

/// The saving objects and the spawned ones of a scene, and their record {"permanent", "spawnables"}.
class SavedObjects {
public:
    /// Everything in a scene, also what is inactive.
    void AddAll(const Scene& scene);
    void Add(Spawnable& spawnable);
    void Remove(Spawnable& spawnable);

    /// Places are kept relative to `parent`; the path `root` is left out of the objects' paths.
    Json Write(const SceneObject& parent, const std::string& root) const;
    /// Without a record everything stays as authored. With one, all spawned objects are replaced by the saved
    /// ones.
    void Read(const Json& record, SceneObject& parent);

private:
    std::vector<ISaveable*> LiveSaveables() const;

    std::vector<Ref<ISaveable>> _saveables;
    std::vector<Ref<Spawnable>> _spawnables;
};
