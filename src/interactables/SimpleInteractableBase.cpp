/*
 * Allows an interaction when both of its requirement fields are satisfied; who interacts makes no
 * difference, and the second is skipped once the first fails.
 */
#include "interactables/SimpleInteractableBase.h"

#include "engine/object/Describe.h"
#include "scripting/contracts/Requirements.h"

COMPONENT(SimpleInteractableBase)
    .field("requirements", &SimpleInteractableBase::_requirements)
    .field("otherRequirements", &SimpleInteractableBase::_otherRequirements);

bool SimpleInteractableBase::CanInteract(IInteractor&)
{
    return IsAllSatisfied(_requirements) && IsAllSatisfied(_otherRequirements);
}
