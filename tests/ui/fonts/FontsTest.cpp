/*
 * Checks that texts take the right font and size when the language, the dyslexia option or the
 * larger text is switched. The fixture builds a small tree of labels from the JSON below; the
 * tests then set values of SettingsManager and read the labels. No frame runs between a setting
 * and its check, so a change has to reach the labels at once. Language 0 shows the fonts as
 * authored, language 1 those listed for it.
 */
#include "engine/World.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/text/Label.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/settings/SettingsManager.h"
#include "ui/fonts/FontManager.h"

/// Russian has a title font of its own here, and no dyslexia-friendly one.
static const char* const ui = R"({"name": "UI", "components": {
    "FontManager": {
        "mainTitleFont": "fonts/Title", "mainBodyFont": "fonts/Body", "otherFonts": ["fonts/Arabic"],
        "fontsByLanguage": [{"languageList": [1], "titleFont": "fonts/Asian", "bodyFont": "fonts/Body"}]},
    "DyslexicFontSwapper": {"fontDyslexic": "fonts/Dyslexic", "languageList": [1]}},
    "children": [
        {"name": "Title", "components": {"Label": {"font": "fonts/Title", "size": 24}}},
        {"name": "Body", "components": {"Label": {"autoSize": true, "minSize": 18, "maxSize": 36}}},
        {"name": "Other", "components": {"Label": {"font": "fonts/Arabic"}}},
        {"name": "Sign", "components": {"Label": {"font": "fonts/Title"},
                                        "LanguageFontHelper": {"keepFontsForAll": true}}}]})";

class FontsTest : public World {
protected:
    FontsTest()
    {
        Files::SetContent(CONTENT_DIR);
        SettingsManager::Initialise();
        SettingsManager::SetLanguage(0);
        ObjectBuilder builder("test");
        _root = &builder.Add(Json::Parse(ui));
        builder.Finish();
        _root->Awaken();
        Frames();
    }

    Label& Text(const char* name) const { return *_root->Find(name)->Get<Label>(); }

    /// Of all texts, in their order.
    std::string Fonts() const
    {
        std::string names;
        for (SceneObject* child : _root->children()) {
            // A label may have no font, which shows as a dash, so that the places of the others
            // don't shift.
            Font* font = child->Get<Label>()->font();
            names += (names.empty() ? "" : " ") + (font ? font->name() : "-");
        }
        return names;
    }

private:
    SceneObject* _root = nullptr;
};

TEST_F(FontsTest, FollowTheLanguageAndTheReader)
{
    const std::string designed = "Title - Arabic Title";
    EXPECT_EQ(Fonts(), designed);
    EXPECT_TRUE(DyslexicFontSwapper::showDyslexicOption());

    SettingsManager::useDyslexicFont = true;
    // Sign keeps its font here and under language 1, because of keepFontsForAll.
    EXPECT_EQ(Fonts(), "Dyslexic Dyslexic Dyslexic Title");
    SettingsManager::SetLanguage(1);
    // The option is still on, but DyslexicFontSwapper lists language 1 as one it leaves alone.
    // Title changes by fontsByLanguage, Body, which has no font, gets the bodyFont, and Arabic
    // stays.
    EXPECT_EQ(Fonts(), "Asian Body Arabic Title");
    EXPECT_FALSE(DyslexicFontSwapper::showDyslexicOption());
    SettingsManager::SetLanguage(0);
    EXPECT_EQ(Fonts(), "Dyslexic Dyslexic Dyslexic Title");

    SettingsManager::useDyslexicFont = false;
    EXPECT_EQ(Fonts(), designed);

    EXPECT_TRUE(FontManager::UpdateFontToLanguage(Text("Title"), 1)) << "as in the list of languages";
    EXPECT_EQ(Text("Title").font()->name(), "Asian");
    // Answers false, as language 0 has no entry in the list, and still puts the authored font
    // back.
    EXPECT_FALSE(FontManager::UpdateFontToLanguage(Text("Title"), 0));
    EXPECT_EQ(Fonts(), designed);
}

/// As wide as the letters of a font are.
static float WidthIn(Label& label, const char* text)
{
    label.SetText(text);
    return label.preferredWidth();
}

TEST_F(FontsTest, LatinPartsOfATextHaveTheLanguagesOwnFont)
{
    EXPECT_EQ(FontManager::GetFontEquivalent("Title"), "Title");
    Label& sign = Text("Sign"); // which keeps its font
    for (const auto& [language, font] : {std::pair(0, "Title"), {1, "Asian"}, {0, "Title"}}) {
        SettingsManager::SetLanguage(language);
        EXPECT_EQ(FontManager::GetFontEquivalent("Title"), font);
        // Only a closed tag is replaced: the second one, without its bracket, stays as it is.
        EXPECT_EQ(FontManager::SwapLatinFontTags("A<latinFont X>b<latinFont", sign),
                  "A<font=" + std::string(font) + ">b<latinFont");
        float expected = WidthIn(sign, ("Pond<font=" + std::string(font) + ">bottom").c_str());
        EXPECT_EQ(WidthIn(sign, "Pond<latinFont X>bottom"), expected);
        EXPECT_EQ(sign.font()->name(), "Title");
    }
}

TEST_F(FontsTest, AFontCanBeBoldThroughout)
{
    Font* body = Font::Default();
    Font* bold = FontManager::ForceBoldStyle(*body);
    EXPECT_EQ(bold->FaceFor('a', false, false), body->FaceFor('a', true, false));
    // Without this, the check above would also pass for a font whose bold face is its ordinary
    // one.
    EXPECT_NE(bold->FaceFor('a', false, false), body->FaceFor('a', false, false));
}

TEST_F(FontsTest, GrowOnceAndShrinkBack)
{
    // The second round starts from what the first left, so a size that crept up, say to 44 instead
    // of 34, would show.
    for (int i = 0; i < 2; ++i) {
        SettingsManager::useXLText = true;
        SettingsManager::SetLanguage(1);
        // Cloned while grown: it must neither grow a second time nor take 34 for its authored
        // size, or it wouldn't return to 24.
        Label& copy = Clone(Text("Title"), Text("Title").object().parent());
        SettingsManager::useXLText = true;
        Label& late = SceneObject::Create("Late", Text("Title").object().parent()).Add<Label>();
        // Elsewhere is created without a parent, so it shows the size of a new label outside the
        // tree; Late, inside it, gets 10 more.
        EXPECT_EQ(late.size(), SceneObject::Create("Elsewhere").Add<Label>().size() + 10);
        DestroyNow(&late.object());
        EXPECT_EQ(Text("Title").size(), 34);
        EXPECT_EQ(copy.size(), 34);
        EXPECT_EQ(Text("Body").minSize(), 28);
        EXPECT_EQ(Text("Body").maxSize(), 46);

        SettingsManager::useXLText = false;
        EXPECT_EQ(Text("Title").size(), 24);
        EXPECT_EQ(copy.size(), 24);
        EXPECT_EQ(Text("Body").minSize(), 18);
        EXPECT_EQ(Text("Body").maxSize(), 36);
    }
}
