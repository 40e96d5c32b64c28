#pragma once

#include "engine/math/Math.h"

#include <glm/vector_relational.hpp>

/// Something that is hidden as a whole while its box is out of sight.
class ICullable {
public:
    virtual ~ICullable() = default;

    virtual Bounds bounds() const = 0; // in the world
    virtual bool IsVisible() const = 0;
    virtual void SetVisible(bool visible) = 0;
    /// Otherwise what is under water doesn't count.
    virtual bool drawBelowWaterLine() const = 0;

    /// Whether its box holds both places.
    bool Encloses(Vector3 min, Vector3 max) const
    {
        Bounds box = bounds();
        Vector3 low = box.min(), high = box.max();
        return glm::all(glm::lessThanEqual(low, min)) && glm::all(glm::greaterThanEqual(high, max));
    }
};
