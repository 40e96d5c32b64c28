/*
 * Builds parts of keys, tidies text, words the answers of both tables of texts and compares tags
 * between languages. Most of it works on its arguments alone; only CheckForRicherTagMismatches
 * looks up an entry, through LocalisationSettings, and uses FindTags to split its texts.
 */
#include "text/localisation/LocalisationHelper.h"

#include "engine/text/Strings.h"
#include "text/localisation/LocalisationSettings.h"

#include <algorithm>

std::string LocalisationHelper::GenerateLocalisationPrefixId(const std::string& name)
{
    std::string id;
    for (char each : name) {
        bool isLetter = (each >= 'a' && each <= 'z') || (each >= 'A' && each <= 'Z');
        // Clearing bit 0x20 turns a small ASCII letter into its capital: 'a' is 0x61 and becomes
        // 0x41. Characters that are neither kept nor separators vanish without a gap, so "Don't
        // go" gives "DONT_GO".
        if (isLetter || (each >= '0' && each <= '9'))
            id += isLetter ? char(each & ~0x20) : each;
        else if (std::string_view(" /\\_").find(each) != std::string_view::npos && !id.empty() &&
                 id.back() != '_')
            id += '_';
    }
    // Separators are never doubled above, so there is at most one to remove.
    if (id.ends_with('_'))
        id.pop_back();
    return id;
}

std::string LocalisationHelper::FixFormatting(std::string text)
{
    return Replaced(Replaced(std::move(text), "…", "..."), "’", "'");
}

bool LocalisationHelper::Answer(const std::string& key, bool isKnown, int languageIndex,
                                const std::string* found, bool isMarked, std::string& text)
{
    // Blank text counts as missing. `text` is filled in every case, so a caller that ignores the
    // result shows the reason.
    bool isThere = !key.empty() && isKnown && found && !IsBlank(*found);
    if (key.empty())
        text = "Empty key";
    else if (!isKnown)
        text = "Unknown key: '" + key + "'";
    else if (!isThere)
        text = "Missing language (" + std::to_string(languageIndex) + ") for key: '" + key + "'";
    else
        text = isMarked ? "<color=\"red\">" + *found + "</color>" : *found;
    return isThere;
}

/// False when the brackets don't match.
static bool FindTags(const std::string& text, std::vector<std::string>& tags)
{
    // The place of the open '<', or npos outside a tag. A '<' inside a tag or a '>' outside one
    // ends the search; "a<b>c" gives "<b>".
    size_t begin = text.npos;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '<' && text[i] != '>')
            continue;
        bool isInside = begin != text.npos;
        if (isInside == (text[i] == '<'))
            return false;
        if (isInside)
            tags.push_back(text.substr(begin, i + 1 - begin));
        begin = isInside ? text.npos : i;
    }
    return begin == text.npos;
}

bool LocalisationHelper::CheckForRicherTagMismatches(const std::string& key)
{
    LocalisationEntry* entry = LocalisationSettings::GetEntry(key);
    if (!entry)
        return false;
    std::vector<std::string> wanted;
    if (!FindTags(entry->text(), wanted))
        return true;
    auto has = [](const std::vector<std::string>& tags, const std::string& tag) {
        return std::find(tags.begin(), tags.end(), tag) != tags.end();
    };
    for (const std::string& text : entry->GetAllTexts()) {
        std::vector<std::string> tags;
        // A language left empty is untranslated, not mismatched.
        if (text.empty())
            continue;
        if (!FindTags(text, tags))
            return true;
        for (const std::string& tag : wanted)
            if (!has(tags, tag))
                return true;
        // Only presence is compared, not order or number. A translation may add "<br>" on its own.
        for (const std::string& tag : tags)
            if (tag != "<br>" && !has(wanted, tag))
                return true;
    }
    return false;
}
