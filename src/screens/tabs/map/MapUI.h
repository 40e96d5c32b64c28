#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <optional>
#include <string>
#include <vector>

class MapQuestMarker;

/// One drawn map. Levels name the object that has it.
class MapUI : public Component {
public:
    /// In the world of the canvas. None where the map has no such place.
    std::optional<Vector3> TryGetLocation(const std::string& locationName) const;

    void UpdateQuestMarkers();
    /// That of any open task of the quest when none is given. May be none.
    MapQuestMarker* GetMarkerByQuestId(const std::string& questId, const std::string& questTaskId) const;

private:
    friend struct Description<MapUI>;

    Ref<SceneObject> _locationMarkerParent; // has an object for each place
};
