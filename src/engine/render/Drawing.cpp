#include "engine/render/Drawing.h"

namespace Drawing {

void OnScreen(const DrawList&, const Matrix4&) {}

void InWorld(const DrawList&, const Matrix4&, int, int) {}

} // namespace Drawing
