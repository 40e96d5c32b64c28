/*
 * Converts between UTF-8 bytes and code points, keeping no state between calls. Decoding checks
 * each sequence and goes on after a broken one; encoding takes the codes as they come.
 */
#include "engine/text/Utf8.h"

#include <cstdint>

std::u32string ToCodePoints(std::string_view text)
{
    std::u32string codes;
    codes.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        auto lead = uint8_t(text[i++]);
        int more = lead < 0x80                   ? 0
                   : lead >= 0xC2 && lead < 0xE0 ? 1
                   : lead >= 0xE0 && lead < 0xF0 ? 2
                   : lead >= 0xF0 && lead < 0xF5 ? 3
                                                 : -1;
        // Keeps the payload of the lead: 0x1F, 0x0F or 0x07 for one, two or three more bytes.
        char32_t code = more <= 0 ? lead : lead & (0x3F >> more);
        int left = more;
        // A byte that doesn't continue the sequence stays unread and becomes the next lead.
        for (; left > 0 && i < text.size() && (text[i] & 0xC0) == 0x80; --left)
            code = code << 6 | (text[i++] & 0x3F);
        static constexpr char32_t lowest[] = {0, 0x80, 0x800, 0x10000};
        // `left == 0` has to come first: a bad lead leaves -1, which is no index for `lowest`.
        bool isSound =
            left == 0 && code >= lowest[more] && code < 0x110000 && (code < 0xD800 || code > 0xDFFF);
        codes += isSound ? code : 0xFFFD;
    }
    return codes;
}

std::string ToUtf8(std::u32string_view codes)
{
    std::string text;
    for (char32_t code : codes) {
        if (code < 0x80) {
            text += char(code);
            continue;
        }
        int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        static constexpr uint8_t leads[] = {0, 0xC0, 0xE0, 0xF0};
        text += char(leads[more] | code >> 6 * more);
        while (more-- > 0)
            text += char(0x80 | (code >> 6 * more & 0x3F));
    }
    return text;
}
