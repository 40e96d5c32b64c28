#pragma once

#include <cstdint>

/// Time that is played in steps of one length, as in films that are drawn by hand. Many that start together take their
/// steps in different frames.
class Stepping {
public:
    void Start(int framerate);
    void SetFramerate(int framerate) { _fixedTimestep = 1.0f / float(framerate); }

    void Add(float seconds) { _accumulatedTime += seconds; }
    bool isDue() const { return _accumulatedTime >= _fixedTimestep; }
    /// Takes the steps that are due and answers the time that they play. At most `most` and one more, unless it
    /// catches up with everything; what is left is for later frames.
    float Take(int most, bool catchesUp = false);
    /// One step, due or not.
    float TakeOne();

private:
    float _accumulatedTime = 0;
    float _fixedTimestep = 1.0f / 16;
};
