/*
 * Declares a placement spot for fruit that is also a requirement: others can ask whether it has
 * enough and hear when the count changes.
 */
#pragma once

#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "interactables/pickups/PickupPlacementPos.h"

class Agent;
class Label;

/// Swallows the fruit that the hero carries to it. When it has enough it gives inspiration, once in a game.
class FruitCounter : public PickupPlacementPos,
                     public INotifyingInteractionRequirement,
                     public ISaveable,
                     public IOrvanelBehaviour {
public:
    bool IsAcceptingItem(IPickupable* item) const override;
    void ReceiveItem(IPickupable& item) override;
    // The first test keeps an empty counter unsatisfied even when the number of spots is 0 or -1.
    bool isSatisfied() const override { return _fruitCount > 0 && _fruitCount >= _numberOfFruitSpots; }
    Event<>& onChanged() override { return _onChanged; }

    std::string identifier() const override { return GuidOf(object()); }
    void OnLoaded() override;
    Routine ManualStart() override;

private:
    friend struct Description<FruitCounter>;

    void SetCount(int count);
    void SpawnInspiration();

    Ref<Label> _countText;
    // Left at -1, one fruit satisfies the requirement, but the counter never becomes full.
    int _numberOfFruitSpots = -1; // enough
    Ref<Agent> _spawnInspirationTemplate;
    int _fruitCount = 0;
    // Never cleared by play; it holds the label at the number of spots.
    bool _full = false;
    Event<> _onChanged;
};
