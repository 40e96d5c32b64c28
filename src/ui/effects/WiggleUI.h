#pragma once

#include "engine/object/Component.h"

/// Shakes something to and fro, less and less.
class WiggleUI : public Component {
public:
    /// `rotation` is the first swing in degrees; the largest one when not given.
    static constexpr int fromMaxAngle = 1000;
    void WiggleMe(Transform& thing, float delay, int rotation = fromMaxAngle);

private:
    friend struct Description<WiggleUI>;

    void Swing(Transform& thing, float delay, int rotation, int count);
    int AngleOf(int swing) const;

    float _duration = 1;
    int _maxAngle = 30;
    int _vibrato = 10; // swings
};
