/*
 * Turns marked text into placed glyphs and draws them. Read finds line ends, directions and
 * glyphs, with advances kept as shares of the font size, so that a new size needs no new shaping.
 * Measure and WidestWord try sizes on those shares without changing anything, while Arrange
 * settles the size, the lines and the place of each character. Draw, CaretAt and IndexAt use what
 * Arrange left behind, so it has to come after Read and before them. One extra character behind
 * the text stands for the ellipsis.
 */
#include "engine/text/TextLayout.h"

#include "engine/render/Texture.h"
#include "engine/text/SpriteSheet.h"

#include <algorithm>
#include <fribidi.h>
#include <hb.h>
#include <limits>
#include <linebreak.h>

static constexpr float endless = std::numeric_limits<float>::infinity();
static constexpr char32_t dots = U'…';
static constexpr char32_t unbreakableHyphen = U'\x2011';
static constexpr float slant = 0.2f;
static constexpr int boldGrowth = 1;
static constexpr int outlineGrowth = 3;

/// A text has to fit into the very size that was measured for it, however its widths were summed up.
static constexpr float tolerance = 1.0001f;

// ---- Reading: what the characters are, alone and beside their neighbours ----

void TextLayout::Read(MarkedText text, Font* font)
{
    _text = std::move(text);
    _font = font;
    _glyphs.clear();
    _faces.clear();
    // One more than the text has, for the ellipsis, which is shaped and sized like the rest. It
    // looks up a mark too, so `marks` must not be empty even when the text is.
    _characters.assign(_text.characters.size() + 1, {});
    for (size_t i = 0; i < _text.characters.size(); ++i) {
        _characters[i].code = _text.characters[i];
        _characters[i].mark = _text.markOf[i];
    }
    _characters.back().code = dots;
    // Shape needs both results: it gives no glyph to characters that must end a line, and begins a
    // new run where the level changes.
    FindLineEnds();
    FindDirections();
    Shape();
}

void TextLayout::FindLineEnds()
{
    static const bool isReady = (init_linebreak(), true);
    (void)isReady;
    size_t count = _text.characters.size();
    std::string breaks(count, 0);
    set_linebreaks_utf32(reinterpret_cast<const utf32_t*>(_text.characters.data()), count, nullptr,
                         breaks.data());
    for (size_t i = 0; i + 1 < count; ++i) {
        // A break lies between two characters, so it is forbidden only when both are unbroken.
        // Lines may still end right before or after such a stretch.
        bool isUnbroken =
            _text.marks[_characters[i].mark].isUnbroken && _text.marks[_characters[i + 1].mark].isUnbroken;
        _characters[i].mustEndLine = breaks[i] == LINEBREAK_MUSTBREAK;
        _characters[i].mayEndLine = breaks[i] == LINEBREAK_ALLOWBREAK && !isUnbroken;
    }
    // libunibreak reports the end of any text as a forced break. Only a line feed counts here,
    // since Break puts an empty line after a last character that must end its line.
    if (count > 0)
        _characters[count - 1].mustEndLine = _text.characters.back() == U'\n';
}

void TextLayout::FindDirections()
{
    std::vector<FriBidiCharType> types;
    std::vector<FriBidiBracketType> brackets;
    std::vector<FriBidiLevel> levels;
    size_t count = _text.characters.size();
    for (size_t begin = 0, end; begin < count; begin = end) {
        // A paragraph includes its line feed: "ab\ncd" is taken as 0 to 3 and 3 to 5, where npos
        // is brought down to the last index.
        end = std::min(_text.characters.find(U'\n', begin), count - 1) + 1;
        auto* codes = reinterpret_cast<const FriBidiChar*>(&_text.characters[begin]);
        auto length = FriBidiStrIndex(end - begin);
        types.resize(length);
        brackets.resize(length);
        levels.assign(length, 0);
        fribidi_get_bidi_types(codes, length, types.data());
        fribidi_get_bracket_types(codes, length, types.data(), brackets.data());
        FriBidiParType direction = FRIBIDI_PAR_ON;
        if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction,
                                                 levels.data()))
            continue;
        for (size_t i = begin; i < end; ++i) {
            _characters[i].level = uint8_t(levels[i - begin]);
            _characters[i].isInLeftward = FRIBIDI_IS_RTL(direction);
        }
    }
}

