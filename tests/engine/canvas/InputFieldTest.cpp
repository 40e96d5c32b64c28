/*
 * Checks the text field with typed text, keys and clicks, and reads the results from the field,
 * its label and the clipboard. Fed input is taken up when frames run, so the helpers run them
 * after feeding. The field has to be writing, through a click or BeginWriting, before typed text
 * reaches it.
 */
#include "engine/canvas/controls/InputField.h"

#include "engine/canvas/CanvasWorld.h"
#include "engine/input/InputFeed.h"
#include "engine/text/Label.h"
#include "engine/window/TextEntry.h"

class InputFieldTest : public CanvasWorld {
protected:
    InputFieldTest()
    {
        Files::SetContent(CONTENT_DIR);
        SceneObject& box = Box("Field", canvas->object(), {100, 100, 200, 50});
        box.Add<Image>();
        label = &Box("Text", box, {0, 0, 200, 50}).Add<Label>();
        field = &box.Add<InputField>();
        Frames();
    }

    void Type(const char* text)
    {
        InputFeed::Type(text);
        Frames();
    }

    /// Keys that are held together, the last one pressed last.
    void Press(std::initializer_list<const char*> keys)
    {
        // Press and release are kept in separate frames, so that the next call with the same key
        // counts as a new press.
        for (const char* key : keys)
            InputFeed::Press(std::string("<Keyboard>/") + key);
        Frames();
        for (const char* key : keys)
            InputFeed::Release(std::string("<Keyboard>/") + key);
        Frames();
    }

    Label* label;
    InputField* field;
};

TEST_F(InputFieldTest, WritesWhereTheCaretIs)
{
    Type("lost");
    EXPECT_EQ(field->text(), "");
    Click({150, 120});
    EXPECT_TRUE(field->isWriting());
    Frames();
    // The angle brackets have to show as letters and not act as markup.
    Type("añ<b>c");
    EXPECT_EQ(label->text(), "añ<b>c");
    // The caret goes before the c, so backspace takes the > and the next letter lands between b
    // and c.
    Press({"leftArrow"});
    Press({"backspace"});
    Type("漫");
    EXPECT_EQ(field->text(), "añ<b漫c");
    Press({"home"});
    Press({"delete"});
    EXPECT_EQ(field->text(), "ñ<b漫c");

    Press({"enter"});
    EXPECT_FALSE(field->isWriting());
}

TEST_F(InputFieldTest, CopiesCutsAndPastesWhatIsSelected)
{
    field->SetText("flute drum");
    field->BeginWriting();
    Frames();
    // Writing begins with the caret at the end, so four steps back select the last word.
    for (int i = 0; i < 4; ++i)
        Press({"leftShift", "leftArrow"});
    Press({"leftCtrl", "x"});
    EXPECT_EQ(TextEntry::clipboard(), "drum");
    Press({"home"});
    Press({"leftCtrl", "v"});
    EXPECT_EQ(field->text(), "drumflute ");
    Press({"leftCtrl", "a"});
    Type("x");
    EXPECT_EQ(field->text(), "x");
}

TEST_F(InputFieldTest, APointSetsTheCaretAndLongTextsMoveAlong)
{
    field->SetText("The wanderer plays all day long");
    field->BeginWriting();
    Frames();
    // Place 31 is the end of the text. The field's right edge is at 100 + 200 = 300, and the long
    // text is shifted until its end shows there.
    float end = label->transform().ToWorld(Vector3(Vector2(label->layout().CaretAt(31).x, 0), 0)).x;
    EXPECT_NEAR(end, 300, 1);
    Press({"home"});
    float letter = label->transform().ToWorld(Vector3(Vector2(label->layout().CaretAt(4).x, 0), 0)).x;
    // Home has brought the start back into view. The click just right of place 4 sets the caret
    // before the second word.
    Click({letter + 1, 120});
    Type("old ");
    EXPECT_EQ(field->text(), "The old wanderer plays all day long");
}
