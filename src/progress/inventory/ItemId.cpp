/*
 * Gives the engine the field names of item assets and keeps one list of all item kinds. Initialize
 * fills it, and the lookups read nothing else, so before that call they find no items.
 */
#include "progress/inventory/ItemId.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/run/PerRun.h"

RECORD(ItemInventoryData)
    .field("showInInventory", &ItemInventoryData::showInInventory)
    .field("showGetItemPopup", &ItemInventoryData::showGetItemPopup)
    .field("sprite", &ItemInventoryData::sprite)
    .field("importantPopup", &ItemInventoryData::importantPopup)
    .field("title", &ItemInventoryData::title)
    .field("description", &ItemInventoryData::description);

RECORD(ItemGUIData).field("sprite", &ItemGUIData::sprite);

ASSET(ItemId)
    .base<GuidAsset>()
    .field("inventoryData", &ItemId::_inventoryData)
    .field("guiData", &ItemId::_guiData)
    .field("isItemInspiration", &ItemId::_isItemInspiration);

struct ItemKinds {
    std::vector<Ref<ItemId>> all;
    Ref<ItemId> inspiration;
};

static PerRun<ItemKinds> kinds;

void ItemIdTransitionHelper::Initialize()
{
    // Emptied first, or a second call would list each item twice.
    kinds->all.clear();
    for (Object* asset : Assets::WithLabel("ItemId"))
        if (auto* item = dynamic_cast<ItemId*>(asset))
            kinds->all.push_back(item);
    // Has to follow the loop, because GetItemId searches the list just filled. It stays null when
    // no such item was loaded.
    kinds->inspiration = GetItemId("Inspiration");
}

ItemId* ItemIdTransitionHelper::GetItemId(std::string_view name)
{
    // Should two items share a name, the one loaded first is found.
    for (const Ref<ItemId>& item : kinds->all)
        if (item->name() == name)
            return item;
    return nullptr;
}

ItemId* ItemIdTransitionHelper::Inspiration()
{
    return kinds->inspiration;
}

const std::vector<Ref<ItemId>>& ItemIdTransitionHelper::AllItems()
{
    return kinds->all;
}
