#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/event/Event.h"
#include "engine/text/RichText.h"

/// A text on a canvas, set in its object's rectangle.
class Label : public Graphic, public RichText {
public:
    /// Each new text, before it is first seen.
    static Event<Label&>& onAppeared();

    Vector2 preferredSize() const override { return {preferredWidth(), preferredHeight()}; }
    void Paint(CanvasPainter& painter) override;
    void OnCreate() override { onAppeared()(*this); }

protected:
    Rect box() const override { return rectTransform().rect(); }
    void OnLooksChanged() override { Redraw(); }
    void OnTextChanged() override { RedrawAndLayout(); }
};
