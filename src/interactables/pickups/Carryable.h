/*
 * Holds the settings shared by things that can be carried and answers the interaction contract
 * from them. Derived classes add their own conditions and steps around these answers. The list of
 * fields at the end lets a component take them all into its own description.
 */
#pragma once

#include "player/interaction/InteractionContracts.h"

class SoundEventEmitter;

/// What all things that can be carried have in common: how it is to carry them, and how that sounds.
class Carryable : public IPickupable {
public:
    // The same answer for everybody; a derived class may narrow it, as NavmeshPickupable does.
    bool CanInteract(IInteractor&) override { return _interactable; }
    void SetInteractable(bool interactable) { _interactable = interactable; }

    float speedModifier() const override { return _speedModifier; }
    float pickupTime() const override { return _pickupTime; }
    Sprite* carrySprite() const override;
    // Replaces the sprite that designers set, so carrySprite() returns the new one from then on.
    void SetCarrySprite(Sprite* sprite);
    bool allowDropOnPlatform() const override { return _allowDropOnPlatform; }
    bool allowDropInWater() const override { return _allowDropInWater; }
    // HoldingItemRequirement compares this to tell which kind of thing the hero carries.
    PickupableId* id() const override { return _id; }

    void OnPickup() override;
    void OnBeginGrab() override;
    void OnDrop(Vector3 forward) override;
    void OnPlace(IDropTarget& target) override;

protected:
    virtual void PlayPickupSound();
    virtual void PlayGrabSound();
    virtual void PlayDropSound();
    virtual void PlayPlaceSound();

    // Open to derived classes, unlike the private settings below.
    bool _allowDropOnPlatform = true;

private:
    Ref<Sprite> _pickupSprite;
    Ref<PickupableId> _id;
    float _speedModifier = 1; // of who carries it
    float _pickupTime = 0;
    bool _allowDropInWater = false;
    Ref<SoundEventEmitter> _pickupSound;
    Ref<SoundEventEmitter> _grabSound; // while the button is held for it
    Ref<SoundEventEmitter> _dropSound;
    Ref<SoundEventEmitter> _placeSound;
    bool _interactable = true;

public:
    /// What designers set.
    static constexpr auto describe = [](auto& type) {
        // Stands inside the class because it names private members, and is public so that
        // components can pass it to with(). The auto parameter accepts any builder that offers
        // field and call.
        type.field("pickupSprite", &Carryable::_pickupSprite)
            .field("id", &Carryable::_id)
            .field("speedModifier", &Carryable::_speedModifier)
            .field("pickupTime", &Carryable::_pickupTime)
            .field("allowDropOnPlatform", &Carryable::_allowDropOnPlatform)
            .field("allowDropInWater", &Carryable::_allowDropInWater)
            .field("pickupSound", &Carryable::_pickupSound)
            .field("grabSound", &Carryable::_grabSound)
            .field("dropSound", &Carryable::_dropSound)
            .field("placeSound", &Carryable::_placeSound)
            .field("interactable", &Carryable::_interactable)
            .call("SetInteractable", &Carryable::SetInteractable);
    };
};
