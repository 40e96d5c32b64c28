#include "engine/run/Random.h"

#include "engine/run/PerRun.h"

namespace Random {

struct Generator {
    uint64_t state = 1;
};

static PerRun<Generator> generator;

void Seed(uint64_t seed)
{
    generator->state = seed;
}

uint64_t Next()
{
    // splitmix64
    uint64_t z = generator->state += 0x9e3779b97f4a7c15;
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
    z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
    return z ^ (z >> 31);
}

float Value()
{
    return float(Next() >> 40) / float(1 << 24);
}

float Range(float low, float high)
{
    return low + (high - low) * Value();
}

int Range(int low, int high)
{
    return high > low ? low + int(Next() % uint64_t(int64_t(high) - low)) : low;
}

} // namespace Random
