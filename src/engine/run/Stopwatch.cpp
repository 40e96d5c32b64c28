#include "engine/run/Stopwatch.h"

#include "engine/run/PerRun.h"

static PerRun<float> secondsEachLook;

void Stopwatch::SetVirtual(float seconds)
{
    *secondsEachLook = seconds;
}

float Stopwatch::seconds()
{
    if (*secondsEachLook > 0)
        return float(++_looks) * *secondsEachLook;
    return std::chrono::duration<float>(std::chrono::steady_clock::now() - _start).count();
}
