#pragma once

#include "core/save/Guid.h"
#include "engine/event/Event.h"
#include "engine/math/Math.h"

// By these, code scales and shows parts of the screen that it doesn't know: both hold the same asset.

/// Scales every element that listens to it.
class ScaleElementReference : public GuidAsset {
public:
    /// `xtraScale` goes on top of an element's own scale, or of its present one when `additive`.
    void SetValue(Vector3 xtraScale, bool animate, bool reset, bool additive);

    const std::string& elementId() const { return guid(); }
    Vector3 xtraScale() const { return _xtraScale; }
    bool animate() const { return _animate; }
    bool reset() const { return _reset; }
    bool additive() const { return _additive; }

    Event<> OnValueChanged;

private:
    Vector3 _xtraScale{0};
    bool _reset = false, _animate = false, _additive = false;
};

/// Shows and hides every element that listens to it.
class ToggleElementReference : public GuidAsset {
public:
    void SetValue(bool show, bool animate, bool reset);

    const std::string& elementId() const { return guid(); }
    bool show() const { return _show; }
    bool animate() const { return _animate; }
    bool reset() const { return _reset; }

    Event<> OnValueChanged;

private:
    bool _show = false, _reset = false, _animate = false;
};
