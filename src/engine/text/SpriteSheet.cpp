/*
 * Looks up the pictures of a sheet by name or index, and loads sheets by address.
 */
#include "engine/text/SpriteSheet.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"

ASSET(SpriteSheet)
    .field("sprites", &SpriteSheet::_sprites)
    .field("height", &SpriteSheet::_height)
    .field("drop", &SpriteSheet::_drop);

int SpriteSheet::IndexOf(std::string_view spriteName) const
{
    // Empty entries are passed over but keep their index; of two with the same name the first
    // wins.
    for (size_t i = 0; i < _sprites.size(); ++i)
        if (_sprites[i] && _sprites[i]->name() == spriteName)
            return int(i);
    return -1;
}

Sprite* SpriteSheet::At(int index) const
{
    return index >= 0 && index < int(_sprites.size()) ? _sprites[index].get() : nullptr;
}

SpriteSheet* SpriteSheet::Named(const std::string& name)
{
    return Assets::Load<SpriteSheet>(Assets::Exists(name) ? name : "sheets/" + name);
}
