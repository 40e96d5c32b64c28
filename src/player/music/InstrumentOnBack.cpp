#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "story/inventory/InventorySaveDataManager.h"

/// Shows what the hero carries on him only while it is in his bag.
struct InstrumentOnBack : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NInventoryItemUpdate, &InstrumentOnBack::OnItemUpdate>(this);
    }

    void OnStart() override { Refresh(); }
    void OnItemUpdate(NInventoryItemUpdate&) { Refresh(); }
    void Refresh() { _look->SetActive(InventorySaveDataManager::HasItem(_item)); }

    Ref<ItemId> _item;
    Ref<SceneObject> _look;
};

COMPONENT(InstrumentOnBack).needs("item", &InstrumentOnBack::_item).needs("look", &InstrumentOnBack::_look);
