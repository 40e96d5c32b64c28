/*
 * Switches a portrait's pose objects to match a mood. The mood comes from a direct call, or from a
 * message for this character's id while the component is enabled.
 */
#include "dialogue/stage/Character.h"

#include "core/messages/DialogueMessages.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"

RECORD(CharacterMoodData).field("mood", &CharacterMoodData::mood).field("clips", &CharacterMoodData::clips);

COMPONENT(Character)
    .field("characterId", &Character::_characterId)
    .field("moodDefault", &Character::_moodDefault)
    .field("titleColor", &Character::_titleColor)
    .field("moodData", &Character::_moodData);

void Character::OnEnable()
{
    _whileEnabled.To<NDialogueCharacterMoodSet, &Character::OnSetDialogueAnimation>(this, _characterId);
}

void Character::OnSetDialogueAnimation(NDialogueCharacterMoodSet& message)
{
    SetMood(message.mood);
}

void Character::SetMood(CharacterMoodsUi mood)
{
    for (const CharacterMoodData& each : _moodData) {
        // Off and on happen in one pass over the moods, so a clip belongs under one mood: a later
        // entry that lists it too would switch it off again.
        for (SceneObject* clip : each.clips)
            if (clip)
                clip->SetActive(false);
        if (each.mood == mood && !each.clips.empty())
            if (SceneObject* clip = Random::Pick(each.clips))
                clip->SetActive(true);
    }
}
