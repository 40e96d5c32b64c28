/*
 * Blends cubic Hermite pieces between neighbouring keys, which must stand in order of time for the
 * search to work.
 */
#include "engine/math/Curve.h"

#include <algorithm>

Curve Curve::Line(float fromTime, float fromValue, float toTime, float toValue)
{
    float slope = toTime > fromTime ? (toValue - fromValue) / (toTime - fromTime) : 0;
    return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

float Curve::At(float time) const
{
    if (_keys.empty())
        return 0;
    // Finds the first key strictly later than the time, so a.time <= time < b.time below and the
    // length is above zero. Of keys sharing a time, the last one counts.
    auto after = std::upper_bound(_keys.begin(), _keys.end(), time,
                                  [](float sought, const Key& key) { return sought < key.time; });
    if (after == _keys.begin())
        return _keys.front().value;
    if (after == _keys.end())
        return _keys.back().value;

    const Key &a = after[-1], &b = *after;
    float length = b.time - a.time;
    float t = (time - a.time) / length, s = 1 - t;
    return (1 + 2 * t) * s * s * a.value + t * s * s * length * a.out + t * t * (3 - 2 * t) * b.value -
           t * t * s * length * b.in;
}
