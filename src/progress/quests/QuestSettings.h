#pragma once

#include "engine/object/EnumNames.h"
#include "engine/object/SceneObject.h"
#include "progress/inventory/ItemId.h"
#include "progress/quests/QuestReferences.h"
#include "text/localisation/LocalisationEntry.h"

#include <string>
#include <vector>

enum class QuestTaskStatus : int {
    Locked,   // the player has not come to it yet
    Unlocked, // to be done now
    Completed,
    CompletedWhileLocked, // done before its time: complete as soon as it is unlocked
};

ENUM_NAMES(QuestTaskStatus, {QuestTaskStatus::Locked, "Locked"}, {QuestTaskStatus::Unlocked, "Unlocked"},
           {QuestTaskStatus::Completed, "Completed"},
           {QuestTaskStatus::CompletedWhileLocked, "CompletedWhileLocked"})

/// One thing to do in a quest.
struct QuestTaskData {
    std::string taskName;
    std::vector<std::string> title;        // in every language
    bool isEntry = false;                  // with it the quest begins
    std::vector<QuestTaskReference> links; // what is to be done next; a task without links ends the quest
    bool unlockNextTasksOnComplete = true;
    bool requiresAllTasksComplete = false; // all that lead here, not just one

    /// It completes by itself once the hero has, or has handed over, that many of the item.
    bool countInventory = false;
    int itemCount = 1;

    bool showInQuestLog = true;
    bool showTaskUnlockPopup = true;
    bool showTaskCompletePopup = false;

    ItemId* itemId() const { return _itemId; }
    void SetItemId(ItemId* item) { _itemId = item; }
    /// Its name unless another one is authored.
    const std::string& guid() const;

private:
    friend struct Description<QuestTaskData>;

    Ref<ItemId> _itemId;
    mutable std::string _guid;
};

/// A quest: its tasks, and its texts in every language. Known by the name of its file. What the player has done of it
/// is in `QuestSaveDataManager`.
class QuestSettings : public Asset, public ITextSource {
public:
    std::string questName; // that of its file unless set
    bool showInQuestLog = true;
    bool showQuestBeginPopup = true;
    bool showQuestCompletePopup = false;
    std::vector<QuestTaskData> tasks;

    const std::string& guid() const;
    Sprite* questBeginSprite() const { return _questBeginSprite; }
    Sprite* questCompleteSprite() const { return _questCompleteSprite; }

    /// By its GUID, else by its name. None when there is no such task.
    const QuestTaskData* TryGetTask(const std::string& guidOrName) const;
    const QuestTaskData* TryGetEntryTask() const;

    bool hasLocalisation() const { return !_localisationId.empty(); }
    std::string titleLocId() const { return _localisationId + "_TITLE"; }
    std::string descriptionLocId() const { return _localisationId + "_DESCRIPTION"; }
    std::string completeDescriptionLocId() const { return _localisationId + "_COMPLETE_DESCRIPTION"; }
    std::string GetTaskLocId(const QuestTaskData& task) const;
    /// Empty for a task of another quest.
    std::string GetQuestTaskTitleLocId(const QuestTaskData& task) const;

    // In the current language.
    std::string GetTitleText() const;
    std::string GetDescriptionText() const;
    std::string GetCompleteDescriptionText() const;
    std::string GetTaskNameText(const QuestTaskData& task) const;

    const LocalisationEntries& texts() const override { return _texts; }
    void OnLoaded() override;

private:
    friend struct Description<QuestSettings>;

    void Check(FieldReader& reader) const;
    void CheckTask(const QuestTaskData& task, FieldReader& reader) const;
    bool CanBegin(const QuestTaskData& task) const;
    LocalisationEntries NamedTexts() const;

    Ref<Sprite> _questBeginSprite;
    Ref<Sprite> _questCompleteSprite; // also for its tasks
    mutable std::string _guid;
    std::string _localisationId;

    std::vector<std::string> _title;
    std::vector<std::string> _description;
    std::vector<std::string> _completeDescription;
    LocalisationEntries _texts;
};

/// Every quest of the game: all files that end in ".quest.json", unless it names some.
class QuestMasterSettings : public Asset {
public:
    static constexpr const char* assetPath = "settings/Quests";
    /// The game's own; none without content.
    static QuestMasterSettings* instance();

    const std::vector<Ref<QuestSettings>>& quests() const { return _quests; }
    QuestSettings* TryGetQuest(const std::string& guid) const;
    QuestSettings* TryGetQuestByName(const std::string& name) const;

    void OnLoaded() override;

private:
    friend struct Description<QuestMasterSettings>;

    std::vector<Ref<QuestSettings>> _quests;
};

/// The quests of the main story: they stand first in the quest log, with an icon of their own.
class MainQuestsSettings : public Asset {
public:
    const std::vector<Ref<QuestSettings>>& mainQuestSettings() const { return _mainQuestSettings; }
    bool Has(const QuestSettings& quest) const;

private:
    friend struct Description<MainQuestsSettings>;

    std::vector<Ref<QuestSettings>> _mainQuestSettings;
};

/// Where in the level a quest happens; the name of its object says which place it is.
class QuestReferenceLocation : public Component {};
