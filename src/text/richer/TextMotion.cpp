/*
 * Turns the motion tags of a text into spans of characters and shifts the characters inside them
 * as time passes. Begin builds the spans and drops those of the text before, so it comes first for
 * each new text. Step then ages every span, picks the ones that have to move now, and writes new
 * offsets into the looks of the characters they own.
 */
#include "text/richer/TextMotion.h"

#include "engine/math/Curve.h"
#include "engine/run/Random.h"
#include "engine/text/RichText.h"

#include <climits>
#include <cmath>

static constexpr float phaseStep = 0.05f; // between neighbours, and between one move and the next

void TextMotion::Begin(const TaggedText& text)
{
    _spans.clear();
    for (const auto& [position, tags] : text.motions) {
        for (const MotionTag& tag : tags) {
            if (tag.tagID == TagIDs::Wave || tag.tagID == TagIDs::Wiggle) {
                // INT_MAX marks a span as still open; one that is never closed reaches to the
                // text's end.
                _spans.push_back({tag, position, INT_MAX});
                continue;
            }
            TagIDs opened = tag.tagID == TagIDs::WaveEnd ? TagIDs::Wave : TagIDs::Wiggle;
            // From the back, so that an end closes the latest open span of its kind. An end
            // without a beginning finds none and is passed over.
            for (auto span = _spans.rbegin(); span != _spans.rend(); ++span) {
                if (span->tag.tagID == opened && span->end == INT_MAX) {
                    span->end = position;
                    break;
                }
            }
        }
    }
}

const TextMotion::Span* TextMotion::SpanAt(int character) const
{
    for (auto span = _spans.rbegin(); span != _spans.rend(); ++span)
        if (character >= span->begin && character < span->end)
            return &*span;
    return nullptr;
}

void TextMotion::Step(RichText& text, const Curve& wave, float seconds)
{
    const RicherTagsSettings* settings = RicherTagsSettings::instance();
    bool isCalm = settings && settings->skipHardToReadFX();
    std::vector<const Span*> moving;
    for (Span& span : _spans) {
        span.timer += seconds;
        bool isDue = span.timer >= span.tag.time;
        if (isDue) {
            // The remainder is kept, but a long step counts as one move: with a time of 0.1, a
            // timer of 0.25 goes to 0.05 and the phase moves on once. A time of 0 is due at each
            // step and must not reach fmod, which would give NaN.
            span.timer = span.tag.time > 0 ? std::fmod(span.timer, span.tag.time) : 0;
            span.phase += phaseStep;
        }
        // A switch of the calm setting moves all spans once, which puts shifted characters back in
        // place or sets them going again.
        if (isDue || std::exchange(span.isFresh, false) || isCalm != _isCalm)
            moving.push_back(&span);
    }
    _isCalm = isCalm;
    if (moving.empty())
        return;

    std::vector<CharacterLook>& looks = text.EditLooks();
    for (int i = 0; i < int(looks.size()); ++i) {
        const Span* span = SpanAt(i);
        if (!span || std::find(moving.begin(), moving.end(), span) == moving.end())
            continue;
        if (isCalm) {
            looks[size_t(i)].offset = {0, 0};
        } else if (span->tag.tagID == TagIDs::Wave) {
            // With a phase of 0.1, character 3 is at 0.25 on the curve. Twenty characters make one
            // full round, and fmod brings longer texts back below 1.
            float place = std::fmod(span->phase + phaseStep * float(i), 1.0f);
            looks[size_t(i)].offset = {0, wave.At(place) * span->tag.move};
        } else {
            float reach = span->tag.move;
            looks[size_t(i)].offset = {Random::Range(-reach, reach), Random::Range(-reach, reach)};
        }
    }
}
