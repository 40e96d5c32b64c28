#include "engine/text/WorldText.h"

#include "engine/render/Drawing.h"
#include "engine/text/DescribeText.h"

COMPONENT(WorldText)
    .with(DescribeText)
    .property("color", &WorldText::color, &WorldText::SetColor)
    .property("box", &WorldText::boxSize, &WorldText::SetBoxSize)
    .field("sortingOrder", &WorldText::_sortingOrder);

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
    return {-_boxSize.x / 2, -_boxSize.y / 2, _boxSize.x, _boxSize.y};
}

void WorldText::OnLateUpdate()
{
    if (!_isDrawn) {
        _isDrawn = true;
        _list.Clear();
        Draw(_list, _color);
    }
    Drawing::InWorld(_list, transform().matrix(), object().layer(), _sortingOrder);
}
