#include "core/utils/StringUtils.h"

#include "engine/text/Strings.h"

#include <string_view>
#include <utility>

static constexpr std::pair<std::string_view, std::string_view> plainForms[] = {
    {"\u201C", "\""}, {"\u201D", "\""}, {"\u2019", "'"}, {"\u2026", "..."}};

std::string StringUtils::GetHtmlStrippedText(const std::string& text)
{
    std::string plain;
    bool isInTag = false;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '<' || text[i] == '>')
            isInTag = text[i] == '<';
        else if (!isInTag)
            plain += text[i];
    }
    for (const auto& [typographic, form] : plainForms)
        plain = Replaced(std::move(plain), typographic, form);
    return plain;
}
