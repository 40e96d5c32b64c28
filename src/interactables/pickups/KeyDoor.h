#pragma once

#include "core/contracts/Contracts.h"
#include "core/save/ISaveable.h"
#include "interactables/pickups/PickupPlacementPos.h"

class Animator;

/// A door that opens when the hero puts the right key in, and keeps it. It is satisfied while it is open.
class KeyDoor : public PickupPlacementPos, public INotifyingInteractionRequirement, public ISaveable {
public:
    /// Rattles at anything but its key.
    bool IsAcceptingItem(IPickupable* item) const override;
    void ReceiveItem(IPickupable& item) override;

    void SetOpen(bool open, bool animate);
    bool isSatisfied() const override { return _open; }
    Event<>& onChanged() override { return _onChanged; }

    std::string identifier() const override;
    void Save(SaveData& data) override { data.SetBool("Open", _open); }
    void Load(const SaveData& data) override { SetOpen(data.GetBool("Open"), false); }

private:
    friend struct Description<KeyDoor>;

    Ref<Animator> _anim; // has "isOpen", "Rattle" and "Reset"
    bool _open = false;
    Event<> _onChanged;
};
