#pragma once

#include "core/bus/Messenger.h"
#include "core/lifetime/SceneSingleton.h"

#include <memory>
#include <string>
#include <vector>

class Font;
class Label;
class RichText;

/// A text has another font than before.
struct NFontUpdated : IMessage {};

/// Gives every text below its object the letters that the player needs: fonts that suit the language, the
/// dyslexia-friendly font, larger sizes. Texts that are made later have them from the start.
class FontManager : public SceneSingleton<FontManager> {
public:
    /// How much the larger text adds.
    static constexpr float XL_TEXT_XTRA_SIZE = 10;

    /// Brings all texts up to date.
    static void SetFallbackFonts();
    /// The same for one text, and whether it keeps its own font.
    static void UpdateText(Label& text, bool keepsFont);
    /// Shows one text in the fonts of some other language. False when that has none of its own.
    static bool UpdateFontToLanguage(Label& text, int language);

    /// What the current language has in place of a font, by their names; the same one when it has none.
    static std::string GetFontEquivalent(const std::string& fontName);
    /// Gives each <latinFont X> the meaning of a <font> mark with the equivalent of the text's own font. Labels ask for
    /// this by themselves.
    static std::string SwapLatinFontTags(const std::string& oriText, const RichText& text);
    /// The font in bold also where no mark asks for it. It replaces the one made before.
    static Font* ForceBoldStyle(const Font& font);

    void Initialise() override;
    void OnStart() override;

private:
    friend struct Description<FontManager>;

    void OnTextAppeared(Label& text);

    /// What some languages have in place of the fonts of the design.
    struct LanguageAndFonts {
        std::vector<int> languageList;
        Ref<Font> titleFont;
        Ref<Font> bodyFont;
        std::vector<Ref<Font>> otherFonts;
        bool useMainFonts = false;
    };
    friend struct Description<LanguageAndFonts>;

    const LanguageAndFonts* FontsOf(int language) const;
    Font* GetNewFont(Font* designed, const LanguageAndFonts& fonts) const;

    Ref<Font> _mainTitleFont;
    Ref<Font> _mainBodyFont;
    std::vector<Ref<Font>> _otherFonts;
    std::vector<LanguageAndFonts> _fontsByLanguage; // where several have a language, the last counts

    std::unique_ptr<Font> _fontAssetTitleClone;
};

/// Remembers how a text was designed, since its first change.
class FontStorer : public Component {
public:
    void SetFont(Label& text, Font* font);
    void SetExtraSize(Label& text, float extra);
    /// Also when somebody has changed it meanwhile.
    Font* Designed(const Label& text);

private:
    friend struct Description<FontStorer>;

    Ref<Font> _oriFont;
    Ref<Font> _givenFont;
    float _extraSize = 0;
};

/// The font for players with dyslexia, where the language's letters are in it.
class DyslexicFontSwapper : public SceneSingletonNoTemp<DyslexicFontSwapper> {
public:
    /// Whether the player is offered the font.
    static bool showDyslexicOption();
    /// None when it isn't wanted or not offered.
    static Font* font();

    void OnStart() override { FontManager::SetFallbackFonts(); }

private:
    friend struct Description<DyslexicFontSwapper>;

    Ref<Font> _fontDyslexic;
    std::vector<int> _languageList; // those without it
};

/// Texts that are treated apart. On a text's own object it can make that keep its font.
class LanguageFontHelper : public Component {
public:
    /// In the current language.
    bool KeepsFont() const;

    void OnEnable() override;

private:
    friend struct Description<LanguageFontHelper>;

    bool _keepFontsForAll = false;
    std::vector<int> _keepFontLanguages;
    bool _stripQuotes = false;
    std::vector<Ref<Label>> _txts; // all below its object unless set
};
