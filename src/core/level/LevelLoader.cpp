/*
 * Takes the player through a door. A trigger either teleports within the current level, at once,
 * or starts a routine that saves the entry, waits and loads the target level. One flag keeps a
 * second trigger from starting another trip.
 */
#include "core/level/LevelLoader.h"

#include "core/level/LevelManager.h"
#include "core/level/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "engine/object/Describe.h"

COMPONENT(LevelLoader)
    .field("targetLevel", &LevelLoader::_targetLevel)
    .field("targetSpawnPointName", &LevelLoader::_targetSpawnPointName)
    .field("cutsceneTemplate", &LevelLoader::_cutsceneTemplate)
    .field("teleportIfSameLevel", &LevelLoader::_teleportIfSameLevel)
    .field("delayBeforeLevelLoad", &LevelLoader::_delayBeforeLevelLoad)
    .call("Trigger", &LevelLoader::Trigger);

void LevelLoader::Trigger()
{
    // The order counts: a trigger before the level is ready returns without setting the flag, so a
    // later one still works.
    if (!LevelManager::isReady() || std::exchange(_isTriggered, true))
        return;
    CTeleportPlayer teleport;
    Quaternion rotation = Math::identity;
    bool isHere = _teleportIfSameLevel && _targetLevel == LevelManager::instance()->currentLevelSettings();
    // When the spawn point isn't found here, the level is loaded instead.
    if (isHere && LevelManager::TryFindSpawnPosition(teleport.position, rotation, _targetSpawnPointName)) {
        teleport.rotation = rotation;
        Messenger::Dispatch(teleport);
        _isTriggered = false;
        return;
    }
    Start(LoadTargetLevel());
}

Routine LevelLoader::LoadTargetLevel()
{
    Messenger::Dispatch(NWaitForLevelLoad{});
    // The entry is saved before the next step blocks saving.
    if (_targetLevel)
        SaveManager::SaveEntry(*_targetLevel, _targetSpawnPointName);
    SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::SceneLoader);
    co_await RealSeconds{_delayBeforeLevelLoad};
    LevelManager::LoadLevel(_targetLevel, {.spawnPointName = _targetSpawnPointName}, false, _cutsceneTemplate);
}
