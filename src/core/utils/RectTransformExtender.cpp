/*
 * Sets a rectangle's margins by changing one coordinate of an anchor offset and keeping the other,
 * and tests whether two rectangles meet in world space.
 */
#include "core/utils/RectTransformExtender.h"

#include "engine/canvas/RectTransform.h"

void RectTransformExtender::SetLeft(RectTransform& rect, float left)
{
    rect.SetOffsetMin({left, rect.offsetMin().y});
}

void RectTransformExtender::SetBottom(RectTransform& rect, float bottom)
{
    rect.SetOffsetMin({rect.offsetMin().x, bottom});
}

void RectTransformExtender::SetRight(RectTransform& rect, float right)
{
    // The upper offset grows outwards and a margin inwards, hence the minus: a margin of 10 is
    // stored as -10.
    rect.SetOffsetMax({-right, rect.offsetMax().y});
}

void RectTransformExtender::SetTop(RectTransform& rect, float top)
{
    rect.SetOffsetMax({rect.offsetMax().x, -top});
}

static Rect WorldRect(const RectTransform& rect, bool allowInverse)
{
    Vector2 size = rect.size() * Vector2(rect.transform().lossyScale());
    Vector2 center = Math::Transform(rect.transform().matrix(), Vector3(rect.rect().center(), 0));
    if (allowInverse)
        size = glm::abs(size);
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

bool RectTransformExtender::Overlaps(const RectTransform& a, const RectTransform& b, bool allowInverse)
{
    Rect one = WorldRect(a, allowInverse), other = WorldRect(b, allowInverse);
    // The strict comparisons leave out shared edges. A negative size puts xMax below x, so without
    // `allowInverse` such a rectangle fails here.
    return other.xMax() > one.x && other.x < one.xMax() && other.yMax() > one.y && other.y < one.yMax();
}
