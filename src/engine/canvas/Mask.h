#pragma once

#include "engine/canvas/RectTransform.h"

/// Cuts off what is below its object at the edges of its rectangle, for the eye and for the pointer.
class Mask : public Component {
public:
    RectTransform& rectTransform() const;

    /// What is left visible, with all masks above, in the space that `fromWorld` leads to.
    Rect AreaIn(const Matrix4& fromWorld) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    Mask* outer() const;

    mutable Ref<RectTransform> _rectTransform;
};
