/*
 * Reads and writes a park's status in the save, under the park's GUID. ParkReference passes its
 * calls on to ParkManager and adds the change event.
 */
#include "progress/parks/ParkReference.h"

#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"

ASSET(ParkReference).base<GuidAsset>();

ParkStatus ParkReference::status() const
{
    return ParkManager::GetParkStatus(this);
}

void ParkReference::SetStatus(ParkStatus status)
{
    ParkManager::SetParkStatus(*this, status);
    // Raised after the write, so that listeners who ask for status() get the new one. Calling
    // ParkManager::SetParkStatus directly doesn't raise it.
    _onChanged();
}

ParkStatus ParkManager::GetParkStatus(const std::string& parkId)
{
    return parkId.empty() ? ParkStatus::Unchanged
                          : ParkStatus(PersistentDataManager::GetOtherData(parkId).GetInt("status"));
}

ParkStatus ParkManager::GetParkStatus(const ParkReference* park)
{
    return park ? GetParkStatus(park->parkId()) : ParkStatus::Unchanged;
}

void ParkManager::SetParkStatus(const ParkReference& park, ParkStatus status)
{
    PersistentDataManager::SetOtherData(park.parkId(), "", [&](SaveData& data) {
        data.SetString("ParkReference", park.name()); // for people who read saves
        data.SetInt("status", int(status));
    });
}
