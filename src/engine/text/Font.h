#pragma once

#include "engine/text/FontFace.h"

#include <memory>
#include <vector>

/// What texts are set in: the files for its styles, and fonts to turn to for characters that it lacks.
///
///     { "type": "Font", "regular": "fonts/files/Vollkorn-Regular", "fallbacks": ["fonts/Asian"] }
///
/// Texts name a font by the last part of its address: <font="Title">.
class Font : public Asset {
public:
    /// The file that shows a character. Styles without a file of their own are made from the regular one.
    struct Face {
        Ref<FontFace> file;
        float scale = 1;
        bool isThickened = false;
        bool isSlanted = false;

        bool operator==(const Face&) const = default;
    };

    /// The first of the font and its fallbacks that has the character; the font itself when none has.
    Face FaceFor(char32_t character, bool isBold, bool isItalic) const;

    /// One that shows regular text in bold.
    std::unique_ptr<Font> Bolder() const;

    // Shares of the font size.
    float ascent() const { return _regular ? _regular->ascent() * _scale : 0; }
    float descent() const { return _regular ? _regular->descent() * _scale : 0; }
    float lineHeight() const;

    /// The one at that address, or below "fonts/".
    static Font* Named(const std::string& name);
    /// For texts that have none: "fonts/Body". None when the content has no such font.
    static Font* Default();

private:
    friend struct Description<Font>;

    Face FaceOf(bool isBold, bool isItalic) const;

    Ref<FontFace> _regular;
    Ref<FontFace> _bold;
    Ref<FontFace> _italic;
    Ref<FontFace> _boldItalic;
    std::vector<Ref<Font>> _fallbacks;
    float _scale = 1;      // evens out fonts that look larger or smaller than others of the same size
    float _lineHeight = 0; // the file's own unless set
    bool _isAlwaysBold = false;
};
