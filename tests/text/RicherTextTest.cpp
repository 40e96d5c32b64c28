/*
 * Tests text with marks in it, from reading the marks to showing the result. SearchForTags splits
 * a text into what the label gets and lists of motions, events, pauses and speeds tied to
 * character positions. The field then shows the characters one after another, fires the events and
 * moves the marked characters. Read tests the first half alone; Write builds a field that shows
 * nothing until Play or RevealAllText is called.
 */
#include "engine/World.h"
#include "engine/canvas/Canvas.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"
#include "text/richer/RicherTextfield.h"

class RicherTextTest : public World {
protected:
    RicherTextTest()
    {
        // The tag nod is in both animation lists, so using it once gives a character entry and a
        // portrait entry.
        Author({{"Assets/6. Settings/Richer Tags Settings.asset.json", R"({
                     "type": "RicherTagsSettings", "restrictWiggle": true,
                     "eventTags": [{"tagName": "shake"}], "charAnimTags": [{"tagName": "nod"}],
                     "charAnimUITags": [{"tagName": "nod"}]})"}});
    }

    static TaggedText Read(const char* text) { return RicherTagsSettings::instance()->SearchForTags(text); }

    /// On a canvas, with nothing shown yet.
    RicherTextfield& Write(const std::string& text)
    {
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.Add<Canvas>();
        SceneObject& object = SceneObject::Create("Speech", &canvas);
        object.Add<Label>();
        RicherTextfield& field = object.Add<RicherTextfield>();
        // Listeners are added before the text is set, so nothing the field fires on account of it
        // is missed.
        field.onShowComplete.Add(&field, [this] { ++completed; });
        field.onRicherTriggerEvent.Add(&field, [this](const TagEventData& tag) { events += tag.value; });
        field.SetText(text);
        return field;
    }

    static int Visible(RicherTextfield& field)
    {
        return std::min(field.textfield()->visibleCharacters(), field.textfield()->characterCount());
    }

    int completed = 0;
    std::string events;
};

TEST_F(RicherTextTest, LeavesToLabelsWhatIsTheirs)
{
    // Marks meant for the label stay, while the field's own and the unknown zz are taken out. A
    // lone closing bracket is plain text, but an opening one that is never closed swallows the
    // rest.
    const char* cases[][2] = {
        {"plain, 3 > 2", "plain, 3 > 2"},
        {"Hello <b>world</b>", "Hello <b>world</b>"},
        {"Hello <zz>world", "Hello world"},
        {"a < b", "a "},
        {"<latinFont X>Pond</font>", "<latinFont X>Pond</font>"},
        {"<wave=4;0.1>hi</wave> <color=#FF0000>red</color>", "hi <color=#FF0000>red</color>"},
    };
    for (auto& [text, stripped] : cases)
        EXPECT_EQ(Read(text).stripped, stripped);
    RicherTagsSettings::instance()->SkipHardToReadEffects(true);
    EXPECT_EQ(Read("<color=#FF0000>red</color>").stripped, "red");
}

TEST_F(RicherTextTest, KnowsOnlyTheTagsThatDesignersWant)
{
    // Replaces the fixture's settings. With these lists wave and i are dropped, b stays for the
    // label, and pause still works.
    Author({{"Assets/6. Settings/Richer Tags Settings.asset.json", R"({
                 "type": "RicherTagsSettings", "textAnimTags": ["pause"], "rendererMarkupTags": ["b"]})"}});
    TaggedText text = Read("<wave><i><b>hi</b></i></wave><pause>");
    EXPECT_EQ(text.stripped, "<b>hi</b>");
    EXPECT_EQ(text.pauses.size(), 1u);
    EXPECT_TRUE(text.motions.empty());
}

TEST_F(RicherTextTest, FindsEachTagAtItsCharacter)
{
    // Positions count characters, not bytes: the Cyrillic letters are 0 to 2, br is 3, "two" is 4
    // to 6, x is 7 and the exclamation mark 8. Motions and pauses go by the character that
    // follows, so the wave ends at 8; events and animations go by the one before, so shake is at
    // 7.
    TaggedText text = Read("Лес<br>two<wave>x</WAVE><shake=3><nod=Miller,2,,3>!<pause=0,5><speed=default>");
    ASSERT_EQ(text.motions.size(), 2u);
    EXPECT_EQ(text.motions[7][0].tagID, TagIDs::Wave);
    EXPECT_EQ(text.motions[7][0].move, 10);
    EXPECT_EQ(text.motions[8][0].tagID, TagIDs::WaveEnd);
    EXPECT_EQ(text.events[7][0].value, "3");
    EXPECT_EQ(text.characterAnimations[7][0].target, "Miller");
    EXPECT_EQ(text.characterAnimations[7][0].animationParameters, "2,3");
    EXPECT_EQ(text.portraitAnimations.size(), 1u);
    EXPECT_EQ(text.pauses[0].duration, 0.5f);
    EXPECT_EQ(text.pauses[0].startIndex, 8);
    EXPECT_EQ(text.speeds[0].speed, 0.03f);

    Log::Capture log;
    EXPECT_TRUE(Read("<wave=abc>").motions.empty());
    EXPECT_TRUE(log.Has("is not a valid float 'abc'"));
    EXPECT_EQ(Read("<speed=0.1;2>").speeds[0].speed, 0.1f);
    EXPECT_TRUE(log.Has("Speed only takes one parameter"));
}

TEST_F(RicherTextTest, WritesCharacterByCharacter)
{
    RicherTextfield& field = Write("Good<shake=a> day<shake=b>");
    Play(0.2f);
    EXPECT_EQ(Visible(field), 0);
    field.Play();
    Frames(2);
    EXPECT_EQ(Visible(field), 1);
    // Four more characters at the default 0.03 seconds each.
    Play(0.12f);
    EXPECT_EQ(Visible(field), 5);
    EXPECT_EQ(events, "a");
    field.Stop();
    Play(0.5f);
    EXPECT_EQ(Visible(field), 5);
    field.Resume();
    Play(0.5f);
    EXPECT_EQ(Visible(field), 8);
    EXPECT_EQ(events, "ab");
    EXPECT_EQ(completed, 1);
}

/// Also at a rate of frames at which several characters appear at a time.
TEST_F(RicherTextTest, TakesEveryRest)
{
    RicherTextfield& field = Write("<speed=0.005>one,<pause=0.5> two,<pause=0.5><pause=0.5> three");
    field.Play();
    // Looked at in the midst of each rest, at about 0.25, 0.77 and 1.29 seconds, and after the
    // last. The second 9 shows that two pauses in a row are both taken in full.
    const int expected[] = {4, 9, 9, 15};
    Play(0.25f);
    for (int visible : expected) {
        EXPECT_EQ(Visible(field), visible);
        Play(0.52f);
    }
}

TEST_F(RicherTextTest, ShowsAllAtOnceAndTriggersWhatIsLeft)
{
    RicherTextfield& field = Write("One<shake=a> two<pause=9><shake=b> three<shake=c>");
    field.Play();
    Play(0.16f);
    EXPECT_EQ(events, "a");
    // The pause of 9 seconds must not hold this up, and the second call must repeat neither the
    // events nor the completion.
    field.RevealAllText();
    field.RevealAllText();
    Play(0.1f);
    EXPECT_EQ(Visible(field), 13);
    EXPECT_EQ(events, "abc");
    EXPECT_EQ(completed, 1);
}

TEST_F(RicherTextTest, ShowsAllAtOnceWhileTheGameIsPaused)
{
    Time::SetScale(0);
    RicherTextfield& field = Write("Settings");
    field.RevealAllText();
    Play(0.1f);
    EXPECT_EQ(Visible(field), 8);
}

TEST_F(RicherTextTest, MovesOnlyWhatIsMarked)
{
    RicherTextfield& field = Write("ab<wave=4>cd<wiggle=10;9>ef</wiggle></wave>gh");
    field.Play();
    // One place for each of the eight characters, so a longer text needs a longer array. The wave
    // covers 2 to 5, the wiggle 4 and 5.
    float farthest[8] = {};
    for (int i = 0; i < 100; ++i) {
        Frames();
        const std::vector<CharacterLook>& looks = field.textfield()->EditLooks();
        for (size_t each = 0; each < looks.size(); ++each)
            farthest[each] = std::max(farthest[each], std::abs(looks[each].offset.y));
    }
    EXPECT_EQ(farthest[1], 0);
    EXPECT_NEAR(farthest[2], 4, 0.1f);
    EXPECT_GT(farthest[4] + farthest[5], 5) << "nothing that shakes rests for long";
    // This character is inside the wave of 4 too, yet stays within 3 although its wiggle asks for
    // 10: the two motions are not added up.
    EXPECT_LE(farthest[5], 3) << "shaking is limited";
    EXPECT_EQ(farthest[6], 0);

    RicherTagsSettings::instance()->SkipHardToReadEffects(true);
    Frames(5);
    for (const CharacterLook& look : field.textfield()->EditLooks())
        EXPECT_EQ(look.offset, Vector2(0));
}