/// The index in `_faces` of the file that shows a character.
uint16_t TextLayout::FaceFor(int index)
{
    char32_t code = _shaped[index];
    const TextMark& mark = _text.marks[_characters[index].mark];
    const Font* font = FontOf(_characters[index]);
    Font::Face face = font ? font->FaceFor(code, mark.isBold, mark.isItalic) : Font::Face();
    // Only the shaped copy gets the plain hyphen. The line ends were found from the original, so
    // it still holds its word together.
    if (code == unbreakableHyphen && face.file && !face.file->Has(code))
        _shaped[index] = U'-';
    auto known = std::find(_faces.begin(), _faces.end(), face);
    if (known == _faces.end())
        known = _faces.insert(known, face);
    return uint16_t(known - _faces.begin());
}

// Cuts the text into runs of one face, level and script, as HarfBuzz expects, and gives each to
// ShapeRun. Pictures and line ends stand between runs and get no glyphs.
void TextLayout::Shape()
{
    hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
    hb_buffer_t* buffer = hb_buffer_create();
    _shaped = _text.characters + dots;

    int begin = 0;
    uint16_t face = 0;
    hb_script_t script = HB_SCRIPT_COMMON;
    // Closes the run before `end` with the face and script gathered so far, so it has to be called
    // before either changes for the next character.
    auto finish = [&](int end) {
        if (begin < end)
            ShapeRun(begin, end, face, script, buffer);
        begin = end;
        script = HB_SCRIPT_COMMON;
    };

    int count = characterCount();
    for (int i = 0; i <= count; ++i) {
        Character& character = _characters[i];
        hb_unicode_general_category_t category = hb_unicode_general_category(unicode, character.code);
        bool isControl = category == HB_UNICODE_GENERAL_CATEGORY_CONTROL;
        character.isBlank = isControl || category == HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR;

        const TextMark& mark = _text.marks[character.mark];
        if (mark.sprite || character.mustEndLine || i == count)
            finish(i);
        if (mark.sprite) {
            Vector2 size = mark.sprite->size();
            // Width as a share of the font size: a picture of 64 by 32 in a sheet of height 1.2
            // advances 1.2 * 64 / 32 = 2.4.
            character.advance = size.y > 0 ? mark.sheet->height() * size.x / size.y : 0;
            begin = i + 1;
            continue;
        }
        if (character.mustEndLine) {
            begin = i + 1;
            continue;
        }
        if (isControl)
            _shaped[i] = U' ';

        bool isAccent = i > begin && hb_unicode_combining_class(unicode, character.code) != 0;
        uint16_t itsFace = isAccent ? face : FaceFor(i); // accents stay with their letter
        hb_script_t itsScript = hb_unicode_script(unicode, character.code);
        // Digits, spaces and signs join whatever run they are in. The script stays common until a
        // letter names one, so "12 ab" in one face is a single Latin run.
        bool isAnyScript = itsScript == HB_SCRIPT_COMMON || itsScript == HB_SCRIPT_INHERITED;
        bool isOther = itsFace != face || (i > 0 && character.level != _characters[i - 1].level) ||
                       (!isAnyScript && script != HB_SCRIPT_COMMON && itsScript != script);
        if (isOther)
            finish(i);
        face = itsFace;
        if (!isAnyScript)
            script = itsScript;
    }
    finish(count + 1);
    hb_buffer_destroy(buffer);
}

