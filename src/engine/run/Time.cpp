/*
 * Keeps both clocks of a run in one record. Only Advance moves them, so all readers see the same
 * values until its next call.
 */
#include "engine/run/Time.h"

#include "engine/run/PerRun.h"

#include <algorithm>

namespace Time {

static constexpr float longestFrame = 1 / 3.0f;

struct Clock {
    double now = 0, realNow = 0;
    float delta = 0, realDelta = 0, scale = 1;
    int64_t frame = 0;
};

static PerRun<Clock> clock;

double now()
{
    return clock->now;
}

float delta()
{
    return clock->delta;
}

double realNow()
{
    return clock->realNow;
}

float realDelta()
{
    return clock->realDelta;
}

int64_t frame()
{
    return clock->frame;
}

float scale()
{
    return clock->scale;
}

void SetScale(float scale)
{
    clock->scale = std::max(scale, 0.0f);
}

void Advance(float realDelta)
{
    clock->realDelta = realDelta;
    clock->realNow += realDelta;
    // The cap comes before the scale: a gap of 2 s at scale 0.5 adds 1/6 s of game time, while
    // real time gets the full 2 s.
    clock->delta = std::min(realDelta, longestFrame) * clock->scale;
    clock->now += clock->delta;
    ++clock->frame;
}

} // namespace Time
