/*
 * Makes link points known through messages and reports when they move. A point announces itself
 * when enabled and again on each NGatherDynamicLinkPoints, so a listener that starts later can
 * still ask for it. OnLateUpdate watches the transform and calls ForceUpdate, which refreshes the
 * position and sends the update; the raycasting kind changes only how GetPosition finds the place.
 * Apart from these, NavMeshLinkUpdater updates an OffMeshLink one frame after the navmesh has
 * changed.
 */
#include "movement/navigation/DynamicNavMeshLinkPoint.h"

#include "core/messages/LevelMessages.h"
#include "engine/navigation/OffMeshLink.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"

COMPONENT(DynamicNavMeshLinkPoint).call("Trigger", &DynamicNavMeshLinkPoint::Trigger);
COMPONENT(RaycastedDynamicNavMeshLinkPoint)
    .base<DynamicNavMeshLinkPoint>()
    .field("raycastLayers", &RaycastedDynamicNavMeshLinkPoint::_raycastLayers)
    .field("maxRayDistance", &RaycastedDynamicNavMeshLinkPoint::_maxRayDistance)
    .field("localRaycast", &RaycastedDynamicNavMeshLinkPoint::_localRaycast)
    .field("allwaysForceUpdatePosition", &RaycastedDynamicNavMeshLinkPoint::_allwaysForceUpdatePosition);

void DynamicNavMeshLinkPoint::OnEnable()
{
    Announce();
    Messenger::AddListener<NGatherDynamicLinkPoints, &DynamicNavMeshLinkPoint::Announce>(this);
}

void DynamicNavMeshLinkPoint::OnDisable()
{
    // Stops listening first, so that a gather request sent in answer to the removal can't add the
    // point again.
    Messenger::RemoveListener<NGatherDynamicLinkPoints, &DynamicNavMeshLinkPoint::Announce>(this);
    Messenger::Dispatch(NDynamicLinkPointRemove{.linkPoint = this});
}

void DynamicNavMeshLinkPoint::Announce()
{
    _lastPosition = transform().position();
    // Refreshed before the message goes out, so that a receiver who asks without force gets the
    // present ground.
    GetPosition(true);
    Messenger::Dispatch(NDynamicLinkPointAdd{.linkPoint = this});
}

void DynamicNavMeshLinkPoint::OnLateUpdate()
{
    if (!Math::Same(transform().position(), _lastPosition))
        ForceUpdate();
}

void DynamicNavMeshLinkPoint::ForceUpdate()
{
    _lastPosition = transform().position();
    GetPosition(true);
    Messenger::Dispatch(NDynamicLinkPointUpdate{.linkPoint = this});
}

Vector3 DynamicNavMeshLinkPoint::GetPosition(bool)
{
    return transform().position();
}

Vector3 RaycastedDynamicNavMeshLinkPoint::GetPosition(bool forceUpdate)
{
    // The stored position is zero until a first forced call, which OnEnable makes through
    // Announce.
    if (!forceUpdate && !_allwaysForceUpdatePosition)
        return _lastHitPosition;
    Ray down{transform().position(), _localRaycast ? -transform().up() : -Math::up};
    std::optional<Hit> hit = Physics::RayCast(down, _maxRayDistance, _raycastLayers);
    // If the ray hits nothing, the point's own position serves instead.
    return _lastHitPosition = hit ? hit->point : transform().position();
}

/// Keeps a hand-placed link on the ground when the level's has changed. Code never asks for it, so it has no header.
struct NavMeshLinkUpdater : Component {
    void OnEnable() override
    {
        // Also done at once, since changes of the navmesh go unheard while this is disabled.
        UpdateLinks();
        Messenger::AddListener<NNavMeshUpdated, &NavMeshLinkUpdater::UpdateLinks>(this);
    }
    void OnDisable() override
    {
        Messenger::RemoveListener<NNavMeshUpdated, &NavMeshLinkUpdater::UpdateLinks>(this);
    }

    void UpdateLinks() { Start(UpdateNextFrame()); }

    Routine UpdateNextFrame()
    {
        co_await NextFrame{};
        if (OffMeshLink* link = Get<OffMeshLink>())
            link->UpdateLink();
    }
};
COMPONENT(NavMeshLinkUpdater);
