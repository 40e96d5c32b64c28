/*
 * Compares a recipe's items with the hero's inventory and tells for each entry, and for the whole,
 * whether he has enough.
 */
#include "story/cooking/Recipe.h"

#include "ai/agents/Agent.h"
#include "engine/object/Describe.h"
#include "progress/inventory/InventorySaveDataManager.h"

#include <algorithm>

ASSET(Recipe).field("spawnAgentTemplate", &Recipe::_spawnAgentTemplate).field("itemList", &Recipe::_itemList);

std::vector<Recipe::Ingredient> Recipe::GetRecipeStatus(bool& canDo) const
{
    std::vector<Ingredient> status;
    canDo = true;
    for (const Ref<ItemId>& item : _itemList) {
        if (!item) // a misspelt one
            continue;
        // With one piece in the inventory and two entries for it, the first finds 1 > 0 and is
        // available, the second finds 1 > 1 and isn't.
        bool isAvailable = InventorySaveDataManager::Count(item) > CountIngredientGiven(item, status);
        status.push_back({item, isAvailable});
        canDo = canDo && isAvailable;
    }
    return status;
}

int Recipe::CountIngredientGiven(const ItemId* item, const std::vector<Ingredient>& ingredients)
{
    return int(std::count_if(ingredients.begin(), ingredients.end(),
                             [&](const Ingredient& each) { return AreSame(each.item, item); }));
}
