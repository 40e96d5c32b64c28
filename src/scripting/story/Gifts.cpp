#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/StoryMessages.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "scripting/DialogueRequirement.h"

// What a level gives to the hero, and what it remembers of his gifts to others. Code never asks for these, so they have
// no header.

struct InventoryElement {
    Ref<ItemId> item;
    int ammount = 0;
};

RECORD(InventoryElement).needs("item", &InventoryElement::item).field("ammount", &InventoryElement::ammount);

struct InventoryGiver : Component {
    void GiveAll() const
    {
        for (const InventoryElement& each : std::vector(_items))
            InventorySaveDataManager::AddItem(each.item, each.ammount);
    }

    std::vector<InventoryElement> _items;
};

static constexpr auto inventoryGiver = []<class T>(TypeBuilder<T>& type) { type.field("items", &T::_items); };

/// Each time that he comes.
struct AddInventoryOnPlayerEnter : HeroVolume<InventoryGiver> {
    void OnHeroEnter() override { GiveAll(); }
};

COMPONENT(AddInventoryOnPlayerEnter).with(inventoryGiver);

/// Each time that the level begins.
struct AddInventoryOnStart : InventoryGiver, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        GiveAll();
        co_return;
    }
};

COMPONENT(AddInventoryOnStart).with(inventoryGiver);

/// How many of an item somebody was given, in this game.
struct ItemsGivenTracker : Saver, IOrvanelBehaviour, IChangeNotifier {
    Event<>& onChanged() override { return _onChanged; }

    Routine ManualAwake() override
    {
        Messenger::AddListener<NInventoryItemsGiven, &ItemsGivenTracker::OnGivenItem>(this, _receiverID);
        co_return;
    }

    void OnGivenItem(NInventoryItemsGiven& given)
    {
        if (!AreSame(given.itemId, _itemId))
            return;
        _itemsReceived += given.numItems;
        _onChanged();
    }

    void Save(SaveData& data) override { data.SetInt("itemsReceived", _itemsReceived); }
    void Load(const SaveData& data) override { _itemsReceived = data.GetInt("itemsReceived"); }

    std::string _receiverID; // as dialogues name him: "Pear,Loma"
    Ref<ItemId> _itemId;
    int _itemsReceived = 0;
    Event<> _onChanged;
};

COMPONENT(ItemsGivenTracker)
    .base<Saver>()
    .field("receiverID", &ItemsGivenTracker::_receiverID)
    .needs("itemId", &ItemsGivenTracker::_itemId);

/// How many items somebody was given.
struct ItemReceiverCount : DialogueRequirement {
    bool isSatisfied() const override
    {
        return _itemTracker && (float(_itemTracker->_itemsReceived) >= _minCount) != _lessThan;
    }

    Ref<ItemsGivenTracker> _itemTracker;
    float _minCount = 0;
    bool _lessThan = false;
};

RECORD(ItemReceiverCount)
    .base<DialogueRequirement>()
    .field("itemTracker", &ItemReceiverCount::_itemTracker)
    .field("minCount", &ItemReceiverCount::_minCount)
    .field("lessThan", &ItemReceiverCount::_lessThan);
