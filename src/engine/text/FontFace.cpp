/*
 * Opens font files with FreeType, gives HarfBuzz the same bytes for shaping and draws glyphs into
 * the shared atlas on demand. The loaders read a file and pass its content to Open, which checks
 * it and takes its measures. Draw renders each pair of glyph and growth once and remembers the
 * result. Both libraries read the bytes in place, so File keeps them for as long as the face is
 * open.
 */
#include "engine/text/FontFace.h"

#include "engine/assets/Assets.h"
#include "engine/render/Texture.h"
#include "engine/text/GlyphAtlas.h"

#include <hb-ot.h>
#include <hb.h>

#include <ft2build.h>
#include FT_FREETYPE_H

/// Holds nothing of the game's, so it serves all runs.
static FT_Library FreeType()
{
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

struct FontFace::File {
    std::string content;
    FT_Face face = nullptr;

    // Members go after this body has run, so the face is closed while its bytes still exist.
    ~File() { FT_Done_Face(face); }
};

static Object* Load(const Files::Path& file, std::string& problem)
{
    if (std::optional<std::string> content = Files::Read(file))
        return FontFace::Open(std::move(*content), problem).release();
    problem = "can't be read";
    return nullptr;
}

static const Assets::Loader ttfLoader(".ttf", Load);
static const Assets::Loader otfLoader(".otf", Load);

std::unique_ptr<FontFace> FontFace::Open(std::string content, std::string& problem)
{
    auto file = std::make_unique<File>();
    file->content = std::move(content);
    // Taken after the move, because moving a string may change where its characters lie.
    auto* bytes = reinterpret_cast<const FT_Byte*>(file->content.data());
    if (FT_New_Memory_Face(FreeType(), bytes, FT_Long(file->content.size()), 0, &file->face) != 0 ||
        !FT_IS_SCALABLE(file->face) || file->face->units_per_EM == 0) {
        problem = "is no sound font";
        return nullptr;
    }

    FT_Face face = file->face;
    std::unique_ptr<FontFace> font(new FontFace);
    // A float, so the divisions below keep their fractions: an ascender of 800 in 1000 units gives
    // 0.8. A zero was refused above.
    font->_unitsPerSize = face->units_per_EM;
    font->_ascent = face->ascender / font->_unitsPerSize;
    font->_descent = -face->descender / font->_unitsPerSize;
    font->_lineHeight = face->height / font->_unitsPerSize;

    hb_blob_t* blob = hb_blob_create(file->content.data(), unsigned(file->content.size()),
                                     HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* shapes = hb_face_create(blob, 0);
    font->_shaper = hb_font_create(shapes);
    // With this scale HarfBuzz answers in the font's own units, which is what unitsPerSize()
    // converts.
    hb_font_set_scale(font->_shaper, face->units_per_EM, face->units_per_EM);
    // The HarfBuzz font holds its own references, so these two can be given up.
    hb_face_destroy(shapes);
    hb_blob_destroy(blob);
    font->_file = std::move(file);
    return font;
}

FontFace::~FontFace()
{
    // Runs before _file is destroyed, whose bytes the shaper still refers to.
    hb_font_destroy(_shaper);
}

bool FontFace::Has(char32_t character) const
{
    return FT_Get_Char_Index(_file->face, character) != 0;
}

const FontFace::Glyph& FontFace::Draw(uint32_t index, int growth)
{
    // The growth takes the lowest three bits: glyph 5 with growth 2 has the key 42. A growth above
    // 7 would run into the glyph's number.
    auto [found, isNew] = _glyphs.try_emplace(index << 3 | uint32_t(growth));
    Glyph& glyph = found->second;
    if (!isNew)
        return glyph;

    // Drawn larger than the atlas has it: the distances come out finer.
    constexpr int size = GlyphAtlas::glyphSize * GlyphAtlas::fineness;
    FT_Face face = _file->face;
    FT_Set_Pixel_Sizes(face, 0, size);
    // After a failure the empty entry stays in the map, so the glyph counts as invisible and isn't
    // tried again.
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0)
        return glyph;
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0)
        return glyph;

    const FT_Bitmap& bitmap = face->glyph->bitmap;
    if (bitmap.width == 0 || bitmap.rows == 0)
        return glyph;
    GlyphAtlas::Shape shape{bitmap.buffer, int(bitmap.width), int(bitmap.rows), bitmap.pitch};
    GlyphAtlas::Place placed = GlyphAtlas::Add(shape, growth);
    glyph.texture = placed.texture;
    glyph.uv = placed.uv;
    // bitmap_top is the upper edge above the baseline: 90 with 100 rows puts the lower edge at
    // -10.
    float left = face->glyph->bitmap_left, bottom = float(face->glyph->bitmap_top) - float(bitmap.rows);
    glyph.place = {(left + placed.offset.x) / size, (bottom + placed.offset.y) / size, placed.size.x / size,
                   placed.size.y / size};
    return glyph;
}
