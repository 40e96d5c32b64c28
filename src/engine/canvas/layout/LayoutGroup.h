#pragma once

#include "engine/canvas/RectTransform.h"
#include "engine/canvas/layout/Layout.h"

#include <vector>

/// Says what its object asks of a layout, in place of what its content does.
class LayoutElement : public Component {
public:
    bool ignoreLayout() const { return _ignoreLayout; }

    // Negative parts leave the word to the content.
    Vector2 minSize() const { return _minSize; }
    Vector2 preferredSize() const { return _preferredSize; }
    Vector2 flexibleSize() const { return _flexibleSize; }
    void SetPreferredSize(Vector2 size);

    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Description<LayoutElement>;

    bool _ignoreLayout = false;
    Vector2 _minSize{-1};
    Vector2 _preferredSize{-1};
    Vector2 _flexibleSize{-1};
};

/// What acts whenever its layout is rebuilt: first along the width (axis 0), then along the height.
class LayoutController : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
};

/// Gives its own rectangle the size of what is in it.
class ContentSizeFitter : public LayoutController {
public:
    enum class Fit { Unconstrained, MinSize, PreferredSize };

    void FitAlong(int axis);

private:
    friend struct Description<ContentSizeFitter>;

    Fit _horizontalFit = Fit::Unconstrained;
    Fit _verticalFit = Fit::Unconstrained;
};

enum class Alignment {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

/// Arranges the active rectangles directly below its own.
class LayoutGroup : public LayoutController {
public:
    virtual LayoutSize Measure(int axis) const = 0;
    virtual void Arrange(int axis) = 0;

    /// Left, right, top, bottom.
    Vector4 padding() const { return _padding; }

protected:
    std::vector<RectTransform*> Members() const;
    float PaddingAlong(int axis) const
    {
        return axis == 0 ? _padding.x + _padding.y : _padding.z + _padding.w;
    }
    /// Where content of that length begins, counted from the left or the top.
    float Begin(int axis, float length) const;
    /// The share of free space that lies before the content.
    float AlignedShare(int axis) const;
    /// Puts a rectangle at a distance from the left or the top edge.
    static void PutAt(RectTransform& rect, int axis, float position);
    static void PutAt(RectTransform& rect, int axis, float position, float size);

private:
    friend struct Description<LayoutGroup>;

    Vector4 _padding{0};
    Alignment _alignment = Alignment::UpperLeft;
};

/// One beside the other, or one below the other.
class LinearLayoutGroup : public LayoutGroup {
public:
    float spacing() const { return _spacing; }
    void SetSpacing(float spacing);

    LayoutSize Measure(int axis) const override;
    void Arrange(int axis) override;

protected:
    explicit LinearLayoutGroup(int mainAxis) : _mainAxis(mainAxis) {}

private:
    friend struct Description<LinearLayoutGroup>;

    LayoutSize SizeOfMember(const RectTransform& rect, int axis) const;
    bool Controls(int axis) const { return axis == 0 ? _controlWidth : _controlHeight; }
    bool Expands(int axis) const { return axis == 0 ? _expandWidth : _expandHeight; }

    const int _mainAxis;
    float _spacing = 0;
    bool _controlWidth = false; // members get the size that they ask for, else they keep theirs
    bool _controlHeight = false;
    bool _expandWidth = false; // what is left over is shared by all
    bool _expandHeight = false;
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(0) {}
};

class VerticalLayoutGroup : public LinearLayoutGroup {
public:
    VerticalLayoutGroup() : LinearLayoutGroup(1) {}
};

/// Cells of one size, row by row.
class GridLayoutGroup : public LayoutGroup {
public:
    LayoutSize Measure(int axis) const override;
    void Arrange(int axis) override;

private:
    friend struct Description<GridLayoutGroup>;

    int ColumnsIn(float width) const;

    Vector2 _cellSize{100};
    Vector2 _spacing{0};
    int _columns = 0; // as many as fit when 0
};
