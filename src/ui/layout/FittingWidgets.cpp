/*
 * Sizes or scales rectangles to suit their text, the shape of the screen, a greatest height or the
 * visible area. The text fitter changes the rectangle's size, while the other three set a uniform
 * scale that never exceeds 1. Those that measure their own corners return to full scale first,
 * since an earlier shrink would distort the result.
 */
#include "ui/layout/FittingWidgets.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "engine/window/Screen.h"
#include "ui/layout/CameraRatioRestrictor.h"

#include <cmath>

COMPONENT(ContentFitText)
    .needs("text", &ContentFitText::_text)
    .field("fitWidth", &ContentFitText::_fitWidth)
    .field("fitHeight", &ContentFitText::_fitHeight)
    .field("minimumSize", &ContentFitText::_minimumSize);

COMPONENT(ContentRatioScaler).field("aspectRatio", &ContentRatioScaler::_aspectRatio);

COMPONENT(ScaleToKeepWithinSize)
    .field("prefferedHeight", &ScaleToKeepWithinSize::_prefferedHeight)
    .field("minScale", &ScaleToKeepWithinSize::_minScale);

COMPONENT(RectFitWithinView).field("fitWhenEnabled", &RectFitWithinView::_fitWhenEnabled);

static void SetScale(Component& component, float scale)
{
    component.transform().SetLocalScale(Vector3(scale, scale, 1));
}

// ---- To a text ----

void ContentFitText::OnEnable()
{
    _whileEnabled.To(RichText::onChanged(), this, &ContentFitText::OnTextChanged);
    Resize();
}

void ContentFitText::OnTextChanged(RichText& text)
{
    // The event reports changes of every text, not just of this one.
    if (&text == _text.get())
        Resize();
}

void ContentFitText::Resize()
{
    if (!object().activeInHierarchy())
        return;
    // Several changes in a row leave one routine waiting, which reads the size after the last of
    // them.
    StopRoutines();
    Start(FitWhenLaidOut());
}

Routine ContentFitText::FitWhenLaidOut()
{
    // The rendered size is read, and the rectangle changed, only when no rebuild is under way.
    while (Canvas::isRebuildingLayout() || Canvas::isRebuildingGraphics())
        co_await NextFrame{};
    RectTransform& rect = RectTransform::Of(object());
    Vector2 rendered = _text->renderedSize(), size = rect.size();
    if (_fitWidth)
        size.x = rendered.x;
    if (_fitHeight)
        size.y = rendered.y;
    // The minimum holds for each axis, also for one that isn't fitted to the text.
    rect.SetSize(glm::max(size, _minimumSize));
}

// ---- To the shape of the screen ----

void ContentRatioScaler::OnEnable()
{
    _whileEnabled.To<NScreenRatioChanged, &ContentRatioScaler::OnScreenRatioChanged>(this);
    UpdateScale();
}

void ContentRatioScaler::OnScreenRatioChanged(NScreenRatioChanged& message)
{
    UpdateScale(&message);
}

void ContentRatioScaler::UpdateScale(const NScreenRatioChanged* message)
{
    auto* fitter = GetInParents<CanvasCameraFitter>(true);
    // A size of zero means that the fitter hasn't measured yet; dividing by it would give no
    // usable scale.
    if (!fitter || fitter->curCanvasPixelSize() == Vector2(0))
        return;
    Vector2 size = message ? message->size : fitter->curCanvasPixelSize();
    // Designed for 16:9, a 4:3 screen gives 1.33 / 1.78 = 0.75. Wider screens would give more than
    // 1 and are held there.
    SetScale(*this, std::min(size.x / size.y / (_aspectRatio.x / _aspectRatio.y), 1.0f));
}

// ---- To a height ----

void ScaleToKeepWithinSize::ScaleToFit()
{
    SetScale(*this, 1);
    // In units of the canvas: how many pixels the screen has doesn't matter.
    float unit = transform().lossyScale().y;
    // Without children `bottom` stays infinite, the extent is negative and the scale remains 1.
    float top = RectTransform::Of(object()).worldCorners()[1].y / unit, bottom = INFINITY;
    for (SceneObject* child : object().children()) {
        auto corners = RectTransform::Of(*child).worldCorners();
        top = std::max(top, corners[1].y / unit);
        bottom = std::min(bottom, corners[0].y / unit);
    }
    float extent = std::trunc(top) - std::trunc(bottom);
    // At a preferred height of 1000, an extent of 1250 gives 0.8. An extent of 4000 would give
    // 0.25 but stops at a `_minScale` of 0.5, so it still stands out.
    if (extent > float(_prefferedHeight))
        SetScale(*this, Math::Clamp(float(_prefferedHeight) / extent, _minScale, 1));
}

// ---- To the visible part of the canvas ----

void RectFitWithinView::OnEnable()
{
    SetScale(*this, 1);
    auto query = Messenger::Ask<QScreenSizeFromCanvas>();
    // Zero stands for no usable answer, and the whole screen is taken. The size is read only here,
    // so a later change counts from the next enabling.
    _screenSize = query.size == Vector2(0) ? Screen::size() : glm::roundEven(query.size);
    if (_fitWhenEnabled)
        FitWithinView();
}

void RectFitWithinView::OnDisable()
{
    // A fit still waiting for its frame would otherwise set a scale after the reset.
    _fitRoutine.Stop();
    SetScale(*this, 1);
}

void RectFitWithinView::FitWithinView()
{
    if (object().activeInHierarchy())
        _fitRoutine.Start(this, Fit());
}

Routine RectFitWithinView::Fit()
{
    co_await NextFrame{};
    SetScale(*this, 1);
    auto corners = RectTransform::Of(object()).worldCorners();
    Vector2 low = corners[0], high = corners[2], pivot = transform().position();
    // The area is centred across and starts at the bottom, matching where the camera's bars are.
    // Corners and pivot are compared with it directly, so they have to be in screen pixels.
    Vector2 begin(std::trunc((float(Screen::width()) - _screenSize.x) / 2), 0), end = begin + _screenSize;

    float scale = 1;
    for (int axis = 0; axis < 2; ++axis) {
        float fits = 1;
        if (high[axis] > end[axis])
            fits = (end[axis] - pivot[axis]) / (high[axis] - pivot[axis]);
        if (low[axis] < begin[axis])
            fits = std::min(fits, (pivot[axis] - begin[axis]) / (pivot[axis] - low[axis]));
        // Where the pivot itself is out of sight no size would help.
        if (std::isfinite(fits) && fits > 0)
            scale = std::min(scale, fits);
    }
    SetScale(*this, scale);
}
