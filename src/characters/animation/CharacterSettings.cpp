/*
 * Looks up how tall a character is: the first entry with the id wins, and an id that has no entry
 * gets 2.5.
 */
#include "characters/animation/CharacterSettings.h"

#include "engine/object/Describe.h"

RECORD(CharacterSettings::CharacterData)
    .field("characterId", &CharacterSettings::CharacterData::characterId)
    .field("height", &CharacterSettings::CharacterData::height);

ASSET(CharacterSettings).field("characterDatas", &CharacterSettings::_characterDatas);

float CharacterSettings::GetCharacterHeight(CharacterIds characterId) const
{
    for (const CharacterData& each : _characterDatas)
        if (each.characterId == characterId)
            return each.height;
    return 2.5f;
}
