#pragma once

#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/spawn/Spawnable.h"

/// Spawns one object where it stands, once in a game. It is satisfied until then.
class SpawnableSpawner : public Saver, public IInteractionRequirement {
public:
    void Spawn();
    bool hasSpawned() const { return _spawned; }
    bool isSatisfied() const override { return !_spawned; }

    void Save(SaveData& data) override { data.SetBool("spawned", _spawned); }
    void Load(const SaveData& data) override { _spawned = data.GetBool("spawned"); }

private:
    friend struct Description<SpawnableSpawner>;

    SpawnableName _spawnableID;
    bool _spawned = false;
};

/// Does so when the level starts.
class Spawner : public SpawnableSpawner, public IOrvanelBehaviour {
public:
    Routine ManualStart() override;
};
