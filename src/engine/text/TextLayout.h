#pragma once

#include "engine/render/DrawList.h"
#include "engine/text/Markup.h"

enum class TextAnchor : uint8_t { Top, Middle, Bottom };
ENUM_NAMES(TextAnchor, {TextAnchor::Top, "Top"}, {TextAnchor::Middle, "Middle"},
           {TextAnchor::Bottom, "Bottom"})

/// What becomes of text that finds no room.
enum class TextOverflow : uint8_t {
    Show,     // it stands out of its box
    Cut,      // lines that don't fit are left away
    Ellipsis, // the same, and three dots tell of it
};
ENUM_NAMES(TextOverflow, {TextOverflow::Show, "Show"}, {TextOverflow::Cut, "Cut"},
           {TextOverflow::Ellipsis, "Ellipsis"})

/// How a text is set in its box.
struct TextSettings {
    float size = 32;
    bool isAutoSized = false; // as large as fits, from minSize to maxSize
    float minSize = 12;
    float maxSize = 48;
    float lineSpacing = 1;
    TextAlign align =
        TextAlign::Left; // where reading begins: the right side for scripts that run to the left
    TextAnchor anchor = TextAnchor::Top;
    bool wraps = true;
    TextOverflow overflow = TextOverflow::Show;
};

/// What is done to one character after the text has been set: hidden, tinted, moved.
struct CharacterLook {
    Color color; // multiplies its own
    Vector2 offset{0};
};

/// Turns a text into places for its characters. Reading, the costly part, is needed once for a text and its
/// fonts; arranging for each size and box.
class TextLayout {
public:
    struct Character {
        char32_t code = 0;
        uint16_t mark = 0;
        uint8_t level = 0;         // odd ones run from right to left
        bool isInLeftward = false; // in a paragraph of a script that runs to the left
        bool isBlank = false;
        bool mayEndLine = false;
        bool mustEndLine = false;
        bool isCut = false; // for want of room
        float advance = 0;  // in font sizes
        uint32_t firstGlyph = 0;
        uint32_t glyphCount = 0;
        float size = 0;   // of its font, as arranged
        Vector2 place{0}; // of its left end, on the line on which letters stand
    };

    struct Line {
        int begin = 0, end = 0; // characters; the line break belongs to the line that it ends
        float width = 0;        // without the blanks at the end
        float blankWidth = 0;   // of those
        float ascent = 0;       // from its top to where letters stand
        float height = 0;
        Vector2 place{0}; // its lower left corner, as arranged
    };

    /// `font` is for what the marks give no other.
    void Read(MarkedText text, Font* font);
    void Arrange(const TextSettings& settings, Rect box);

    /// One for each code point, line break and picture of the text.
    int characterCount() const { return int(_text.characters.size()); }
    const Character& character(int index) const { return _characters[index]; }
    const std::vector<Line>& lines() const { return _lines; } // also those for which there was no room
    /// What the arranged text takes.
    Vector2 size() const { return _size; }
    /// The font size that it came out with.
    float fontSize() const { return _fontSize; }

    /// Where something written before a character would begin: as high as its line, without width.
    Rect CaretAt(int index) const;
    /// The place in the text that is nearest to a point.
    int IndexAt(Vector2 point) const;

    /// What the text would take in a box of that width, as large as it may get; 0 is a width without end.
    Vector2 Measure(const TextSettings& settings, float width) const;
    /// Less width than that breaks a word, at the same size.
    float WidestWord(const TextSettings& settings) const;

    /// Appends the first characters, up to `visibleCount`. `looks` may be shorter than the text.
    void Draw(DrawList& list, Color color, Color outline, const std::vector<CharacterLook>& looks,
              int visibleCount) const;

private:
    struct Glyph {
        uint16_t face = 0;
        uint32_t index = 0;
        Vector2 offset{0}; // from the character's place, in font sizes
    };
    struct Breaks {
        std::vector<Line> lines;
        Vector2 size{0};
        bool hasSplitWord = false;
    };

    void FindLineEnds();
    void FindDirections();
    void Shape();
    void ShapeRun(int begin, int end, uint16_t face, uint32_t script, struct hb_buffer_t* buffer);
    uint16_t FaceFor(int index);

    const Font* FontOf(const Character& character) const;
    float SizeOf(const Character& character, float fontSize) const;
    Line MakeLine(const TextSettings& settings, float fontSize, int begin, int end) const;
    Breaks Break(const TextSettings& settings, float fontSize, float width) const;
    float FitSize(const TextSettings& settings, Rect box) const;
    void CutTo(const TextSettings& settings, Rect box);
    void PlaceLine(const Line& line, float x, float y);

    MarkedText _text;
    Ref<Font> _font;
    std::vector<Character> _characters; // and the three dots at the end
    std::vector<Glyph> _glyphs;
    std::vector<Font::Face> _faces;
    std::u32string _shaped; // the characters as the fonts are asked for them

    std::vector<Line> _lines;
    Vector2 _size{0};
    float _fontSize = 0;
    bool _hasDots = false;
};
