#pragma once

#include "engine/math/Math.h"
#include "engine/run/Files.h"

#include <memory>
#include <optional>
#include <string>

class Texture;

/// All small drawings side by side in one picture, so that things which show different ones are still drawn in one
/// go. `bake` makes it; without it everything looks the same and is only drawn more slowly. Nobody but the graphics
/// device has to know of it.
namespace PictureAtlas {

/// Where the build keeps the drawings of the content folder.
Files::Path folder();

/// Made anew from them, unless it is up to date. False, with the reason, when it can't be written.
bool Bake(std::string& problem);

/// How often it can be halved until neighbours run into each other.
constexpr int smallerOnes = 3;

/// None before it was made.
std::unique_ptr<Texture> Load();

/// Where a drawing stands, as shares of the whole. Its address has no ending; the empty one is plain white.
std::optional<Rect> PlaceOf(const std::string& drawing);

} // namespace PictureAtlas
