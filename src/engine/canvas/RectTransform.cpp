/*
 * Works out a rectangle's size and local position from its parent's rectangle and hands changes of
 * size down to the children. Most setters change an input and run Place, which calls Resized when
 * the size came out different; that tells the layout and places each child in turn. The
 * transform's position is shared with code outside: `_placed` remembers what was written last, so
 * a move made elsewhere is noticed when the anchored position is next read.
 */
#include "engine/canvas/RectTransform.h"

#include "engine/canvas/layout/Layout.h"
#include "engine/object/Describe.h"

COMPONENT(RectTransform)
    .property("anchorMin", &RectTransform::anchorMin, &RectTransform::SetAnchorMin)
    .property("anchorMax", &RectTransform::anchorMax, &RectTransform::SetAnchorMax)
    .property("pivot", &RectTransform::pivot, &RectTransform::SetPivot)
    .property("sizeDelta", &RectTransform::sizeDelta, &RectTransform::SetSizeDelta)
    .property("offsetMin", &RectTransform::offsetMin, &RectTransform::SetOffsetMin)
    .property("offsetMax", &RectTransform::offsetMax, &RectTransform::SetOffsetMax)
    .property("anchoredPosition", &RectTransform::anchoredPosition, &RectTransform::SetAnchoredPosition);

RectTransform& RectTransform::Of(SceneObject& object)
{
    RectTransform* found = object.Get<RectTransform>();
    return found ? *found : object.Add<RectTransform>();
}

void RectTransform::OnCreate()
{
    Place();
}

void RectTransform::OnEnable()
{
    Layout::OnResized(*this);
}

void RectTransform::OnDisable()
{
    Layout::OnResized(*this);
}

void RectTransform::OnParentChanged()
{
    // `_parent` is still the former parent here; Place replaces it.
    if (_parent)
        Layout::OnResized(*_parent); // what it leaves behind moves together
    Place();
    Layout::OnResized(*this);
}

void RectTransform::Place()
{
    // Must come before `_hook` changes: a transform that was moved from outside is measured
    // against the old hook.
    _anchoredPosition = anchoredPosition();
    SceneObject* above = object().parent();
    _parent = above ? above->Get<RectTransform>() : nullptr;
    Rect area = _parent ? _parent->rect() : Rect{};
    Vector2 low = Vector2(area.x, area.y) + _anchorMin * area.size();
    Vector2 high = Vector2(area.x, area.y) + _anchorMax * area.size();
    // With a parent from -200 to 200, anchors 0 and 1 and a size delta of -20, the width is 400 -
    // 20 = 380; a pivot of 0.5 puts the hook at 0.
    Vector2 size = high - low + _sizeDelta;
    _hook = low + (high - low) * _pivot;
    _placed = _hook + _anchoredPosition;
    // Set before Resized, as the children ask for this rectangle and would otherwise have it
    // placed again.
    _isPlaced = true;
    transform().SetLocalPosition(Vector3(_placed, transform().localPosition().z));

    // Children hang in this rectangle's own space, so a move alone does not concern them.
    if (size == _size)
        return;
    _size = size;
    Resized();
}

void RectTransform::Resized()
{
    ++_version;
    Layout::OnResized(*this);
    for (SceneObject* child : object().children())
        if (auto* rect = child->Get<RectTransform>())
            rect->Place();
}

Rect RectTransform::rect() const
{
    // A child or the layout may ask before OnCreate has placed it.
    if (!_isPlaced)
        const_cast<RectTransform*>(this)->Place();
    return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y};
}

Vector2 RectTransform::anchoredPosition() const
{
    Vector2 position = transform().localPosition();
    // Any position other than the one written last was set from outside and counts from the hook.
    return position == _placed ? _anchoredPosition : position - _hook;
}

void RectTransform::SetAnchoredPosition(Vector2 position)
{
    // The hook is known only after the first placing.
    if (!_isPlaced)
        Place();
    _anchoredPosition = position;
    _placed = _hook + position;
    transform().SetLocalPosition(Vector3(_placed, transform().localPosition().z));
}

void RectTransform::SetAnchorMin(Vector2 anchor)
{
    SetAnchors(anchor, _anchorMax);
}

void RectTransform::SetAnchorMax(Vector2 anchor)
{
    SetAnchors(_anchorMin, anchor);
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max)
{
    _anchorMin = min;
    _anchorMax = max;
    Place();
}

void RectTransform::SetPivot(Vector2 pivot)
{
    if (pivot == _pivot)
        return;
    _pivot = pivot;
    Place();
    // Place stops early when the size stays the same, yet a pivot going from 0.5 to 0 shifts the
    // left edge of a width of 100 from -50 to 0.
    Resized(); // everything inside hangs elsewhere
}

void RectTransform::SetSizeDelta(Vector2 delta)
{
    _sizeDelta = delta;
    Place();
}

void RectTransform::SetSize(Vector2 size)
{
    // The area between the anchors stays as it is, so the difference goes straight into the delta:
    // from 80 wide with delta -20 to 100 wide gives delta 0.
    SetSizeDelta(_sizeDelta + size - this->size());
}

Vector2 RectTransform::offsetMin() const
{
    return anchoredPosition() - _sizeDelta * _pivot;
}

Vector2 RectTransform::offsetMax() const
{
    return anchoredPosition() + _sizeDelta * (1.0f - _pivot);
}

void RectTransform::SetOffsetMin(Vector2 offset)
{
    Vector2 moved = offset - offsetMin();
    // Keeps the upper right corner still. With delta 100, pivot 0.5 and position 0, moving the
    // offset from -50 to -30 gives position 10 and delta 80, and the upper offset remains 10 + 40
    // = 50.
    Vector2 position = anchoredPosition() + moved * (1.0f - _pivot);
    SetSizeDelta(_sizeDelta - moved);
    SetAnchoredPosition(position);
}

void RectTransform::SetOffsetMax(Vector2 offset)
{
    Vector2 moved = offset - offsetMax();
    Vector2 position = anchoredPosition() + moved * _pivot;
    SetSizeDelta(_sizeDelta + moved);
    SetAnchoredPosition(position);
}

std::array<Vector3, 4> RectTransform::localCorners() const
{
    Rect r = rect();
    return {Vector3(r.x, r.y, 0), Vector3(r.x, r.yMax(), 0), Vector3(r.xMax(), r.yMax(), 0),
            Vector3(r.xMax(), r.y, 0)};
}

std::array<Vector3, 4> RectTransform::worldCorners() const
{
    std::array<Vector3, 4> corners = localCorners();
    for (Vector3& corner : corners)
        corner = transform().ToWorld(corner);
    return corners;
}
