/*
 * Shows a sign standing or lying, depending on how near it is to where its home put it. Initialise
 * and each putting down end in PutUp, which straightens the sign and picks the visuals. While
 * carried it isn't interactable. Burning it leaves a record, sends a message and destroys it.
 */
#include "interactables/pickups/SignPickup.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/ParkMessages.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"

COMPONENT(BaseSignPickup)
    .base<NonSpawningPickupable>()
    .field("standingVisuals", &BaseSignPickup::_standingVisuals)
    .field("layingVisuals", &BaseSignPickup::_layingVisuals)
    .field("pickupFromGroundSound", &BaseSignPickup::_pickupFromGroundSound);
COMPONENT(ValleySignPickup).base<BaseSignPickup>();

bool BaseSignPickup::isInPlace() const
{
    // A sign put down 0.2 from its start position stands again; at 0.4 it lies.
    constexpr float near = 0.3f;
    return Math::FlatDistance(transform().position(), startPosition()) < near;
}

float BaseSignPickup::pickupTime() const
{
    return isInPlace() ? NonSpawningPickupable::pickupTime() : 0;
}

void BaseSignPickup::Initialise(const std::string& identifier, Vector3 position)
{
    // Must come first: it sets the start position against which PutUp measures.
    NonSpawningPickupable::Initialise(identifier, position);
    PutUp();
}

void BaseSignPickup::PutUp()
{
    transform().SetRotation(Math::identity);
    if (_standingVisuals)
        _standingVisuals->SetActive(isInPlace());
    if (_layingVisuals)
        _layingVisuals->SetActive(!isInPlace());
}

void BaseSignPickup::OnPickup()
{
    NonSpawningPickupable::OnPickup();
    SetInteractable(false);
    if (_standingVisuals) { // it was shaken loose
        _standingVisuals->transform().SetLocalPosition(Math::zero);
        _standingVisuals->transform().SetLocalRotation(Math::identity);
    }
}

void BaseSignPickup::OnDrop(Vector3 forward)
{
    NonSpawningPickupable::OnDrop(forward);
    OnPutDown();
}

void BaseSignPickup::OnPlace(IDropTarget& target)
{
    NonSpawningPickupable::OnPlace(target);
    OnPutDown();
}

void BaseSignPickup::OnPutDown()
{
    _hasPickedUp = true;
    // Takes back what OnPickup did; without it the sign could be carried only once.
    SetInteractable(true);
    PutUp();
}

void BaseSignPickup::Complete()
{
    // The record must exist before the message goes out, because SignSpot looks it up on hearing
    // it. Destruction comes last, as the message points to this sign.
    NonSpawningPickupable::Complete();
    Messenger::Dispatch(NBonfireBurnSign{.sign = this});
    Destroy(&object());
}

void BaseSignPickup::PlayPickupSound()
{
    // The flag is set on putting down, not on picking up, so the whole first pickup still counts
    // as pulling the sign out. Later ones sound as usual, even from the old place.
    if (_hasPickedUp)
        NonSpawningPickupable::PlayPickupSound();
    else
        AudioUtils::PlaySound(_pickupFromGroundSound);
}

void BaseSignPickup::PlayGrabSound()
{
    if (isInPlace())
        NonSpawningPickupable::PlayGrabSound();
}
