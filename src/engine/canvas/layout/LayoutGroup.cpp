/*
 * Describes the layout components to the engine and works out sizes and positions for fitted
 * rectangles, rows, columns and grids. Enabling, disabling or reparenting a controller only marks
 * its rectangle; the rebuild then calls back for one axis at a time. Measuring adds up what the
 * members ask, padding included, while arranging divides the size that the group has at that
 * moment among the same members. A group's own size along an axis must therefore be settled before
 * it arranges along it.
 */
#include "engine/canvas/layout/LayoutGroup.h"

#include "engine/object/Describe.h"

#include <algorithm>
#include <cmath>

ENUM_NAMES(ContentSizeFitter::Fit, {ContentSizeFitter::Fit::Unconstrained, "Unconstrained"},
           {ContentSizeFitter::Fit::MinSize, "MinSize"},
           {ContentSizeFitter::Fit::PreferredSize, "PreferredSize"})
ENUM_NAMES(Alignment, {Alignment::UpperLeft, "UpperLeft"}, {Alignment::UpperCenter, "UpperCenter"},
           {Alignment::UpperRight, "UpperRight"}, {Alignment::MiddleLeft, "MiddleLeft"},
           {Alignment::MiddleCenter, "MiddleCenter"}, {Alignment::MiddleRight, "MiddleRight"},
           {Alignment::LowerLeft, "LowerLeft"}, {Alignment::LowerCenter, "LowerCenter"},
           {Alignment::LowerRight, "LowerRight"})

COMPONENT(LayoutElement)
    .field("ignoreLayout", &LayoutElement::_ignoreLayout)
    .field("minSize", &LayoutElement::_minSize)
    .field("preferredSize", &LayoutElement::_preferredSize)
    .field("flexibleSize", &LayoutElement::_flexibleSize);

COMPONENT(ContentSizeFitter)
    .field("horizontalFit", &ContentSizeFitter::_horizontalFit)
    .field("verticalFit", &ContentSizeFitter::_verticalFit);

COMPONENT(LayoutGroup).field("padding", &LayoutGroup::_padding).field("alignment", &LayoutGroup::_alignment);

COMPONENT(LinearLayoutGroup)
    .base<LayoutGroup>()
    .field("spacing", &LinearLayoutGroup::_spacing)
    .field("controlWidth", &LinearLayoutGroup::_controlWidth)
    .field("controlHeight", &LinearLayoutGroup::_controlHeight)
    .field("expandWidth", &LinearLayoutGroup::_expandWidth)
    .field("expandHeight", &LinearLayoutGroup::_expandHeight);

COMPONENT(HorizontalLayoutGroup).base<LinearLayoutGroup>();
COMPONENT(VerticalLayoutGroup).base<LinearLayoutGroup>();

COMPONENT(GridLayoutGroup)
    .base<LayoutGroup>()
    .field("cellSize", &GridLayoutGroup::_cellSize)
    .field("spacing", &GridLayoutGroup::_spacing)
    .field("columns", &GridLayoutGroup::_columns);

static void Mark(const Component& component)
{
    Layout::MarkForRebuild(RectTransform::Of(component.object()));
}

// ---- What an object asks ----

void LayoutElement::OnEnable()
{
    Mark(*this);
}

void LayoutElement::OnDisable()
{
    Mark(*this);
}

void LayoutElement::SetPreferredSize(Vector2 size)
{
    if (_preferredSize == size)
        return;
    _preferredSize = size;
    Mark(*this);
}

// ---- Those that arrange ----

void LayoutController::OnEnable()
{
    Mark(*this);
}

void LayoutController::OnDisable()
{
    Mark(*this);
}

void LayoutController::OnParentChanged()
{
    Mark(*this);
}

void ContentSizeFitter::FitAlong(int axis)
{
    Fit fit = axis == 0 ? _horizontalFit : _verticalFit;
    if (fit == Fit::Unconstrained)
        return;
    RectTransform& rect = RectTransform::Of(object());
    LayoutSize asked = Layout::SizeOf(rect, axis);
    Vector2 size = rect.size();
    // Only this axis is replaced; the other keeps its present length until its own pass.
    size[axis] = fit == Fit::MinSize ? asked.min : asked.preferred;
    rect.SetSize(size);
}

