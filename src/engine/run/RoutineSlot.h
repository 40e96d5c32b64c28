#pragma once

#include "engine/object/Component.h"

/// Holds one routine of a component at a time. It reads as empty once that routine has ended.
class RoutineSlot {
public:
    /// Stops the one it holds and starts another. Should that fill the slot anew in its first stretch, the
    /// newer stays.
    void Start(Component* owner, Routine routine)
    {
        Stop();
        RoutineHandle started = owner->Start(std::move(routine));
        if (_routine.running())
            started.Stop();
        else
            _routine = started;
    }

    void Stop() { std::exchange(_routine, {}).Stop(); }

    bool running() const { return _routine.running(); }
    explicit operator bool() const { return running(); }

private:
    RoutineHandle _routine;
};
