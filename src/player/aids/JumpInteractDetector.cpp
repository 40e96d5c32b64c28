#include "player/aids/JumpInteractDetector.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"

COMPONENT(JumpInteractDetector).field("requiredCount", &JumpInteractDetector::_requiredCount);

IJumpInteractSpot* JumpInteractDetector::GetJumpInteractable(Vector3 direction) const
{
    IJumpInteractSpot *ahead = nullptr, *behind = nullptr;
    float bestAhead = Physics::endless, bestBehind = Physics::endless;
    for (IJumpInteractSpot* spot : elements()) {
        if (!spot->interactable())
            continue;
        Vector3 offset = spot->sceneObject().transform().position() - transform().position();
        Vector3 along = Math::Project(offset, direction);
        float way = glm::length(along) + glm::length(offset - along);
        bool isAhead = glm::dot(offset, direction) >= 0;
        float& best = isAhead ? bestAhead : bestBehind;
        if (way >= best)
            continue;
        best = way;
        (isAhead ? ahead : behind) = spot;
    }
    return ahead ? ahead : behind;
}
