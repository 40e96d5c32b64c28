#include "levels/spawning/SpawnableSpawner.h"

#include "core/save/ISaveDataContainer.h"
#include "core/spawn/SpawnManager.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"

COMPONENT(SpawnableSpawner)
    .base<Saver>()
    .field("spawnableID", &SpawnableSpawner::_spawnableID)
    .call("Spawn", &SpawnableSpawner::Spawn);
COMPONENT(Spawner).base<SpawnableSpawner>();

void SpawnableSpawner::Spawn()
{
    ISaveDataContainer* container = _spawned ? nullptr : LevelManager::GetSaveDataContainer(object().scene());
    if (!container)
        return;
    Spawnable* spawned = SpawnManager::Spawn(_spawnableID, transform().position(), transform().rotation(), "",
                                             container->spawnParent());
    if (!spawned)
        return;
    container->AddSpawnable(*spawned);
    _spawned = true;
}

Routine Spawner::ManualStart()
{
    Spawn();
    co_return;
}
