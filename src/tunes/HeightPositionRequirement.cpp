/*
 * Compares the height of a music source with that of the component's own object; a difference up
 * or down passes up to and including the limit, and horizontal distance plays no part.
 */
#include "engine/object/Describe.h"
#include "tunes/TuneContracts.h"

/// Music only counts from about the same height.
struct HeightPositionRequirement : Component, IPositionalRequirement {
    bool IsSatisfied(Vector3 sourcePosition) const override
    {
        return std::abs(sourcePosition.y - transform().position().y) <= _maxRelativeHeightDifference;
    }

    float _maxRelativeHeightDifference = 2;
};

COMPONENT(HeightPositionRequirement)
    .field("maxRelativeHeightDifference", &HeightPositionRequirement::_maxRelativeHeightDifference);
