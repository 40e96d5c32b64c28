#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Math.h"

#include <cstdint>
#include <memory>
#include <unordered_map>

class Texture;
struct hb_font_t;

/// One .ttf or .otf file. All lengths are shares of the font size.
class FontFace : public Asset {
public:
    /// A drawn glyph: where its picture lies in the atlas, and where that stands beside the pen.
    struct Glyph {
        Ref<Texture> texture; // none when there is nothing to see
        Rect uv;
        Rect place;
    };

    /// None, with the reason, when the content of a file is no font.
    static std::unique_ptr<FontFace> Open(std::string content, std::string& problem);
    ~FontFace() override;

    float ascent() const { return _ascent; }
    float descent() const { return _descent; } // downwards
    float lineHeight() const { return _lineHeight; }

    bool Has(char32_t character) const;

    /// Drawn into the atlas when it is first asked for. `growth` moves the outline outwards, in pixels of the
    /// atlas; up to 7.
    const Glyph& Draw(uint32_t glyph, int growth = 0);

    /// For HarfBuzz, in units of 1 / unitsPerSize.
    hb_font_t* shaper() const { return _shaper; }
    float unitsPerSize() const { return _unitsPerSize; }

private:
    FontFace() = default;

    struct File; // FreeType's

    std::unique_ptr<File> _file;
    hb_font_t* _shaper = nullptr;
    float _unitsPerSize = 1000;
    float _ascent = 0;
    float _descent = 0;
    float _lineHeight = 0;
    std::unordered_map<uint32_t, Glyph> _glyphs;
};
