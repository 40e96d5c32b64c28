#include "levels/Managers.h"

#include "core/levels/GameSettings.h"
#include "core/spawn/SpawnManager.h"
#include "dialogue/DialogueManager.h"
#include "movement/mover/JumpSettings.h"
#include "presentation/pans/CameraPannerManager.h"
#include "progress/inventory/InspirationLevelSettings.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSettings.h"
#include "text/settings/SettingsManager.h"
#include "tunes/TuneSettings.h"

void InitialiseManagers()
{
    CameraPannerManager::Initialize();
    DialogueManager::Initialise();
    QuestManager::Initialise(QuestMasterSettings::instance());
    InspirationLevelSettings::EnsureInitializing();
    ItemIdTransitionHelper::Initialize();
    Spawnables::Initialize();
    InventorySaveDataManager::Initialise();
    TuneSettings::EnsureInitializing();
    SettingsManager::Initialise();
    JumpSettings::EnsureInitializing();
    GameSettings::EnsureInitializing();
}
