/*
 * Works out level and progress from the notes held, by adding up the costs of the levels from
 * index 1 on.
 */
#include "progress/inventory/InspirationLevelSettings.h"

#include "engine/object/Describe.h"
#include "progress/inventory/InventorySaveDataManager.h"

#include <algorithm>

ASSET(InspirationLevelSettings)
    .field("levelInspirationCost", &InspirationLevelSettings::_levelInspirationCost);

static int HeldNotes()
{
    // For a total below 0 the level would come out as -1.
    return std::max(0, InventorySaveDataManager::Count(ItemIdTransitionHelper::Inspiration()));
}

int InspirationLevelSettings::GetInspirationLevel() const
{
    return GetInspirationLevel(HeldNotes());
}

int InspirationLevelSettings::GetInspirationLevel(int totalNotes) const
{
    int sum = 0;
    size_t index = 1;
    while (sum < totalNotes && index < _levelInspirationCost.size())
        sum += _levelInspirationCost[index++];
    // With costs 0, 10, 20: 15 notes stop at sum 30 and index 3, which gives 1; 30 notes pay that
    // sum in full and give 2.
    return int(index) - 2 + (sum <= totalNotes);
}

float InspirationLevelSettings::GetLevelProgress() const
{
    // Without the item there is no progress, not even where no level is left to reach.
    return InventorySaveDataManager::HasItem(ItemIdTransitionHelper::Inspiration())
               ? GetLevelProgress(HeldNotes())
               : 0;
}

float InspirationLevelSettings::GetLevelProgress(int totalNotes) const
{
    int paid = 0;
    for (size_t index = 1; index < _levelInspirationCost.size(); ++index) {
        int cost = _levelInspirationCost[index];
        // With costs 0, 10, 20, 15 notes have paid 10, and 5 of 20 is 0.25. For a total of 0 or
        // more, a cost of 0 doesn't get into this branch, so it is not divided by.
        if (paid + cost > totalNotes)
            return float(totalNotes - paid) / float(cost);
        paid += cost;
    }
    return 1;
}

int InspirationLevelSettings::CurrentLevel()
{
    return instance() ? instance()->GetInspirationLevel() : 0;
}
