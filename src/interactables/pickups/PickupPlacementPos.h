#pragma once

#include "engine/event/WiredEvent.h"
#include "player/interaction/InteractionContracts.h"

class SoundEventEmitter;

/// Base of places for things that are carried.
class PickupPlacementPos : public Component, public IDropTarget {
public:
    SceneObject& sceneObject() override { return object(); }
    bool IsAcceptingItem(IPickupable* item) const override;
    void ReceiveItem(IPickupable& item) override;

private:
    friend struct Description<PickupPlacementPos>;

    Ref<SceneObject> _itemHolder;  // itself unless set
    Ref<PickupableId> _itemFilter; // it takes everything when there is none
    Ref<SoundEventEmitter> _receivedItemSound;
};

/// Does what designers want when something is placed.
class PickupPlacementPosEvent : public PickupPlacementPos {
public:
    void ReceiveItem(IPickupable& item) override;

private:
    friend struct Description<PickupPlacementPosEvent>;

    WiredEvent _onPlaceEvent;
    bool _disableItemOnPlacement = false; // it can't be taken again
};
