#pragma once

#include "engine/event/Event.h"

/// Counts towards a goal, and back to nothing.
class Progress {
public:
    Event<float, float> OnProgressChanged; // the new share of the goal, and the signed change of the value
    Event<> OnProgressStopped;             // the goal is reached, or nothing is left
    Event<> OnAnyChanged;                  // it has begun, or nothing is left

    float portion() const { return _goalTime > 0 ? _progress / _goalTime : 0; }
    bool any() const { return _progress > 0; }
    bool full() const { return _progress == _goalTime; }
    bool empty() const { return _progress == 0; }

    void SetGoalTime(float goal) { _goalTime = goal; }

    void Add(float value);
    void Remove(float value);
    /// Back to nothing at once; `OnProgressStopped` keeps still.
    void Reset();

    // By so much a second, for this frame.
    void Increase(float speed);
    void Decrease(float speed);

private:
    float _progress = 0;
    float _goalTime = 100;
};
