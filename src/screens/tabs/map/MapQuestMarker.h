#pragma once

#include "engine/event/Listening.h"
#include "engine/object/Component.h"
#include "progress/quests/QuestReferences.h"

class SelectableNotifying;
class StandardButton;

/// A place on the map where something is to be done. It is seen while its task is open; the place in the level has the
/// same name.
class MapQuestMarker : public Component {
public:
    const QuestAndTaskReference& questTask() const { return _questTask; }
    bool isOpen() const; // there is something to do now
    SelectableNotifying* selectable() const;

    void UpdateVissible();
    /// Shows what is to be done here, as a click does.
    void TriggerMapQuestInfo();

    void OnDisable() override { _whileUnlocked.End(); }

private:
    friend struct Description<MapQuestMarker>;

    void TellSelected(bool isSelected);

    QuestAndTaskReference _questTask;
    Listening _whileUnlocked;
};
