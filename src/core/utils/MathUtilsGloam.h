#pragma once

#include "engine/run/Random.h"

#include <cstdlib>

namespace MathUtilsGloam {
/// -1 or 1, one as likely as the other.
inline int GetRandomSign()
{
    return Random::Range(0, 2) ? 1 : -1;
}

/// Calls `action(x, y)` for every point of a grid that a straight line passes, both ends included.
template <class Action>
void PlotLine(int x0, int y0, int x1, int y1, Action action)
{
    int dx = std::abs(x1 - x0), dy = -std::abs(y1 - y0), error = dx + dy;
    while (true) {
        action(x0, y0);
        if (x0 == x1 && y0 == y1)
            return;
        int twice = 2 * error;
        if (twice >= dy) {
            error += dy;
            x0 += x0 < x1 ? 1 : -1;
        }
        if (twice <= dx) {
            error += dx;
            y0 += y0 < y1 ? 1 : -1;
        }
    }
}
} // namespace MathUtilsGloam
