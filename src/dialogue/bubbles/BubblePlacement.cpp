#include "dialogue/bubbles/BubblePlacement.h"

#include <algorithm>
#include <cmath>

/// Arrows of high bubbles reach a little higher, as their paper does.
static float Lift(const BubbleMeasures& measures)
{
    return measures.size.y / 25;
}

/// How much of the panel's height is closed to a bubble that comes near one of its sides.
static float CornerDrop(const BubbleMeasures& measures, float x, Rect panel)
{
    float left = x - measures.size.x / 2, right = x + measures.size.x / 2, margin = measures.size.x / 7;
    if (left > panel.x + margin && right < panel.xMax() - margin)
        return 0;
    return panel.height / (right > panel.xMax() - 2 * margin ? 6 : 3);
}

static void HangBelow(BubblePlace& place, const BubbleMeasures& measures, const BubbleSpeaker& speaker,
                      float drop, float lowest, Rect panel, Vector2 maxDistance)
{
    place.isBelow = true;
    place.place = speaker.foot;
    place.bubble.y = -measures.size.y - speaker.distance - measures.arrowOffsetY;
    place.arrow.y = -measures.arrowHeight - measures.arrowOffsetY;

    float limit = panel.height - drop;
    float top = speaker.foot.y - speaker.distance - measures.arrowOffsetY,
          bottom = speaker.foot.y + place.bubble.y;
    float reach = maxDistance.y * panel.height / 2;
    float push = 0;
    if (top > limit && std::abs(panel.height - top) < reach)
        push = limit - top;
    else if (bottom < lowest && lowest - bottom < reach)
        push = lowest - bottom;
    place.bubble.y += push;
    place.arrow.y += push;
}

static void StandAbove(BubblePlace& place, const BubbleMeasures& measures, Rect panel, Vector2 maxDistance)
{
    place.bubble.y = measures.bubbleOffsetY;
    place.arrow.y = measures.arrowOffsetY;
    float y = place.place.y;
    if (y + measures.bubbleOffsetY >= 0 || std::abs(y) / 2 >= maxDistance.y * panel.height)
        return;
    place.bubble.y = -y;
    place.arrow.y += Lift(measures) - y - measures.bubbleOffsetY;
}

/// Moves the bubble down as far as its top stands above the limit, unless its speaker has left the panel with it.
static void KeepBelow(BubblePlace& place, const BubbleMeasures& measures, float limit, Rect panel,
                      Vector2 maxDistance)
{
    float top = place.place.y + place.bubble.y + measures.size.y;
    if (top <= limit || top - panel.height >= maxDistance.y * panel.height / 2)
        return;
    place.bubble.y -= top - limit;
    place.arrow.y -= top - limit;
}

/// Whether it would come down over the speaker's face although there is room at his feet.
static bool HidesSpeaker(const BubbleMeasures& measures, const BubbleSpeaker& speaker, float limit,
                         float lowest)
{
    float bottom = limit - measures.size.y;
    float below = speaker.foot.y - speaker.distance - measures.arrowOffsetY - measures.size.y;
    return bottom < speaker.head.y && below >= lowest;
}

static float PushAside(const BubbleMeasures& measures, float x, Rect panel, Vector2 maxDistance)
{
    float left = x - measures.size.x / 2, right = x + measures.size.x / 2;
    float reach = maxDistance.x * panel.width;
    if (left < panel.x && panel.x - left < reach)
        return panel.x - left;
    if (right > panel.xMax() && right - panel.xMax() < reach)
        return panel.xMax() - right;
    return 0;
}

/// How far the panel is covered over a bubble. One that nears a corner comes down little by little.
static float CoveredOver(const BubbleMeasures& measures, float x, Rect panel, const BubbleCover& cover)
{
    constexpr float near = 24;
    float left = x - measures.size.x / 2 - panel.x, right = panel.xMax() - x - measures.size.x / 2;
    return std::max({cover.height, cover.left.y * Math::Clamp01(1 - (left - cover.left.x) / near),
                     cover.right.y * Math::Clamp01(1 - (right - cover.right.x) / near)});
}

BubblePlace PlaceBubble(const BubbleMeasures& measures, const BubbleSpeaker& speaker, Rect panel,
                        Vector2 maxDistance, bool staysAbove, const BubbleCover& cover)
{
    BubblePlace place;
    place.place = speaker.head + Vector2(0, speaker.distance);
    float drop = CornerDrop(measures, place.place.x, panel);
    float top = place.place.y + measures.bubbleOffsetY + measures.size.y;
    float x = place.place.x + PushAside(measures, place.place.x, panel, maxDistance);
    float covered = CoveredOver(measures, x, panel, cover);
    bool isHiding = covered > 0 && HidesSpeaker(measures, speaker, panel.height - covered, cover.bottom);
    if (!staysAbove && (top > panel.height - drop || isHiding))
        HangBelow(place, measures, speaker, drop, cover.bottom, panel, maxDistance);
    else
        StandAbove(place, measures, panel, maxDistance);
    if (covered > 0)
        KeepBelow(place, measures, panel.height - covered, panel, maxDistance);

    place.bubble.x = PushAside(measures, place.place.x, panel, maxDistance);
    float room = measures.size.x / 2 - measures.arrowOffsetCorner;
    place.arrow.x = place.bubble.x > room ? place.bubble.x - room : std::min(place.bubble.x + room, 0.0f);
    place.arrow.y += Lift(measures);
    return place;
}
