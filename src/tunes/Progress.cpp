/*
 * Moves a value between nothing and a goal and tells listeners about the change, about leaving or
 * reaching nothing, and about arriving at either end.
 */
#include "tunes/Progress.h"

#include "engine/math/Math.h"
#include "engine/run/Time.h"

// Handlers may change the progress again: what an operation tells is what it did itself.

void Progress::Add(float value)
{
    if (value == 0 || full())
        return;
    float before = _progress;
    // Stops at the goal: with a goal of 5, adding 0.5 to 4.8 tells a share of 1 and a change of
    // 0.2, not 0.5.
    float now = _progress = Math::MoveTowards(before, _goalTime, value);
    bool isFull = full();
    OnProgressChanged(now / _goalTime, now - before);
    if ((before > 0) != (now > 0))
        OnAnyChanged();
    if (isFull)
        OnProgressStopped();
}

void Progress::Remove(float value)
{
    if (value == 0 || empty())
        return;
    float before = _progress;
    float now = _progress = Math::MoveTowards(before, 0, value);
    OnProgressChanged(now / _goalTime, now - before);
    if (now > 0)
        return;
    OnAnyChanged();
    OnProgressStopped();
}

void Progress::Reset()
{
    if (empty())
        return;
    // Zeroed before any handler runs, so that they all find it empty.
    float before = std::exchange(_progress, 0.0f);
    OnAnyChanged();
    OnProgressChanged(0, -before);
}

void Progress::Increase(float speed)
{
    Add(Time::delta() * speed);
}

void Progress::Decrease(float speed)
{
    Remove(Time::delta() * speed);
}
