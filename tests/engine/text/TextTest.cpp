/*
 * Checks labels from markup and decoding through line breaking and layout to the vertices drawn.
 * Write puts a label on a shared canvas, and Lines turns its layout back into plain strings that
 * can be compared. Some tests ask the layout directly after a change, while those about change
 * events and damaged input run frames first. Damaged markup, bytes and fonts must still give a
 * label that can be counted.
 */
#include "engine/World.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Scene.h"
#include "engine/render/Texture.h"
#include "engine/run/Log.h"
#include "engine/text/Label.h"
#include "engine/text/SpriteSheet.h"
#include "engine/text/Utf8.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class TextTest : public World {
protected:
    TextTest() { Files::SetContent(CONTENT_DIR); }

    // The canvas is looked up by name and made only once, so several labels in one test share it.
    static Label& Write(const std::string& text, Vector2 size = {400, 200})
    {
        SceneObject* canvas = Scenes::FindObject("Canvas");
        if (!canvas) {
            canvas = &SceneObject::Create("Canvas");
            canvas->Add<Canvas>();
        }
        Label& label = SceneObject::Create("Label", canvas).Add<Label>();
        label.rectTransform().SetSize(size);
        label.SetText(text);
        return label;
    }

    /// What stands on each line.
    static std::vector<std::string> Lines(const RichText& text)
    {
        std::vector<std::string> lines;
        const TextLayout& layout = text.layout();
        for (const TextLayout::Line& line : layout.lines()) {
            std::string& shown = lines.emplace_back();
            // A line covers the characters from begin up to, but not including, end. Cut
            // characters and line breaks are left out, and anything beyond ASCII becomes a
            // question mark.
            for (int i = line.begin; i < line.end; ++i)
                if (char32_t code = layout.character(i).code; !layout.character(i).isCut && code != '\n')
                    shown += code < 128 ? std::string(1, char(code)) : "?";
        }
        return lines;
    }
};

