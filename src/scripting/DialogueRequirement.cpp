/*
 * Joins a list of requirements by a logical "and"; an empty list is satisfied.
 */
#include "scripting/DialogueRequirement.h"

#include "engine/object/Describe.h"

#include <algorithm>

RECORD(DialogueRequirement);

bool IsAllSatisfied(const DialogueRequirements& requirements)
{
    return std::all_of(requirements.begin(), requirements.end(),
                       [](const auto& each) { return !each || each->isSatisfied(); });
}
