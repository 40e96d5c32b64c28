/*
 * Checks the recorded voices themselves, then how they are played. The first test finds the layer
 * of each listed speaker in the letter event and measures its samples. The second builds a
 * DialogueSoundController with its two emitters, sends it the messages of a running dialogue and
 * counts the sounds that start.
 */
#include "audio/SoundWorld.h"
#include "core/bus/Messenger.h"
#include "core/messages/CharacterMessages.h"
#include "core/messages/DialogueMessages.h"
#include "dialogue/Person.h"
#include "dialogue/Speakers.h"
#include "engine/Authored.h"
#include "engine/audio/SoundBank.h"

#include <cmath>
#include <set>

class DialogueSoundsTest : public SoundWorld {
protected:
    // Dereferenced unchecked while the fixture is built, so the event has to be there once
    // SoundWorld is constructed.
    const SoundEvent& letters = *Audio::Find("event:/UI/Text-LetterDut");
};

TEST_F(DialogueSoundsTest, EverySpeakerOfTheValleyHasAVoiceOfHisOwn)
{
    using namespace Speakers;
    using enum CharacterIds;
    std::set<const SoundLayer*> voices;
    for (CharacterIds speaker :
         {Orvanel, Bramwistle, Duck, Hedgehog, Rumbelow, Brannock, Pimsey, Durrow, Tobrin}) {
        const SoundLayer* voice = nullptr;
        // A voice is a layer that answers to this speaker's value and no other. Putting it into
        // the set below fails when two speakers share one.
        for (const SoundLayer& layer : letters.layers)
            if (layer.values == std::vector{GetAudioCharacterIdValue(speaker)})
                voice = &layer;
        ASSERT_TRUE(voice) << int(speaker);
        EXPECT_TRUE(voices.insert(voice).second);

        for (Recording* syllable : voice->files) {
            int64_t length = syllable->waveform()->length();
            const int16_t* samples = syllable->waveform()->DecodeTo(length);
            // Samples are scaled to between -1 and 1. The root of their mean square must lie
            // between 0.03 and 0.11, so that no voice stands out by its loudness.
            double power = 0;
            for (int64_t i = 0; i < length; ++i)
                power += std::pow(samples[i] / 32768.0, 2);
            EXPECT_NEAR(std::sqrt(power / double(length)), 0.07, 0.04) << syllable->address();
            EXPECT_LT(double(length) / 48000, 2 * letters.rest) << "others would still be heard";
            // A recording that starts or stops far from zero makes a jump in the signal, which is
            // heard as a click.
            EXPECT_LT(std::abs(samples[0]) + std::abs(samples[length - 1]), 300) << "it clicks";
        }
    }
}

TEST_F(DialogueSoundsTest, SpeaksWhileLettersAppearAndWhenMoodsChange)
{
    Make(
        R"({"name": "Voices", "components": {"DialogueSoundController": {"emoteSound": "Voices/Moods", "letterSound": "Voices/Letters"}},
        "children": [
            {"name": "Moods", "components": {"SoundEventEmitter": {"audioName": "uI_textEmotes"}}},
            {"name": "Letters", "components": {"SoundEventEmitter": {"audioName": "uI_textLetterDut"}}}]})");
    Frames();
    int syllables = 0;
    for (int i = 0; i < 50; ++i) { // a second in which a letter comes in every frame
        // Counted right before and after the message, so syllables still sounding from earlier
        // frames don't count again.
        int before = Playing("uI_textLetterDut");
        Messenger::Dispatch(NDialogueSpeechCharactersRevealed{.characterId = Speakers::Duck});
        syllables += Playing("uI_textLetterDut") - before;
        Frames();
    }
    // Fifty letters may start 9 to 12 syllables, about one for every four to six letters.
    EXPECT_GE(syllables, 9);
    EXPECT_LE(syllables, 12);

    for (auto [speaker, sound] : {std::pair(Speakers::Duck, "uI_emotes_duck_happy"),
                                  std::pair(Speakers::Wistrel, "uI_emotes_ellvy_happy")}) {
        NDialogueCharacterMoodSet message;
        message.characterId = speaker;
        message.mood = CharacterMoodsUi::Happy;
        Messenger::Dispatch(message, speaker);
        EXPECT_EQ(Playing(sound), 1);
    }
}
