/*
 * Connects the bag with the quest records. A change in the bag completes open tasks that count
 * items, and handing over moves items from the bag to a task's counter. Static quest data comes
 * from the settings, progress from QuestSaveDataManager, so Initialise has to run before tasks can
 * be found.
 */
#include "progress/quests/QuestManager.h"

#include "core/messages/StoryMessages.h"
#include "engine/run/PerRun.h"
#include "engine/text/Strings.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"

#include <algorithm>

struct QuestManagerState {
    bool isInitialised = false;
    Ref<QuestMasterSettings> settings;
};

static PerRun<QuestManagerState> state;

/// Completes the tasks that were open before the change and now have their items.
static void OnInventoryItemUpdated(NInventoryItemUpdate& update)
{
    Ref<ItemId> item = update.itemId;
    // The list is a copy, so completing a task can't disturb the loop. Tasks that open meanwhile
    // aren't in it; UnlockTask checks the bag for them.
    for (const auto& [questGuid, task] : QuestManager::GetActiveQuestTasks()) {
        if (!task->countInventory || !AreSame(task->itemId(), item))
            continue;
        // Not the count that was told: who heard of a task before this one may have changed the bag again.
        int handedOver = QuestSaveDataManager::GetQuestTaskItemCounter(questGuid, task->guid());
        // Items handed over count along with those in the bag: of 5 needed with 2 handed over, 3
        // in the bag are enough.
        if (InventorySaveDataManager::Count(item) >= task->itemCount - handedOver)
            QuestSaveDataManager::SetQuestTaskStatus(questGuid, task->guid(), QuestTaskStatus::Completed,
                                                     task->unlockNextTasksOnComplete);
    }
}

void QuestManager::Initialise(QuestMasterSettings* settings)
{
    if (state->isInitialised)
        return;
    *state = {true, settings};
    // The records get their settings before the listener is added, so a change in the bag finds
    // the quests.
    QuestSaveDataManager::Initialise(settings);
    Messenger::AddPersistentListener<NInventoryItemUpdate, OnInventoryItemUpdated>();
}

void QuestManager::SetQuestTaskStatus(const QuestAndTaskReference& task, QuestTaskStatus status,
                                      bool blockPopup)
{
    QuestSaveDataManager::SetQuestTaskStatus(task.questId, task.questTaskId, status, blockPopup);
}

const QuestTaskData* QuestManager::TryGetQuestTask(const std::string& questGuid,
                                                   const std::string& taskGuidOrName)
{
    QuestSettings* quest = state->settings ? state->settings->TryGetQuest(questGuid) : nullptr;
    return quest ? quest->TryGetTask(taskGuidOrName) : nullptr;
}

std::vector<std::pair<std::string, const QuestTaskData*>> QuestManager::GetActiveQuestTasks()
{
    std::vector<std::pair<std::string, const QuestTaskData*>> active;
    // A task that is in the records but not in the settings is left out.
    for (const auto& [questGuid, taskGuid] : QuestSaveDataManager::GetActiveQuestTasks())
        if (const QuestTaskData* task = TryGetQuestTask(questGuid, taskGuid))
            active.emplace_back(questGuid, task);
    return active;
}

void QuestManager::QuestTaskGiveItems(const std::string& questGuid, const std::string& taskGuidOrName)
{
    const QuestTaskData* task = TryGetQuestTask(questGuid, taskGuidOrName);
    if (!task || !InventorySaveDataManager::HasItem(task->itemId()))
        return;
    int handedOver = QuestSaveDataManager::GetQuestTaskItemCounter(questGuid, task->guid());
    if (handedOver < 0) // he hasn't come to it, so nobody takes anything
        return;
    // Of 5 needed with 2 handed over, a hero with 10 gives 3 and a hero with 1 gives 1. If more
    // was handed over than needed, the result is 0. The inner max keeps the upper bound from
    // falling below the lower, which std::clamp forbids.
    int given = std::clamp(task->itemCount - handedOver, 0,
                           std::max(0, InventorySaveDataManager::Count(task->itemId())));
    // Counted before the items leave the bag: their removal is told to OnInventoryItemUpdated,
    // which adds counter and bag. The other way round, a hero giving 5 of 5 would seem to have 0
    // of 5, and the task would stay open.
    QuestSaveDataManager::AddToQuestTaskItemCounter(questGuid, task->guid(), given);
    InventorySaveDataManager::TryRemoveItem(task->itemId(), given);
}

void QuestManager::QuestTaskGiveItems(const QuestAndTaskReference& task)
{
    QuestTaskGiveItems(task.questId, task.questTaskId);
}

void QuestManager::OnQuestTaskGiveItemsComplete(const std::string& optionalValue)
{
    std::vector<std::string> parts = Split(optionalValue, ',');
    // Empty parts go, so stray commas do no harm. With fewer than two parts left nothing happens,
    // and those after the second are ignored.
    std::erase(parts, "");
    if (parts.size() > 1)
        QuestTaskGiveItems(parts[0], parts[1]);
}
