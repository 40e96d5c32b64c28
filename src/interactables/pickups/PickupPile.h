#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/ISaveable.h"
#include "player/interaction/SimpleInteractableBase.h"

class SoundEventEmitter;
class Spawnable;

/// Makes things to carry, after one template. Only the latest few of them exist at a time: when another one is made,
/// the oldest goes. Of things that the save doesn't keep, it has only so many.
class PickupSupply : public ISaveable {
public:
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

protected:
    virtual SceneObject& source() = 0;
    bool isEmpty() const { return _pickedUpCount >= _pickupLimit; }
    /// None when there is no template.
    IPickupable* SpawnPickup();

private:
    Ref<IPickupable> _pickupTemplate;
    int _pickupLimit = 5;
    int _pickedUpCount = 0;               // of those that the save doesn't keep
    std::vector<std::string> _spawnedIds; // of the others, in a ring
    int _pickupIndex = 0;                 // the ring's next place

public:
    /// What designers set.
    static constexpr auto describe = [](auto& type) {
        type.needs("pickupTemplate", &PickupSupply::_pickupTemplate)
            .field("pickupLimit", &PickupSupply::_pickupLimit);
    };
};

/// A heap from which the hero takes one thing after another.
class PickupPile : public SimpleInteractableBase, public PickupSupply {
public:
    bool CanInteract(IInteractor& interactor) override;
    void OnInteract(IInteractor& interactor) override;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::PickUp; }

    std::string identifier() const override;

protected:
    SceneObject& source() override { return object(); }

private:
    friend struct Description<PickupPile>;

    Ref<SoundEventEmitter> _pickupSound;
    std::vector<Ref<ITriggerEffect>> _additionalTriggerEffects;
};

/// Lets another thing fall each time that its tune is complete.
class PickupPileMusicReactor : public Component, public PickupSupply, public IOrvanelBehaviour {
public:
    std::string identifier() const override;
    Routine ManualAwake() override;

protected:
    SceneObject& source() override { return object(); }

private:
    friend struct Description<PickupPileMusicReactor>;

    void OnTriggerComplete();
    static void Keep(Spawnable& made);

    Ref<IResetableCompletable> _trigger;
    Ref<IObjectAnimation> _spawnAnimation;
    Ref<SoundEventEmitter> _spawnSound;
};
