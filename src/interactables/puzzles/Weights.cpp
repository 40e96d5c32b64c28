/*
 * Sums the weights inside a trigger volume and tells listeners when the sum may have changed.
 * Things coming and going tell through the add and remove hooks, and a character's jumps through
 * its own event, to which the detector listens while it is inside.
 */
#include "interactables/puzzles/Weights.h"

#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"

COMPONENT(WeightObject).field("weight", &WeightObject::_weight);
COMPONENT(CharacterWeightObject)
    .field("weight", &CharacterWeightObject::_weight)
    .field("mover", &CharacterWeightObject::_mover);
COMPONENT(WeightDettector);

Routine CharacterWeightObject::ManualAwake()
{
    if (_mover)
        _mover->onIsJumpingChanged().Add(this, &CharacterWeightObject::OnJumpingChanged);
    co_return;
}

void CharacterWeightObject::OnJumpingChanged(bool isJumping)
{
    // Set before the event, since listeners ask weight() again.
    _isJumping = isJumping;
    _onWeightChanged();
}

float WeightDettector::totalWeight() const
{
    float total = 0;
    for (const Ref<IWeightObject>& each : components())
        if (each)
            total += each->weight();
    return total;
}

void WeightDettector::OnAddInternal(IWeightObject& object, Collider&)
{
    if (auto* changing = dynamic_cast<IChangingWeightObject*>(&object))
        changing->onWeightChanged().Add(this, &WeightDettector::Tell);
    Tell();
}

void WeightDettector::OnRemoveInternal(IWeightObject& object, Collider*)
{
    // Undoes what OnAddInternal() did, or a character's jumps elsewhere would still be told here.
    if (auto* changing = dynamic_cast<IChangingWeightObject*>(&object))
        changing->onWeightChanged().Remove(this, &WeightDettector::Tell);
    Tell();
}
