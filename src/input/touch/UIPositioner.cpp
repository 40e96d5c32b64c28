/*
 * Places a rectangle at a chosen anchor of its parent canvas on start, plus an offset; without a
 * canvas it stays where it is. The other component switches its object on at creation.
 */
#include "input/touch/UIPositioner.h"

#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"

COMPONENT(UIPositioner)
    .field("screenPos", &UIPositioner::_screenPos)
    .field("relativePosition", &UIPositioner::_relativePosition);

COMPONENT(ShowIfMobile).needs("objectToShow", &ShowIfMobile::_objectToShow);

void UIPositioner::OnStart()
{
    if (auto* canvas = GetInParents<Canvas>(true))
        RectTransform::Of(object()).SetAnchoredPosition(GetAnchor(canvas->rectTransform().localCorners()) +
                                                        _relativePosition);
}

Vector2 UIPositioner::GetAnchor(const std::array<Vector3, 4>& corners) const
{
    // The canvas has its middle at zero.
    int column = int(_screenPos) % 3, row = int(_screenPos) / 3;
    // The enum runs row by row from the top, so its order matters: centerRight is 5, which gives
    // column 2 and row 1, hence {corners[2].x, 0}.
    const float across[] = {corners[0].x, 0, corners[2].x};
    const float upwards[] = {corners[1].y, 0, corners[0].y};
    return {across[column], upwards[row]};
}

void ShowIfMobile::OnCreate()
{
    _objectToShow->SetActive(true);
}
