#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// An upright box that nobody walks through. It takes its place out of the ground while it is enabled; one
/// that moves does so wherever it comes to rest.
class NavigationObstacle : public Component {
public:
    /// The frame's part.
    void Follow();
    /// Some ground is new.
    void CarveAgain() { _isCarved = false; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<NavigationObstacle>;

    Vector3 _center{0, 0.5f, 0};
    Vector3 _size{1};

    uint32_t _seen = 0; // version of the transform
    bool _isCarved = false;
};
