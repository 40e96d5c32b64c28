#pragma once

#include "engine/math/Math.h"

#include <cstdint>

class ICullable;

/// For what moves and has no box of its own: it is seen while the smallest box around it is.
class InheritedCulling {
public:
    InheritedCulling();

    /// True where no box is around it.
    bool IsVisible() const;
    /// It was away: its surroundings may not be there yet in this frame.
    void Reenabled();

    /// Each frame, where it is now. A new box is looked for in one frame of three, or at once when `force`.
    void Update(const Bounds& bounds, bool force = false);
    void Update(Vector3 position) { Update({position, {}}, true); }

private:
    ICullable* _currentParentCullable = nullptr; // to be used only while the culling system knows it
    int64_t _enabledTime;                        // the frame
    int _calcPhase;
};
