#pragma once

#include "engine/canvas/RectTransform.h"
#include "engine/math/Math.h"

class Canvas;
class CanvasPainter;
class Material;

/// Something visible in a rectangle of a canvas: a picture, a text.
class Graphic : public Component {
public:
    Color color() const { return _color; }
    void SetColor(Color color);

    /// Multiplies whatever it draws: the looks of a control in its present state.
    Color tint() const { return _tint; }
    void SetTint(Color tint);

    /// For special effects; the plain one when none. Change its values on a copy of one's own, then redraw.
    Material* material() const { return _material; }
    void SetMaterial(Material* material);

    /// Whether the pointer hits it.
    bool raycastTarget() const { return _raycastTarget; }
    void SetRaycastTarget(bool isTarget) { _raycastTarget = isTarget; }

    RectTransform& rectTransform() const;
    /// The nearest canvas on or above its object.
    Canvas* canvas() const;

    /// The size that it would like to have in a layout; a negative part has no opinion. The width is asked
    /// for and set before the height.
    virtual Vector2 preferredSize() const { return Vector2(-1); }

    /// To be drawn anew because its looks changed. Changes of place and size are noticed without it.
    void Redraw();
    /// The same where its preferred size may have changed too.
    void RedrawAndLayout();

    /// Draws itself in the space of its rectangle. Called only when something on its canvas changed.
    virtual void Paint(CanvasPainter& painter) = 0;

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    friend struct Description<Graphic>;

    Color _color;
    Color _tint;
    Ref<Material> _material;
    bool _raycastTarget = true;
    mutable Ref<RectTransform> _rectTransform;
    mutable Ref<Canvas> _canvas;
};
