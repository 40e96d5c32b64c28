/*
 * Turns a rectangle of a texture's pixels into the uv that shaders sample, and lets a texture
 * serve wherever a sprite is asked for by handing out the sprite that spans it.
 */
#include "engine/render/Sprite.h"

#include "engine/object/Describe.h"

ASSET(Sprite)
    .field("texture", &Sprite::_texture)
    .field("area", &Sprite::_area)
    .field("pivot", &Sprite::_pivot)
    .field("border", &Sprite::_border)
    .field("pixelsPerUnit", &Sprite::_pixelsPerUnit);

Sprite::Sprite(Texture& texture, Rect area, Vector2 pivot) : _texture(&texture), _area(area), _pivot(pivot)
{
    SetName(texture.name());
}

Rect Sprite::area() const
{
    // A width of 0 stands for the whole texture; the height isn't looked at.
    if (_area.width > 0 || !_texture)
        return _area;
    return {0, 0, float(_texture->width()), float(_texture->height())};
}

Rect Sprite::uv() const
{
    if (!_texture)
        return {0, 0, 1, 1};
    Rect pixels = area();
    Vector2 size = _texture->size();
    return {pixels.x / size.x, pixels.y / size.y, pixels.width / size.x, pixels.height / size.y};
}

const std::string& Sprite::address() const
{
    // Without an address of its own a sprite goes by that of its texture.
    const std::string& own = Asset::address();
    return own.empty() && _texture ? _texture->address() : own;
}

template <>
Sprite* ObjectAs<Sprite>(Object* object)
{
    if (auto* texture = dynamic_cast<Texture*>(object))
        return &texture->wholeSprite();
    return dynamic_cast<Sprite*>(object);
}
