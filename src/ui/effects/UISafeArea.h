#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

class Canvas;

/// Keeps its rectangle, directly below a canvas, where no notch or rounded corner of the screen hides it.
class UISafeArea : public Component {
public:
    /// Another area in place of the device's, in shares of the canvas.
    void SetOverride(bool isOverridingSafeArea, Rect overrideRect = {});
    void Redraw();

    void OnStart() override;
    void OnUpdate() override;

private:
    friend struct Description<UISafeArea>;

    /// Where the rectangle is to be, in pixels of a canvas.
    struct Place {
        Vector2 canvas{0};
        Rect area;

        bool operator==(const Place&) const = default;
    };
    Place Measure() const;
    void Apply(const Place& place);

    bool _isOverridingSafeArea = false;
    Rect _overrideRect{0, 0, 1, 1};
    Ref<Canvas> _canvasRef; // the one on the same object unless set

    Place _applied;
    std::vector<Ref<class UISafeAreaIgnorer>> _ignorers; // those that were there at the start
};

/// Below a `UISafeArea`, reaches over the whole canvas again, for backgrounds.
class UISafeAreaIgnorer : public Component {
public:
    void SetSafeArea(Rect safeAreaPixel, Vector2 canvasPixelSize, float canvasScaleFactor);

    void OnDestroy() override;

private:
    friend struct Description<UISafeAreaIgnorer>;

    Ref<class RectTransform> _contentSafeArea; // stays inside the safe area
};
