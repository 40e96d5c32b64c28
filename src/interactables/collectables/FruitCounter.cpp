/*
 * Counts the fruit it receives, shows the number and spawns an inspiration agent when there is
 * enough. ReceiveItem and OnLoaded both go through SetCount, which writes the label and raises the
 * change event. ManualStart may ask for the agent again, since SpawnInspiration does nothing for
 * an id that has spawned.
 */
#include "interactables/collectables/FruitCounter.h"

#include "ai/agents/Agent.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "interactables/pickups/Pickupable.h"

#include <algorithm>

COMPONENT(FruitCounter)
    .base<PickupPlacementPos>()
    .field("countText", &FruitCounter::_countText)
    .field("numberOfFruitSpots", &FruitCounter::_numberOfFruitSpots)
    .field("spawnInspirationTemplate", &FruitCounter::_spawnInspirationTemplate)
    .saved("Count", &FruitCounter::_fruitCount)
    .saved("Full", &FruitCounter::_full);

bool FruitCounter::IsAcceptingItem(IPickupable* item) const
{
    // A null item fails the cast and is refused.
    return dynamic_cast<FruitPickup*>(item) && PickupPlacementPos::IsAcceptingItem(item);
}

void FruitCounter::ReceiveItem(IPickupable& item)
{
    PickupPlacementPos::ReceiveItem(item);
    Destroy(&item.sceneObject());
    // With 5 spots this is true for the fifth fruit only; a sixth is counted but spawns nothing.
    bool isLast = _fruitCount + 1 == _numberOfFruitSpots;
    // Set before SetCount, whose label depends on it.
    _full = _full || isLast;
    SetCount(_fruitCount + 1);
    if (isLast)
        SpawnInspiration();
}

void FruitCounter::SetCount(int count)
{
    _fruitCount = count;
    if (_countText) // more than enough still goes in
        _countText->SetText(std::to_string(_full ? _numberOfFruitSpots : count));
    _onChanged();
}

void FruitCounter::SpawnInspiration()
{
    std::string id = "inspiration" + identifier();
    if (_spawnInspirationTemplate && !Agent::HasSpawned(id))
        Agent::Spawn(_spawnInspirationTemplate, id, transform().position(), Math::identity, &object());
}

void FruitCounter::OnLoaded()
{
    if (_full) // in old saves, which have no count
        _fruitCount = std::max(_fruitCount, _numberOfFruitSpots);
    SetCount(_fruitCount);
}

/// The game may have been left before the notes reached the hero.
Routine FruitCounter::ManualStart()
{
    if (_full)
        SpawnInspiration();
    co_return;
}
