/*
 * Adds the shared settings of carried things to a component's description, so that each component
 * lists only its own. It has no state, so a temporary object is enough.
 */
#pragma once

#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "interactables/pickups/Carryable.h"

/// What designers set in everything that can be carried: `COMPONENT(Jar).with(CarryableFields())`.
struct CarryableFields {
    // A template, so the list isn't tied to the builder type of one component. The members belong
    // to Carryable, so the builder has to accept members of a base class.
    template <class Builder>
    void operator()(Builder& builder) const
    {
        builder.field("pickupSprite", &Carryable::_pickupSprite)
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
    }
};
