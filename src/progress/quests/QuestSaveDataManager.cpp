/*
 * Keeps the player's progress as a list of quest records with task records inside, and applies the
 * rules by which they change. A request finds its quest and task in the settings, then passes
 * through UnlockTask and CompleteTask, which call one another along the links between tasks until
 * CompleteQuest ends the quest. A change is stored before its message goes out, and records are
 * looked up again afterwards. Requests that name a quest by GUID or name need Initialise first;
 * Save and Load work on the records alone.
 */
#include "progress/quests/QuestSaveDataManager.h"

#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestSettings.h"

#include <algorithm>

enum class QuestState { Locked, Unlocked, Completed };

// That a record exists has a meaning of its own: the task has been touched. Without one, its
// status reads as Locked and its counter as -1.
struct TaskStateData {
    std::string guid;
    // Only carried along for the save; records are found by their GUID.
    std::string name;
    int itemCounter = 0; // handed over already
    // A new record already counts as open, which is why UnlockTask has to remember whether it has
    // just made one.
    QuestTaskStatus taskStatus = QuestTaskStatus::Unlocked;
};

struct QuestStateData {
    std::string guid;
    std::string name;
    QuestState state = QuestState::Locked;
    std::vector<TaskStateData> tasks;
};

struct QuestStore {
    bool isInitialised = false;
    Ref<QuestMasterSettings> settings;
    std::vector<QuestStateData> quests; // those that the player has touched, the first one first
};

static PerRun<QuestStore> store;

void QuestSaveDataManager::Initialise(QuestMasterSettings* settings)
{
    if (store->isInitialised)
        return;
    store->isInitialised = true;
    store->settings = settings;
}

bool QuestSaveDataManager::isInitialised()
{
    return store->isInitialised;
}

// ---- Records. Nobody keeps one across a message: whoever hears it may add others. ----

template <class State>
static State* Find(std::vector<State>& states, const std::string& guid)
{
    // The result points into the vector, so it is good only until a record is added there.
    auto found =
        std::find_if(states.begin(), states.end(), [&](const State& each) { return each.guid == guid; });
    return found == states.end() ? nullptr : &*found;
}

static TaskStateData* FindTask(const std::string& questGuid, const std::string& taskGuid)
{
    QuestStateData* quest = Find(store->quests, questGuid);
    return quest ? Find(quest->tasks, taskGuid) : nullptr;
}

// Finds the quest's record or appends one, which starts out Locked. Appending can move the other
// records, so references taken earlier must not be used afterwards.
static QuestStateData& StateOf(const QuestSettings& quest)
{
    QuestStateData* state = Find(store->quests, quest.guid());
    return state ? *state : store->quests.emplace_back(QuestStateData{quest.guid(), quest.questName});
}

// Makes the quest's record too if there is none. A task can therefore be open while its quest is
// still Locked.
static TaskStateData& StateOf(const QuestSettings& quest, const QuestTaskData& task)
{
    std::vector<TaskStateData>& tasks = StateOf(quest).tasks;
    TaskStateData* state = Find(tasks, task.guid());
    return state ? *state : tasks.emplace_back(TaskStateData{task.guid(), task.taskName});
}

// ---- Rules ----

/// A task that was completed, and the one that led to it.
struct Chain {
    const QuestTaskData* task;
    // Points to a chain on the stack of a CompleteTask call further up, so it must not be kept
    // after that call returns.
    const Chain* before;

    // Compares addresses, so both tasks have to come from the settings and not be copies. If A
    // leads to B and B back to A, the chain at B holds B and A, and A isn't unlocked again.
    bool Has(const QuestTaskData& other) const { return task == &other || (before && before->Has(other)); }
};

static void UnlockTask(QuestSettings& quest, const QuestTaskData& task, bool blockPopup, const Chain* before);

