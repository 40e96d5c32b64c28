#include "progress/quests/QuestSettings.h"

#include "engine/assets/Assets.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "text/localisation/LocalisationHelper.h"
#include "text/localisation/LocalisationSettings.h"

#include <algorithm>

RECORD(QuestReference).field("questId", &QuestReference::questId).alone();
RECORD(QuestTaskReference).field("questTaskId", &QuestTaskReference::questTaskId).alone();

RECORD(QuestTaskData)
    .field("taskName", &QuestTaskData::taskName)
    .field("title", &QuestTaskData::title)
    .field("isEntry", &QuestTaskData::isEntry)
    .field("links", &QuestTaskData::links)
    .field("unlockNextTasksOnComplete", &QuestTaskData::unlockNextTasksOnComplete)
    .field("requiresAllTasksComplete", &QuestTaskData::requiresAllTasksComplete)
    .field("itemId", &QuestTaskData::_itemId)
    .field("countInventory", &QuestTaskData::countInventory)
    .field("itemCount", &QuestTaskData::itemCount)
    .field("showInQuestLog", &QuestTaskData::showInQuestLog)
    .field("showTaskUnlockPopup", &QuestTaskData::showTaskUnlockPopup)
    .field("showTaskCompletePopup", &QuestTaskData::showTaskCompletePopup)
    .field("guid", &QuestTaskData::_guid);

ASSET(QuestSettings)
    .field("questName", &QuestSettings::questName)
    .field("title", &QuestSettings::_title)
    .field("description", &QuestSettings::_description)
    .field("completeDescription", &QuestSettings::_completeDescription)
    .field("tasks", &QuestSettings::tasks)
    .field("showInQuestLog", &QuestSettings::showInQuestLog)
    .field("showQuestBeginPopup", &QuestSettings::showQuestBeginPopup)
    .field("showQuestCompletePopup", &QuestSettings::showQuestCompletePopup)
    .field("questBeginSprite", &QuestSettings::_questBeginSprite)
    .field("questCompleteSprite", &QuestSettings::_questCompleteSprite)
    .field("guid", &QuestSettings::_guid)
    .field("localisationId", &QuestSettings::_localisationId)
    .check(&QuestSettings::Check);

ASSET(QuestMasterSettings).field("quests", &QuestMasterSettings::_quests);
ASSET(MainQuestsSettings).field("mainQuestSettings", &MainQuestsSettings::_mainQuestSettings);
COMPONENT(QuestReferenceLocation);

// ---- Identity. Saves keep it, so it follows from what stays the same from run to run. ----

static const std::string& GuidOr(const std::string& name, std::string& guid)
{
    if (guid.empty())
        guid = name.empty() ? NewGuid() : name;
    return guid;
}

const std::string& QuestTaskData::guid() const
{
    return GuidOr(taskName, _guid);
}

const std::string& QuestSettings::guid() const
{
    return GuidOr(name(), _guid);
}

// ---- Tasks ----

template <class Test>
static const QuestTaskData* FindTask(const std::vector<QuestTaskData>& tasks, Test test)
{
    auto found = std::find_if(tasks.begin(), tasks.end(), test);
    return found == tasks.end() ? nullptr : &*found;
}

const QuestTaskData* QuestSettings::TryGetTask(const std::string& guidOrName) const
{
    if (auto* task = FindTask(tasks, [&](const QuestTaskData& each) { return each.guid() == guidOrName; }))
        return task;
    return FindTask(tasks, [&](const QuestTaskData& each) { return each.taskName == guidOrName; });
}

const QuestTaskData* QuestSettings::TryGetEntryTask() const
{
    return FindTask(tasks, [](const QuestTaskData& each) { return each.isEntry; });
}

// ---- Texts ----

std::string QuestSettings::GetTaskLocId(const QuestTaskData& task) const
{
    return _localisationId + "_TASK_" + LocalisationHelper::GenerateLocalisationPrefixId(task.taskName);
}

std::string QuestSettings::GetQuestTaskTitleLocId(const QuestTaskData& task) const
{
    return FindTask(tasks, [&](const QuestTaskData& each) { return &each == &task; })
               ? GetTaskLocId(task) + "_TITLE"
               : "";
}

