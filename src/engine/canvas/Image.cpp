#include "engine/canvas/Image.h"

#include "engine/canvas/CanvasPainter.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <cmath>

ENUM_NAMES(Image::Style, {Image::Style::Simple, "Simple"}, {Image::Style::Sliced, "Sliced"},
           {Image::Style::Tiled, "Tiled"}, {Image::Style::Filled, "Filled"})
ENUM_NAMES(Image::Fill, {Image::Fill::Linear, "Linear"}, {Image::Fill::Radial, "Radial"})
ENUM_NAMES(Image::Side, {Image::Side::Top, "Top"}, {Image::Side::Right, "Right"},
           {Image::Side::Bottom, "Bottom"}, {Image::Side::Left, "Left"})

COMPONENT(Image)
    .base<Graphic>()
    .field("sprite", &Image::_sprite)
    .field("style", &Image::_style)
    .field("preserveAspect", &Image::_preserveAspect)
    .field("fill", &Image::_fill)
    .field("fillFrom", &Image::_fillFrom)
    .field("fillClockwise", &Image::_fillClockwise)
    .property("fillAmount", &Image::fillAmount, &Image::SetFillAmount);

COMPONENT(RawImage).base<Graphic>().field("texture", &RawImage::_texture).field("uv", &RawImage::_uv);

void Image::SetSprite(Sprite* sprite)
{
    if (sprite == _sprite)
        return;
    _sprite = sprite;
    RedrawAndLayout();
}

void Image::SetPreserveAspect(bool preserve)
{
    _preserveAspect = preserve;
    Redraw();
}

void Image::SetFillAmount(float amount)
{
    amount = Math::Clamp01(amount);
    if (amount == _fillAmount)
        return;
    _fillAmount = amount;
    Redraw();
}

void Image::SetNativeSize()
{
    if (_sprite)
        rectTransform().SetSize(_sprite->size());
}

Vector2 Image::preferredSize() const
{
    if (!_sprite)
        return Vector2(-1);
    Vector4 border = _sprite->border();
    bool hasBorder = _style == Style::Sliced || _style == Style::Tiled;
    return hasBorder ? Vector2(border.x + border.z, border.y + border.w) : _sprite->size();
}

/// The rectangle, or the largest part in its middle that has the sprite's proportions.
Rect Image::Place() const
{
    Rect rect = rectTransform().rect();
    Vector2 size = _sprite && _preserveAspect ? _sprite->size() : Vector2(0);
    if (size.x <= 0 || size.y <= 0)
        return rect;
    size *= std::min(rect.width / size.x, rect.height / size.y);
    Vector2 low = rect.center() - size / 2.0f;
    return {low.x, low.y, size.x, size.y};
}

void Image::Paint(CanvasPainter& painter)
{
    if (_style == Style::Filled)
        PaintFilled(painter);
    else if ((_style == Style::Sliced || _style == Style::Tiled) && _sprite)
        PaintSliced(painter);
    else
        painter.AddQuad(Place(), _sprite ? _sprite->uv() : Rect{}, color(),
                        _sprite ? _sprite->texture() : nullptr);
}

