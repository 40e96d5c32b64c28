#pragma once

#include "engine/assets/AuthoredNames.h"
#include "engine/object/SceneObject.h"

struct QGetSpawnPoint;

using SpawnPointName = Name<"spawn point", IsAuthoredAt<"LevelSpawnPoint.spawnPointName">>;

/// A place where the player can appear. One without a name is only found as the first of its scene.
class LevelSpawnPoint : public Component {
public:
    const std::string& spawnPointName() const { return _spawnPointName; }

    void OnCreate() override;

private:
    friend struct Description<LevelSpawnPoint>;

    void OnGetSpawnPoint(QGetSpawnPoint& query);

    std::string _spawnPointName;
};