static void SetStatus(QuestSettings& quest, const QuestTaskData& task, QuestTaskStatus status)
{
    // Stored first, so that whoever hears the message reads the new status.
    StateOf(quest, task).taskStatus = status;
    NQuestTaskStatusChanged changed;
    changed.quest = &quest;
    changed.taskGuid = task.guid();
    changed.taskStatus = status;
    Messenger::Dispatch(changed);
}

static void CompleteQuest(QuestSettings& quest, bool blockPopup)
{
    QuestState& state = StateOf(quest).state;
    // A quest can have several tasks without links; the first one done completes it, and the
    // others send no second message.
    if (state == QuestState::Completed)
        return;
    state = QuestState::Completed;
    NQuestComplete complete;
    complete.quest = &quest;
    complete.blockPopup = blockPopup;
    Messenger::Dispatch(complete);
}

static void CompleteTask(QuestSettings& quest, const QuestTaskData& task, bool blockPopup,
                         const Chain* before = nullptr)
{
    SetStatus(quest, task, QuestTaskStatus::Completed);
    // A task that leads nowhere ends the quest, even if other tasks are still open.
    if (task.links.empty())
        return CompleteQuest(quest, blockPopup);
    // The tasks after it then stay as they are until something else unlocks them.
    if (!task.unlockNextTasksOnComplete)
        return;

    Chain chain{&task, before};
    for (const QuestTaskReference& link : task.links) {
        const QuestTaskData* next = quest.TryGetTask(link.questTaskId);
        // Tasks that lead in a circle and need what the hero has would complete one another for ever.
        if (!next || chain.Has(*next))
            continue;
        // If A and B both lead to C and C requires all, completing A leaves C alone and completing
        // B unlocks it. The task just done counts, since SetStatus has stored it above.
        if (!next->requiresAllTasksComplete ||
            QuestSaveDataManager::HasAllPreviousTasksCompleted(quest, next->guid()))
            UnlockTask(quest, *next, blockPopup, &chain);
    }
}

// The count must be above 0, or a task that asks for no items would be complete with an empty bag,
// as 0 >= 0 holds.
static bool HeroHasItsItems(const QuestTaskData& task)
{
    return task.countInventory && task.itemCount > 0 && task.itemId() &&
           InventorySaveDataManager::Count(task.itemId()) >= task.itemCount;
}

static void UnlockTask(QuestSettings& quest, const QuestTaskData& task, bool blockPopup, const Chain* before)
{
    // Has to be asked before StateOf, which makes the record; after that the task would never seem
    // new.
    bool isNew = !FindTask(quest.guid(), task.guid());
    StateOf(quest, task);
    // An entry task brings its quest with it. If the quest is no longer Locked, UnlockQuest
    // returns at once.
    if (task.isEntry)
        QuestSaveDataManager::UnlockQuest(quest, blockPopup);

    // Asked only now: who heard of the quest may have completed the task.
    QuestTaskStatus status = StateOf(quest, task).taskStatus;
    // A task marked CompletedWhileLocked, or one whose items are in the bag, is completed instead
    // of merely opened. Otherwise the message goes out only if the task was Locked or its record
    // is new: one that was open before isn't told again, and a completed one isn't reopened.
    if (status == QuestTaskStatus::CompletedWhileLocked || HeroHasItsItems(task))
        CompleteTask(quest, task, blockPopup, before);
    else if (status == QuestTaskStatus::Locked || (isNew && status == QuestTaskStatus::Unlocked))
        SetStatus(quest, task, QuestTaskStatus::Unlocked);
}

/// What he found while the quest was locked, for tasks that something else had opened already.
static void CompleteTasksWithItems(QuestSettings& quest, bool blockPopup)
{
    // Walks the settings and not the records, because completing a task can add records. Each
    // state is looked up anew, as an earlier task in the loop may have changed it.
    for (const QuestTaskData& task : quest.tasks) {
        const TaskStateData* state = FindTask(quest.guid(), task.guid());
        // Entry tasks are left out: UnlockTask and EditorCompleteQuestTask deal with them after
        // UnlockQuest returns.
        if (!task.isEntry && state && state->taskStatus == QuestTaskStatus::Unlocked && HeroHasItsItems(task))
            CompleteTask(quest, task, blockPopup);
    }
}

