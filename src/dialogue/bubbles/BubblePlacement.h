#pragma once

#include "engine/math/Math.h"

// All lengths are in units of the canvas. Points count from the middle of the panel's lower edge.

struct BubbleMeasures {
    Vector2 size{0};             // of the paper on which the text stands
    float arrowHeight = 0;       // of the arrow that points at the speaker
    float bubbleOffsetY = 0;     // the paper's lower edge rests so far above the place of the bubble
    float arrowOffsetY = 0;      // likewise the arrow's
    float arrowOffsetCorner = 0; // the arrow comes no nearer to the paper's sides
};

struct BubbleSpeaker {
    Vector2 foot{0};
    Vector2 head{0};
    float distance = 0; // a bubble above the head keeps it
};

/// What lies over the panel's edges.
struct BubbleCover {
    float height = 0; // at the top, from side to side
    Vector2 left{0};  // in the upper corners
    Vector2 right{0};
    float bottom = 0; // from side to side
};

struct BubblePlace {
    Vector2 place{0};
    Vector2 bubble{0}; // from the place to the middle of the paper's lower edge
    Vector2 arrow{0};  // likewise
    bool isBelow = false;
};

/// Keeps a bubble inside the panel: it hangs below a speaker who has no room above him, and its arrow goes on pointing at
/// him while the paper is pushed aside. Speakers who are farther outside than `maxDistance`, in shares of the panel, take
/// their bubbles with them. One that `staysAbove` never hangs. Below what covers the panel's upper edge a bubble
/// comes down, over its speaker only when it can't hang either.
BubblePlace PlaceBubble(const BubbleMeasures& measures, const BubbleSpeaker& speaker, Rect panel,
                        Vector2 maxDistance, bool staysAbove = false, const BubbleCover& cover = {});
