#include "engine/canvas/Graphic.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/layout/Layout.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"

COMPONENT(Graphic)
    .property("color", &Graphic::color, &Graphic::SetColor)
    .field("raycastTarget", &Graphic::_raycastTarget)
    .field("material", &Graphic::_material);

RectTransform& Graphic::rectTransform() const
{
    if (!_rectTransform)
        _rectTransform = &RectTransform::Of(object());
    return *_rectTransform;
}

Canvas* Graphic::canvas() const
{
    if (!_canvas)
        _canvas = GetInParents<Canvas>(true);
    return _canvas;
}

void Graphic::SetColor(Color color)
{
    if (color == _color)
        return;
    _color = color;
    Redraw();
}

void Graphic::SetTint(Color tint)
{
    if (tint == _tint)
        return;
    _tint = tint;
    Redraw();
}

void Graphic::SetMaterial(Material* material)
{
    _material = material;
    Redraw();
}

void Graphic::Redraw()
{
    if (!isActiveAndEnabled())
        return;
    if (Canvas* canvas = this->canvas())
        canvas->Repaint();
}

void Graphic::RedrawAndLayout()
{
    Redraw();
    Layout::OnResized(rectTransform());
}

void Graphic::OnEnable()
{
    if (Canvas* canvas = this->canvas())
        canvas->Regroup();
    Layout::OnResized(rectTransform());
}

void Graphic::OnDisable()
{
    if (Canvas* canvas = this->canvas())
        canvas->Regroup();
    Layout::OnResized(rectTransform());
}

void Graphic::OnParentChanged()
{
    if (_canvas)
        _canvas->Regroup();
    _canvas = nullptr;
    if (Canvas* canvas = isActiveAndEnabled() ? this->canvas() : nullptr)
        canvas->Regroup();
}
