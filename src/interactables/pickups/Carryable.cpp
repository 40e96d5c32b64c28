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
    AudioUtils::PlaySound(_pickupSound);
}

void Carryable::OnBeginGrab()
{
    AudioUtils::PlaySound(_grabSound);
}

void Carryable::OnDrop(Vector3)
{
    AudioUtils::PlaySound(_dropSound);
}

void Carryable::OnPlace(IDropTarget&)
{
    AudioUtils::PlaySound(_placeSound);
}
