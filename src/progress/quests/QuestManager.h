#pragma once

#include "progress/quests/QuestReferences.h"

#include <utility>

class QuestMasterSettings;
struct QuestTaskData;
enum class QuestTaskStatus : int;

/// What the game does to quests by itself: it completes tasks that count items, and hands items over to them.
class QuestManager {
public:
    /// From here on the bag completes tasks. Only the first call counts.
    static void Initialise(QuestMasterSettings* settings);

    static void SetQuestTaskStatus(const QuestAndTaskReference& task, QuestTaskStatus status,
                                   bool blockPopup);

    /// None when there is no such quest, or it has no such task.
    static const QuestTaskData* TryGetQuestTask(const std::string& questGuid,
                                                const std::string& taskGuidOrName);
    /// What is to be done now, each with the GUID of its quest.
    static std::vector<std::pair<std::string, const QuestTaskData*>> GetActiveQuestTasks();

    /// The hero hands over what the task still needs and he has. It keeps counting for the task.
    static void QuestTaskGiveItems(const std::string& questGuid, const std::string& taskGuidOrName);
    static void QuestTaskGiveItems(const QuestAndTaskReference& task);
    /// The same as a dialogue says it: "QUEST,TASK".
    static void OnQuestTaskGiveItemsComplete(const std::string& optionalValue);
};
