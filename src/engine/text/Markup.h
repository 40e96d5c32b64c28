#pragma once

#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"
#include "engine/text/Font.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Sprite;
class SpriteSheet;

enum class TextAlign : uint8_t { Left, Center, Right };
ENUM_NAMES(TextAlign, {TextAlign::Left, "Left"}, {TextAlign::Center, "Center"}, {TextAlign::Right, "Right"})

/// What the marks around a stretch of text ask for.
struct TextMark {
    Ref<Font> font;      // the text's own when none
    float sizeShare = 1; // of the text's size, and so many points more
    float sizePoints = 0;
    bool isBold = false;
    bool isItalic = false;
    bool isUnbroken = false; // no line ends inside
    std::optional<Color> color;
    float alpha = 1;
    std::optional<TextAlign> align;

    Ref<SpriteSheet> sheet; // of a single character that is a picture
    Ref<Sprite> sprite;
};

/// A text without its marks. One character for each code point, line break and picture.
struct MarkedText {
    static constexpr char32_t picture = 0xFFFC;

    std::u32string characters;
    std::vector<TextMark> marks;
    std::vector<uint16_t> markOf; // for each character
};

/// Reads `b`, `i`, `br`, `nobr`, `color=#RRGGBB` or a name, `alpha=#AA`, `size=30`, `+5`, `-5` or `80%`,
/// `align=left`, `center` or `right`, `font="Title"`, and `sprite="Sheet" index=2` or `name="Jump"`, each in
/// angle brackets and ended by `/b` and so on. Other tags are left out; brackets that enclose no tag stay.
MarkedText ReadMarkup(std::string_view text);

/// The text as it stands.
MarkedText ReadPlain(std::string_view text);
