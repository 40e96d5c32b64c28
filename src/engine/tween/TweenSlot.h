#pragma once

#include "engine/tween/Tween.h"

/// Holds one tween for its owner. It reads as empty once that tween has ended, before its callbacks are
/// called, so these can fill it anew. It does not end the tween when it goes: the tween ends with its target.
class TweenSlot {
public:
    /// Takes another tween and kills the one that it held.
    TweenSlot& operator=(Tween tween)
    {
        std::exchange(_tween, tween).Kill();
        return *this;
    }

    void Kill() { std::exchange(_tween, {}).Kill(); }
    void Finish() { std::exchange(_tween, {}).Finish(); }

    Tween get() const { return _tween.active() ? _tween : Tween(); }
    Tween* operator->() { return &_tween; }
    explicit operator bool() const { return _tween.active(); }

private:
    Tween _tween;
};
