#include "core/authoring/EditorOnlyBehaviour.h"
#include "core/contracts/Contracts.h"
#include "core/levels/LevelStart.h"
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

    static constexpr auto describe = [](auto& type) { type.field("items", &InventoryGiver::_items); };
};

/// Each time that he comes.
struct AddInventoryOnPlayerEnter : HeroVolume<InventoryGiver> {
    void OnHeroEnter() override { GiveAll(); }
};

COMPONENT(AddInventoryOnPlayerEnter).with(InventoryGiver::describe);

/// Each time that the level begins.
struct AddInventoryOnStart : InventoryGiver, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        GiveAll();
        co_return;
    }
};

COMPONENT(AddInventoryOnStart).with(InventoryGiver::describe);

/// What the hero would have by now when a maker begins in this level. Players never get it.
struct DebugAddInventoryOnStart : EditorOnlyBehaviour {
    struct InventoryElement {
        Ref<ItemId> item;
        int ammount = 1;
    };

    void OnCreate() override
    {
        Messenger::AddListener<NStartedWithEditorSpawnPoint, &DebugAddInventoryOnStart::TopUp>(this);
    }

    void TopUp()
    {
        for (const InventoryElement& each : std::vector(_items))
            if (int missing = each.ammount - InventorySaveDataManager::Count(each.item); missing > 0)
                InventorySaveDataManager::AddItem(each.item, missing);
    }

    std::vector<InventoryElement> _items;
};

RECORD(DebugAddInventoryOnStart::InventoryElement)
    .needs("item", &DebugAddInventoryOnStart::InventoryElement::item)
    .field("ammount", &DebugAddInventoryOnStart::InventoryElement::ammount);
COMPONENT(DebugAddInventoryOnStart).field("items", &DebugAddInventoryOnStart::_items);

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

    std::string _receiverID; // as dialogues name him: "Pear,Loma"
    Ref<ItemId> _itemId;
    int _itemsReceived = 0;
    Event<> _onChanged;
};

COMPONENT(ItemsGivenTracker)
    .base<Saver>()
    .field("receiverID", &ItemsGivenTracker::_receiverID)
    .needs("itemId", &ItemsGivenTracker::_itemId)
    .saved("itemsReceived", &ItemsGivenTracker::_itemsReceived);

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
