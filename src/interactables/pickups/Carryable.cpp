/*
 * Answers each step of carrying with a sound, by way of virtual methods: a derived class can
 * replace a sound alone, or extend a step and call this version to keep its sound.
 */
#include "interactables/pickups/Carryable.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/render/Sprite.h"

Sprite* Carryable::carrySprite() const
{
    return _pickupSprite;
}

void Carryable::SetCarrySprite(Sprite* sprite)
{
    _pickupSprite = sprite;
}

void Carryable::OnPickup()
{
    PlayPickupSound();
}

void Carryable::OnBeginGrab()
{
    PlayGrabSound();
}

void Carryable::OnDrop(Vector3)
{
    PlayDropSound();
}

void Carryable::OnPlace(IDropTarget&)
{
    PlayPlaceSound();
}

void Carryable::PlayPickupSound()
{
    AudioUtils::PlaySound(_pickupSound);
}

void Carryable::PlayGrabSound()
{
    AudioUtils::PlaySound(_grabSound);
}

void Carryable::PlayDropSound()
{
    AudioUtils::PlaySound(_dropSound);
}

void Carryable::PlayPlaceSound()
{
    AudioUtils::PlaySound(_placeSound);
}
