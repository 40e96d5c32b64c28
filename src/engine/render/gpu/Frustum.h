#pragma once

#include "engine/math/Math.h"

#include <array>

/// The part of the world that a camera shows.
class Frustum {
public:
    enum Side { Left, Right, Bottom, Top, Near, Far };

    Frustum() = default;
    /// `margin` widens each side, in the measure of clip space.
    explicit Frustum(const Matrix4& viewProjection, float margin = 0);

    /// Faces inwards: what is inside lies before it.
    Vector4 plane(Side side) const { return _sides[side]; }

    /// Whether some of the box may be seen; boxes just off a corner count too.
    bool Sees(const Bounds& box) const
    {
        for (const Vector4& side : _sides) {
            // The corner farthest inside decides.
            float center = side.x * box.center.x + side.y * box.center.y + side.z * box.center.z + side.w;
            float reach = std::abs(side.x) * box.extents.x + std::abs(side.y) * box.extents.y +
                          std::abs(side.z) * box.extents.z;
            if (center + reach < 0)
                return false;
        }
        return true;
    }

private:
    std::array<Vector4, 6> _sides{}; // planes that face inwards
};
