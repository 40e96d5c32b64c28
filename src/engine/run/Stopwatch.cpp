/*
 * Reads the time since the stopwatch was made from the steady clock or, in virtual time, as looks
 * times a fixed cost.
 */
#include "engine/run/Stopwatch.h"

#include "engine/run/PerRun.h"

static PerRun<float> secondsEachLook;

void Stopwatch::SetVirtual(float seconds)
{
    *secondsEachLook = seconds;
}

bool Stopwatch::isVirtual()
{
    return *secondsEachLook > 0;
}

float Stopwatch::seconds()
{
    // The count belongs to this stopwatch: at 0.5 s a look, its third look reads 1.5.
    if (isVirtual())
        return float(++_looks) * *secondsEachLook;
    return std::chrono::duration<float>(std::chrono::steady_clock::now() - _start).count();
}
