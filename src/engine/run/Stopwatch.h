#pragma once

#include <chrono>

/// Measures how long the program works, for work that is spread over frames by a budget. In virtual time every look
/// costs the same, so that a run can be played twice the same.
class Stopwatch {
public:
    Stopwatch() : _start(std::chrono::steady_clock::now()) {}

    float seconds();

    /// From now on each look counts this much; 0 measures the real time again.
    static void SetVirtual(float secondsEachLook);
    static bool isVirtual();

private:
    std::chrono::steady_clock::time_point _start;
    int _looks = 0;
};
