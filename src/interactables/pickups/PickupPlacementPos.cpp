/*
 * Takes carried items that pass a filter and hangs them on a holder. The variant with an event
 * does the same first, then fires its event and may fix the item for good.
 */
#include "interactables/pickups/PickupPlacementPos.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "interactables/pickups/Pickupable.h"

COMPONENT(PickupPlacementPos)
    .field("itemHolder", &PickupPlacementPos::_itemHolder)
    .field("itemFilter", &PickupPlacementPos::_itemFilter)
    .field("receivedItemSound", &PickupPlacementPos::_receivedItemSound);
COMPONENT(PickupPlacementPosEvent)
    .base<PickupPlacementPos>()
    .field("onPlaceEvent", &PickupPlacementPosEvent::_onPlaceEvent)
    .field("disableItemOnPlacement", &PickupPlacementPosEvent::_disableItemOnPlacement);

bool PickupPlacementPos::IsAcceptingItem(IPickupable* item) const
{
    // Without a filter even an item that has no id is accepted; with one, such an item is refused.
    return item && (!_itemFilter || (item->id() && *item->id() == *_itemFilter));
}

void PickupPlacementPos::ReceiveItem(IPickupable& item)
{
    SceneObject& object = item.sceneObject();
    object.SetParent(_itemHolder ? _itemHolder.get() : &this->object());
    // The local values must follow SetParent, as they count from the new parent: the item ends up
    // exactly at the holder's origin.
    object.transform().SetLocalPosition(Math::zero);
    object.transform().SetLocalRotation(Math::identity);
    AudioUtils::PlaySound(_receivedItemSound);
}

void PickupPlacementPosEvent::ReceiveItem(IPickupable& item)
{
    PickupPlacementPos::ReceiveItem(item);
    _onPlaceEvent();
    // The setting has no effect on an item that has no Pickupable.
    auto* fixed = _disableItemOnPlacement ? item.sceneObject().Get<Pickupable>() : nullptr;
    if (fixed)
        fixed->Fix();
}
