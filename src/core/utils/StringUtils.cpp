/*
 * Rewrites texts for display: line break marks, grouped digits, and markup with typographic signs.
 */
#include "core/utils/StringUtils.h"

#include "engine/text/Strings.h"

#include <string_view>
#include <utility>

static constexpr std::pair<std::string_view, std::string_view> plainForms[] = {
    {"\u201C", "\""}, {"\u201D", "\""}, {"\u2019", "'"}, {"\u2026", "..."}};

std::string StringUtils::ConvertEOL(const std::string& value)
{
    // The longer mark goes first, or its blank would be left at the start of the new line.
    return Replaced(Replaced(value, EOL_WITH_SPACE, NEW_LINE), EOL, NEW_LINE);
}

std::string StringUtils::AddIntSeparators(int64_t value, std::string_view separator)
{
    std::string digits = std::to_string(value);
    size_t first = value < 0 ? 1 : 0;
    // Works from the end, so that earlier places stay valid: 1234567 is cut at 4, then at 1. The
    // sign isn't counted as a digit, so -123 stays whole.
    for (size_t place = digits.size(); place > first + 3;)
        digits.insert(place -= 3, separator);
    return digits;
}

bool StringUtils::HasOnlyLineBreak(std::string_view text)
{
    return text == "\r\n" || text == "\r" || text == "\n";
}

std::string StringUtils::GetHtmlStrippedText(const std::string& text)
{
    std::string plain;
    bool isInTag = false;
    for (size_t i = 0; i < text.size(); ++i) {
        // Neither bracket is ever copied, not even a '>' without a tag before it.
        if (text[i] == '<' || text[i] == '>')
            isInTag = text[i] == '<';
        else if (!isInTag)
            plain += text[i];
    }
    for (const auto& [typographic, form] : plainForms)
        plain = Replaced(std::move(plain), typographic, form);
    return plain;
}