std::vector<RectTransform*> LayoutGroup::Members() const
{
    std::vector<RectTransform*> members;
    for (SceneObject* child : object().children()) {
        bool isShown = child->activeSelf() && !child->destroyRequested();
        auto* rect = isShown ? child->Get<RectTransform>() : nullptr;
        auto* element = rect ? child->Get<LayoutElement>() : nullptr;
        // A member opts out only through an enabled element; a disabled one has no say, and its
        // rectangle is arranged like the rest.
        if (rect && !(element && element->enabled() && element->ignoreLayout()))
            members.push_back(rect);
    }
    return members;
}

float LayoutGroup::AlignedShare(int axis) const
{
    // Relies on the order of the enum, three columns to a row. MiddleRight is 5: 5 % 3 = 2 gives 1
    // across, all free space before the content, and 5 / 3 = 1 gives 0.5 down, half of it.
    return float(axis == 0 ? int(_alignment) % 3 : int(_alignment) / 3) / 2;
}

float LayoutGroup::Begin(int axis, float length) const
{
    // With a width of 200, padding of 10 on both sides and content of 100, 80 is free; centred
    // content begins at 10 + 40 = 50. Content longer than the room makes this negative, so centred
    // content sticks out equally at both ends.
    float free = RectTransform::Of(object()).size()[axis] - PaddingAlong(axis) - length;
    return (axis == 0 ? _padding.x : _padding.z) + free * AlignedShare(axis);
}

void LayoutGroup::PutAt(RectTransform& rect, int axis, float position)
{
    PutAt(rect, axis, position, rect.size()[axis]);
}

void LayoutGroup::PutAt(RectTransform& rect, int axis, float position, float size)
{
    Vector2 newSize = rect.size();
    newSize[axis] = size;
    Vector2 anchored = rect.anchoredPosition();
    float pivot = rect.pivot()[axis];
    // Turns a distance from the top left corner into the pivot's position. Heights count upwards
    // while positions count downwards, hence the minus signs and the pivot's complement. At
    // position 10 with size 40 and pivot 0.25, x becomes 10 + 10 = 20 and y becomes -10 - 30 =
    // -40.
    anchored[axis] = axis == 0 ? position + size * pivot : -position - size * (1 - pivot);
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetSize(newSize);
    rect.SetAnchoredPosition(anchored);
}

// ---- Rows and columns ----

void LinearLayoutGroup::SetSpacing(float spacing)
{
    _spacing = spacing;
    Mark(*this);
}

LayoutSize LinearLayoutGroup::SizeOfMember(const RectTransform& rect, int axis) const
{
    LayoutSize size;
    if (Controls(axis))
        size = Layout::SizeOf(rect, axis);
    else
        size.min = size.preferred = rect.size()[axis];
    // Expanding gives every member a weight of at least 1, but a larger one stays: a member asking
    // for 3 still gets three times the share of a member asking for none.
    if (Expands(axis))
        size.flexible = std::max(size.flexible, 1.0f);
    return size;
}

LayoutSize LinearLayoutGroup::Measure(int axis) const
{
    LayoutSize sum;
    std::vector<RectTransform*> members = Members();
    for (const RectTransform* member : members) {
        LayoutSize size = SizeOfMember(*member, axis);
        // Along the main axis the members' needs add up; across it the largest need decides.
        if (axis == _mainAxis) {
            sum.min += size.min;
            sum.preferred += size.preferred;
            sum.flexible += size.flexible;
        } else {
            sum.min = std::max(sum.min, size.min);
            sum.preferred = std::max(sum.preferred, size.preferred);
            sum.flexible = std::max(sum.flexible, size.flexible);
        }
    }
    float around = PaddingAlong(axis);
    // Spacing lies only between members, so three members add two gaps and an empty group adds
    // none.
    if (axis == _mainAxis && !members.empty())
        around += _spacing * float(members.size() - 1);
    sum.min += around;
    sum.preferred += around;
    return sum;
}

