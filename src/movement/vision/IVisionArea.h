#pragma once

#include "engine/math/Math.h"

/// An area that something can be seen or heard in: a guard's field of view, or where the hero's music reaches.
class IVisionArea {
public:
    virtual ~IVisionArea() = default;

    /// Shows or hides it; smoothly, where it can.
    virtual void SetVisible(bool visible, bool isAnimating) = 0;
    /// Whether a place lies inside, and no obstacle is before it.
    virtual bool IsPositionVisible(Vector3 position) const = 0;
    /// A radius around a place that is sure to hold all of it.
    virtual float MaxExtent(Vector3 position) const = 0;
    /// Where it can fade: from 0, all there, to 1.
    virtual void UpdateFade(float progress) = 0;
};
