/*
 * Guesses which known name a misspelt one was meant to be. A Suggestion is made from the written
 * text, is shown candidates one by one and holds the nearest so far, which `text` turns into the
 * tail of an error message. Letter case plays no part in the comparison, but the answer keeps the
 * candidate's own spelling.
 */
#include "engine/object/Suggestion.h"

#include "engine/object/Describe.h"

#include <algorithm>
#include <numeric>

static std::string Lowered(std::string_view text)
{
    std::string lowered(text);
    std::transform(text.begin(), text.end(), lowered.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    return lowered;
}

/// How many letters one has to add, remove, change or swap with the next to come from one word to the other.
static size_t Distance(const std::string& from, const std::string& to)
{
    // steps[i][j] is the cost of turning the first i letters of `from` into the first j of `to`.
    std::vector<std::vector<size_t>> steps(from.size() + 1, std::vector<size_t>(to.size() + 1));
    std::iota(steps[0].begin(), steps[0].end(), size_t(0));
    for (size_t i = 1; i <= from.size(); ++i) {
        steps[i][0] = i;
        for (size_t j = 1; j <= to.size(); ++j) {
            steps[i][j] = std::min(
                {steps[i - 1][j - 1] + (from[i - 1] != to[j - 1]), steps[i - 1][j] + 1, steps[i][j - 1] + 1});
            if (i > 1 && j > 1 && from[i - 1] == to[j - 2] && from[i - 2] == to[j - 1])
                steps[i][j] = std::min(steps[i][j], steps[i - 2][j - 2] + 1);
        }
    }
    return steps.back().back();
}

// _least is one more than the changes allowed, as only a smaller distance is taken. The last
// part's length divided by four is allowed, but at least one: twelve letters allow three changes,
// "Paer" one.
Suggestion::Suggestion(std::string_view written)
    : _written(Lowered(written)),
      _least(std::max((written.size() - (written.rfind('/') + 1)) / 4, size_t(1)) + 1)
{
}

void Suggestion::Consider(std::string_view name)
{
    std::string lowered = Lowered(name);
    // When no folder was written, the candidate's is cut off and costs one change, so "Pear"
    // reaches "items/Pear" at distance 1.
    size_t folder = _written.find('/') == _written.npos ? lowered.rfind('/') + 1 : 0;
    lowered.erase(0, folder);
    size_t length = lowered.size(), own = _written.size();
    if (std::max(length, own) - std::min(length, own) >= _least)
        return;
    if (size_t distance = Distance(_written, lowered) + (folder > 0); distance < _least) {
        _least = distance;
        _likest = name;
    }
}

std::string Suggestion::text() const
{
    return _likest.empty() ? "" : "; do you mean \"" + _likest + "\"?";
}

std::string SuggestField(const Type& type, std::string_view written)
{
    Suggestion suggestion(written);
    for (const Type* each = &type; each; each = each->base)
        for (const Field& field : each->fields)
            suggestion.Consider(field.name);
    return suggestion.text();
}
