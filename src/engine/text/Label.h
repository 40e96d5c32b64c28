#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/text/RichText.h"

/// A text on a canvas, set in its object's rectangle.
class Label : public Graphic, public RichText {
public:
    Vector2 preferredSize() const override { return {preferredWidth(), preferredHeight()}; }
    void Paint(CanvasPainter& painter) override;

protected:
    Rect box() const override { return rectTransform().rect(); }
    void OnLooksChanged() override { Redraw(); }
    void OnTextChanged() override { RedrawAndLayout(); }
};
