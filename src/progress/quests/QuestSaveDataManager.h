#pragma once

#include "engine/json/Json.h"
#include "progress/quests/QuestReferences.h"

class QuestMasterSettings;
class QuestSettings;
struct QuestTaskData;
enum class QuestTaskStatus : int;

/// How far the player is in each quest, and the rules by which quests and tasks open and are done. Every change is
/// told with `NQuestUnlocked`, `NQuestComplete` or `NQuestTaskStatusChanged`; whoever hears it may make another.
///
/// Quests and tasks are named by their GUID, and where an argument says so by their name, too.
class QuestSaveDataManager {
public:
    /// The quests that there are; only the first call counts.
    static void Initialise(QuestMasterSettings* settings);
    static bool isInitialised();

    // ---- Changes. False when there is no such quest or task. `blockPopup` keeps the screens from telling. ----

    /// Unlocks or completes it; nothing else can be set.
    static bool SetQuestTaskStatus(const std::string& questGuidOrName, const std::string& taskGuidOrName,
                                   QuestTaskStatus status, bool blockPopup = false);
    static bool SetQuestTaskStatus(QuestSettings& quest, const std::string& taskGuidOrName,
                                   QuestTaskStatus status, bool blockPopup = false);
    /// With its entry task, if it has one.
    static bool UnlockQuest(const std::string& questGuidOrName, bool blockPopup = false);
    static void UnlockQuest(QuestSettings& quest, bool blockPopup = false);
    static bool UnlockQuestTask(QuestSettings& quest, const std::string& taskGuidOrName,
                                bool blockPopup = false);
    /// A task that is still locked is done as soon as it is unlocked.
    static bool CompleteQuestTask(QuestSettings& quest, const std::string& taskGuidOrName,
                                  bool blockPopup = false);
    /// Whatever its status: for makers.
    static bool EditorCompleteQuestTask(QuestSettings& quest, const std::string& taskGuidOrName,
                                        bool blockPopup = false);

    // ---- Questions ----

    static QuestTaskStatus GetQuestTaskStatus(const std::string& questGuid, const std::string& taskGuid);
    static QuestTaskStatus GetQuestTaskStatus(const QuestSettings& quest, const QuestTaskData& task);
    static QuestTaskStatus GetQuestTaskStatus(const QuestAndTaskReference& task);
    /// Whether all tasks that lead to this one are done.
    static bool HasAllPreviousTasksCompleted(const QuestSettings& quest, const std::string& taskGuid);

    // In the order in which the player came to them.
    static std::vector<std::string> GetActiveQuestGuids();
    static std::vector<std::string> GetCompletedQuestGuids();
    /// What is to be done now, by GUIDs.
    static std::vector<QuestAndTaskReference> GetActiveQuestTasks();

    /// How many items were handed over for it already; -1 when the player has not come to it.
    static int GetQuestTaskItemCounter(const std::string& questGuid, const std::string& taskGuid);
    static void AddToQuestTaskItemCounter(const std::string& questGuid, const std::string& taskGuid,
                                          int count);

    // The record "quest".
    static void Save(Json record);
    static void Load(const Json& record);
};