void Image::PaintSliced(CanvasPainter& painter) const
{
    Rect place = rectTransform().rect();
    Rect uv = _sprite->uv();
    Vector4 border = _sprite->border();
    Vector2 pixels = glm::max(_sprite->size(), Vector2(1));
    // Borders that don't fit shrink together.
    float fit = std::min({1.0f, place.width / std::max(border.x + border.z, 1e-3f),
                          place.height / std::max(border.y + border.w, 1e-3f)});
    float x[] = {place.x, place.x + border.x * fit, place.xMax() - border.z * fit, place.xMax()};
    float y[] = {place.y, place.y + border.y * fit, place.yMax() - border.w * fit, place.yMax()};
    float u[] = {uv.x, uv.x + uv.width * border.x / pixels.x, uv.xMax() - uv.width * border.z / pixels.x,
                 uv.xMax()};
    float v[] = {uv.y, uv.y + uv.height * border.y / pixels.y, uv.yMax() - uv.height * border.w / pixels.y,
                 uv.yMax()};
    // Only edges are repeated: the middle is stretched, as a plain ground can be. Where there is hardly room for one
    // between two corners, those meet.
    auto repeats = [&](float(&ends)[4], float pixels) {
        if (_style != Style::Tiled || pixels <= 0)
            return 1;
        float count = (ends[2] - ends[1]) / pixels;
        if (count < 0.75f)
            ends[1] = ends[2] = (ends[1] + ends[2]) / 2;
        return std::max(1, int(std::round(count)));
    };
    int across = repeats(x, pixels.x - border.x - border.z);
    int up = repeats(y, pixels.y - border.y - border.w);
    for (int i = 0; i < 3; ++i) {
        for (int j = 0; j < 3; ++j) {
            if (x[i + 1] <= x[i] || y[j + 1] <= y[j])
                continue;
            int columns = i == 1 && j != 1 ? across : 1, rows = j == 1 && i != 1 ? up : 1;
            Vector2 size((x[i + 1] - x[i]) / float(columns), (y[j + 1] - y[j]) / float(rows));
            for (int k = 0; k < columns * rows; ++k) // one of both is 1
                painter.AddQuad(
                    {x[i] + size.x * float(k % columns), y[j] + size.y * float(k / columns), size.x, size.y},
                    {u[i], v[j], u[i + 1] - u[i], v[j + 1] - v[j]}, color(), _sprite->texture());
        }
    }
}

/// The share of a full turn at which a clockwise hand leaves the square's middle, and where it crosses the
/// edge.
static Vector2 EdgeAt(float turn)
{
    Vector2 hand(std::sin(turn * 2 * Math::pi), std::cos(turn * 2 * Math::pi));
    return Vector2(0.5f) + hand / (2 * std::max(std::abs(hand.x), std::abs(hand.y)));
}

void Image::PaintFilled(CanvasPainter& painter) const
{
    if (_fillAmount <= 0)
        return;
    std::vector<Vector2> outline; // in shares of the whole, a fan from its first point
    if (_fill == Fill::Linear) {
        Vector2 low(0), high(1);
        (_fillFrom == Side::Left     ? high.x
         : _fillFrom == Side::Right  ? low.x
         : _fillFrom == Side::Bottom ? high.y
                                     : low.y) =
            _fillFrom == Side::Left || _fillFrom == Side::Bottom ? _fillAmount : 1 - _fillAmount;
        outline = {low, {low.x, high.y}, high, {high.x, low.y}};
    } else {
        float from = float(_fillFrom) / 4;
        float way = _fillClockwise ? 1 : -1;
        outline.reserve(7);
        outline = {Vector2(0.5f), EdgeAt(from)};
        for (float corner = 0.125f; corner < _fillAmount; corner += 0.25f)
            outline.push_back(EdgeAt(from + way * corner));
        outline.push_back(EdgeAt(from + way * _fillAmount));
    }

    Rect place = Place();
    Rect uv = _sprite ? _sprite->uv() : Rect{};
    std::vector<DrawList::Vertex> vertices;
    std::vector<uint32_t> indices;
    vertices.reserve(outline.size());
    indices.reserve(3 * outline.size());
    for (Vector2 share : outline) {
        Vector2 position = Vector2(place.x, place.y) + share * place.size();
        vertices.push_back({Vector3(position, 0), Vector2(uv.x, uv.y) + share * uv.size(), color()});
    }
    for (uint32_t i = 2; i < outline.size(); ++i)
        indices.insert(indices.end(), {0, i - 1, i});
    painter.AddTriangles(vertices, indices, _sprite ? _sprite->texture() : nullptr);
}

void RawImage::SetTexture(Texture* texture)
{
    _texture = texture;
    Redraw();
}

void RawImage::Paint(CanvasPainter& painter)
{
    painter.AddQuad(rectTransform().rect(), _uv, color(), _texture);
}
