#pragma once

class RectTransform;

/// What a rectangle asks of the layout above it, along one axis (0 is the width).
struct LayoutSize {
    float min = 0;
    float preferred = 0;
    float flexible = 0; // its share of what is left over
};

/// Fits rectangles to their content. Changes mark what they touch, and all marked layouts are rebuilt once a
/// frame, between the late updates and drawing.
namespace Layout {

void MarkForRebuild(RectTransform& rect);
/// At once, for the rectangle and everything below it.
void RebuildNow(RectTransform& rect);

LayoutSize SizeOf(const RectTransform& rect, int axis);

/// For rectangles to tell of themselves.
void OnResized(RectTransform& rect);

/// The frame's part.
void RebuildMarked();
/// True only while a layout is being rebuilt.
bool isRebuilding();

} // namespace Layout
