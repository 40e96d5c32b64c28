#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/StoryMessages.h"
#include "engine/object/Describe.h"
#include "progress/inventory/ItemId.h"

// What happens to the hero, told to whatever follows a change. Code never asks for these components, so they have no
// header.

struct Notifier : Component, IChangeNotifier, IOrvanelBehaviour {
    Event<>& onChanged() override { return _onChanged; }
    void Tell() { _onChanged(); }

    Event<> _onChanged;
};

/// He got or lost a note of inspiration.
struct CollectInspirationNotifier : Notifier {
    Routine ManualStart() override
    {
        Messenger::AddListener<NInventoryItemUpdate, &CollectInspirationNotifier::OnUpdate>(this);
        co_return;
    }

    void OnUpdate(NInventoryItemUpdate& update)
    {
        if (AreSame(update.itemId, ItemIdTransitionHelper::Inspiration()))
            Tell();
    }
};
COMPONENT(CollectInspirationNotifier);

/// Something in his bag changed.
struct InventoryChangedNotifier : Notifier {
    Routine ManualStart() override
    {
        Messenger::AddListener<NInventoryItemUpdate, &Notifier::Tell>(this);
        co_return;
    }
};
COMPONENT(InventoryChangedNotifier);

/// He picks something up or puts it down.
struct PickupChangedNotifier : Notifier {
    Routine ManualStart() override
    {
        Messenger::AddListener<NPlayerIsPickingUp, &Notifier::Tell>(this);
        Messenger::AddListener<NPlayerIsPuttingDown, &Notifier::Tell>(this);
        co_return;
    }
};
COMPONENT(PickupChangedNotifier);
