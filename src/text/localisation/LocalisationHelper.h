#pragma once

#include <string>

/// Small services around the table of texts.
namespace LocalisationHelper {
/// The part of a key that is made from a name: "To the  mill!" gives "TO_THE_MILL".
std::string GenerateLocalisationPrefixId(const std::string& name);

/// With plain dots and apostrophes in place of the typographic ones.
std::string FixFormatting(std::string text);

/// What a table of texts answers: the text, or a text that tells why there is none. `found` is none for a language that
/// lacks it. Marked ones stand out in red.
bool Answer(const std::string& key, bool isKnown, int languageIndex, const std::string* found, bool isMarked,
            std::string& text);

/// Whether a translation lacks tags of the base text, or has others. A break of the line may stand anywhere.
bool CheckForRicherTagMismatches(const std::string& key);
} // namespace LocalisationHelper
