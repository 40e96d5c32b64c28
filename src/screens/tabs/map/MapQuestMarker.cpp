/*
 * Shows a marker while its task is unlocked and turns clicks and selection into messages, through
 * which the note and the pointer learn of it. UpdateVissible decides both, so it has to run again
 * before a changed task status is seen on the map.
 */
#include "screens/tabs/map/MapQuestMarker.h"

#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "ui/buttons/StandardButton.h"
#include "ui/widgets/SelectableNotifying.h"

COMPONENT(MapQuestMarker).field("questTask", &MapQuestMarker::_questTask);

SelectableNotifying* MapQuestMarker::selectable() const
{
    return Get<SelectableNotifying>();
}

bool MapQuestMarker::isOpen() const
{
    return QuestSaveDataManager::GetQuestTaskStatus(_questTask) == QuestTaskStatus::Unlocked;
}

void MapQuestMarker::UpdateVissible()
{
    object().SetActive(isOpen());
    // Ended before new ones are added, so repeated updates do not pile up and one click opens the
    // note once.
    _whileUnlocked.End();
    if (!object().activeSelf())
        return;
    if (auto* button = Get<StandardButton>())
        _whileUnlocked.To(button->onClickDirect, this, [this](StandardButton&) { TriggerMapQuestInfo(); });
    if (SelectableNotifying* own = selectable()) {
        _whileUnlocked.To(own->onSelected, this, [this](Transform&) { TellSelected(true); });
        _whileUnlocked.To(own->onDeselected, this, [this](Transform&) { TellSelected(false); });
    }
}

void MapQuestMarker::TriggerMapQuestInfo()
{
    // The note sets this as its own local position, whereas TellSelected sends the position in the
    // world.
    Messenger::Dispatch(COpenMapQuestInfo{.questId = _questTask.questId,
                                          .questTaskId = _questTask.questTaskId,
                                          .markerPosition = transform().localPosition(),
                                          .marker = this});
}

void MapQuestMarker::TellSelected(bool isSelected)
{
    Messenger::Dispatch(NQuestmarkerSelect{
        .markerPosition = transform().position(), .isSelected = isSelected, .marker = this});
    // Losing the selection is not announced as a selected button.
    if (isSelected)
        Messenger::Dispatch(NButtonSelected{});
}
