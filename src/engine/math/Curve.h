#pragma once

#include <vector>

/// A value over time, drawn by a designer through keys. Flat before the first and after the last.
class Curve {
public:
    struct Key {
        float time = 0, value = 0;
        float in = 0, out = 0; // slopes on either side
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys) : _keys(std::move(keys)) {}

    /// A straight line between two points.
    static Curve Line(float fromTime, float fromValue, float toTime, float toValue);

    float At(float time) const;

    const std::vector<Key>& keys() const { return _keys; }
    float endTime() const { return _keys.empty() ? 0 : _keys.back().time; }
    bool empty() const { return _keys.empty(); }

private:
    std::vector<Key> _keys;
};
