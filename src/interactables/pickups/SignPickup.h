#pragma once

#include "interactables/pickups/Pickupable.h"

/// A sign that stands in the ground until the hero pulls it out. Put down, it lies; put down in its old place, it
/// stands again.
class BaseSignPickup : public NonSpawningPickupable {
public:
    /// Pulling it out takes time; taking it up afterwards doesn't.
    float pickupTime() const override;
    MobileInteractTypes interactIcon() const override { return MobileInteractTypes::Sign; }
    void Initialise(const std::string& identifier, Vector3 position) override;
    /// It goes up in flames.
    void Complete() override;

    void OnPickup() override;
    void OnDrop(Vector3 forward) override;
    void OnPlace(IDropTarget& target) override;

protected:
    void PlayPickupSound() override;
    void PlayGrabSound() override;

private:
    friend struct Description<BaseSignPickup>;

    bool isInPlace() const;
    void OnPutDown();
    void PutUp();

    Ref<SceneObject> _standingVisuals;
    Ref<SceneObject> _layingVisuals;
    Ref<SoundEventEmitter> _pickupFromGroundSound;
    bool _hasPickedUp = false; // and put it down again
};

/// One that doesn't belong to a park.
class ValleySignPickup : public BaseSignPickup {};
