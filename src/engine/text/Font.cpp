/*
 * Chooses the file that shows a character and tells which styles must be imitated with it. FaceFor
 * asks FaceOf for this font's best file, then for that of each fallback in order, with the same
 * wanted style. Named and Default find fonts by their address.
 */
#include "engine/text/Font.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"

ASSET(Font)
    .field("regular", &Font::_regular)
    .field("bold", &Font::_bold)
    .field("italic", &Font::_italic)
    .field("boldItalic", &Font::_boldItalic)
    .field("fallbacks", &Font::_fallbacks)
    .field("scale", &Font::_scale)
    .field("lineHeight", &Font::_lineHeight);

ASSET(FontFace);

Font::Face Font::FaceFor(char32_t character, bool isBold, bool isItalic) const
{
    isBold |= _isAlwaysBold;
    Face own = FaceOf(isBold, isItalic);
    if (own.file && own.file->Has(character))
        return own;
    for (const Ref<Font>& fallback : _fallbacks) {
        // FaceOf rather than FaceFor: a fallback's own fallbacks aren't searched, so fonts that
        // name each other can't loop.
        Face other = fallback ? fallback->FaceOf(isBold, isItalic) : Face();
        if (other.file && other.file->Has(character))
            return other;
    }
    return own;
}

Font::Face Font::FaceOf(bool isBold, bool isItalic) const
{
    // The flags say what the file lacks: bold italic with only a bold file gives that file
    // slanted, with only an italic one that file thickened.
    if (isBold && isItalic && _boldItalic)
        return {_boldItalic, _scale};
    if (isBold && _bold)
        return {_bold, _scale, false, isItalic};
    if (isItalic && _italic)
        return {_italic, _scale, isBold, false};
    return {_regular, _scale, isBold, isItalic};
}

std::unique_ptr<Font> Font::Bolder() const
{
    auto bolder = std::make_unique<Font>();
    // Copied field by field, so a new field of Font needs its line here or it keeps its default.
    bolder->SetName(name());
    bolder->_regular = _regular;
    bolder->_bold = _bold;
    bolder->_italic = _italic;
    bolder->_boldItalic = _boldItalic;
    bolder->_fallbacks = _fallbacks;
    bolder->_scale = _scale;
    bolder->_lineHeight = _lineHeight;
    bolder->_isAlwaysBold = true;
    return bolder;
}

float Font::lineHeight() const
{
    // A set height is taken as it is; only the file's own is scaled.
    if (_lineHeight > 0)
        return _lineHeight;
    return _regular ? _regular->lineHeight() * _scale : 0;
}

Font* Font::Named(const std::string& name)
{
    return Assets::Load<Font>(Assets::Exists(name) ? name : "fonts/" + name);
}

Font* Font::Default()
{
    return Assets::Exists("fonts/Body") ? Assets::Load<Font>("fonts/Body") : nullptr;
}
