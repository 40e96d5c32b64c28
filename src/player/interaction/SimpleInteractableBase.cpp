/*
 * Lets an interactor use the object only while both its listed requirements and its dialogue
 * requirements are satisfied, whoever is asking.
 */
#include "player/interaction/SimpleInteractableBase.h"

#include "core/contracts/Requirements.h"
#include "engine/object/Describe.h"

COMPONENT(SimpleInteractableBase)
    .field("requirements", &SimpleInteractableBase::_requirements)
    .field("otherRequirements", &SimpleInteractableBase::_otherRequirements);

bool SimpleInteractableBase::CanInteract(IInteractor&)
{
    return IsAllSatisfied(_requirements) && IsAllSatisfied(_otherRequirements);
}
