#include "platform/Language.h"

#include <utility>

Language ToPlatformLanguage(std::string_view culture)
{
    // The longest beginning that fits stands first.
    static constexpr std::pair<std::string_view, Language> languages[] = {
        {"zh-Hant", Language::ChineseTraditional},
        {"zh-TW", Language::ChineseTraditional},
        {"zh-HK", Language::ChineseTraditional},
        {"zh", Language::ChineseSimplified},
        {"af", Language::Afrikaans},
        {"ar", Language::Arabic},
        {"eu", Language::Basque},
        {"be", Language::Belarusian},
        {"bg", Language::Bulgarian},
        {"ca", Language::Catalan},
        {"cs", Language::Czech},
        {"da", Language::Danish},
        {"nl", Language::Dutch},
        {"en", Language::English},
        {"et", Language::Estonian},
        {"fo", Language::Faroese},
        {"fi", Language::Finnish},
        {"fr", Language::French},
        {"de", Language::German},
        {"el", Language::Greek},
        {"he", Language::Hebrew},
        {"is", Language::Icelandic},
        {"id", Language::Indonesian},
        {"it", Language::Italian},
        {"ja", Language::Japanese},
        {"ko", Language::Korean},
        {"lv", Language::Latvian},
        {"lt", Language::Lithuanian},
        {"no", Language::Norwegian},
        {"nb", Language::Norwegian},
        {"nn", Language::Norwegian},
        {"pl", Language::Polish},
        {"pt", Language::Portuguese},
        {"ro", Language::Romanian},
        {"ru", Language::Russian},
        {"sr", Language::SerboCroatian},
        {"hr", Language::SerboCroatian},
        {"bs", Language::SerboCroatian},
        {"sk", Language::Slovak},
        {"sl", Language::Slovenian},
        {"es", Language::Spanish},
        {"sv", Language::Swedish},
        {"th", Language::Thai},
        {"tr", Language::Turkish},
        {"uk", Language::Ukrainian},
        {"vi", Language::Vietnamese},
        {"hu", Language::Hungarian},
    };
    for (const auto& [beginning, language] : languages)
        if (culture.starts_with(beginning) &&
            (culture.size() == beginning.size() || culture[beginning.size()] == '-'))
            return language;
    return Language::Unknown;
}
