/*
 * Decides at start whether a thing placed in a scene may stay at its home. The GUID of the home's
 * object is the key both to the saved record of completion and to the map of live things, through
 * which a home notices that an earlier copy still exists.
 */
#include "interactables/pickups/PickupHomes.h"

#include "core/save/Guid.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "interactables/pickups/Pickupable.h"

#include <unordered_map>

COMPONENT(NonSpawningPickupSpot).field("pickup", &NonSpawningPickupSpot::_pickup);
COMPONENT(ValleySignSpot).base<NonSpawningPickupSpot>();
COMPONENT(NonSpawningPickupableId);

/// The live thing of each home.
struct SpawnedPickups : Object, std::unordered_map<std::string, Ref<NonSpawningPickupable>> {
    SpawnedPickups()
    {
        PersistentDataManager::onLoad().Add(this, [this] { clear(); });
    }
};

static PerRun<SpawnedPickups> spawnedPickups;

bool NonSpawningPickupSpot::itemComplete() const
{
    return NonSpawningPickupable::IsComplete(GuidOf(object()));
}

void NonSpawningPickupSpot::ReportDestroyedSpawnable(const std::string& id)
{
    spawnedPickups->erase(id);
}

Routine NonSpawningPickupSpot::ManualStart()
{
    if (!_pickup)
        co_return;
    std::string identifier = GuidOf(object());
    Ref<NonSpawningPickupable>& live = (*spawnedPickups)[identifier];
    // An earlier copy may still be about under this GUID when the scene starts again; then the new
    // one goes. An earlier one whose destruction is already requested doesn't count.
    if (itemComplete() || (live && live != _pickup && !live->destroyRequested())) {
        // It goes before Initialise has given it an identifier, so its OnDestroy can't erase the
        // entry of the live one.
        Destroy(&_pickup->object());
        co_return;
    }
    _pickup->Initialise(identifier, transform().position());
    live = _pickup;
}

Routine NonSpawningPickupableId::ManualStart()
{
    auto* pickup = Get<NonSpawningPickupable>();
    if (pickup)
        pickup->Initialise(GuidOf(object()), transform().position());
    co_return;
}
