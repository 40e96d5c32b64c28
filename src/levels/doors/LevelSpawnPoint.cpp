/*
 * Answers queries for a spawn point under its own name; one without a name doesn't listen, so no
 * query reaches it this way.
 */
#include "levels/doors/LevelSpawnPoint.h"

#include "core/messages/LevelMessages.h"
#include "engine/object/Describe.h"

COMPONENT(LevelSpawnPoint).field("spawnPointName", &LevelSpawnPoint::_spawnPointName);

void LevelSpawnPoint::OnCreate()
{
    if (!_spawnPointName.empty())
        Messenger::AddListener<QGetSpawnPoint, &LevelSpawnPoint::OnGetSpawnPoint>(this, _spawnPointName);
}

void LevelSpawnPoint::OnGetSpawnPoint(QGetSpawnPoint& query)
{
    query.result = this;
}
