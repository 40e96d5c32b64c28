/*
 * Gives a carried thing walkable ground of its own: switched off on pickup and baked again where
 * the thing is put down. Enabling, dropping, placing and loading lead to BuildGround, which then
 * has the link points updated a frame later.
 */
#include "interactables/pickups/NavmeshPickupable.h"

#include "audio/SoundEventEmitter.h"
#include "core/contracts/ComponentSetTrigger.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "movement/navigation/DynamicNavMeshLinkPoint.h"

COMPONENT(NavmeshPickupable)
    .base<Spawnable>()
    .with(Carryable::describe)
    .field("navMesh", &NavmeshPickupable::_navMesh)
    .field("dependentLinkPoints", &NavmeshPickupable::_dependentLinkPoints)
    .field("moverDettector", &NavmeshPickupable::_moverDettector);

bool NavmeshPickupable::CanInteract(IInteractor& interactor)
{
    // Without a detector, only the base decides.
    return Carryable::CanInteract(interactor) && !(_moverDettector && _moverDettector->count() > 0);
}

void NavmeshPickupable::OnPickup()
{
    if (_navMesh)
        _navMesh->SetEnabled(false);
    Carryable::OnPickup();
}

void NavmeshPickupable::OnDrop(Vector3 forward)
{
    BuildGround();
    Carryable::OnDrop(forward);
}

void NavmeshPickupable::OnPlace(IDropTarget& target)
{
    BuildGround();
    Carryable::OnPlace(target);
}

/// The save has put it elsewhere.
void NavmeshPickupable::Load(const Json& node)
{
    Spawnable::Load(node);
    // While it is inactive nothing is built; OnEnable does it later, at the loaded place.
    if (isActiveAndEnabled())
        BuildGround();
}

void NavmeshPickupable::OnEnable()
{
    BuildGround();
}

void NavmeshPickupable::BuildGround()
{
    if (!_navMesh)
        return;
    _navMesh->SetEnabled(true);
    _navMesh->Bake();
    // The joining routine is started only on an active object; otherwise the next OnEnable builds
    // and joins again.
    if (isActiveAndEnabled())
        _joinRoutine.Start(this, JoinGround());
}

Routine NavmeshPickupable::JoinGround()
{
    co_await NextFrame{}; // when it lies where it was put
    for (const Ref<DynamicNavMeshLinkPoint>& point : _dependentLinkPoints)
        if (point)
            point->ForceUpdate();
}
