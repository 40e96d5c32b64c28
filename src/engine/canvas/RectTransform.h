#pragma once

#include "engine/object/Component.h"
#include "engine/object/SceneObject.h"

#include <array>

/// The place of an object on a canvas: a rectangle that hangs on its parent's rectangle by two anchors. It
/// moves the object's transform, whose position is the rectangle's pivot; moving the transform moves the
/// rectangle.
class RectTransform final : public Component {
public:
    /// The object's rectangle; it gets one when it has none.
    static RectTransform& Of(SceneObject& object);

    /// Shares of the parent's rectangle, (0, 0) at its lower left. Changing them keeps size delta and
    /// anchored position.
    Vector2 anchorMin() const { return _anchorMin; }
    Vector2 anchorMax() const { return _anchorMax; }
    void SetAnchorMin(Vector2 anchor);
    void SetAnchorMax(Vector2 anchor);
    void SetAnchors(Vector2 min, Vector2 max);

    /// The share of its own size at which the rectangle is held, turned and scaled.
    Vector2 pivot() const { return _pivot; }
    void SetPivot(Vector2 pivot);

    /// From the anchors to the pivot.
    Vector2 anchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);

    /// How much larger it is than the area between its anchors.
    Vector2 sizeDelta() const { return _sizeDelta; }
    void SetSizeDelta(Vector2 delta);

    /// From the lower left anchor to the lower left corner, and the same at the upper right.
    Vector2 offsetMin() const;
    Vector2 offsetMax() const;
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);

    Vector2 size() const { return rect().size(); }
    /// Sets the size delta so that the rectangle has that size now.
    void SetSize(Vector2 size);

    /// In its own space: the pivot is at (0, 0).
    Rect rect() const;

    /// Bottom-left, top-left, top-right, bottom-right.
    std::array<Vector3, 4> localCorners() const;
    std::array<Vector3, 4> worldCorners() const;

    /// Grows whenever its place in the world or its size may have changed.
    uint32_t version() const { return _version + transform().version(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    /// Fits size and position to the parent, and the rectangles below to this one.
    void Place();
    void Resized();

    Vector2 _anchorMin{0.5f};
    Vector2 _anchorMax{0.5f};
    Vector2 _pivot{0.5f};
    Vector2 _sizeDelta{100};
    Vector2 _anchoredPosition{0};
    Vector2 _hook{0};   // where on the parent the anchored position begins, in the parent's space
    Vector2 _placed{0}; // the local position that was set last
    Vector2 _size{100};
    bool _isPlaced = false;
    Ref<RectTransform> _parent;
    uint32_t _version = 0; // of size and pivot
};
