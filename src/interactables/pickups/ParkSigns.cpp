/*
 * Listens for the burning of a sign and tells its followers once, when its own sign has been used
 * up.
 */
#include "interactables/pickups/ParkSigns.h"

#include "core/messages/ParkMessages.h"
#include "engine/object/Describe.h"

COMPONENT(ParkSignPickup).base<BaseSignPickup>();
COMPONENT(SignSpot).base<NonSpawningPickupSpot>();

void SignSpot::OnCreate()
{
    _wasBurnt = isBurnt();
    Messenger::AddListener<NBonfireBurnSign, &SignSpot::OnBurnSign>(this);
}

void SignSpot::OnBurnSign()
{
    // The message may concern another sign, so the home's own record decides; the exchange lets it
    // notify only once.
    if (isBurnt() && !std::exchange(_wasBurnt, true))
        _onChanged();
}
