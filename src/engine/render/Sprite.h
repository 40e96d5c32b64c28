#pragma once

#include "engine/assets/Asset.h"
#include "engine/render/Texture.h"

/// A part of a picture that is shown as a thing of its own. Wherever designers set a sprite they can also
/// name a picture: that is the sprite of all of it. Others are data assets:
///
///     { "type": "Sprite", "texture": "art/Icons", "area": [0, 64, 64, 64], "border": [8, 8, 8, 8] }
class Sprite : public Asset {
public:
    Texture* texture() const { return _texture; }
    /// In the texture's pixels, from the lower left.
    Rect area() const;
    Rect uv() const;
    Vector2 size() const { return area().size(); } // in pixels
    /// The point that stands where the object is, as shares of the size.
    Vector2 pivot() const { return _pivot; }
    /// Left, bottom, right and top margins that keep their size when the sprite is stretched.
    Vector4 border() const { return _border; }
    float pixelsPerUnit() const { return _pixelsPerUnit; }

    const std::string& address() const override;

    Sprite() = default;
    explicit Sprite(Texture& texture, Rect area = {}, Vector2 pivot = {0.5f, 0.5f});

private:
    friend struct Description<Sprite>;

    Ref<Texture> _texture;
    Rect _area; // all of the texture when empty
    Vector2 _pivot{0.5f, 0.5f};
    Vector4 _border{0};
    float _pixelsPerUnit = 100;
};

/// A picture stands for the sprite of all of it.
template <class T>
T* ObjectAs(Object* object);
template <>
Sprite* ObjectAs<Sprite>(Object* object);
