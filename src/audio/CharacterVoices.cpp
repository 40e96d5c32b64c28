/*
 * Turns a mood into the recorded one of the same number; Neutral and numbers outside 1 to 13
 * become None.
 */
#include "audio/CharacterVoices.h"

CharacterMood GetAudioMoodValue(CharacterMoodsUi mood)
{
    auto asked = CharacterMood(int(mood));
    bool isHeard = int(mood) > 0 && asked <= CharacterMood::Thinking && asked != CharacterMood::Neutral;
    return isHeard ? asked : CharacterMood::None;
}
