/*
 * Draws a text in the scene from a list that is kept between frames. Changes only clear
 * `_isDrawn`; the next Draw then paints the list anew, and otherwise hands the view the one it
 * has.
 */
#include "engine/text/WorldText.h"

#include "engine/render/gpu/View.h"
#include "engine/text/DescribeText.h"

COMPONENT(WorldText)
    .base<Renderer>()
    .with(DescribeText)
    .property("color", &WorldText::color, &WorldText::SetColor)
    .property("box", &WorldText::boxSize, &WorldText::SetBoxSize);

WorldText::WorldText()
{
    SetSize(0.5f);
    SetMinSize(0.1f);
    SetMaxSize(1);
    SetAlign(TextAlign::Center);
    SetAnchor(TextAnchor::Middle);
}

void WorldText::SetColor(Color color)
{
    _color = color;
    _isDrawn = false;
}

void WorldText::SetBoxSize(Vector2 size)
{
    _boxSize = size;
    _isDrawn = false;
}

Rect WorldText::box() const
{
    // Centred on the object: a box of 4 by 2 begins at -2, -1.
    return {-_boxSize.x / 2, -_boxSize.y / 2, _boxSize.x, _boxSize.y};
}

void WorldText::Draw(View& view)
{
    if (!_isDrawn) {
        _isDrawn = true;
        _list.Clear();
        Paint(_list, _color);
    }
    view.Add(_list, *this);
}

Bounds WorldText::LocalBounds() const
{
    // Wherever it stands beside the object; letters may reach a little beyond their lines.
    Vector2 half = _boxSize / 2.0f + renderedSize() + layout().fontSize();
    return {Vector3(0), Vector3(half, 0)};
}
