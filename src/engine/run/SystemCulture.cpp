/*
 * Takes the first filled one of three locale variables and makes a language tag of it, without
 * encoding or modifier.
 */
#include "engine/run/SystemCulture.h"

#include <algorithm>
#include <cstdlib>

std::string SystemCulture()
{
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value)
            continue;
        std::string culture = value; // like "de_AT.UTF-8@euro"
        culture.resize(std::min(culture.size(), culture.find_first_of(".@")));
        std::replace(culture.begin(), culture.end(), '_', '-');
        // The first filled variable decides: "C" there gives an empty result even if a later one
        // names a language.
        return culture == "C" || culture == "POSIX" ? "" : culture;
    }
    return {};
}
