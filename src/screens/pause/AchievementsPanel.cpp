#include "screens/pause/AchievementsPanel.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/canvas/controls/Selectable.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "levels/screens/UIController.h"
#include "progress/achievements/AchievementManager.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(AchievementRow)
    .needs("icon", &AchievementRow::_icon)
    .needs("title", &AchievementRow::_title)
    .needs("description", &AchievementRow::_description)
    .needs("progress", &AchievementRow::_progress)
    .needs("iconOpen", &AchievementRow::_iconOpen)
    .needs("iconCompleted", &AchievementRow::_iconCompleted);

COMPONENT(AchievementsPanel)
    .base<RootPanel>()
    .needs("btnClose", &AchievementsPanel::_btnClose)
    .needs("list", &AchievementsPanel::_list)
    .needs("rowTemplate", &AchievementsPanel::_rowTemplate);

static std::string ProgressText(const Achievement& achievement)
{
    if (achievement.displayAsPercentage)
        return std::to_string(100 * achievement.value / achievement.neededValue) + " %";
    if (achievement.neededValue == 1)
        return "";
    return std::to_string(achievement.value) + " / " + std::to_string(achievement.neededValue);
}

void AchievementRow::SetData(const Achievement& achievement)
{
    Sprite* own = achievement.icon();
    _icon->SetSprite(!achievement.completed() ? _iconOpen.get() : own ? own : _iconCompleted.get());
    _title->SetText(achievement.titleText().text());
    _description->SetText(achievement.descriptionText().text());
    _progress->SetText(ProgressText(achievement));
}

void AchievementsPanel::Initialise()
{
    if (isInitialised())
        return;
    for (size_t i = 0; i < AchievementManager::all().size(); ++i)
        _rows.push_back(&Clone(*_rowTemplate, &_list->content()->object()));
    if (!_rows.empty())
        SetInitialSelectable(_rows.front()->Get<Selectable>());
    RootPanel::Initialise();
}

void AchievementsPanel::OnShowStart()
{
    for (size_t i = 0; i < _rows.size(); ++i)
        _rows[i]->SetData(AchievementManager::all()[i]);
    RootPanel::OnShowStart();
    _whileShown.End(); // it may be shown again without having hidden
    _whileShown.To(_btnClose->onClickDirect, this, &AchievementsPanel::OnClickClose);
}

void AchievementsPanel::OnHideStart()
{
    RootPanel::OnHideStart();
    _whileShown.End();
}

void AchievementsPanel::OnClickClose(StandardButton&)
{
    UIController::instance()->OnCancel(false);
}
