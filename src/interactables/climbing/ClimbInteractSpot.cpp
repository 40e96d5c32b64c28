/*
 * Passes grabs, releases and the release position on to the climb spot it is linked to, and can't
 * be interacted with while it has none.
 */
#include "interactables/climbing/ClimbInteractSpot.h"

#include "engine/object/Describe.h"

COMPONENT(ClimbInteractSpot)
    .field("climbSpot", &ClimbInteractSpot::_climbSpot)
    .field("movementWaitTime", &ClimbInteractSpot::_movementWaitTime);

void ClimbInteractSpot::OnGrab(IInteractor& interactor)
{
    if (_climbSpot)
        _climbSpot->OnGrab(interactor);
}

bool ClimbInteractSpot::OnRelease(IInteractor& interactor, bool force)
{
    // Without a climb spot there is no jump to wait for, so the release is complete at once.
    return !_climbSpot || _climbSpot->OnRelease(interactor, force);
}

std::optional<Vector3> ClimbInteractSpot::releasePosition() const
{
    return _climbSpot ? _climbSpot->releasePosition() : std::nullopt;
}
