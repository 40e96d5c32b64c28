#pragma once

#include "text/richer/RicherTags.h"

class Curve;
class RichText;

/// Moves the characters of a text between <wave> or <wiggle> and their ends.
class TextMotion {
public:
    void Begin(const TaggedText& text);
    bool isNeeded() const { return !_spans.empty(); }
    /// The first step after a beginning moves everything, however short it is.
    void Step(RichText& text, const Curve& wave, float seconds);

private:
    struct Span {
        MotionTag tag;
        int begin = 0;
        int end = 0;
        float timer = 0;
        float phase = 0;
        bool isFresh = true;
    };

    /// Where several meet, only the one that opened last moves a character.
    const Span* SpanAt(int character) const;

    std::vector<Span> _spans; // in the order in which they open
    bool _isCalm = false;
};
