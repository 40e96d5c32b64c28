/*
 * Chooses font and size for the labels below the manager's object, again whenever the language or
 * the readability settings change, and for labels that appear later. These paths meet in
 * `UpdateText`, which corrects the size and then picks the dyslexic font, the designed one or the
 * language's. A `FontStorer` on each treated label remembers the designed font and the size
 * already added, so that updates can be repeated and undone.
 */
#include "ui/fonts/FontManager.h"

#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "engine/text/Strings.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/settings/SettingsManager.h"

#include <algorithm>

RECORD(FontManager::LanguageAndFonts)
    .field("languageList", &FontManager::LanguageAndFonts::languageList)
    .field("titleFont", &FontManager::LanguageAndFonts::titleFont)
    .field("bodyFont", &FontManager::LanguageAndFonts::bodyFont)
    .field("otherFonts", &FontManager::LanguageAndFonts::otherFonts)
    .field("useMainFonts", &FontManager::LanguageAndFonts::useMainFonts);

COMPONENT(FontManager)
    .field("mainTitleFont", &FontManager::_mainTitleFont)
    .field("mainBodyFont", &FontManager::_mainBodyFont)
    .field("otherFonts", &FontManager::_otherFonts)
    .field("fontsByLanguage", &FontManager::_fontsByLanguage);

COMPONENT(FontStorer) // described so that copies of a text know it too
    .field("oriFont", &FontStorer::_oriFont)
    .field("givenFont", &FontStorer::_givenFont)
    .field("extraSize", &FontStorer::_extraSize);

COMPONENT(DyslexicFontSwapper)
    .field("fontDyslexic", &DyslexicFontSwapper::_fontDyslexic)
    .field("languageList", &DyslexicFontSwapper::_languageList);

COMPONENT(LanguageFontHelper)
    .field("keepFontsForAll", &LanguageFontHelper::_keepFontsForAll)
    .field("keepFontLanguages", &LanguageFontHelper::_keepFontLanguages)
    .field("stripQuotes", &LanguageFontHelper::_stripQuotes)
    .field("txts", &LanguageFontHelper::_txts);

static constexpr const char* latinFontTag = "<latinFont ";

static bool Has(const std::vector<int>& languages, int language)
{
    return std::find(languages.begin(), languages.end(), language) != languages.end();
}

// ---- FontManager ----

void FontManager::Initialise()
{
    SceneSingleton::Initialise();
    Messenger::AddPersistentListener<NLocalisationChange, &FontManager::SetFallbackFonts>();
    Messenger::AddPersistentListener<NReadabilityChanged, &FontManager::SetFallbackFonts>();
    RichText::SetTranslation(&FontManager::SwapLatinFontTags);
}

void FontManager::OnStart()
{
    Label::onAppeared().Add(this, &FontManager::OnTextAppeared);
    SetFallbackFonts();
}

static void BringUpToDate(Label& text)
{
    auto* helper = text.Get<LanguageFontHelper>();
    FontManager::UpdateText(text, helper && helper->KeepsFont());
}

void FontManager::SetFallbackFonts()
{
    // Without a manager nothing happens, so `DyslexicFontSwapper` may start first: the manager's
    // own `OnStart` makes the pass later.
    if (hasInstance())
        for (Label* text : instance()->object().GetAllInChildren<Label>(true))
            BringUpToDate(*text);
}

void FontManager::OnTextAppeared(Label& text)
{
    // The event is shared by all labels, so those that belong to another manager or to none are
    // left alone here.
    if (text.GetInParents<FontManager>(true) == this)
        BringUpToDate(text);
}

static FontStorer& StorerOf(Label& text)
{
    FontStorer* storer = text.Get<FontStorer>();
    return storer ? *storer : text.object().Add<FontStorer>();
}

void FontManager::UpdateText(Label& text, bool keepsFont)
{
    FontStorer& storer = StorerOf(text);
    storer.SetExtraSize(text, SettingsManager::useXLText ? XL_TEXT_XTRA_SIZE : 0);

    // Keeping the own font outranks the dyslexic one, which in turn outranks the font of the
    // language.
    Font* dyslexic = keepsFont ? nullptr : DyslexicFontSwapper::font();
    if (dyslexic)
        storer.SetFont(text, dyslexic);
    else if (keepsFont)
        storer.SetFont(text, storer.Designed(text));
    else
        UpdateFontToLanguage(text, LocalisationSettings::languageIndex());
    // What this mark stands for depends on the language, so the text is read again even where the
    // label's own font stays the same.
    if (text.text().find(latinFontTag) != std::string::npos)
        text.Reread();
}

bool FontManager::UpdateFontToLanguage(Label& text, int language)
{
    const LanguageAndFonts* fonts = hasInstance() ? instance()->FontsOf(language) : nullptr;
    FontStorer& storer = StorerOf(text);
    // The lookup has to start from the designed font: a replacement put in for the previous
    // language would not be found among the manager's fonts.
    Font* designed = storer.Designed(text);
    storer.SetFont(text, fonts ? instance()->GetNewFont(designed, *fonts) : designed);
    // True also for an entry with `useMainFonts`, although the label then shows its designed font.
    return fonts;
}

