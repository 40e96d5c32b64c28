/*
 * Opens a door for a matching key and uses the key up. SetOpen changes the state and notifies, in
 * play as well as on loading.
 */
#include "interactables/pickups/KeyDoor.h"

#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "interactables/pickups/Pickupable.h"

COMPONENT(KeyDoor).base<PickupPlacementPos>().field("anim", &KeyDoor::_anim);

std::string KeyDoor::identifier() const
{
    return GuidOf(object());
}

bool KeyDoor::IsAcceptingItem(IPickupable* item) const
{
    if (_open) // another door may need that key
        return false;
    // The base is asked only about keys. Anything else, even no item at all, makes the door
    // rattle.
    if (dynamic_cast<KeyPickup*>(item) && PickupPlacementPos::IsAcceptingItem(item))
        return true;
    if (_anim)
        _anim->SetTrigger("Rattle");
    return false;
}

void KeyDoor::ReceiveItem(IPickupable& item)
{
    PickupPlacementPos::ReceiveItem(item);
    SetOpen(true, true);
    // Before the key's object is destroyed below.
    if (auto* key = dynamic_cast<KeyPickup*>(&item))
        key->Complete();
    Destroy(&item.sceneObject());
}

void KeyDoor::SetOpen(bool open, bool animate)
{
    // An unchanged state notifies nobody, such as a closed door loaded as closed.
    if (_open == open)
        return;
    if (_anim) {
        _anim->SetBool("isOpen", open);
        if (!animate)
            _anim->SetTrigger("Reset");
    }
    _open = open;
    _onChanged();
}
