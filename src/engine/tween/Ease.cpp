/*
 * Turns a share of time into a share of change. Eased splits the enum value into a family and a
 * direction; Start knows each family's `In` curve, from which the other two directions are
 * mirrored.
 */
#include "engine/tween/Ease.h"

#include "engine/math/Math.h"

#include <cmath>

// Each family is told by how it starts; the rest are its mirror images.

static float Start(int family, float t, float overshoot)
{
    switch (family) {
    case 0:
        return 1 - std::cos(t * Math::pi / 2);
    case 1:
        return t * t;
    case 2:
        return t * t * t;
    case 3:
        return t * t * t * t;
    case 4:
        return t * t * t * t * t;
    case 5:
        return std::pow(2.f, 10 * (t - 1)) - (1 - t) / 1024; // reaches 0
    case 6:
        return 1 - std::sqrt(1 - t * t);
    case 7:
        // Below 0 until t passes overshoot / (overshoot + 1), about 0.63 for the usual one.
        return t * t * ((overshoot + 1) * t - overshoot);
    case 8:
        return -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Math::pi / 0.3f);
    default: {
        // Four parabolas, the last of them the tallest.
        float fall = 1 - t, unit = 7.5625f;
        // The unit is 2.75 squared, so this parabola comes to 1 just where the next takes over.
        if (fall < 1 / 2.75f)
            return 1 - unit * fall * fall;
        if (fall < 2 / 2.75f)
            return 1 - (unit * std::pow(fall - 1.5f / 2.75f, 2.f) + 0.75f);
        if (fall < 2.5f / 2.75f)
            return 1 - (unit * std::pow(fall - 2.25f / 2.75f, 2.f) + 0.9375f);
        return 1 - (unit * std::pow(fall - 2.625f / 2.75f, 2.f) + 0.984375f);
    }
    }
}

float Eased(Ease ease, float share, float overshoot)
{
    // Makes both ends exact, which the elastic curve alone would miss at 0.
    if (share <= 0 || share >= 1 || ease == Ease::Linear || ease == Ease::Custom)
        return Math::Clamp01(share);

    // Relies on the order of the enum: InOutQuad is 5 after InSine, so family 1, direction 2.
    int kind = int(ease) - int(Ease::InSine);
    int family = kind / 3;
    switch (kind % 3) {
    case 0:
        return Start(family, share, overshoot);
    case 1:
        return 1 - Start(family, 1 - share, overshoot);
    default:
        return share < 0.5f ? Start(family, 2 * share, overshoot) / 2
                            : 1 - Start(family, 2 - 2 * share, overshoot) / 2;
    }
}
