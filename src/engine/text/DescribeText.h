/*
 * Lists the settings of RichText once, as a generic lambda that a component's description takes
 * through with(), so that kinds of text share the same names. Each entry pairs a name with a
 * getter and a setter, so a value that is set goes through RichText's own Set method.
 */
#pragma once

#include "engine/object/Describe.h"
#include "engine/text/RichText.h"

/// What designers can set in every kind of text.
inline constexpr auto DescribeText = [](auto& type) {
    // The font has a lambda as its getter, which makes a Ref of what font() returns.
    type.property("text", &RichText::text, &RichText::SetText)
        .property("markup", &RichText::hasMarkup, &RichText::SetMarkup)
        .property(
            "font", [](RichText& text) { return Ref<Font>(text.font()); }, &RichText::SetFont)
        .property("size", &RichText::size, &RichText::SetSize)
        .property("autoSize", &RichText::isAutoSized, &RichText::SetAutoSized)
        .property("minSize", &RichText::minSize, &RichText::SetMinSize)
        .property("maxSize", &RichText::maxSize, &RichText::SetMaxSize)
        .property("align", &RichText::align, &RichText::SetAlign)
        .property("anchor", &RichText::anchor, &RichText::SetAnchor)
        .property("wraps", &RichText::wraps, &RichText::SetWraps)
        .property("overflow", &RichText::overflow, &RichText::SetOverflow)
        .property("lineSpacing", &RichText::lineSpacing, &RichText::SetLineSpacing)
        .property("outline", &RichText::outline, &RichText::SetOutline);
};
