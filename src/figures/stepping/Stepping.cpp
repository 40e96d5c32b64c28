#include "figures/stepping/Stepping.h"

#include "engine/run/Random.h"

void Stepping::Start(int framerate)
{
    SetFramerate(framerate);
    _accumulatedTime += Random::Range(0.0f, _fixedTimestep);
}

float Stepping::Take(int most, bool catchesUp)
{
    int steps = 1;
    while (steps <= most || catchesUp) {
        _accumulatedTime -= _fixedTimestep;
        if (!isDue())
            break;
        ++steps;
    }
    return float(steps) * _fixedTimestep;
}

float Stepping::TakeOne()
{
    _accumulatedTime -= _fixedTimestep;
    return _fixedTimestep;
}
