#pragma once

#include "engine/math/Math.h"
#include "engine/run/Files.h"

#include <string>

/// A place given in shares of the screen (0 0 is the lower left, 1 1 the upper right) in pixels.
Vector2 PlaceOnScreen(Vector2 share);
/// Where the main camera shows a place in the world.
Vector2 PlaceOnScreen(Vector3 inWorld);

/// The middle of a visible text or of an active object, in pixels. False, with the reason, when there is none.
bool FindOnScreen(const std::string& textOrObject, Vector2& place, std::string& problem);

/// What the screen shows now, as a PNG.
bool TakePicture(const Files::Path& file);
