/*
 * Makes gradient noise: a hash gives each grid corner a direction, and the slopes of the four
 * corners around a point are blended.
 */
#include "engine/math/Noise.h"

#include "engine/math/Math.h"

#include <cmath>
#include <cstdint>

/// How high the slope of a corner of the grid is at a way from it.
static float Slope(int x, int y, Vector2 way)
{
    uint32_t hash = uint32_t(x) * 0x9E3779B1u ^ uint32_t(y) * 0x85EBCA77u;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
    float angle = float(hash >> 8) * (2 * Math::pi / float(1 << 24));
    return std::cos(angle) * way.x + std::sin(angle) * way.y;
}

float Math::Noise(float x, float y)
{
    // Floor keeps cells even below zero: -0.25 lies 0.75 into cell -1.
    int left = int(std::floor(x)), low = int(std::floor(y));
    Vector2 in(x - float(left), y - float(low));
    // Its first and second derivatives are zero at 0 and 1, so neighbouring cells meet without a
    // crease.
    Vector2 share = in * in * in * (in * (in * 6.f - 15.f) + 10.f);
    auto across = [&](int row) {
        return glm::mix(Slope(left, low + row, in - Vector2(0, row)),
                        Slope(left + 1, low + row, in - Vector2(1, row)), share.x);
    };
    return 0.5f + 0.7f * glm::mix(across(0), across(1), share.y);
}
