#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/event/Event.h"

class Scrollbar;

/// A window on something larger, moved by dragging, by the wheel and by scrollbars. Moving the content's
/// rectangle scrolls too.
class ScrollView : public Component, public IDragHandler, public IScrollHandler {
public:
    Event<Vector2> onValueChanged;

    RectTransform* content() const { return _content; }
    RectTransform* viewport() const; // its own rectangle unless set
    Scrollbar* verticalScrollbar() const { return _verticalScrollbar; }

    /// (0, 0) shows the content's lower left end, (1, 1) its upper right one.
    Vector2 normalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void SetVerticalNormalizedPosition(float position);
    void StopMoving() { _velocity = Vector2(0); }

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;
    void OnStart() override;
    void OnLateUpdate() override;

private:
    friend struct Description<ScrollView>;

    /// The content's rectangle in the viewport's space.
    Rect ContentArea() const;
    /// How much longer the content is than the window.
    Vector2 Hidden() const;
    void Move(Vector2 way);
    void ScrollTo(int axis, float position);

    Ref<RectTransform> _content;
    Ref<RectTransform> _viewport;
    bool _horizontal = false;
    bool _vertical = true;
    Ref<Scrollbar> _horizontalScrollbar;
    Ref<Scrollbar> _verticalScrollbar;
    float _scrollSensitivity = 60; // units a notch of the wheel

    bool _isDragged = false;
    Vector2 _velocity{0};
    Vector2 _dragged{0}; // since the last late update
    Vector2 _lastPosition{-1};
};
