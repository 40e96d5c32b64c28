#include "screens/popups/QuestPopups.h"

#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"

COMPONENT(BaseQuestPopup).base<BasePopup>();
COMPONENT(QuestPopup).base<BaseQuestPopup>();
COMPONENT(QuestCompletePopup).base<BaseQuestPopup>();
COMPONENT(QuestTaskCompletedPopup).base<BaseQuestPopup>();
COMPONENT(QuestTaskUnlockPopup).base<QuestTaskCompletedPopup>();

bool BaseQuestPopup::OnOpen(const std::vector<std::string>& fields)
{
    const QuestMasterSettings* all = QuestMasterSettings::instance();
    _currentQuest = all ? all->TryGetQuest(fields[0]) : nullptr;
    _currentQuestTask = fields.size() > 1 ? fields[1] : "";
    return bool(_currentQuest);
}

const QuestTaskData* BaseQuestPopup::currentQuestTask() const
{
    return _currentQuest ? _currentQuest->TryGetTask(_currentQuestTask) : nullptr;
}

bool QuestPopup::UpdateContent()
{
    const QuestSettings* quest = currentQuest();
    if (!quest)
        return false;
    SetIcon(quest->questBeginSprite());
    SetTitle(quest->GetTitleText());
    SetDescription(quest->GetDescriptionText());
    return true;
}

bool QuestCompletePopup::UpdateContent()
{
    const QuestSettings* quest = currentQuest();
    if (!quest)
        return false;
    SetIcon(quest->questCompleteSprite());
    SetTitle(quest->GetTitleText());
    SetDescription(quest->GetCompleteDescriptionText());
    return true;
}

void QuestCompletePopup::OnShowComplete()
{
    BaseQuestPopup::OnShowComplete();
    if (_particleSystem)
        _particleSystem->Emit(50);
}

bool QuestTaskCompletedPopup::UpdateContent()
{
    const QuestTaskData* task = currentQuestTask();
    if (!task)
        return false;
    SetIcon(currentQuest()->questCompleteSprite());
    SetTitle(currentQuest()->GetTaskNameText(*task));
    return true;
}

/// What was done while the card waited is no news.
bool QuestTaskUnlockPopup::UpdateContent()
{
    stopPlayerInput = false;
    const QuestTaskData* task = currentQuestTask();
    return task &&
           QuestSaveDataManager::GetQuestTaskStatus(*currentQuest(), *task) == QuestTaskStatus::Unlocked &&
           QuestTaskCompletedPopup::UpdateContent();
}
