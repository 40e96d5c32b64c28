#pragma once

#include "engine/assets/Asset.h"

#include <vector>

class Agent;
class ItemId;

/// What can be cooked at a fire, and who comes out of the pot then.
class Recipe : public Asset {
public:
    struct Ingredient {
        ItemId* item = nullptr;
        bool isAvailable = false; // the hero has it, beside those that stand before it
    };

    Agent* rewardTemplate() const { return _spawnAgentTemplate; }
    /// One that is needed twice stands there twice.
    const std::vector<Ref<ItemId>>& itemList() const { return _itemList; }

    /// In the recipe's order. `canDo` when the hero has all of them.
    std::vector<Ingredient> GetRecipeStatus(bool& canDo) const;
    static int CountIngredientGiven(const ItemId* item, const std::vector<Ingredient>& ingredients);

private:
    friend struct Description<Recipe>;

    Ref<Agent> _spawnAgentTemplate;
    std::vector<Ref<ItemId>> _itemList;
};