const FontManager::LanguageAndFonts* FontManager::FontsOf(int language) const
{
    const LanguageAndFonts* found = nullptr;
    // The search must run to the end; stopping at the first match would change which entry counts.
    for (const LanguageAndFonts& fonts : _fontsByLanguage)
        if (Has(fonts.languageList, language))
            found = &fonts;
    return found;
}

Font* FontManager::GetNewFont(Font* designed, const LanguageAndFonts& fonts) const
{
    // A label without a font is matched as if it had the default one. Where nothing replaces that,
    // null goes back, so the label stays without a font of its own.
    Font* font = designed ? designed : Font::Default();
    if (fonts.useMainFonts || !font)
        return designed;
    if (font == _mainTitleFont)
        return fonts.titleFont;
    if (font == _mainBodyFont)
        return fonts.bodyFont;
    // Other fonts are paired by index. If the language lists two, the design's font at index 2 has
    // no partner and stays as designed; so does a font that isn't found, whose place is then the
    // size of the list.
    size_t place = size_t(std::find(_otherFonts.begin(), _otherFonts.end(), font) - _otherFonts.begin());
    return place < std::min(_otherFonts.size(), fonts.otherFonts.size()) ? fonts.otherFonts[place].get()
                                                                         : designed;
}

std::string FontManager::GetFontEquivalent(const std::string& fontName)
{
    const LanguageAndFonts* fonts =
        hasInstance() ? instance()->FontsOf(LocalisationSettings::languageIndex()) : nullptr;
    if (!fonts)
        return fontName;
    std::vector<Ref<Font>> designed = instance()->_otherFonts;
    designed.insert(designed.begin(), {instance()->_mainTitleFont, instance()->_mainBodyFont});
    for (const Ref<Font>& each : designed)
        if (each && each->name() == fontName)
            if (Font* equivalent = instance()->GetNewFont(each, *fonts))
                return equivalent->name();
    return fontName;
}

std::string FontManager::SwapLatinFontTags(const std::string& oriText, const RichText& text)
{
    std::string swapped = oriText;
    // `begin` needn't move on after a replacement, since the new mark no longer matches the one
    // searched for. A mark without its closing bracket ends the loop and stays as it is.
    for (size_t begin = 0; (begin = swapped.find(latinFontTag, begin)) != swapped.npos;) {
        size_t end = swapped.find('>', begin);
        Font* font = text.font() ? text.font() : Font::Default();
        if (end == swapped.npos || !font)
            break;
        swapped.replace(begin, end + 1 - begin, "<font=" + GetFontEquivalent(font->name()) + ">");
    }
    return swapped;
}

Font* FontManager::ForceBoldStyle(const Font& font)
{
    // The manager owns the bold copy, so a pointer from an earlier call must not be used after
    // this.
    instance()->_fontAssetTitleClone = font.Bolder();
    return instance()->_fontAssetTitleClone.get();
}

// ---- FontStorer ----

Font* FontStorer::Designed(const Label& text)
{
    // A font that differs from the one given last was set by somebody else, and counts as the new
    // design from now on.
    if (text.font() != _givenFont)
        _oriFont = _givenFont = text.font();
    return _oriFont;
}

void FontStorer::SetFont(Label& text, Font* font)
{
    // Called for its effect: the present font has to be noted as the design before it is
    // overwritten.
    Designed(text);
    if (font == text.font())
        return;
    _givenFont = font;
    text.SetFont(font);
    Messenger::Dispatch(NFontUpdated{});
}

void FontStorer::SetExtraSize(Label& text, float extra)
{
    // Only the difference is applied, so repeated calls don't add up: going from 0 to 10 adds 10,
    // 10 again adds 0, and back to 0 takes 10 away.
    float change = extra - std::exchange(_extraSize, extra);
    if (text.isAutoSized()) {
        text.SetMinSize(text.minSize() + change);
        text.SetMaxSize(text.maxSize() + change);
    } else {
        text.SetSize(text.size() + change);
    }
}

// ---- DyslexicFontSwapper ----

bool DyslexicFontSwapper::showDyslexicOption()
{
    return hasInstance() && LocalisationSettings::hasLoaded() &&
           !Has(instance()->_languageList, LocalisationSettings::languageIndex());
}

Font* DyslexicFontSwapper::font()
{
    // The option is checked first because it also makes sure that there is an instance to take the
    // font from.
    return SettingsManager::useDyslexicFont && showDyslexicOption() ? instance()->_fontDyslexic.get()
                                                                    : nullptr;
}

// ---- LanguageFontHelper ----

bool LanguageFontHelper::KeepsFont() const
{
    return _keepFontsForAll || Has(_keepFontLanguages, LocalisationSettings::languageIndex());
}

void LanguageFontHelper::OnEnable()
{
    // The list is filled once and then kept, so labels added below the object later are not in it.
    // Those destroyed since are skipped in the loop.
    if (_txts.empty())
        for (Label* text : object().GetAllInChildren<Label>(true))
            _txts.push_back(text);
    for (const Ref<Label>& text : _txts) {
        if (!text)
            continue;
        if (_stripQuotes && !_keepFontsForAll)
            text->SetText(Replaced(text->text(), "\"", ""));
        FontManager::UpdateText(*text, KeepsFont());
    }
}
