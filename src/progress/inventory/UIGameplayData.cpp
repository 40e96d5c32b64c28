/*
 * Answers which instruments the hero holds by asking the bag about three configured items, keeping
 * no count of its own.
 */
#include "progress/inventory/UIGameplayData.h"

#include "engine/object/Describe.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/inventory/ItemId.h"

ASSET(UIGameplayData)
    .field("harmonicaItem", &UIGameplayData::_harmonicaItem)
    .field("fluteItem", &UIGameplayData::_fluteItem)
    .field("drumItem", &UIGameplayData::_drumItem);

bool UIGameplayData::hasHarmonica() const
{
    return InventorySaveDataManager::HasItem(_harmonicaItem);
}

bool UIGameplayData::hasFlute() const
{
    return InventorySaveDataManager::HasItem(_fluteItem);
}

bool UIGameplayData::hasDrum() const
{
    return InventorySaveDataManager::HasItem(_drumItem);
}

bool UIGameplayData::IsInstrument(const ItemId* item) const
{
    // The check for null comes first: an instrument that isn't set is null as well, and a null
    // item would equal it.
    return item && (item == _harmonicaItem || item == _fluteItem || item == _drumItem);
}
