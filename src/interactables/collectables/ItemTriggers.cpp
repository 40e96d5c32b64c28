/*
 * Reacts when the hero comes with something. The door and UseInventoryItemTrigger try to take
 * items from his inventory as he enters, and show a failure if they can't. DropPickupTrigger uses
 * the entry only for its failure effects; its success comes through ReceiveItem. In both triggers
 * _isTriggered makes success final, and after loading it decides the state into which the success
 * effects are put.
 */
#include "interactables/collectables/ItemTriggers.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/PlayerMessages.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "interactables/pickups/Pickupable.h"
#include "progress/inventory/InventorySaveDataManager.h"

COMPONENT(KeyCollectableDoor)
    .base<Saver>()
    .field("anim", &KeyCollectableDoor::_anim)
    .field("openDelay", &KeyCollectableDoor::_openDelay)
    .field("itemFilter", &KeyCollectableDoor::_itemFilter)
    .field("receivedItemSound", &KeyCollectableDoor::_receivedItemSound);
COMPONENT(UseInventoryItemTrigger)
    .base<Saver>()
    .field("itemFilter", &UseInventoryItemTrigger::_itemFilter)
    .field("requiredItemCount", &UseInventoryItemTrigger::_requiredItemCount)
    .field("successEffects", &UseInventoryItemTrigger::_successEffects)
    .field("failEffects", &UseInventoryItemTrigger::_failEffects)
    .saved("Triggered", &UseInventoryItemTrigger::_isTriggered);
COMPONENT(DropPickupTrigger)
    .base<PickupPlacementPos>()
    .field("successEffects", &DropPickupTrigger::_successEffects)
    .field("failEffects", &DropPickupTrigger::_failEffects)
    .saved("Triggered", &DropPickupTrigger::_isTriggered);

// ---- Doors ----

void KeyCollectableDoor::OnHeroEnter()
{
    if (_open)
        return;
    if (_itemFilter && !InventorySaveDataManager::TryRemoveItem(_itemFilter, 1)) {
        if (_anim)
            _anim->SetTrigger("Rattle");
        return;
    }
    SetOpen(true, true);
}

void KeyCollectableDoor::SetOpen(bool open, bool animate)
{
    // Loading a closed state into a closed door ends here, without sound or animation.
    if (_open == open)
        return;
    // Changes at once, though the door moves only after _openDelay: if the hero enters again
    // meanwhile, no second key is taken.
    _open = open;
    auto show = [this, open, animate] {
        AudioUtils::PlaySound(_receivedItemSound);
        if (!_anim)
            return;
        _anim->SetBool("isOpen", open);
        if (!animate)
            _anim->SetTrigger("Reset");
    };
    Tween::Call(this, _openDelay, show).SetRealTime();
}

// ---- Items from the bag ----

void UseInventoryItemTrigger::OnHeroEnter()
{
    if (_isTriggered)
        return;
    if (_itemFilter && !InventorySaveDataManager::TryRemoveItem(_itemFilter, _requiredItemCount))
        return TriggerAll(_failEffects);
    _isTriggered = true; // before the effects, which may save the game: the items are gone
    TriggerAll(_successEffects);
    // The flag is already set, so a listener that asks isSatisfied now gets true.
    _onChanged();
}

void UseInventoryItemTrigger::OnLoaded()
{
    // Runs for either value: an untriggered state puts the effects back to their beginning.
    ResetAllTo(_successEffects, _isTriggered);
}

/// Since the state was loaded, some effects have put their things back to the beginning.
Routine UseInventoryItemTrigger::ManualAwake()
{
    // Only the triggered state needs repeating, since the beginning is where those effects already
    // are.
    if (_isTriggered)
        ResetAllTo(_successEffects, true);
    co_return;
}

// ---- Things from the hand ----

bool DropPickupTrigger::IsAcceptingItem(IPickupable* item) const
{
    // Once triggered it refuses everything, so no second thing is used up.
    return !_isTriggered && PickupPlacementPos::IsAcceptingItem(item);
}

void DropPickupTrigger::OnHeroEnter()
{
    if (_isTriggered)
        return;
    // Nothing happens here for a thing that fits; that is left to ReceiveItem.
    if (!IsAcceptingItem(Messenger::Ask<QPlayerCurrentPickup>().pickup))
        TriggerAll(_failEffects);
}

void DropPickupTrigger::ReceiveItem(IPickupable& item)
{
    PickupPlacementPos::ReceiveItem(item);
    // Before the effects, which may save the game: the thing is used up.
    _isTriggered = true;
    // Only a pickup of this kind is completed; for others the cast gives null and the step is
    // skipped.
    if (auto* fromScene = dynamic_cast<NonSpawningPickupable*>(&item))
        fromScene->Complete();
    TriggerAll(_successEffects);
    _onChanged();
    // Last, so that this method does not switch the thing off before the effects and listeners
    // have run.
    item.sceneObject().SetActive(false);
}

void DropPickupTrigger::OnLoaded()
{
    ResetAllTo(_successEffects, _isTriggered);
}

Routine DropPickupTrigger::ManualAwake()
{
    // An untriggered one is left alone here, as OnLoaded has dealt with that state.
    if (_isTriggered)
        ResetAllTo(_successEffects, true);
    co_return;
}
