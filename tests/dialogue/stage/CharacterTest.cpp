/*
 * Checks that a character's portrait shows the pose for its mood. Portrait builds one with three
 * poses as children, and Shown counts how many of the named ones are switched on. Moods arrive
 * either as a message addressed to a character or by a direct call.
 */
#include "dialogue/stage/Character.h"
#include "core/messages/DialogueMessages.h"
#include "dialogue/Speakers.h"
#include "engine/Authored.h"
#include "engine/World.h"

class PortraitTest : public World {
protected:
    static SceneObject& Portrait(const std::string& character)
    {
        std::string authored = R"({
            "name": "Portrait",
            "components": {"Character": {"characterId": "WHO", "moodData": [
                {"mood": "Neutral", "clips": ["Portrait/Calm"]},
                {"mood": "Angry", "clips": ["Portrait/Frown", "Portrait/Shout"]}
            ]}},
            "children": [{"name": "Calm"}, {"name": "Frown", "active": false}, {"name": "Shout", "active": false}]
        })";
        // Puts the name in place of the three letters WHO, so the text above must not contain them
        // any earlier.
        return Make(authored.replace(authored.find("WHO"), 3, character).c_str());
    }

    static int Shown(const SceneObject& portrait, std::initializer_list<const char*> clips)
    {
        int shown = 0;
        for (const char* each : clips)
            shown += portrait.Find(each)->activeSelf();
        return shown;
    }
};

TEST_F(PortraitTest, TakesThePosesOfItsOwnCharacterWhileItIsShown)
{
    SceneObject &duck = Portrait("Duck"), &durrow = Portrait("Durrow");
    NDialogueCharacterMoodSet angry;
    angry.mood = CharacterMoodsUi::Angry;
    Messenger::Dispatch(angry, Speakers::Duck);
    // Angry has two poses and either may be chosen, so the test asks for exactly one of them.
    EXPECT_EQ(Shown(duck, {"Frown", "Shout"}), 1);
    EXPECT_EQ(Shown(duck, {"Calm"}), 0);
    EXPECT_EQ(Shown(durrow, {"Calm"}), 1);

    durrow.SetActive(false);
    Messenger::Dispatch(angry, Speakers::Durrow);
    // Hidden portraits ignore the message and keep their old pose.
    EXPECT_EQ(Shown(durrow, {"Calm"}), 1);

    duck.Get<Character>()->SetMood(CharacterMoodsUi::Dramatic);
    // No poses are authored for this mood, so none is left on.
    EXPECT_EQ(Shown(duck, {"Calm", "Frown", "Shout"}), 0);
    duck.Get<Character>()->SetMoodToDefault();
    EXPECT_EQ(Shown(duck, {"Calm"}), 1);
}
