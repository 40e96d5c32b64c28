#include "engine/canvas/controls/Slider.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"

#include <algorithm>
#include <cmath>

using Direction = TrackControl::Direction;
ENUM_NAMES(Direction, {Direction::LeftToRight, "LeftToRight"}, {Direction::RightToLeft, "RightToLeft"},
           {Direction::BottomToTop, "BottomToTop"}, {Direction::TopToBottom, "TopToBottom"})

COMPONENT(TrackControl)
    .base<Selectable>()
    .field("handle", &TrackControl::_handle)
    .field("direction", &TrackControl::_direction);

COMPONENT(Slider)
    .base<TrackControl>()
    .field("minValue", &Slider::_minValue)
    .field("maxValue", &Slider::_maxValue)
    .field("wholeNumbers", &Slider::_wholeNumbers)
    .field("value", &Slider::_value)
    .field("fill", &Slider::_fill);

COMPONENT(Scrollbar).base<TrackControl>().field("value", &Scrollbar::_value).field("size", &Scrollbar::_size);

// ---- The handle on its track ----

void TrackControl::OnCreate()
{
    PlaceHandle();
}

void TrackControl::PlaceHandle()
{
    float from = share() * (1 - handleLength());
    Stretch(_handle, from, from + handleLength());
}

void TrackControl::Stretch(RectTransform* rect, float from, float to) const
{
    if (!rect)
        return;
    Vector2 min = rect->anchorMin(), max = rect->anchorMax();
    min[axis()] = isReversed() ? 1 - to : from;
    max[axis()] = isReversed() ? 1 - from : to;
    rect->SetAnchors(min, max);
}

float TrackControl::ShareAt(const PointerEvent& event) const
{
    SceneObject* parent = _handle ? _handle->object().parent() : nullptr;
    Rect track = RectTransform::Of(parent ? *parent : object()).rect();
    float length = track.size()[axis()] * (1 - handleLength());
    Canvas* canvas = GetInParents<Canvas>();
    Vector3 point;
    if (length <= 0 || !canvas || !canvas->ToWorld(event.position, point))
        return share();
    Vector2 local = (parent ? *parent : object()).transform().ToLocal(point);
    float begin = axis() == 0 ? track.x : track.y;
    float end = begin + track.size()[axis()];
    return (isReversed() ? end - local[axis()] : local[axis()] - begin) / length;
}

void TrackControl::OnPointerDown(const PointerEvent& event)
{
    Selectable::OnPointerDown(event);
    if (!event.isMain() || !isUsable())
        return;
    float reach = handleLength() / std::max(1 - handleLength(), 1e-3f);
    _grip = ShareAt(event) - share();
    if (_grip >= 0 && _grip <= reach && handleLength() > 0)
        return; // taken by the handle itself
    _grip = reach / 2;
    OnDrag(event);
}

void TrackControl::OnDrag(const PointerEvent& event)
{
    if (event.isMain() && isUsable())
        SetShare(Math::Clamp01(ShareAt(event) - _grip));
}

void TrackControl::OnMove(MoveDirection direction)
{
    bool isHorizontal = direction == MoveDirection::Left || direction == MoveDirection::Right;
    bool isForward = direction == MoveDirection::Right || direction == MoveDirection::Up;
    bool isAlong = isHorizontal == (axis() == 0);
    if (!isAlong || !isUsable())
        return Selectable::OnMove(direction);
    SetShare(Math::Clamp01(share() + (isForward != isReversed() ? step() : -step())));
}

// ---- Slider ----

float Slider::share() const
{
    return Math::InverseLerp(_minValue, _maxValue, _value);
}

void Slider::SetShare(float share)
{
    SetValue(_minValue + (_maxValue - _minValue) * share);
}

float Slider::step() const
{
    return _wholeNumbers ? 1 / std::max(_maxValue - _minValue, 1.0f) : 0.1f;
}

void Slider::SetValue(float value)
{
    value = Math::Clamp(value, _minValue, _maxValue);
    if (_wholeNumbers)
        value = std::round(value);
    if (value == _value)
        return;
    _value = value;
    PlaceHandle();
    onValueChanged(value);
}

void Slider::PlaceHandle()
{
    TrackControl::PlaceHandle();
    Stretch(_fill, 0, share());
}

// ---- Scrollbar ----

void Scrollbar::SetValue(float value)
{
    value = Math::Clamp01(value);
    if (value == _value)
        return;
    _value = value;
    PlaceHandle();
    onValueChanged(value);
}

void Scrollbar::SetSize(float size)
{
    size = Math::Clamp01(size);
    if (size == _size)
        return;
    _size = size;
    PlaceHandle();
}
