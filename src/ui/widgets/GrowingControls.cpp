/*
 * Makes controls grow while they are selected or hovered over, and shrink back afterwards.
 * SelectableGrowing notes the authored extent once and tweens towards it or beyond it through
 * extent and SetExtent, while its subclasses settle how much to grow. Selecty does the like for
 * the handle of a scrollbar or slider and changes its alpha as well. The event handlers also call
 * those of their base, so the usual behaviour of the control is kept.
 */
#include "ui/widgets/GrowingControls.h"

#include "core/messages/ScreenMessages.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "input/navigation/InputDeviceDetector.h"

#include <cmath>

COMPONENT(SelectableGrowing).base<SelectableNotifying>().field("tweenTime", &SelectableGrowing::_tweenTime);
COMPONENT(SelectableLocalScaly).base<SelectableGrowing>();
COMPONENT(SelectableScaly).base<SelectableGrowing>();

void SelectableGrowing::OnCreate()
{
    SelectableNotifying::OnCreate();
    // Has to be read before anything has grown, as all later sizes are measured from it. The
    // growth depends on the width alone.
    _oriScale = extent();
    _growScale = GrowthOf(_oriScale.x);
}

// The growth is added to the authored extent and not to the current one, so growing twice doesn't
// add up and a growth of 0 leads back to the start.
void SelectableGrowing::ScaleBtn(float growth)
{
    if (object().activeInHierarchy())
        _scaleTween = Tween::Value(this, &SelectableGrowing::extent, &SelectableGrowing::SetExtent,
                                   _oriScale + growth, _tweenTime)
                          .SetEase(Ease::OutQuart)
                          .SetRealTime();
}

void SelectableGrowing::OnSelect()
{
    SelectableNotifying::OnSelect();
    ScaleBtn(_growScale);
}

void SelectableGrowing::OnDeselect()
{
    SelectableNotifying::OnDeselect();
    ScaleBtn(0);
}

void SelectableGrowing::OnPointerEnter(const PointerEvent& event)
{
    SelectableNotifying::OnPointerEnter(event);
    // A list that is scrolled by keys or a gamepad moves its rows below a mouse that rests.
    ControllerType device = InputDeviceDetector::currentType();
    // Only the growth and the hover message are left out; the base has already been told about the
    // pointer.
    if (device == ControllerType::Keyboard || device == ControllerType::Gamepad)
        return;
    ScaleBtn(_growScale);
    Messenger::Dispatch(NButtonHover{});
}

void SelectableGrowing::OnPointerExit(const PointerEvent& event)
{
    SelectableNotifying::OnPointerExit(event);
    ScaleBtn(0);
}

void SelectableGrowing::OnPointerUp(const PointerEvent& event)
{
    SelectableNotifying::OnPointerUp(event);
    ScaleBtn(0);
}

void SelectableGrowing::OnDisable()
{
    SelectableNotifying::OnDisable();
    // The tween has to end first, or it could overwrite the extent that is put back. It is put
    // back at once, because ScaleBtn does nothing on an inactive object.
    _scaleTween.Kill();
    SetExtent(_oriScale);
}

void SelectableLocalScaly::OnSelect()
{
    SelectableGrowing::OnSelect();
    Messenger::Dispatch(NLocalScalySelected{});
}

void SelectableLocalScaly::SetExtent(Vector2 extent)
{
    // The extent covers x and y only, so the depth is passed on unchanged.
    transform().SetLocalScale(Vector3(extent, transform().localScale().z));
}

float SelectableLocalScaly::GrowthOf(float width) const
{
    // A third of the width, rounded to a tenth: a width of 1 gives 3.33, rounded to 3, and so 0.3,
    // which makes the control grow to 1.3. Widths that come out below half a tenth don't grow at
    // all.
    return 0.1f * std::nearbyint(width / 3 * 10);
}

float SelectableScaly::GrowthOf(float width) const
{
    // A sixth of the width, rounded in the same way: 100 gives 166.7, rounded to 167, and so a
    // growth of 16.7.
    return 0.1f * std::nearbyint(width / 6 * 10);
}

// ---- Handles ----

COMPONENT(ScrollbarSelecty)
    .base<Scrollbar>()
    .field("alphaDeselected", &ScrollbarSelecty::_alphaDeselected)
    .field("tweenTime", &ScrollbarSelecty::_tweenTime);

COMPONENT(SliderSelecty)
    .base<Slider>()
    .field("alphaDeselected", &SliderSelecty::_alphaDeselected)
    .field("tweenTime", &SliderSelecty::_tweenTime);

template <class Track>
void Selecty<Track>::OnCreate()
{
    Track::OnCreate();
    RectTransform* handle = this->handle();
    if (!handle)
        return;
    _oriScale = handle->sizeDelta();
    // The growth is a share of the actual width, while the tween later works on sizeDelta, which
    // can differ from it.
    _growScale = handle->size().x * _growth;
    _cG = handle->template Get<CanvasGroup>();
    // The handle starts out dimmed, as nothing is selected yet. Without a CanvasGroup only its
    // size will change.
    if (_cG)
        _cG->SetAlpha(_alphaDeselected);
}

template <class Track>
void Selecty<Track>::ScaleHandle(float width)
{
    // The width is an end value for sizeDelta, not an amount to add; the height stays as authored.
    if (RectTransform* handle = this->handle())
        _scaleTween = Tween::Value(handle, &RectTransform::sizeDelta, &RectTransform::SetSizeDelta,
                                   Vector2(width, _oriScale.y), _tweenTime)
                          .SetEase(Ease::OutQuart)
                          .SetRealTime();
}

template <class Track>
void Selecty<Track>::AlphaHandle(float alpha)
{
    if (_cG)
        _alphaTween = Tween::Fade(*_cG, alpha, _tweenTime).SetRealTime();
}

// Ties size and alpha together for selecting and pressing. Hovering over a slider calls Grow and
// Shrink directly, so it leaves the alpha alone.
template <class Track>
void Selecty<Track>::Light(bool isInUse)
{
    isInUse ? Grow() : Shrink();
    AlphaHandle(isInUse ? 1 : _alphaDeselected);
}

template <class Track>
void Selecty<Track>::OnSelect()
{
    Track::OnSelect();
    Light(true);
}

template <class Track>
void Selecty<Track>::OnDeselect()
{
    Track::OnDeselect();
    Light(false);
}

template <class Track>
void Selecty<Track>::OnPointerDown(const PointerEvent& event)
{
    Track::OnPointerDown(event);
    Light(true);
}

template <class Track>
void Selecty<Track>::OnPointerUp(const PointerEvent& event)
{
    Track::OnPointerUp(event);
    Light(false);
}

// The member bodies are in this source file, so other files can link only against the tracks named
// here. A new kind of track needs its own line, placed after all the definitions above.
template class Selecty<Scrollbar>;
template class Selecty<Slider>;

void SliderSelecty::OnSelect()
{
    // The message goes out before the slider itself reacts, whereas onSelected is called once the
    // base has handled the selection and the handle has begun to light up.
    Messenger::Dispatch(NSliderSelectySelected{});
    Selecty::OnSelect();
    onSelected(transform());
}

void SliderSelecty::OnDeselect()
{
    Selecty::OnDeselect();
    onDeselected(transform());
}

void SliderSelecty::OnPointerEnter(const PointerEvent& event)
{
    Selecty::OnPointerEnter(event);
    Grow();
    Messenger::Dispatch(NButtonHover{});
}

void SliderSelecty::OnPointerExit(const PointerEvent& event)
{
    Selecty::OnPointerExit(event);
    Shrink();
}
