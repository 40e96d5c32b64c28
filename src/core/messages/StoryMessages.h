#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

#include <string>

class ItemId;
class MapQuestMarker;

struct NReceiveItem : IMessage {
    ItemId* itemId = nullptr;
};

/// Shows the quest of a marker on the map.
struct COpenMapQuestInfo : IMessage {
    std::string questId;
    std::string questTaskId;
    Vector2 markerPosition{0};
    MapQuestMarker* marker = nullptr;
};

struct NQuestmarkerSelect : IMessage {
    Vector2 markerPosition{0};
    bool isSelected = false;
    MapQuestMarker* marker = nullptr;
};

/// Shows or hides the pointer towards a quest.
struct CTriggerQuestDirection : IMessage {
    bool show = false;
    Vector3 worldPos{0};
};

/// The hero's optional accessories changed.
struct CUpdateDeluxeSkins : IMessage {};
