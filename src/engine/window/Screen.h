#pragma once

#include "engine/math/Math.h"

/// The picture that the player sees: the window's, or one of the same kind without a window. In pixels, with
/// the origin at the lower left.
namespace Screen {
int width();
int height();
Vector2 size();
float aspect();

/// The part that no notch or rounded corner hides. All of it unless set.
Rect safeArea();
void SetSafeArea(Rect area);

/// Sizes the window too, when there is one.
void SetSize(int width, int height);
} // namespace Screen
