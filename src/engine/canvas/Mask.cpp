/*
 * Intersects the rectangles of a mask and of the masks above it, in the space the caller names.
 * The chain is walked anew on each call, from the inside out; switching a mask on or off regroups
 * what is below it on the canvas.
 */
#include "engine/canvas/Mask.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"

#include <algorithm>
#include <cmath>

COMPONENT(Mask);

void Mask::OnEnable()
{
    Canvas::RegroupBelow(object());
}

void Mask::OnDisable()
{
    Canvas::RegroupBelow(object());
}

RectTransform& Mask::rectTransform() const
{
    if (!_rectTransform)
        _rectTransform = &RectTransform::Of(object());
    return *_rectTransform;
}

Mask* Mask::outer() const
{
    SceneObject* parent = object().parent();
    return parent ? parent->GetInParents<Mask>(true) : nullptr;
}

Rect Mask::AreaIn(const Matrix4& fromWorld) const
{
    Vector2 low(-INFINITY), high(INFINITY);
    for (const Mask* each = this; each; each = each->outer()) {
        if (!each->enabled())
            continue;
        // A turned mask counts with the upright box around its four corners.
        Vector2 ownLow(INFINITY), ownHigh(-INFINITY);
        for (Vector3 corner : each->rectTransform().worldCorners()) {
            Vector2 there = Math::Transform(fromWorld, corner);
            ownLow = glm::min(ownLow, there);
            ownHigh = glm::max(ownHigh, there);
        }
        low = glm::max(low, ownLow);
        high = glm::min(high, ownHigh);
    }
    // Masks that do not overlap leave no area: low 50 and high 30 give size 0, not -20.
    return {low.x, low.y, std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)};
}
