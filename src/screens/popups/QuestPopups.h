#pragma once

#include "screens/popups/BasePopup.h"

class QuestSettings;
struct QuestTaskData;

/// News of a quest or of one of its tasks.
class BaseQuestPopup : public BasePopup {
public:
    /// The quest's GUID, and behind it that of the task.
    bool OnOpen(const std::vector<std::string>& fields) override;

protected:
    friend struct Description<BaseQuestPopup>;

    QuestSettings* currentQuest() const { return _currentQuest; }
    const QuestTaskData* currentQuestTask() const;

private:
    Ref<QuestSettings> _currentQuest;
    std::string _currentQuestTask;
};

class QuestPopup : public BaseQuestPopup {
public:
    bool UpdateContent() override;
};

class QuestCompletePopup : public BaseQuestPopup {
public:
    bool UpdateContent() override;

protected:
    void OnShowComplete() override;
};

class QuestTaskCompletedPopup : public BaseQuestPopup {
public:
    bool UpdateContent() override;
};

/// The hero never waits for it, whoever asked.
class QuestTaskUnlockPopup : public QuestTaskCompletedPopup {
public:
    bool UpdateContent() override;
};
