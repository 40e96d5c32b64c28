/*
 * Holds the pause flag together with the time scale, and ties the player's life to level messages:
 * he is cloned when the start chunk has loaded and destroyed when a level begins to load.
 */
#include "levels/GameManager.h"

#include "core/levels/GameSettings.h"
#include "core/messages/LevelMessages.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/CameraPans.h"
#include "levels/LevelManager.h"
#include "levels/Managers.h"

COMPONENT(GameManager);

static PerRun<bool> paused;

bool GameManager::ShuldBePaused(bool respectCameraPanners)
{
    // Until the level manager is ready this is true whatever the flag says; isPaused reports the
    // flag alone.
    return !LevelManager::isReady() || *paused || (respectCameraPanners && CameraPans::hasActive());
}

bool GameManager::isPaused()
{
    return *paused;
}

void GameManager::SetPaused(bool isPaused)
{
    *paused = isPaused;
    Time::SetScale(isPaused ? 0 : 1);
}

void GameManager::OnCreate()
{
    Messenger::AddPersistentListener<NStartChunkLoaded, &GameManager::SpawnPlayer>(this);
    Messenger::AddPersistentListener<NLoadingLevel, &GameManager::RemovePlayer>(this);
    InitialiseManagers();
}

void GameManager::SpawnPlayer()
{
    LevelSettings* level =
        LevelManager::hasInstance() ? LevelManager::instance()->currentLevelSettings() : nullptr;
    // The level's own template wins over the one in the settings; with neither, no player is made.
    SceneObject* original = level ? level->overridePlayerTemplate() : nullptr;
    if (!original && GameSettings::instance())
        original = GameSettings::instance()->playerTemplate();
    if (original)
        _player = &Clone(*original);
}

void GameManager::RemovePlayer()
{
    Destroy(_player);
}