std::string QuestSettings::GetTitleText() const
{
    return LocalisationSettings::GetTextValue(titleLocId(), true);
}

std::string QuestSettings::GetDescriptionText() const
{
    return LocalisationSettings::GetTextValue(descriptionLocId(), true);
}

std::string QuestSettings::GetCompleteDescriptionText() const
{
    return LocalisationSettings::GetTextValue(completeDescriptionLocId(), true);
}

std::string QuestSettings::GetTaskNameText(const QuestTaskData& task) const
{
    return LocalisationSettings::GetTextValue(GetTaskLocId(task) + "_TITLE", true);
}

void QuestSettings::OnLoaded()
{
    if (questName.empty())
        questName = name();
    if (_localisationId.empty())
        _localisationId = "QUEST_" + LocalisationHelper::GenerateLocalisationPrefixId(name());
    _texts = NamedTexts();
}

LocalisationEntries QuestSettings::NamedTexts() const
{
    LocalisationEntries texts;
    texts.Add(titleLocId(), _title);
    texts.Add(descriptionLocId(), _description);
    texts.Add(completeDescriptionLocId(), _completeDescription);
    for (const QuestTaskData& task : tasks)
        texts.Add(GetTaskLocId(task) + "_TITLE", task.title);
    return texts;
}

/// Cards and tags name a quest and its task in one text, as "The Long Song,Find the flute".
static void CheckGuid(const std::string& guid, FieldReader& reader)
{
    if (guid.find(',') != guid.npos)
        reader.Problem("\"" + guid + "\" has a comma, which parts a quest from its task");
}

static void CheckText(const char* field, const std::vector<std::string>& text, bool isSeen,
                      FieldReader& reader)
{
    FieldReader::Part part(reader, field);
    LocalisationEntries texts;
    texts.Add(field, text);
    for (const std::shared_ptr<LocalisationEntry>& each : texts.list)
        each->CheckLanguages(reader);
    if (text.empty() && isSeen)
        reader.Problem("is missing where the player would see it");
}

/// Whether something in a scene or a dialogue moves the task.
static bool IsMoved(const std::string& quest, const QuestTaskData& task)
{
    return IsAuthored({"QuestTaskTrigger.taskReference", "SetQuestStatusOnStart.quests.task",
                       "CompleteQuestTaskTriggerEffect.questTask",
                       "DialogueSettings.lines.entryEffects.questTaskToComplete",
                       "DialogueSettings.lines.entryEffects.questTask",
                       "DialogueSettings.questReferences.questReference"},
                      quest + "/" + task.taskName) ||
           IsAuthored({"<quest-task-complete>", "<quest-task-give-items>"}, quest + "," + task.taskName);
}

/// By a link, or by something in a scene.
bool QuestSettings::CanBegin(const QuestTaskData& task) const
{
    auto leadsHere = [&](const QuestTaskData& each) {
        return std::any_of(each.links.begin(), each.links.end(), [&](const QuestTaskReference& link) {
            return TryGetTask(link.questTaskId) == &task;
        });
    };
    return task.isEntry || std::any_of(tasks.begin(), tasks.end(), leadsHere) ||
           IsAuthored({"QuestTaskTrigger.taskReference", "SetQuestStatusOnStart.quests.task"},
                      name() + "/" + task.taskName);
}

void QuestSettings::CheckTask(const QuestTaskData& task, FieldReader& reader) const
{
    if (task.taskName.empty())
        return reader.Problem("needs a taskName");
    CheckGuid(task.guid(), reader);
    CheckText("title", task.title,
              task.showInQuestLog || task.showTaskUnlockPopup || task.showTaskCompletePopup, reader);
    for (const QuestTaskReference& link : task.links)
        if (!TryGetTask(link.questTaskId))
            reader.Problem("leads to \"" + link.questTaskId + "\", which is no task of this quest");
    if (task.countInventory && !task.itemId())
        reader.Problem("counts no item");
    if (task.isEntry && &task != TryGetEntryTask())
        reader.Problem("can't begin the quest, too: \"" + TryGetEntryTask()->taskName + "\" does");
    if (TryGetTask(task.guid()) != &task)
        reader.Problem("is called like another task");
    else if (!CanBegin(task))
        reader.Problem("never begins: no task has a link to \"" + task.taskName + "\"");
    else if (!task.countInventory && !IsMoved(name(), task))
        reader.Problem("never ends: nothing completes \"" + name() + "/" + task.taskName + "\"");
}

