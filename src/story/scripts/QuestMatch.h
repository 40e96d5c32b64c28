#pragma once

#include "core/messages/StoryMessages.h"
#include "story/quests/QuestSettings.h"

/// Whether a message tells that this very task is done.
inline bool TellsCompletion(const NQuestTaskStatusChanged& message, const QuestAndTaskReference& task)
{
    return message.taskStatus == QuestTaskStatus::Completed && message.quest &&
           message.quest->guid() == task.questId && message.taskGuid == task.questTaskId;
}
