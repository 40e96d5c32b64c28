#pragma once

#include "engine/object/Component.h"
#include "engine/text/RichText.h"

/// A text that stands in the scene, facing backwards like all flat pictures. Sizes are in world units.
class WorldText : public Component, public RichText {
public:
    WorldText();

    Color color() const { return _color; }
    void SetColor(Color color);
    /// The box around the object's place in which the text is set; parts of 0 are without end.
    Vector2 boxSize() const { return _boxSize; }
    void SetBoxSize(Vector2 size);

    void OnLateUpdate() override;

protected:
    Rect box() const override;
    void OnLooksChanged() override { _isDrawn = false; }
    void OnTextChanged() override { _isDrawn = false; }

private:
    friend struct Description<WorldText>;

    Color _color;
    Vector2 _boxSize{0};
    int _sortingOrder = 0;
    DrawList _list;
    bool _isDrawn = false;
};
