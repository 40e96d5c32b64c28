#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

#include <string>

class ItemId;
class MapQuestMarker;
class QuestSettings;
enum class QuestTaskStatus : int;

// ---- The hero's bag ----

/// Its contents changed.
struct NInventoryItemUpdate : IMessage {
    ItemId* itemId = nullptr;
    int numItems = 0; // held now
    int numItemsDelta = 0;
};

/// Somebody of that name is given items; sent before they leave the bag.
struct NInventoryItemsGiven : IMessageTo<std::string> {
    std::string receiver;
    ItemId* itemId = nullptr;
    int numItems = 0;
};

/// A note of inspiration has reached the hero.
struct NInspirationNotePickedUp : IMessage {};

struct NReceiveItem : IMessage {
    ItemId* itemId = nullptr;
};

/// A dialogue takes items from the hero: "Pear", "Pear,3", "Pear,all", "Pear,Loma" or "Pear,all,Loma".
struct CTriggerGiveItem : IMessage {
    std::string optionalValue;
};

/// A dialogue gives him some: "Pear" or "Pear,3".
struct CTriggerReceiveItem : IMessage {
    std::string optionalValue;
};

// ---- Quests and the map ----

struct NQuestUnlocked : IMessage {
    QuestSettings* quest = nullptr;
    bool blockPopup = false; // it isn't announced on the screen
};

struct NQuestComplete : IMessage {
    QuestSettings* quest = nullptr;
    bool blockPopup = false;
};

struct NQuestTaskStatusChanged : IMessage {
    QuestSettings* quest = nullptr;
    std::string taskGuid;
    QuestTaskStatus taskStatus{};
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

/// A fly trap has been played to sleep.
struct NFlyTrapStartSleep : IMessage {
    std::string identifier; // its GUID
};
