#include "engine/canvas/controls/ScrollView.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/controls/Slider.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <cmath>

COMPONENT(ScrollView)
    .field("content", &ScrollView::_content)
    .field("viewport", &ScrollView::_viewport)
    .field("horizontal", &ScrollView::_horizontal)
    .field("vertical", &ScrollView::_vertical)
    .field("horizontalScrollbar", &ScrollView::_horizontalScrollbar)
    .field("verticalScrollbar", &ScrollView::_verticalScrollbar)
    .field("scrollSensitivity", &ScrollView::_scrollSensitivity);

static constexpr float slowing = 0.135f; // of the speed is left after a second

RectTransform* ScrollView::viewport() const
{
    return _viewport ? _viewport.get() : &RectTransform::Of(object());
}

void ScrollView::OnStart()
{
    if (_horizontalScrollbar)
        _horizontalScrollbar->onValueChanged.Add(this, [this](float value) { ScrollTo(0, value); });
    if (_verticalScrollbar)
        _verticalScrollbar->onValueChanged.Add(this, [this](float value) { ScrollTo(1, value); });
}

Rect ScrollView::ContentArea() const
{
    std::array<Vector3, 4> corners = _content->worldCorners();
    Vector2 a = viewport()->transform().ToLocal(corners[0]);
    Vector2 b = viewport()->transform().ToLocal(corners[2]);
    return {a.x, a.y, b.x - a.x, b.y - a.y};
}

Vector2 ScrollView::Hidden() const
{
    return _content ? glm::max(ContentArea().size() - viewport()->size(), Vector2(0)) : Vector2(0);
}

Vector2 ScrollView::normalizedPosition() const
{
    Vector2 hidden = Hidden();
    Vector2 position(0, 1);
    if (!_content)
        return position;
    Rect window = viewport()->rect(), area = ContentArea();
    if (hidden.x > 0)
        position.x = (window.x - area.x) / hidden.x;
    if (hidden.y > 0)
        position.y = (window.y - area.y) / hidden.y;
    return position;
}

void ScrollView::ScrollTo(int axis, float position)
{
    if (!_content)
        return;
    Vector2 way(0);
    way[axis] = (normalizedPosition()[axis] - position) * Hidden()[axis];
    Move(way);
}

void ScrollView::SetNormalizedPosition(Vector2 position)
{
    StopMoving();
    ScrollTo(0, position.x);
    ScrollTo(1, position.y);
}

void ScrollView::SetVerticalNormalizedPosition(float position)
{
    StopMoving();
    ScrollTo(1, position);
}

void ScrollView::Move(Vector2 way)
{
    if (way != Vector2(0))
        _content->SetAnchoredPosition(_content->anchoredPosition() + way);
}

void ScrollView::OnBeginDrag(const PointerEvent& event)
{
    _isDragged = event.isMain();
    StopMoving();
}

void ScrollView::OnDrag(const PointerEvent& event)
{
    Canvas* canvas = GetInParents<Canvas>();
    Vector3 from, to;
    if (!_isDragged || !_content || !canvas || !canvas->ToWorld(event.position - event.delta, from) ||
        !canvas->ToWorld(event.position, to))
        return;
    Vector2 way =
        Vector2(viewport()->transform().ToLocal(to)) - Vector2(viewport()->transform().ToLocal(from));
    way *= Vector2(_horizontal, _vertical);
    _dragged += way;
    Move(way);
}

void ScrollView::OnEndDrag(const PointerEvent&)
{
    _isDragged = false;
}

void ScrollView::OnScroll(const PointerEvent& event)
{
    if (!_content)
        return;
    StopMoving();
    // A wheel without a sideways notch moves what can only go sideways.
    float along = event.scrollDelta.x != 0 || _vertical ? -event.scrollDelta.x : event.scrollDelta.y;
    Move(Vector2(_horizontal ? along : 0, _vertical ? -event.scrollDelta.y : 0) * _scrollSensitivity);
}

void ScrollView::OnLateUpdate()
{
    if (!_content)
        return;
    float delta = Time::realDelta();
    if (_isDragged) {
        if (delta > 0)
            _velocity = glm::mix(_velocity, _dragged / delta, std::min(1.0f, delta * 10));
        _dragged = Vector2(0);
    } else if (_velocity != Vector2(0)) {
        _velocity *= std::pow(slowing, delta);
        if (glm::length(_velocity) < 1)
            StopMoving();
        Move(_velocity * delta);
    }

    // The content's ends never come inside the window; what is shorter stays at the upper left.
    Rect window = viewport()->rect(), area = ContentArea();
    Vector2 hidden = Hidden(), inside = glm::clamp(normalizedPosition(), 0.0f, 1.0f);
    Vector2 low(window.x - inside.x * hidden.x, window.y - inside.y * hidden.y);
    if (hidden.y <= 0)
        low.y = window.yMax() - area.height;
    Vector2 way = low - Vector2(area.x, area.y);
    if (glm::length(way) > 0.01f) {
        StopMoving();
        Move(way * Vector2(_horizontal, _vertical));
    }
    if (inside != _lastPosition) {
        _lastPosition = inside;
        onValueChanged(inside);
    }
    for (int axis : {0, 1})
        if (Scrollbar* bar = axis == 0 ? _horizontalScrollbar : _verticalScrollbar) {
            bar->object().SetActive(hidden[axis] > 0);
            bar->SetSize(viewport()->size()[axis] / std::max(ContentArea().size()[axis], 1e-3f));
            bar->SetValue(inside[axis]);
        }
}