bool QuestSaveDataManager::HasAllPreviousTasksCompleted(const QuestSettings& quest,
                                                        const std::string& taskGuid)
{
    // True as well when no task leads here. CompletedWhileLocked doesn't count as done.
    return std::all_of(quest.tasks.begin(), quest.tasks.end(), [&](const QuestTaskData& task) {
        bool leadsHere = std::count(task.links.begin(), task.links.end(), QuestTaskReference{taskGuid});
        return !leadsHere || GetQuestTaskStatus(quest, task) == QuestTaskStatus::Completed;
    });
}

// ---- Changes ----

static QuestSettings* FindQuest(const std::string& guidOrName)
{
    QuestMasterSettings* settings = store->settings;
    // Null until Initialise has been called with settings.
    if (!settings) {
        Log::Error("Trying to get quest, but master settings is null");
        return nullptr;
    }
    QuestSettings* quest = settings->TryGetQuest(guidOrName);
    // The name is tried only when no quest has such a GUID.
    return quest ? quest : settings->TryGetQuestByName(guidOrName);
}

bool QuestSaveDataManager::SetQuestTaskStatus(const std::string& questGuidOrName,
                                              const std::string& taskGuidOrName, QuestTaskStatus status,
                                              bool blockPopup)
{
    QuestSettings* quest = FindQuest(questGuidOrName);
    return quest && SetQuestTaskStatus(*quest, taskGuidOrName, status, blockPopup);
}

bool QuestSaveDataManager::SetQuestTaskStatus(QuestSettings& quest, const std::string& taskGuidOrName,
                                              QuestTaskStatus status, bool blockPopup)
{
    if (status == QuestTaskStatus::Completed)
        return CompleteQuestTask(quest, taskGuidOrName, blockPopup);
    if (status == QuestTaskStatus::Unlocked)
        return UnlockQuestTask(quest, taskGuidOrName, blockPopup);
    // A task can't be locked again from here, and CompletedWhileLocked is set by CompleteQuestTask
    // itself.
    return false;
}

bool QuestSaveDataManager::UnlockQuest(const std::string& questGuidOrName, bool blockPopup)
{
    QuestSettings* quest = FindQuest(questGuidOrName);
    if (!quest)
        return false;
    if (const QuestTaskData* entry = quest->TryGetEntryTask())
        UnlockTask(*quest, *entry, false, nullptr);
    else
        UnlockQuest(*quest, blockPopup);
    return true;
}

void QuestSaveDataManager::UnlockQuest(QuestSettings& quest, bool blockPopup)
{
    QuestState& state = StateOf(quest).state;
    if (state != QuestState::Locked)
        return;
    // Set before the message, so that a listener who unlocks the quest again is stopped by the
    // check above.
    state = QuestState::Unlocked;
    NQuestUnlocked unlocked;
    unlocked.quest = &quest;
    unlocked.blockPopup = blockPopup;
    Messenger::Dispatch(unlocked);
    // Needed because OnInventoryItemUpdated looks only at tasks of unlocked quests: items found
    // earlier would otherwise go unnoticed until the bag changes again. It comes after the
    // message, so listeners hear of the quest before its tasks are done.
    CompleteTasksWithItems(quest, blockPopup);
}

bool QuestSaveDataManager::UnlockQuestTask(QuestSettings& quest, const std::string& taskGuidOrName,
                                           bool blockPopup)
{
    const QuestTaskData* task = quest.TryGetTask(taskGuidOrName);
    if (task)
        UnlockTask(quest, *task, blockPopup, nullptr);
    // True means that the task exists, not that anything changed.
    return task;
}

