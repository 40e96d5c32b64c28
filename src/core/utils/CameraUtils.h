#pragma once

#include "engine/math/Math.h"
#include "engine/object/Layers.h"

#include <string>

/// What the main camera shows, and what lies where on its picture.
namespace CameraUtils {
/// Several can ask for a mask, each under its own name: the one that came last decides. Setting one's mask
/// again keeps one's place.
void SetCulling(const std::string& maskId, LayerMask cullingMask);
/// The mask before decides again; all layers are shown when none is left.
void ResetCulling(const std::string& maskId);

/// Also true behind the camera. The padding is a share of the picture.
bool IsOnScreen(Vector3 worldPosition, float offscreenPadding = 0);
/// As a share of the picture.
float DistanceFromScreenCenter(Vector3 worldPosition);
/// Where the view through a pixel meets the plane at that depth; the origin when it doesn't.
Vector3 ScreenToWorldPosition(Vector2 screenPosition, float zDepth = 0);
} // namespace CameraUtils