void QuestSettings::Check(FieldReader& reader) const
{
    CheckGuid(guid(), reader);
    CheckText("title", _title, showInQuestLog || showQuestBeginPopup || showQuestCompletePopup, reader);
    CheckText("description", _description, showInQuestLog || showQuestBeginPopup, reader);
    CheckText("completeDescription", _completeDescription, showQuestCompletePopup, reader);
    for (size_t i = 0; i < tasks.size(); ++i) {
        FieldReader::Part part(reader, "tasks");
        FieldReader::Part index(reader, i);
        CheckTask(tasks[i], reader);
    }
    if (!TryGetEntryTask() && !tasks.empty())
        reader.Problem("no task has isEntry, so the quest can't begin");
    else if (!tasks.empty() && std::none_of(tasks.begin(), tasks.end(),
                                            [](const QuestTaskData& task) { return task.links.empty(); }))
        reader.Problem("never ends: each task has links to others");
    else if (!IsAuthored({"DialogueSettings.lines.entryEffects.questToUnlock", "<quest-unlock>"}, name()) &&
             (tasks.empty() || !IsMoved(name(), *TryGetEntryTask())))
        reader.Problem("never begins: nothing unlocks it, as [unlocks " + name() + "] in a dialogue would");
}

// ---- All quests ----

QuestMasterSettings* QuestMasterSettings::instance()
{
    LocalisationSettings::
        instance(); // all texts first: reading them asks for quests, which name items, which need texts
    return Assets::Exists(assetPath) ? Assets::Load<QuestMasterSettings>(assetPath) : nullptr;
}

void QuestMasterSettings::OnLoaded()
{
    if (_quests.empty())
        for (const std::string& file : Assets::WithEnding(".quest.json"))
            if (auto* quest = Assets::Load<QuestSettings>(file))
                _quests.push_back(quest);
}

QuestSettings* QuestMasterSettings::TryGetQuest(const std::string& guid) const
{
    for (const Ref<QuestSettings>& quest : _quests)
        if (quest && quest->guid() == guid)
            return quest;
    return nullptr;
}

QuestSettings* QuestMasterSettings::TryGetQuestByName(const std::string& name) const
{
    for (const Ref<QuestSettings>& quest : _quests)
        if (quest && quest->questName == name)
            return quest;
    return nullptr;
}

bool MainQuestsSettings::Has(const QuestSettings& quest) const
{
    return std::find(_mainQuestSettings.begin(), _mainQuestSettings.end(), &quest) !=
           _mainQuestSettings.end();
}

// ---- Names in content ----

static QuestSettings* FindQuest(const std::string& guidOrName)
{
    QuestMasterSettings* all = QuestMasterSettings::instance();
    QuestSettings* quest = all ? all->TryGetQuest(guidOrName) : nullptr;
    return quest || !all ? quest : all->TryGetQuestByName(guidOrName);
}

bool HasQuest(const std::string& guidOrName)
{
    return FindQuest(guidOrName);
}

void Value::Kind<QuestAndTaskReference>::Read(const Json& json, QuestAndTaskReference& value,
                                              FieldReader& reader)
{
    const std::string& text = json.AsText();
    size_t end = text.find('/');
    if (end == text.npos)
        return reader.Problem("needs a quest and its task, as \"The Long Song/Find the flute\"");
    value = {text.substr(0, end), text.substr(end + 1)};
    if (!reader.isChecking())
        return;
    QuestSettings* quest = FindQuest(value.questId);
    if (!quest)
        reader.Problem("there is no quest \"" + value.questId + "\"");
    else if (!quest->TryGetTask(value.questTaskId))
        reader.Problem("the quest \"" + value.questId + "\" has no task \"" + value.questTaskId + "\"");
}

Json Value::Kind<QuestAndTaskReference>::Write(const QuestAndTaskReference& value)
{
    return value.questId + "/" + value.questTaskId;
}