void LinearLayoutGroup::Arrange(int axis)
{
    float room = RectTransform::Of(object()).size()[axis];
    if (axis != _mainAxis) {
        float inner = room - PaddingAlong(axis);
        for (RectTransform* member : Members()) {
            LayoutSize asked = SizeOfMember(*member, axis);
            // Across the main axis a flexible member fills the room and another stops at its
            // preferred length. With 300 inside, a member preferring 80 gets 300 if flexible, else
            // 80; neither goes below its min, even if that overflows. Taking the larger of min and
            // room keeps the upper bound from dropping under the lower, which clamp requires.
            float length = std::clamp(inner, asked.min,
                                      asked.flexible > 0 ? std::max(asked.min, inner) : asked.preferred);
            if (Controls(axis))
                PutAt(*member, axis, Begin(axis, length), length);
            else
                PutAt(*member, axis, Begin(axis, asked.preferred));
        }
        return;
    }

    // Between their least and their preferred sizes all grow alike; what is left then goes to the flexible
    // ones.
    LayoutSize all = Measure(axis);
    // Padding and spacing are in both sums and cancel out here. With a min of 100, a preferred of
    // 200 and room for 150, each member grows half of its own way. When the sums are equal there
    // is nothing to grow, and the test avoids dividing by zero.
    float grown = all.preferred > all.min ? Math::Clamp01((room - all.min) / (all.preferred - all.min)) : 0;
    float left = std::max(0.0f, room - all.preferred);
    // Room of 260 against a preferred 200 leaves 60; a total weight of 3 makes that 20 per unit,
    // so a member of weight 2 gets 40 more.
    float perFlexible = all.flexible > 0 ? left / all.flexible : 0;
    // Padding is taken off because Begin subtracts it itself. Once flexible members have absorbed
    // the leftover room, no free space remains and the alignment no longer shifts the row.
    float taken =
        all.min + (all.preferred - all.min) * grown + perFlexible * all.flexible - PaddingAlong(axis);
    float position = Begin(axis, taken);
    for (RectTransform* member : Members()) {
        LayoutSize asked = SizeOfMember(*member, axis);
        float length = asked.min + (asked.preferred - asked.min) * grown + asked.flexible * perFlexible;
        // A member that keeps its size is aligned within its slot instead: 60 wide in a slot of
        // 100 and centred, it starts 20 in. The next position follows the slot, not the member.
        if (Controls(axis))
            PutAt(*member, axis, position, length);
        else
            PutAt(*member, axis, position + (length - asked.preferred) * AlignedShare(axis));
        position += length + _spacing;
    }
}

// ---- Grids ----

int GridLayoutGroup::ColumnsIn(float width) const
{
    if (_columns > 0)
        return _columns;
    float step = _cellSize.x + _spacing.x;
    // One spacing is added because the last cell has none after it: cells of 100 with spacing 10
    // fit three times into 320, as 330 / 110 = 3. The small extra keeps rounding from losing a
    // column that fits exactly. The result is at least 1, since callers divide by it.
    return step <= 0 ? 1 : std::max(1, int((width - PaddingAlong(0) + _spacing.x + 0.001f) / step));
}

LayoutSize GridLayoutGroup::Measure(int axis) const
{
    int count = int(Members().size());
    int columns = ColumnsIn(RectTransform::Of(object()).size().x);
    auto length = [&](int cells) {
        return PaddingAlong(axis) + float(cells) * _cellSize[axis] +
               float(std::max(0, cells - 1)) * _spacing[axis];
    };
    // Adding columns - 1 rounds the division up: 7 members in 3 columns make 9 / 3 = 3 rows.
    if (axis == 1)
        return {length((count + columns - 1) / columns), length((count + columns - 1) / columns), 0};
    if (_columns > 0)
        return {length(std::min(columns, count)), length(std::min(columns, count)), 0};
    // Without a fixed number of columns the width asked does not depend on the present width. The
    // least is one cell, and the preferred is a nearly square grid: 7 members ask for 3 columns.
    return {length(std::min(1, count)), length(int(std::ceil(std::sqrt(float(count))))), 0};
}

void GridLayoutGroup::Arrange(int axis)
{
    std::vector<RectTransform*> members = Members();
    int columns = ColumnsIn(RectTransform::Of(object()).size().x);
    int count = int(members.size());
    int cells = axis == 0 ? std::min(columns, count) : (count + columns - 1) / columns;
    float step = _cellSize[axis] + _spacing[axis];
    // The whole block is aligned, without the spacing after its last cell. A last row that is not
    // full starts at the same left edge as the others.
    float begin = Begin(axis, float(cells) * step - _spacing[axis]);
    for (int i = 0; i < count; ++i)
        PutAt(*members[size_t(i)], axis, begin + step * float(axis == 0 ? i % columns : i / columns),
              _cellSize[axis]);
}
