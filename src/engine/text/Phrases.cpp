/*
 * Turns sentences into Json by patterns, and finds the known phrase nearest to a failed one. Add
 * compiles each phrase once into a regular expression and a list of the fields that its braces
 * name. Read tries the patterns in the order they were added, and Suggest compares words loosely
 * against the same list.
 */
#include "engine/text/Phrases.h"

#include "engine/object/Suggestion.h"
#include "engine/text/Strings.h"

#include <regex>

struct Phrases::Pattern {
    struct Part {
        std::string field;
        std::string folder;
    };

    Phrase phrase;
    std::regex expression;
    std::vector<Part> parts;
};

Phrases::Phrases() = default;
Phrases::~Phrases() = default;

Phrases::Phrases(std::initializer_list<Phrase> phrases)
{
    for (const Phrase& phrase : phrases)
        Add(phrase);
}

void Phrases::Add(const Phrase& phrase)
{
    // Group 1 is the field, group 2 the # of a number and group 3 the folder: {item:items/} gives
    // "item", "" and "items/".
    static const std::regex part("\\{(\\w+)(#?)(?::([^}]*))?\\}");

    auto made = std::make_unique<Pattern>(Pattern{phrase});
    std::string words = phrase.words;
    std::string expression;
    for (std::smatch found; std::regex_search(words, found, part); words = found.suffix()) {
        // Each brace adds one group, so parts[i] belongs to group i + 1 in Read.
        expression += found.prefix().str() + (found[2].length() ? "(-?[0-9.]+)" : "(.+)");
        made->parts.push_back({found[1], found[3]});
    }
    made->expression = expression + words;
    _patterns.push_back(std::move(made));
}

Json Phrases::Read(std::string_view words) const
{
    for (const auto& pattern : _patterns) {
        std::cmatch found;
        if (!std::regex_match(words.begin(), words.end(), found, pattern->expression))
            continue;
        Json data = Json::Object({{"type", pattern->phrase.type}});
        for (const auto& [field, value] : pattern->phrase.more)
            data.Set(field, value);
        for (size_t i = 0; i < pattern->parts.size(); ++i) {
            std::string value = pattern->parts[i].folder + found[i + 1].str();
            // A capture that reads as Json keeps its type, as 2 for a count; the rest become
            // strings.
            Json read = Json::Parse(value);
            data.Set(pattern->parts[i].field, read.isAbsent() ? Json(value) : read);
        }
        return data;
    }
    return {};
}

std::string Phrases::Suggest(std::string_view words) const
{
    static const std::regex part("\\{[^}]*\\}");
    std::vector<std::string> written = Split(words, ' ');
    auto isWritten = [&](const std::string& word) {
        Suggestion suggestion(word);
        for (const std::string& each : written)
            suggestion.Consider(each);
        return word == "..." || !suggestion.text().empty();
    };

    std::string likest;
    for (const auto& pattern : _patterns) {
        std::string phrase = std::regex_replace(pattern->phrase.words, part, "...");
        std::vector<std::string> needed = Split(phrase, ' ');
        // Each fixed word has to resemble a written one, and a phrase replaces the likest only if
        // it is longer.
        if (phrase.size() > likest.size() && std::all_of(needed.begin(), needed.end(), isWritten))
            likest = phrase;
    }
    return likest;
}
