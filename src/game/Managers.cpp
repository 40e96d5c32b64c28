#include "core/level/Managers.h"

#include "core/level/settings/GameSettings.h"
#include "core/spawn/SpawnManager.h"
#include "player/mover/JumpSettings.h"
#include "text/settings/SettingsManager.h"

void InitialiseManagers()
{
    Spawnables::Initialize();
    SettingsManager::Initialise();
    JumpSettings::EnsureInitializing();
    GameSettings::EnsureInitializing();
}
