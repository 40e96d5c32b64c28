#pragma once

#include "engine/run/Routine.h"

/// A scene component that is started by the level rather than by the engine: first every `ManualAwake` of the
/// level runs, then every `ManualStart`, a step at a time. What a step waits for is not waited for.
class IOrvanelBehaviour {
public:
    virtual ~IOrvanelBehaviour() = default;
    virtual Routine ManualAwake() { co_return; }
    virtual Routine ManualStart() { co_return; }
};

/// For what can't wait: runs as soon as the saved state of its scene has been applied.
class ICriticalAwake {
public:
    virtual ~ICriticalAwake() = default;
    virtual void CriticalAwake() = 0;
};
