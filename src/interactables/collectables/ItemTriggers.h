#pragma once

#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "interactables/pickups/PickupPlacementPos.h"

class Animator;
class ItemId;

// What opens or happens when the hero brings something.

/// A door that opens when the hero comes with the key in his bag, and takes it. It is satisfied while it is closed.
class KeyCollectableDoor : public HeroVolume<Saver>, public IInteractionRequirement {
public:
    void SetOpen(bool open, bool animate);
    bool isSatisfied() const override { return !_open; }

    void Save(SaveData& data) override { data.SetBool("Open", _open); }
    void Load(const SaveData& data) override { SetOpen(data.GetBool("Open"), false); }

    void OnHeroEnter() override;

private:
    friend struct Description<KeyCollectableDoor>;

    Ref<Animator> _anim; // has "isOpen", "Rattle" and "Reset"
    float _openDelay = 0.2f;
    Ref<ItemId> _itemFilter; // needs no key when there is none
    Ref<SoundEventEmitter> _receivedItemSound;
    bool _open = false;
};

/// Takes some items from the hero's bag when he comes, once. Each time that he has too few it does something else.
class UseInventoryItemTrigger : public HeroVolume<Saver>,
                                public INotifyingInteractionRequirement,
                                public IOrvanelBehaviour {
public:
    bool isSatisfied() const override { return _isTriggered; }
    Event<>& onChanged() override { return _onChanged; }

    void Save(SaveData& data) override { data.SetBool("Triggered", _isTriggered); }
    void Load(const SaveData& data) override;
    Routine ManualAwake() override;

    void OnHeroEnter() override;

private:
    friend struct Description<UseInventoryItemTrigger>;

    Ref<ItemId> _itemFilter; // none is needed without it
    int _requiredItemCount = 1;
    std::vector<Ref<IResettableTriggerEffect>> _successEffects;
    std::vector<Ref<ITriggerEffect>> _failEffects;
    bool _isTriggered = false;
    Event<> _onChanged;
};

/// Uses up one thing that the hero carries to it. Each time that he comes without it, it does something else.
class DropPickupTrigger : public HeroVolume<PickupPlacementPos>,
                          public INotifyingInteractionRequirement,
                          public ISaveable,
                          public IOrvanelBehaviour {
public:
    bool IsAcceptingItem(IPickupable* item) const override;
    void ReceiveItem(IPickupable& item) override;

    bool isSatisfied() const override { return _isTriggered; }
    Event<>& onChanged() override { return _onChanged; }

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override { data.SetBool("Triggered", _isTriggered); }
    void Load(const SaveData& data) override;
    Routine ManualAwake() override;

    void OnHeroEnter() override;

private:
    friend struct Description<DropPickupTrigger>;

    std::vector<Ref<IResettableTriggerEffect>> _successEffects;
    std::vector<Ref<ITriggerEffect>> _failEffects;
    bool _isTriggered = false;
    Event<> _onChanged;
};
