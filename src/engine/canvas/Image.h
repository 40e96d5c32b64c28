#pragma once

#include "engine/canvas/Graphic.h"

class Sprite;
class Texture;

/// A sprite that fills its rectangle; a flat colour without one.
class Image : public Graphic {
public:
    enum class Style {
        Simple,
        Sliced, // the sprite's borders keep their size
        Tiled,  // and what is between its corners is repeated, as often as fits
        Filled, // only a share of it is seen
    };
    enum class Fill { Linear, Radial };
    enum class Side { Top, Right, Bottom, Left };

    Sprite* sprite() const { return _sprite; }
    void SetSprite(Sprite* sprite);
    void SetPreserveAspect(bool preserve);

    /// The visible share of a filled image, 0 to 1.
    float fillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);

    /// Gives the rectangle the sprite's own size.
    void SetNativeSize();
    Vector2 preferredSize() const override;

    void Paint(CanvasPainter& painter) override;

private:
    friend struct Description<Image>;

    Rect Place() const;
    void PaintSliced(CanvasPainter& painter) const;
    void PaintFilled(CanvasPainter& painter) const;

    Ref<Sprite> _sprite;
    Style _style = Style::Simple;
    bool _preserveAspect = false;
    Fill _fill = Fill::Radial;
    Side _fillFrom = Side::Top;
    bool _fillClockwise = true;
    float _fillAmount = 1;
};

/// All or a part of a texture, also of one that is drawn at run time.
class RawImage : public Graphic {
public:
    Texture* texture() const { return _texture; }
    void SetTexture(Texture* texture);

    void Paint(CanvasPainter& painter) override;

private:
    friend struct Description<RawImage>;

    Ref<Texture> _texture;
    Rect _uv{0, 0, 1, 1};
};
