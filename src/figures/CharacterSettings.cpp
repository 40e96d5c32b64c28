/*
 * Looks up the height of a character in a list from an asset, with a default for those not found.
 */
#include "figures/CharacterSettings.h"

#include "engine/object/Describe.h"

RECORD(CharacterSettings::CharacterData)
    .field("characterId", &CharacterSettings::CharacterData::characterId)
    .field("height", &CharacterSettings::CharacterData::height);

ASSET(CharacterSettings).field("characterDatas", &CharacterSettings::_characterDatas);

const CharacterSettings::CharacterData* CharacterSettings::Find(CharacterIds characterId) const
{
    // If an id is listed twice, the first entry counts. The result points into the list and
    // mustn't outlive it.
    for (const CharacterData& each : _characterDatas)
        if (each.characterId == characterId)
            return &each;
    return nullptr;
}

bool CharacterSettings::Has(CharacterIds characterId) const
{
    return Find(characterId);
}

float CharacterSettings::GetCharacterHeight(CharacterIds characterId) const
{
    const CharacterData* data = Find(characterId);
    return data ? data->height : 2.5f;
}
