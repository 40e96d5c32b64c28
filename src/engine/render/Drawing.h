#pragma once

#include "engine/math/Math.h"
#include "engine/run/Files.h"

#include <cstdint>

class DrawList;

/// How lists of flat triangles get onto the picture. They are drawn in this frame only: hand them in from a
/// late update, each frame anew, and keep the list until the frame's end. There is no need to know of cameras
/// or the graphics device, or whether there is a window.
///
/// Pictures that change, such as a glyph atlas, are a `Texture` of your own; `Texture::Format::Distance`
/// draws glyphs sharp at any size. A part's material is only needed for special effects.
namespace Drawing {

/// Over all that the cameras see, in the order of the calls. `toScreen` leads to pixels from the lower left
/// corner (see Screen.h).
void OnScreen(const DrawList& list, const Matrix4& toScreen = Matrix4(1));

/// In the world, seen by each camera that shows `layer`, sorted among the sprites. A higher order is drawn
/// later.
void InWorld(const DrawList& list, const Matrix4& toWorld, int layer = 0, int sortingOrder = 0);

/// Writes what the player sees at the end of the next frame to a .png, also without a window.
void SavePicture(Files::Path file);

/// What the last painted frame asked of the graphics device, shadows and all.
struct Cost {
    int calls = 0;
    int64_t triangles = 0;
};
Cost LastCost();

/// The frame's part: draws what all cameras see and what was handed in. Without a window, and when nobody
/// wants a picture, the cameras look but nothing is painted.
void DrawFrame();

} // namespace Drawing
