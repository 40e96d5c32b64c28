#pragma once

#include "engine/math/Math.h"

#include <string>

class SceneObject;

/// Lines and words in the world, as the main camera sees them, to look at what code has in mind. They last for some
/// seconds of game time, and for one frame when that is 0.
namespace DrawUtils {
inline constexpr float textSize = 12; // in pixels
inline constexpr int lineLayer = 4;   // cameras that don't show it see no lines

/// Without `depthTest` nothing hides it.
void DrawLine(Vector3 start, Vector3 end, Color color, float duration, bool depthTest);
void DrawRay(Vector3 start, Vector3 way, Color color, float duration, bool depthTest);

void DrawText(Vector3 position, std::string text, float duration, Color color = {}, float size = textSize);
/// Goes with the object, and ends with it.
void DrawText(SceneObject& object, std::string text, float duration, Color color = {}, float size = textSize);
} // namespace DrawUtils
