#pragma once

class SceneObject;
class Spawnable;

/// Gathers what a scene saves.
class ISaveDataContainer {
public:
    virtual ~ISaveDataContainer() = default;

    /// Below which objects are spawned into the scene; none once it has gone.
    virtual SceneObject* spawnParent() = 0;
    virtual void AddSpawnable(Spawnable& spawnable) = 0;
    virtual void RemoveSpawnable(Spawnable& spawnable) = 0;
};
