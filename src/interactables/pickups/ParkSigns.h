#pragma once

#include "core/contracts/Contracts.h"
#include "interactables/pickups/PickupHomes.h"
#include "interactables/pickups/SignPickup.h"

/// A sign of a park. Guards don't like to see it move.
class ParkSignPickup : public BaseSignPickup {};

/// The home of such a sign. As a condition it holds once the sign is burnt.
class SignSpot : public NonSpawningPickupSpot, public INotifyingInteractionRequirement {
public:
    bool isBurnt() const { return itemComplete(); }

    bool isSatisfied() const override { return isBurnt(); }
    Event<>& onChanged() override { return _onChanged; }

    void OnCreate() override;

private:
    void OnBurnSign();

    Event<> _onChanged;
    bool _wasBurnt = false;
};
