/*
 * Anchors its object to the safe part of the screen, or to a given part of the canvas. Each update
 * measures canvas and area, and applies them only if they differ from what was applied last. The
 * ignorers found among the children at the start then get the same area, and use it to reach back
 * out over the whole canvas.
 */
#include "ui/effects/UISafeArea.h"

#include "core/utils/RectTransformExtender.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/window/Screen.h"

COMPONENT(UISafeArea)
    .field("isOverridingSafeArea", &UISafeArea::_isOverridingSafeArea)
    .field("overrideRect", &UISafeArea::_overrideRect)
    .showIf("isOverridingSafeArea")
    .field("canvasRef", &UISafeArea::_canvasRef);

COMPONENT(UISafeAreaIgnorer).field("contentSafeArea", &UISafeAreaIgnorer::_contentSafeArea);

void UISafeArea::OnStart()
{
    if (!_canvasRef)
        _canvasRef = Get<Canvas>();
    if (!_canvasRef)
        Log::Content(object().path(), "UISafeArea needs a canvas, set or on the same object");
    for (UISafeAreaIgnorer* each : object().GetAllInChildren<UISafeAreaIgnorer>(true))
        _ignorers.push_back(each);
    Redraw();
}

void UISafeArea::OnUpdate()
{
    if (_canvasRef && Measure() != _applied)
        Redraw();
}

void UISafeArea::SetOverride(bool isOverridingSafeArea, Rect overrideRect)
{
    _isOverridingSafeArea = isOverridingSafeArea;
    if (isOverridingSafeArea)
        _overrideRect = overrideRect;
    Redraw();
}

void UISafeArea::Redraw()
{
    if (_canvasRef)
        Apply(Measure());
}

UISafeArea::Place UISafeArea::Measure() const
{
    Vector2 canvas = _canvasRef->pixelRect().size();
    // The override is given in shares of the canvas: with a height of 2000 pixels, y 0.05 and
    // height 0.9 become 100 and 1800.
    const Rect& shares = _overrideRect;
    if (_isOverridingSafeArea)
        return {
            canvas,
            {shares.x * canvas.x, shares.y * canvas.y, shares.width * canvas.x, shares.height * canvas.y}};
    return {canvas, Screen::safeArea()};
}

void UISafeArea::Apply(const Place& place)
{
    // Stored even if the canvas has no size yet; once it gets one, the measure differs and
    // OnUpdate tries again.
    _applied = place;
    if (place.canvas.x <= 0 || place.canvas.y <= 0)
        return; // not laid out yet
    // Pixels become shares of the parent: 100 and 1900 of 2000 are the anchors 0.05 and 0.95.
    RectTransform::Of(object()).SetAnchors(Vector2(place.area.x, place.area.y) / place.canvas,
                                           Vector2(place.area.xMax(), place.area.yMax()) / place.canvas);
    for (const Ref<UISafeAreaIgnorer>& each : _ignorers)
        if (each)
            each->SetSafeArea(place.area, place.canvas, _canvasRef->scaleFactor());
}

/// Over all of its parent but for margins.
static void Stretch(RectTransform& rect, Vector2 lowerLeft, Vector2 upperRight)
{
    rect.SetAnchors({0, 0}, {1, 1});
    RectTransformExtender::SetLeft(rect, lowerLeft.x);
    RectTransformExtender::SetBottom(rect, lowerLeft.y);
    RectTransformExtender::SetRight(rect, upperRight.x);
    RectTransformExtender::SetTop(rect, upperRight.y);
}

void UISafeAreaIgnorer::SetSafeArea(Rect safeAreaPixel, Vector2 canvasPixelSize, float canvasScaleFactor)
{
    // Margins are in canvas units, not pixels. With 100 pixels free below and a scale factor of 2,
    // the lower margin is 50.
    Vector2 lowerLeft = Vector2(safeAreaPixel.x, safeAreaPixel.y) / canvasScaleFactor;
    Vector2 upperRight =
        (canvasPixelSize - Vector2(safeAreaPixel.xMax(), safeAreaPixel.yMax())) / canvasScaleFactor;
    // Negative margins push the edges out by just what the safe area took away. The content gets
    // the same margins as positive ones and so lands inside the safe area again.
    Stretch(RectTransform::Of(object()), -lowerLeft, -upperRight);
    if (_contentSafeArea)
        Stretch(*_contentSafeArea, lowerLeft, upperRight);
}

void UISafeAreaIgnorer::OnDestroy()
{
    // Without the negative margins the object merely fills its parent again.
    Stretch(RectTransform::Of(object()), Vector2(0), Vector2(0));
}
