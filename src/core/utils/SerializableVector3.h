#pragma once

#include "engine/math/Math.h"

#include <string>
#include <string_view>

/// A vector that can be kept as a text, such as "[1,2.5,-3]".
struct SerializableVector3 {
    float x = 0, y = 0, z = 0;

    SerializableVector3() = default;
    SerializableVector3(float x_, float y_, float z_) : x(x_), y(y_), z(z_) {}
    SerializableVector3(Vector3 vector) : x(vector.x), y(vector.y), z(vector.z) {}
    /// Blanks don't count. Throws std::invalid_argument when these aren't three numbers.
    explicit SerializableVector3(std::string_view text);

    operator Vector3() const { return {x, y, z}; }

    std::string ToString() const;
    /// With so many decimal places. What lies in the middle goes to the even digit.
    std::string ToString(int floatPrecision) const;
    void Round(int floatPrecision);
};
