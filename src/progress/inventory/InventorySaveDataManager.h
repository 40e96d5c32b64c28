#pragma once

#include "engine/json/Json.h"
#include "progress/inventory/ItemId.h"

#include <functional>

/// The hero's bag: how many he holds of each kind of item. Every change is told with `NInventoryItemUpdate`.
class InventorySaveDataManager {
public:
    /// From here on dialogues can give and take.
    static void Initialise();

    static void AddItem(ItemId* item, int count);
    /// Only when he has as many. A receiver hears of it first.
    static bool TryRemoveItem(ItemId* item, int count, const std::string& receiver = "");
    static bool TryRemoveAllItem(ItemId* item, const std::string& receiver = "");

    static bool HasItem(const ItemId* item);
    /// 0 for what he doesn't have.
    static int Count(const ItemId* item);
    /// Those of which he has at least one. The action may change the bag.
    static void ForeachItem(const std::function<void(ItemId*, int)>& action);

    // The record "inventory": a count for each item's name.
    static void Save(Json record);
    static void Load(const Json& record);
};
