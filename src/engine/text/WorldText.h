#pragma once

#include "engine/render/Renderer.h"
#include "engine/text/RichText.h"

/// A text that stands in the scene, around its object. Sizes are in world units.
class WorldText : public Renderer, public RichText {
public:
    WorldText();

    Color color() const { return _color; }
    void SetColor(Color color);
    /// The area in which it is set; parts of 0 are without end.
    Vector2 boxSize() const { return _boxSize; }
    void SetBoxSize(Vector2 size);

    void Draw(View& view) override;

protected:
    Bounds LocalBounds() const override;
    Rect box() const override;
    void OnLooksChanged() override { _isDrawn = false; }
    void OnTextChanged() override { _isDrawn = false; }

private:
    Color _color;
    Vector2 _boxSize{0};
    DrawList _list;
    bool _isDrawn = false;
};