void TextLayout::ShapeRun(int begin, int end, uint16_t face, uint32_t script, hb_buffer_t* buffer)
{
    const Font::Face& from = _faces[face];
    if (!from.file)
        return;
    // Each character has to come out as a glyph of its own, as it can be shown alone. Figures stand in line.
    static constexpr hb_feature_t features[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('c', 'l', 'i', 'g'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('l', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
    };
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text with the run marked in it, so that letters at its edges are
    // formed with their neighbours in mind and clusters come back as indexes into the text.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(_shaped.data()), int(_shaped.size()),
                        unsigned(begin), end - begin);
    hb_buffer_set_direction(buffer, _characters[begin].level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, hb_script_t(script));
    hb_shape(from.file->shaper(), buffer, features, std::size(features));

    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    // From font units to shares of the font size: with 1000 units and a scale of 1, an advance of
    // 600 becomes 0.6, which is 12 at size 20.
    float unit = from.scale / from.file->unitsPerSize();
    for (unsigned i = 0; i < count; ++i) {
        // A letter and its accent share the cluster of the letter, which then holds the glyphs of
        // both, while the accent has none and no width.
        Character& character = _characters[glyphs[i].cluster];
        if (character.glyphCount++ == 0)
            character.firstGlyph = uint32_t(_glyphs.size());
        Vector2 offset{character.advance + places[i].x_offset * unit, places[i].y_offset * unit};
        _glyphs.push_back({face, glyphs[i].codepoint, offset});
        character.advance += places[i].x_advance * unit;
    }
}

// ---- Arranging ----

const Font* TextLayout::FontOf(const Character& character) const
{
    const Ref<Font>& marked = _text.marks[character.mark].font;
    return marked ? marked : _font;
}

float TextLayout::SizeOf(const Character& character, float fontSize) const
{
    const TextMark& mark = _text.marks[character.mark];
    return std::max(0.0f, mark.sizeShare * fontSize + mark.sizePoints);
}

TextLayout::Line TextLayout::MakeLine(const TextSettings& settings, float fontSize, int begin, int end) const
{
    Line line;
    line.begin = begin;
    line.end = end;
    float pen = 0, descent = 0;
    for (int i = begin; i < end; ++i) {
        pen += _characters[i].advance * SizeOf(_characters[i], fontSize);
        // Blanks at the end stay out of the width, so that alignment goes by the letters. After
        // 10, 10 and a blank of 5 the width is 20 and blankWidth 5.
        if (!_characters[i].isBlank)
            line.width = pen;
    }
    line.blankWidth = pen - line.width;

    auto makeRoom = [&](const Character& character) {
        const Font* font = FontOf(character);
        if (!font)
            return;
        // What a line is higher than its letters is shared between top and bottom.
        float size = SizeOf(character, fontSize);
        // With a line height of 1.2, ascent 0.8, descent 0.2, size 20 and spacing 1, the height is
        // 24 and the gap 2, which makes 18 above and 6 below.
        float height = font->lineHeight() * size * settings.lineSpacing;
        float gap = (height - (font->ascent() + font->descent()) * size) / 2;
        line.ascent = std::max(line.ascent, font->ascent() * size + gap);
        descent = std::max(descent, font->descent() * size + gap);
    };
    makeRoom(_characters[std::min(
        begin, characterCount() - 1)]); // an empty last line is as high as what ended the one before
    for (int i = begin + 1; i < end; ++i)
        if (_characters[i].mark != _characters[i - 1].mark)
            makeRoom(_characters[i]);
    line.height = line.ascent + descent;
    return line;
}

TextLayout::Breaks TextLayout::Break(const TextSettings& settings, float fontSize, float width) const
{
    Breaks breaks;
    int begin = 0;
    int lastEnd = 0; // where the line could end, when it is after its beginning
    float pen = 0;
    auto endLine = [&](int end) {
        const Line& line = breaks.lines.emplace_back(MakeLine(settings, fontSize, begin, end));
        breaks.size.x = std::max(breaks.size.x, line.width);
        breaks.size.y += line.height;
        begin = end;
        pen = 0;
    };

    int count = characterCount();
    float room = width > 0 ? width * tolerance : endless;
    for (int i = 0; i < count; ++i) {
        const Character& character = _characters[i];
        float advance = character.advance * SizeOf(character, fontSize);
        // Blanks may stick out over the edge, and characters without width stay with the one
        // before. i > begin leaves each line at least one character, without which a narrow box
        // would loop forever.
        if (!character.isBlank && advance > 0 && pen + advance > room && i > begin) {
            breaks.hasSplitWord |= lastEnd <= begin;
            // With a room of 50 and 10 for each character, "abc defg" exceeds it at e; the line
            // ends at 4, behind the blank, and d is measured anew. A lastEnd from an earlier line
            // is not after begin, so then the word is split at i.
            endLine(lastEnd > begin ? lastEnd : i);
            i = begin - 1; // what comes after the line's end is measured anew
            continue;
        }
        pen += advance;
        if (character.mustEndLine)
            endLine(i + 1);
        else if (character.mayEndLine)
            lastEnd = i + 1;
    }
    // The rest, or an empty line behind a last line feed: "ab\n" gives 0 to 3 and 3 to 3. A text
    // without characters gets no lines at all.
    if (count > 0 && (begin < count || _characters[count - 1].mustEndLine))
        endLine(count);
    return breaks;
}

float TextLayout::FitSize(const TextSettings& settings, Rect box) const
{
    auto fits = [&](float size) {
        Breaks breaks = Break(settings, size, settings.wraps ? box.width : 0);
        return breaks.size.y <= box.height * tolerance && breaks.size.x <= box.width * tolerance &&
               !breaks.hasSplitWord;
    };
    // low moves only to sizes that fit, but starts at minSize untested, so minSize comes back even
    // when it is too large.
    float low = settings.minSize, high = std::max(low, settings.maxSize);
    if (fits(high))
        return high;
    // Eight halvings narrow the range to 1/256 of it: 10 to 42 comes down to 0.125.
    for (int i = 0; i < 8; ++i) {
        float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

/// As large as it may get.
static float LargestSize(const TextSettings& settings)
{
    return settings.isAutoSized ? settings.maxSize : settings.size;
}

Vector2 TextLayout::Measure(const TextSettings& settings, float width) const
{
    return Break(settings, LargestSize(settings), settings.wraps ? width : 0).size;
}

float TextLayout::WidestWord(const TextSettings& settings) const
{
    float widest = 0, pen = 0;
    for (int i = 0; i < characterCount(); ++i) {
        const Character& character = _characters[i];
        pen += character.advance * SizeOf(character, LargestSize(settings));
        if (!character.isBlank)
            widest = std::max(widest, pen);
        if (character.mayEndLine || character.mustEndLine)
            pen = 0;
    }
    return widest;
}

void TextLayout::Arrange(const TextSettings& settings, Rect box)
{
    bool hasBox = box.width > 0 && box.height > 0;
    _fontSize = !settings.isAutoSized ? settings.size : hasBox ? FitSize(settings, box) : settings.maxSize;
    // CutTo reads these sizes, the ellipsis's too, and expects no cuts from an earlier box.
    for (Character& character : _characters) {
        character.size = SizeOf(character, _fontSize);
        character.isCut = false;
    }
    Breaks breaks = Break(settings, _fontSize, settings.wraps ? box.width : 0);
    _lines = std::move(breaks.lines);
    // Taken before CutTo, so it tells the room for the whole text even when part is cut.
    _size = breaks.size;
    _hasDots = false;
    if (settings.overflow != TextOverflow::Show && hasBox)
        CutTo(settings, box);

    float height = 0;
    for (const Line& line : _lines)
        if (line.begin == line.end || !_characters[line.begin].isCut)
            height += line.height;
    // y grows upwards and starts at the top of the text: for a box from 0 to 100 and a height of
    // 40, Middle gives 50 + 20 = 70.
    float y = settings.anchor == TextAnchor::Top      ? box.yMax()
              : settings.anchor == TextAnchor::Middle ? box.center().y + height / 2
                                                      : box.y + height;
    for (Line& line : _lines) {
        const Character& first = _characters[std::min(line.begin, characterCount() - 1)];
        TextAlign align = _text.marks[first.mark].align.value_or(settings.align);
        float share = align == TextAlign::Left ? 0 : align == TextAlign::Center ? 0.5f : 1;
        // In a leftward paragraph Left means the right-hand side, where reading begins. The share
        // is of the free width, and goes to the left of the line: 0.5 of 40 moves it by 20.
        if (first.isInLeftward)
            share = 1 - share;
        line.place = {box.x + (box.width - line.width) * share, y - line.height};
        // In a leftward paragraph the trailing blanks lie left of the letters, so placing starts
        // that much earlier and the letters still fill the line's place.
        PlaceLine(line, line.place.x - (first.isInLeftward ? line.blankWidth : 0), y - line.ascent);
        y -= line.height;
    }
}

/// Puts the characters of a line side by side. Those that run to the left come in turned order.
void TextLayout::PlaceLine(const Line& line, float x, float y)
{
    int lettersEnd = line.end;
    while (lettersEnd > line.begin && _characters[lettersEnd - 1].isBlank)
        --lettersEnd;
    // Trailing blanks take the paragraph's direction instead of their own level, so that they end
    // up at the line's far end.
    auto levelOf = [&](int index) {
        const Character& character = _characters[index];
        return index < lettersEnd ? character.level : uint8_t(character.isInLeftward);
    };

    std::vector<int> order(line.end - line.begin);
    uint8_t highest = 0;
    for (int i = line.begin; i < line.end; ++i) {
        order[i - line.begin] = i;
        highest = std::max(highest, levelOf(i));
    }
    // Turns around every stretch of at least this level, from the highest down, as the Unicode
    // bidirectional algorithm does. Levels 1 1 1 2 2 1 give the order 0 1 2 4 3 5 and then 5 3 4 2
    // 1 0, so digits inside leftward words still read to the right.
    for (uint8_t level = highest; level > 0; --level) {
        auto belongs = [&](int index) { return levelOf(index) >= level; };
        for (auto begin = order.begin(); begin != order.end();) {
            begin = std::find_if(begin, order.end(), belongs);
            auto end = std::find_if_not(begin, order.end(), belongs);
            std::reverse(begin, end);
            begin = end;
        }
    }
    for (int index : order) {
        _characters[index].place = {x, y};
        if (!_characters[index].isCut)
            x += _characters[index].advance * _characters[index].size;
    }
    if (_hasDots && line.begin < line.end && !_characters[line.begin].isCut)
        _characters.back().place = {x, y}; // the last line shown keeps them
}

void TextLayout::CutTo(const TextSettings& settings, Rect box)
{
    float height = 0;
    size_t shown = 0;
    while (shown < _lines.size() && (shown == 0 || height + _lines[shown].height <= box.height * tolerance))
        height += _lines[shown++].height;
    if (shown == 0)
        return;

    Line& last = _lines[shown - 1];
    bool isWhole = shown == _lines.size() && last.width <= box.width * tolerance;
    if (isWhole)
        return;
    int end = last.end;
    if (settings.overflow == TextOverflow::Ellipsis) {
        _hasDots = true;
        const Character& sign = _characters.back();
        // In a box of 100 with dots of 12 there is room for 88: of characters 10 wide, eight take
        // 80 and the ninth would make 90, so it is the first one cut.
        float room = box.width - sign.advance * sign.size;
        float pen = 0;
        for (end = last.begin; end < last.end; ++end) {
            pen += _characters[end].advance * _characters[end].size;
            if (pen > room)
                break;
        }
        while (end > last.begin + 1 && _characters[end - 1].isBlank)
            --end;
    }
    // Goes on to the end of the text, so the lines below are cut too and Arrange can judge them by
    // their first character.
    for (int i = end; i < characterCount(); ++i)
        _characters[i].isCut = true;
}

Rect TextLayout::CaretAt(int index) const
{
    if (_lines.empty())
        return {};
    // The search begins at the second line, so there is a line before whatever it finds. An index
    // beyond the text falls to the last line.
    auto behind =
        std::find_if(_lines.begin() + 1, _lines.end(), [&](const Line& each) { return each.begin > index; });
    const Line& line = behind[-1];
    Rect caret{line.place.x, line.place.y, 0, line.height};
    if (line.begin == line.end)
        return caret;
    bool isBehind = index >= line.end;
    const Character& character = _characters[isBehind ? line.end - 1 : index];
    // The caret stands on the side where the character begins, or where it ends if the index is
    // behind it. The sides swap for odd levels, so a leftward character begins on its right.
    bool isOnRight = isBehind != (character.level % 2 == 1);
    caret.x = character.place.x + (isOnRight ? character.advance * character.size : 0);
    return caret;
}

int TextLayout::IndexAt(Vector2 point) const
{
    if (_lines.empty())
        return 0;
    auto line = std::find_if(_lines.begin(), _lines.end() - 1,
                             [&](const Line& each) { return point.y >= each.place.y; });
    bool isLast = line == _lines.end() - 1;
    int nearest = line->begin;
    // Only the last line has a place behind its last character; elsewhere that index already
    // belongs to the next line.
    for (int i = line->begin; i < line->end + int(isLast); ++i)
        if (std::abs(CaretAt(i).x - point.x) < std::abs(CaretAt(nearest).x - point.x))
            nearest = i;
    return nearest;
}

// ---- Drawing ----

namespace {
struct Quad {
    Texture* texture;
    Rect place;
    Rect uv;
    Color color;
    float baseline = 0;
    float slant = 0; // how far it leans to the side for each step above the baseline
    bool isBehind = false;

    // false sorts before true, so outlines come first and don't cover the letters beside them.
    std::pair<bool, int64_t> order() const { return {!isBehind, texture ? texture->instanceId() : 0}; }
};
} // namespace

void TextLayout::Draw(DrawList& list, Color color, Color outline, const std::vector<CharacterLook>& looks,
                      int visibleCount) const
{
    static thread_local std::vector<Quad> quads;
    quads.clear();
    int count = characterCount();
    for (int i = 0; i <= count; ++i) {
        const Character& character = _characters[i];
        // The ellipsis waits until visibleCount has reached all characters, the cut ones included.
        bool isShown = i < count ? i < visibleCount && !character.isCut : _hasDots && visibleCount >= count;
        CharacterLook look = i < int(looks.size()) ? looks[i] : CharacterLook();
        const TextMark& mark = _text.marks[character.mark];
        look.color.a *= mark.alpha;
        if (!isShown || look.color.a <= 0)
            continue;

        Vector2 place = character.place + look.offset;
        float size = character.size;
        // Carries only the text's alpha, so that pictures and marked colors fade along with the
        // text but keep their own color.
        Color faded{1, 1, 1, color.a};
        if (mark.sprite) {
            Rect where{place.x, place.y - mark.sheet->drop() * size, character.advance * size,
                       mark.sheet->height() * size};
            quads.push_back({mark.sprite->texture(), where, mark.sprite->uv(), faded * look.color});
            continue;
        }
        Color fill = (mark.color ? *mark.color * faded : color) * look.color;
        Color edge = outline * faded * Color{1, 1, 1, look.color.a};
        for (uint32_t each = 0; each < character.glyphCount; ++each) {
            const Glyph& glyph = _glyphs[character.firstGlyph + each];
            const Font::Face& face = _faces[glyph.face];
            auto add = [&](int growth, Color ink, bool isBehind) {
                const FontFace::Glyph& drawn = face.file->Draw(glyph.index, growth);
                if (!drawn.texture || ink.a <= 0)
                    return;
                // glyph.offset is already a share of the font size; the drawn rectangle still
                // needs the face's scale.
                float scale = size * face.scale;
                Vector2 corner = place + glyph.offset * size + Vector2(drawn.place.x, drawn.place.y) * scale;
                Rect where{corner.x, corner.y, drawn.place.width * scale, drawn.place.height * scale};
                quads.push_back(
                    {drawn.texture, where, drawn.uv, ink, place.y, face.isSlanted ? slant : 0, isBehind});
            };
            int growth = face.isThickened ? boldGrowth : 0;
            if (outline.a > 0)
                add(growth + outlineGrowth, edge, true);
            add(growth, fill, false);
        }
    }

    // Together by picture: the glyphs of a large script lie scattered over many pages.
    std::stable_sort(quads.begin(), quads.end(),
                     [](const Quad& a, const Quad& b) { return a.order() < b.order(); });
    for (const Quad& quad : quads) {
        list.AddPicture(quad.place, quad.uv, quad.texture, quad.color);
        // Leans the four corners that AddPicture has just appended. At 0.2 a corner 10 above the
        // baseline moves 2 to the right, one 5 below it 1 to the left.
        for (auto corner = list.vertices.end() - 4; corner != list.vertices.end(); ++corner)
            corner->position.x += (corner->position.y - quad.baseline) * quad.slant;
    }
}