bool QuestSaveDataManager::CompleteQuestTask(QuestSettings& quest, const std::string& taskGuidOrName,
                                             bool blockPopup)
{
    const QuestTaskData* task = quest.TryGetTask(taskGuidOrName);
    if (!task)
        return false;
    QuestTaskStatus status = StateOf(quest, *task).taskStatus;
    // An entry task may pass whatever its status, since completing it also unlocks its quest.
    if (task->isEntry || status == QuestTaskStatus::Unlocked)
        return EditorCompleteQuestTask(quest, taskGuidOrName, blockPopup);
    // The mark makes UnlockTask complete the task later. A task that is marked already, or
    // completed, stays as it is.
    if (status == QuestTaskStatus::Locked)
        SetStatus(quest, *task, QuestTaskStatus::CompletedWhileLocked);
    return true;
}

bool QuestSaveDataManager::EditorCompleteQuestTask(QuestSettings& quest, const std::string& taskGuidOrName,
                                                   bool blockPopup)
{
    const QuestTaskData* task = quest.TryGetTask(taskGuidOrName);
    if (!task)
        return false;
    StateOf(quest, *task);
    // The quest has to open first. An entry task without links completes the quest, and
    // UnlockQuest would then find it no longer Locked and never send NQuestUnlocked.
    if (task->isEntry)
        UnlockQuest(quest, blockPopup);
    CompleteTask(quest, *task, blockPopup);
    return true;
}

// ---- Questions ----

QuestTaskStatus QuestSaveDataManager::GetQuestTaskStatus(const std::string& questGuid,
                                                         const std::string& taskGuid)
{
    const TaskStateData* task = FindTask(questGuid, taskGuid);
    return task ? task->taskStatus : QuestTaskStatus::Locked;
}

QuestTaskStatus QuestSaveDataManager::GetQuestTaskStatus(const QuestSettings& quest,
                                                         const QuestTaskData& task)
{
    return GetQuestTaskStatus(quest.guid(), task.guid());
}

QuestTaskStatus QuestSaveDataManager::GetQuestTaskStatus(const QuestAndTaskReference& task)
{
    // Both parts have to be GUIDs here: a name matches no record and reads as Locked.
    return GetQuestTaskStatus(task.questId, task.questTaskId);
}

// Returns copies in the order of the records, so a caller may change quests while walking the
// list.
static std::vector<std::string> GuidsOf(QuestState state)
{
    std::vector<std::string> guids;
    for (const QuestStateData& quest : store->quests)
        if (quest.state == state)
            guids.push_back(quest.guid);
    return guids;
}

std::vector<std::string> QuestSaveDataManager::GetActiveQuestGuids()
{
    return GuidsOf(QuestState::Unlocked);
}

std::vector<std::string> QuestSaveDataManager::GetCompletedQuestGuids()
{
    return GuidsOf(QuestState::Completed);
}

// Quest and task both have to be Unlocked: an open task of a locked or completed quest isn't
// listed.
std::vector<QuestAndTaskReference> QuestSaveDataManager::GetActiveQuestTasks()
{
    std::vector<QuestAndTaskReference> active;
    for (const QuestStateData& quest : store->quests)
        for (const TaskStateData& task : quest.tasks)
            if (quest.state == QuestState::Unlocked && task.taskStatus == QuestTaskStatus::Unlocked)
                active.push_back({quest.guid, task.guid});
    return active;
}

int QuestSaveDataManager::GetQuestTaskItemCounter(const std::string& questGuid, const std::string& taskGuid)
{
    const TaskStateData* task = FindTask(questGuid, taskGuid);
    // Callers tell -1 from 0: QuestTaskGiveItems takes nothing at -1, but does at 0.
    return task ? task->itemCounter : -1;
}

void QuestSaveDataManager::AddToQuestTaskItemCounter(const std::string& questGuid,
                                                     const std::string& taskGuid, int count)
{
    // Without a record nothing is counted. There is no upper limit here; QuestTaskGiveItems keeps
    // its number within what the task needs.
    if (TaskStateData* task = FindTask(questGuid, taskGuid))
        task->itemCounter += count;
}

// ---- The record ----

