#pragma once

#include "engine/math/Math.h"
#include "engine/object/Layers.h"

#include <string>

class Camera;
class Transform;

/// What the main camera shows, and what lies where on its picture.
namespace CameraUtils {
/// The engine's unless another was set; may be none.
Camera* mainCamera();
/// Until it is destroyed. None brings back the engine's.
void SetMainCamera(Camera* camera);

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
/// The same with any plane.
Vector3 ScreenToWorldPosition(Vector2 screenPosition, Vector3 pointOnPlane, Vector3 normal);

/// In pixels, for something that stands upright there; the main camera's unless another is given.
float GetScreenHeightOfOneWorldMeter(Vector3 position);
float GetScreenHeightOfOneWorldMeter(const Camera& camera, Vector3 position);
/// What was told last, -1 before.
float currentScreenHeightOfOneWorldMeter();
} // namespace CameraUtils

namespace OnScreenChecker {
/// Whether its place lies within the picture, not on its edge. Also true behind the camera.
bool isOnScreen(const Transform& transform);
} // namespace OnScreenChecker
