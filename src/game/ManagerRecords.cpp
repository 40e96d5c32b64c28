#include "core/save/ManagerRecords.h"

#include "audio/MusicManager.h"
#include "core/save/Owed.h"
#include "cutscenes/CutsceneVideoManager.h"
#include "progress/achievements/AchievementManager.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestSaveDataManager.h"

std::span<const ManagerRecord> ManagerRecords()
{
    static constexpr ManagerRecord records[] = {
        {"inventory", InventorySaveDataManager::Save, InventorySaveDataManager::Load},
        {"music", MusicManager::Save, MusicManager::Load, MusicManager::Reset},
        {"owed", Owed::Save, Owed::Load},
        {"cutscenes", CutsceneVideoManager::Save, CutsceneVideoManager::Load},
        {.key = "quest",
         .save = QuestSaveDataManager::Save,
         .load = QuestSaveDataManager::Load,
         .isList = true},
        {.key = "achievement",
         .save = AchievementManager::Save,
         .load = AchievementManager::Load,
         .isList = true},
    };
    return records;
}