void QuestSaveDataManager::Save(Json record)
{
    for (const QuestStateData& quest : store->quests) {
        Json tasks = Json::Array();
        for (const TaskStateData& task : quest.tasks)
            tasks.Add(Json::Object({{"name", task.name},
                                    {"guid", task.guid},
                                    {"status", int(task.taskStatus)},
                                    {"itemCounter", task.itemCounter}}));
        // Two flags hold three states: an unlocked quest has only isUnlocked, a completed one has
        // both. Entries keep the order of the records, so the order in which the player came to
        // them survives loading.
        record.Add(Json::Object({{"name", quest.name},
                                 {"guid", quest.guid},
                                 {"isUnlocked", quest.state != QuestState::Locked},
                                 {"isCompleted", quest.state == QuestState::Completed},
                                 {"tasks", tasks}}));
    }
}

static TaskStateData ReadTask(const Json& json, const std::string& guid)
{
    // A negative counter becomes 0, because -1 would mean that the player hasn't come to the task.
    // The status isn't given here and so starts as Unlocked, which remains if the saved one is
    // refused below.
    TaskStateData task{guid, json["name"].AsText(), std::max(0, json["itemCounter"].AsInt())};
    Json status = json["status"];
    // An absent status is taken as 0 without a report. The fallback -1 lies outside the range
    // checked below, so a status that can't be read is reported. A status added to the enum after
    // CompletedWhileLocked would need that range widened.
    int value = status.isAbsent() ? 0 : status.AsInt(-1);
    // The task can still be done then: no other status is sure to let the player go on.
    if (value < 0 || value > int(QuestTaskStatus::CompletedWhileLocked))
        PersistentDataManager::ReportDamage("the task \"" + guid + "\" is open again");
    else
        task.taskStatus = QuestTaskStatus(value);
    return task;
}

/// Each entry of a list that can be told from those before it.
template <class State>
static std::vector<State> ReadStates(const Json& list, State (*read)(const Json&, const std::string& guid))
{
    std::vector<State> states;
    for (const Json& json : list.items()) {
        const std::string& guid = json["guid"].AsText();
        // Searches the entries accepted so far, so of two with the same GUID the first is kept and
        // the second reported.
        if (guid.empty() || Find(states, guid))
            PersistentDataManager::ReportDamage("a quest or task \"" + guid + "\" is none, or there twice");
        else
            states.push_back(read(json, guid));
    }
    return states;
}

static QuestStateData ReadQuest(const Json& json, const std::string& guid)
{
    ImmutableJSONSaveData quest(json);
    // Read before the quest's own state, which may have to be worked out from them.
    std::vector<TaskStateData> tasks = ReadStates(PersistentDataManager::ListIn(json, "tasks"), ReadTask);
    auto count = [&](QuestTaskStatus status) {
        return size_t(std::count_if(tasks.begin(), tasks.end(),
                                    [&](const TaskStateData& task) { return task.taskStatus == status; }));
    };
    // What can't be read follows from the tasks: nobody could finish the quest once more.
    size_t done = count(QuestTaskStatus::Completed), open = count(QuestTaskStatus::Unlocked);
    // isCompleted is asked first, since a completed quest has isUnlocked set too. Without readable
    // flags, 3 of 3 tasks done gives Completed, 2 done and 1 open gives Unlocked, and no tasks
    // gives Locked. The test for done > 0 matters there, as 0 of 0 would pass for all.
    QuestState state = quest.GetBool("isCompleted", done > 0 && done == tasks.size()) ? QuestState::Completed
                       : quest.GetBool("isUnlocked", done + open > 0)                 ? QuestState::Unlocked
                                                                                      : QuestState::Locked;
    return {guid, quest.GetString("name"), state, std::move(tasks)};
}

void QuestSaveDataManager::Load(const Json& record)
{
    // Replaces all records at once. No messages go out and no rules run, so tasks stay as they
    // were saved even if the bag holds their items.
    store->quests = ReadStates(record, ReadQuest);
}