TEST_F(TextTest, MarksStyleCharactersAndDontCount)
{
    // Tags may overlap, as b and color do here. An unknown tag vanishes, br becomes a line break,
    // and a bracket that forms no tag stays as text: "< 2 >", "<3" and the unclosed "<i".
    MarkedText text =
        ReadMarkup("<b>a<color=#F00>b</b><size=+4>c</color></size>d<nope=1>e</nope> 1 < 2 > 0 <3<br>é<i");
    EXPECT_EQ(text.characters, U"abcde 1 < 2 > 0 <3\né<i");
    // Marks are reached through markOf, which gives for each character the index of its mark.
    auto mark = [&](int index) { return text.marks[text.markOf[index]]; };
    EXPECT_TRUE(mark(0).isBold);
    EXPECT_FALSE(mark(0).color);
    EXPECT_TRUE(mark(1).isBold);
    EXPECT_EQ(mark(1).color, (Color{1, 0, 0, 1}));
    EXPECT_FALSE(mark(2).isBold);
    EXPECT_EQ(mark(2).color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(mark(2).sizePoints, 4);
    EXPECT_FALSE(mark(3).color);
    EXPECT_EQ(mark(3).sizePoints, 0);
}

TEST_F(TextTest, DamagedTextsAreShownAsFarAsTheyGo)
{
    // Among these are broken UTF-8, an encoded surrogate, values that are no numbers, closing tags
    // without an opening one, a lone combining accent and control characters.
    for (const char* text :
         {"\xFF\xC3", "\xED\xA0\x80", "<size=x>a</size>", "<size=1e30>a", "<color=#GG>a", "<sprite=>",
          "</b></b>", "<<<>>>", "<=>", "<b", "\u0301", "<align=up>a", "<alpha=#>a", "\n\n", "\t\x01"}) {
        Label& label = Write(text);
        Frames();
        // A character takes at least one byte, so a text can never show more characters than it
        // has bytes.
        EXPECT_LE(label.characterCount(), int(strlen(text))) << text;
    }
    // Each of the two invalid bytes gets its own replacement character, and the text after them
    // survives.
    EXPECT_EQ(ToCodePoints("a\xC0\x80z"), U"a\xFFFD\xFFFDz");
}

TEST_F(TextTest, LinesEndWhereTheirScriptAllows)
{
    Label& label = Write("The wanderer plays a tune for the whole valley", {200, 200});
    label.SetSize(30);
    // The space at which a line breaks stays at the end of that line.
    EXPECT_THAT(Lines(label), ElementsAre("The wanderer ", "plays a tune ", "for the whole ", "valley"));
    label.SetText("The wanderer <nobr>plays a</nobr> tune<br>\n");
    // Both br and the newline break, so two empty lines follow: one between them and one after the
    // last.
    EXPECT_THAT(Lines(label), ElementsAre("The wanderer ", "plays a tune", "", ""));
    label.SetText("Oneunbelievablylongword");
    // A word wider than the label has no place to break, so it is broken inside.
    EXPECT_GT(label.lineCount(), 1);
    label.SetWraps(false);
    EXPECT_EQ(label.lineCount(), 1);

    label.SetWraps(true);
    label.SetText("漫游者在山谷里，吹着口琴。");
    for (const TextLayout::Line& line : label.layout().lines()) {
        // Chinese has no spaces and may break between characters, but a comma or full stop must
        // not begin a line.
        char32_t first = label.layout().character(line.begin).code;
        EXPECT_TRUE(first != U'，' && first != U'。');
        EXPECT_LE(line.width, 200);
    }
    EXPECT_GT(label.lineCount(), 1);
}

TEST_F(TextTest, RightToLeftTextsRunFromTheRight)
{
    Label& label = Write("سلام abc");
    const TextLayout& layout = label.layout();
    // The index follows the order of the text, not the order on the screen: 0 to 3 are the Arabic
    // letters, 4 is the space, 5 to 7 are abc.
    auto x = [&](int index) { return layout.character(index).place.x; };
    EXPECT_GT(x(0), x(1));
    // The Latin word stands left of the Arabic one, yet its own letters still run from left to
    // right.
    EXPECT_GT(x(3), x(5));
    EXPECT_LT(x(5), x(6));
    // The line ends at the right edge of the label, though no alignment was set.
    EXPECT_NEAR(layout.lines()[0].place.x + layout.lines()[0].width, label.rectTransform().rect().xMax(),
                0.01f);
}

TEST_F(TextTest, PreferredSizeAndLineCountDontFollowWhatIsVisible)
{
    Label& label = Write("One two three four five six seven eight nine ten", {200, 100});
    Vector2 preferred = label.preferredSize();
    int lines = label.lineCount();
    EXPECT_GT(lines, 2);
    EXPECT_GT(preferred.x, 200);
    EXPECT_GT(preferred.y, 100);
    label.SetVisibleCharacters(0);
    label.SetOverflow(TextOverflow::Ellipsis);
    // Neither hiding the characters nor cutting the overflow may change these, or a layout built
    // on them would shift while a text is being revealed.
    EXPECT_EQ(label.preferredSize(), preferred);
    EXPECT_EQ(label.lineCount(), lines);
    // The last line is cut away entirely but still counted, so it shows as an empty string.
    EXPECT_EQ(Lines(label).back(), "");
}

TEST_F(TextTest, SizesItselfBetweenItsLimits)
{
    Label& label = Write("Quite a few words", {200, 60});
    label.SetAutoSized(true);
    label.SetMinSize(10);
    label.SetMaxSize(100);
    float size = label.layout().fontSize();
    EXPECT_GT(size, 10);
    EXPECT_LT(size, 100);
    EXPECT_LE(label.renderedSize().y, 60);
    label.SetMaxSize(12);
    // At 12 the text fits with room to spare, so the upper limit itself is taken.
    EXPECT_EQ(label.layout().fontSize(), 12);
    label.rectTransform().SetSize({5, 5});
    // Nothing fits into 5 by 5, and the size stops at the lower limit instead of shrinking
    // further.
    EXPECT_EQ(label.layout().fontSize(), 10);
}

TEST_F(TextTest, CharactersCanBeHiddenTintedAndMoved)
{
    Label& label = Write("ab c");
    auto draw = [&] {
        DrawList list;
        label.layout().Draw(list, {}, {0, 0, 0, 0}, label.EditLooks(), label.visibleCharacters());
        return list;
    };
    DrawList plain = draw();
    // Three letters with four vertices each; the space draws nothing.
    EXPECT_EQ(plain.vertices.size(), 12u);
    label.EditLooks()[0].color.a = 0;
    label.EditLooks()[1].offset = {0, 7};
    DrawList changed = draw();
    // A character with no alpha is left out of the list, so the vertices of b move from index 4 to
    // index 0.
    EXPECT_EQ(changed.vertices.size(), 8u);
    EXPECT_FLOAT_EQ(changed.vertices[0].position.y, plain.vertices[4].position.y + 7);
    label.SetVisibleCharacters(2);
    // The first two characters are a, which is still transparent, and b, so only one is drawn.
    EXPECT_EQ(draw().vertices.size(), 4u);
    label.SetText("new");
    // A new text starts with fresh looks, and the edits to the old characters are gone.
    EXPECT_EQ(label.EditLooks()[0].color.a, 1);
}

TEST_F(TextTest, ChangesAreToldOnceAndNameTheLabel)
{
    Label& label = Write("One");
    std::vector<RichText*> told;
    RichText::onChanged().Add(nullptr, [&](RichText& text) { told.push_back(&text); });
    Frames(2);
    // Size and text were both set before the first frame, yet that makes one message, and the
    // second frame adds none.
    EXPECT_THAT(told, ElementsAre(&label));
    label.SetText("One");
    label.SetColor({1, 0, 0, 1});
    label.EditLooks();
    Frames(2);
    // The same text again, a new colour and edited looks don't count as changes of the text.
    EXPECT_EQ(told.size(), 1u);
    label.SetText("Two");
    Frames();
    label.SetSize(50);
    Frames();
    // One message for the new text and one for the new size, each in its own frame.
    EXPECT_EQ(told.size(), 3u);
}

TEST_F(TextTest, PicturesStandInTheText)
{
    Author({{"sheets/Buttons.asset.json", R"({"type": "SpriteSheet", "sprites": ["Jump", "Climb"]})"},
            {"Jump.asset.json", R"({"type": "Sprite", "area": [0, 0, 20, 10]})"},
            {"Climb.asset.json", R"({"type": "Sprite", "area": [0, 0, 10, 10]})"}});
    SpriteSheet& sheet = *SpriteSheet::Named("Buttons");
    EXPECT_EQ(sheet.IndexOf("Climb"), 1);
    EXPECT_EQ(sheet.IndexOf("Swim"), -1);
    MarkedText text = ReadMarkup(
        R"(<sprite="Buttons" index=0>or <sprite="Buttons" name="Climb"><sprite="Buttons" index=9>)");
    // A picture takes the place of one character. Index 9 is beyond the sheet's two sprites and
    // leaves nothing behind.
    ASSERT_EQ(text.characters, U"\xFFFCor \xFFFC");
    EXPECT_EQ(text.marks[text.markOf[0]].sprite.get(), sheet.At(0));
    // The sprite belongs to its one character only and does not carry on to the text after it.
    EXPECT_FALSE(text.marks[text.markOf[1]].sprite);
    EXPECT_EQ(text.marks[text.markOf[4]].sprite.get(), sheet.At(1));
}

TEST_F(TextTest, DamagedFontsAreReportedOrDoWhatTheyCan)
{
    std::string sound = *Files::Read(Files::content() / "fonts/files/OpenDyslexic-Regular.otf");
    for (size_t length : {size_t(0), size_t(100), sound.size() / 2, sound.size()}) {
        PerRunBase::ResetAll();
        std::string damaged = sound.substr(0, length);
        // Bytes from 2000 on are altered at intervals, so even the full length is damaged. The two
        // shortest are merely cut off.
        for (size_t i = 2000; i < length; i += 997)
            damaged[i] = char(damaged[i] + 91);
        Author({{"fonts/Body.asset.json", R"({"type": "Font", "regular": "Damaged.otf"})"}});
        Files::Write(Files::content() / "Damaged.otf", damaged);
        Log::Capture log;
        Label& label = Write("The wanderer, 123 ?!");
        Frames();
        EXPECT_EQ(label.characterCount(), 20);
        // Only the empty and the 100 byte file must be reported. The longer ones may load in part,
        // but the label keeps its 20 characters in every round.
        EXPECT_TRUE(length > 1000 || log.Has("Damaged.otf: is no sound font")) << log.text;
    }
}
