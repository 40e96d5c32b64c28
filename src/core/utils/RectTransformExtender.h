#pragma once

class RectTransform;

/// Margins between a rectangle and its anchors, which grow inwards, and where rectangles meet.
namespace RectTransformExtender {
void SetLeft(RectTransform& rect, float left);
void SetBottom(RectTransform& rect, float bottom);
void SetRight(RectTransform& rect, float right);
void SetTop(RectTransform& rect, float top);

/// As they stand in the world, without their turn; touching isn't overlapping. Those that are turned inside out by a
/// negative scale overlap nothing, unless `allowInverse`.
bool Overlaps(const RectTransform& a, const RectTransform& b, bool allowInverse = false);
} // namespace RectTransformExtender
