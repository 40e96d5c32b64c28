#pragma once

namespace Math {
/// Smooth chance over a plane, from about 0 to 1; 0.5 at whole numbers. The same place always has the same
/// value.
float Noise(float x, float y);
} // namespace Math
