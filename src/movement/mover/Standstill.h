#pragma once

#include "engine/math/Math.h"
#include "engine/run/Time.h"

/// Notices when somebody who is on his way gets nowhere.
class Standstill {
public:
    /// For how many seconds he has been in one place. To be asked in every frame.
    double SecondsAt(Vector3 position)
    {
        if (!Math::Same(position, _place)) {
            _place = position;
            _since = Time::now();
        }
        return Time::now() - _since;
    }

private:
    Vector3 _place{0};
    double _since = Time::now();
};
