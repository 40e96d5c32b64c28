#pragma once

#include "core/save/Guid.h"
#include "text/localisation/LocalisedText.h"

class Sprite;

/// How an item shows in the bag and in popups.
struct ItemInventoryData {
    bool showInInventory = true;
    bool showGetItemPopup = true;
    Ref<Sprite> sprite;
    bool importantPopup = false; // it waits its turn, and the game for it
    LocalisedText title;
    LocalisedText description;
};

/// How it shows elsewhere, as an instrument on the music button.
struct ItemGUIData {
    Ref<Sprite> sprite;
};

/// A kind of item. Saves and dialogues call it by the name of its file.
class ItemId : public GuidAsset {
public:
    const ItemInventoryData& inventoryData() const { return _inventoryData; }
    const ItemGUIData& guiData() const { return _guiData; }
    bool isItemInspiration() const { return _isItemInspiration; }

private:
    friend struct Description<ItemId>;

    ItemInventoryData _inventoryData;
    ItemGUIData _guiData;
    bool _isItemInspiration = false;
};

/// Every kind of item there is: the assets with the label "ItemId".
namespace ItemIdTransitionHelper {
void Initialize();

/// None when no item has exactly that name.
ItemId* GetItemId(std::string_view name);
/// The inspiration note.
ItemId* Inspiration();
const std::vector<Ref<ItemId>>& AllItems();
} // namespace ItemIdTransitionHelper
