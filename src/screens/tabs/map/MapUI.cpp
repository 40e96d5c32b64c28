/*
 * Finds named places and quest markers on one drawn map by searching its objects anew at each
 * call.
 */
#include "screens/tabs/map/MapUI.h"

#include "engine/object/Describe.h"
#include "screens/tabs/map/MapQuestMarker.h"

COMPONENT(MapUI).needs("locationMarkerParent", &MapUI::_locationMarkerParent);

std::optional<Vector3> MapUI::TryGetLocation(const std::string& locationName) const
{
    const SceneObject* place = _locationMarkerParent->Find(locationName);
    return place ? std::optional(place->transform().position()) : std::nullopt;
}

void MapUI::UpdateQuestMarkers()
{
    // Markers that are switched off must be among these, or one whose task opens later would never
    // appear.
    for (MapQuestMarker* marker : object().GetAllInChildren<MapQuestMarker>(true))
        marker->UpdateVissible();
}

MapQuestMarker* MapUI::GetMarkerByQuestId(const std::string& questId, const std::string& questTaskId) const
{
    for (MapQuestMarker* marker : object().GetAllInChildren<MapQuestMarker>(true)) {
        const QuestAndTaskReference& task = marker->questTask();
        // A task that is named matches even when it is not open. The first match wins.
        if (task.questId == questId &&
            (questTaskId.empty() ? marker->isOpen() : task.questTaskId == questTaskId))
            return marker;
    }
    return nullptr;
}
