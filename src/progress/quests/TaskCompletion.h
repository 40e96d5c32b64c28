#pragma once

#include "core/messages/StoryMessages.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"

/// Whether a message tells that this very task is done.
inline bool TellsCompletion(const NQuestTaskStatusChanged& message, const QuestAndTaskReference& task)
{
    return message.taskStatus == QuestTaskStatus::Completed && message.quest &&
           message.quest->guid() == task.questId && message.taskGuid == task.questTaskId;
}

/// A task may also be done while the level isn't there to hear of it.
inline bool IsDone(const QuestAndTaskReference& task)
{
    return QuestSaveDataManager::GetQuestTaskStatus(task) == QuestTaskStatus::Completed;
}
