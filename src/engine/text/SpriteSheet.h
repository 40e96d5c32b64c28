#pragma once

#include "engine/render/Sprite.h"

#include <string_view>
#include <vector>

/// Small pictures that stand inside texts: <sprite="Buttons" index=2> or <sprite="Buttons" name="Jump">.
///
///     { "type": "SpriteSheet", "sprites": ["art/buttons/Jump", "art/buttons/Climb"] }
class SpriteSheet : public Asset {
public:
    /// -1 when there is none of that name.
    int IndexOf(std::string_view spriteName) const;
    /// None beyond the end.
    Sprite* At(int index) const;

    /// Shares of the font size.
    float height() const { return _height; }
    float drop() const { return _drop; } // from the line on which letters stand, downwards

    /// The one at that address, or below "sheets/".
    static SpriteSheet* Named(const std::string& name);

private:
    friend struct Description<SpriteSheet>;

    std::vector<Ref<Sprite>> _sprites;
    float _height = 1.2f;
    float _drop = 0.25f;
};
