#include "core/level/Managers.h"

#include "core/level/settings/GameSettings.h"
#include "core/spawn/SpawnManager.h"
#include "dialogue/DialogueManager.h"
#include "player/mover/JumpSettings.h"
#include "presentation/pans/CameraPannerManager.h"
#include "story/inventory/InspirationLevelSettings.h"
#include "story/inventory/InventorySaveDataManager.h"
#include "story/quests/QuestManager.h"
#include "story/quests/QuestSettings.h"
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
