/*
 * Provides the rows of the quest log: a selectable slot per quest and a line per task with its
 * progress. A slot turns the events of its selectable and button into its own, each carrying the
 * slot, so that a listener can read the quest id from it. UpdateContent() and SetData() overwrite
 * what a row showed before, which lets pooled rows be used again.
 */
#include "screens/tabs/QuestRows.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "ui/buttons/StandardButton.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(QuestSlot).field("icon", &QuestSlot::_icon).needs("title", &QuestSlot::_title);

COMPONENT(QuestButton)
    .base<StandardRadioButton>()
    .needs("textfield", &QuestButton::_textfield)
    .field("settings", &QuestButton::settings);

COMPONENT(QuestTaskInfo)
    .needs("icon", &QuestTaskInfo::_icon)
    .needs("textfield", &QuestTaskInfo::_textfield)
    .field("iconLocked", &QuestTaskInfo::_iconLocked)
    .field("iconUnlocked", &QuestTaskInfo::_iconUnlocked)
    .field("iconCompleted", &QuestTaskInfo::_iconCompleted);

// ---- A quest ----

SelectableFady& QuestSlot::selectable() const
{
    // Adds the selectable if the object lacks one, so the result is never null. OnCreate() already
    // relies on this.
    auto* selectable = Get<SelectableFady>();
    return selectable ? *selectable : object().Add<SelectableFady>();
}

const std::string& QuestButton::label() const
{
    return _textfield->text();
}

void QuestButton::SetLabel(const std::string& label)
{
    _textfield->SetText(label);
}

void QuestSlot::OnCreate()
{
    selectable().onSelected.Add(this, [this](Transform&) { OnSelected(); });
    selectable().onDeselected.Add(this, [this](Transform&) { OnDeselected(); });
    // The button is optional. Without one a slot can be selected but never raises onClicked.
    if (auto* button = Get<StandardButton>())
        button->onClickDelayed.Add(this, &QuestSlot::OnClick);
}

void QuestSlot::UpdateContent(const QuestSettings& quest, Sprite* icon)
{
    // The id is the key by which listeners find the quest again; the slot keeps no reference to
    // the settings.
    _questId = quest.guid();
    _title->SetText(quest.GetTitleText());
    if (_icon)
        _icon->SetSprite(icon);
}

void QuestSlot::SetInteractable(bool isInteractable)
{
    // A button, where there is one, is switched in place of the selectable.
    if (auto* button = Get<StandardButton>())
        button->SetInteractable(isInteractable);
    else
        selectable().SetInteractable(isInteractable);
}

void QuestSlot::OnSelected()
{
    // Listeners hear of it before the general message goes out.
    onSelected(*this);
    Messenger::Dispatch(NButtonSelected{});
}

void QuestSlot::OnDeselected()
{
    onDeselected(*this);
}

void QuestSlot::OnClick(StandardButton& button)
{
    button.SetSelected(true);
    // Selection comes before onClicked, because a listener may move it on, as the quest log does
    // to its map button. The other way round, this slot would take it back.
    selectable().Select();
    onClicked(*this);
}

// ---- A task ----

void QuestTaskInfo::SetData(const QuestSettings& quest, const QuestTaskData& task, QuestTaskStatus status)
{
    std::string text = quest.GetTaskNameText(task);
    // Tasks without an item show their name alone.
    if (task.itemId()) {
        bool isDone = status == QuestTaskStatus::Completed;
        // A completed task shows the full count, whatever the inventory holds now. Otherwise the
        // count is capped: with 5 wanted, 7 held gives (5/5) and 3 held gives (3/5).
        int held = isDone ? task.itemCount
                          : std::min(InventorySaveDataManager::Count(task.itemId()), task.itemCount);
        text += " (" + std::to_string(held) + "/" + std::to_string(task.itemCount) + ")";
        // Enough items earn the completed icon even while the task is still unlocked. Only the
        // local copy of the status changes, not the saved progress.
        if (held == task.itemCount)
            status = QuestTaskStatus::Completed;
    }
    _textfield->SetText(text);
    _icon->SetSprite(GetSpriteFromStatus(status));
}

Sprite* QuestTaskInfo::GetSpriteFromStatus(QuestTaskStatus status) const
{
    switch (status) {
    case QuestTaskStatus::Unlocked:
        return _iconUnlocked;
    case QuestTaskStatus::Completed:
        return _iconCompleted;
    // The quest log passes only unlocked and completed tasks, so its rows do not get here.
    default:
        return _iconLocked;
    }
}
