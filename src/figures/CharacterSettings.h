#pragma once

#include "core/messages/CharacterMessages.h"
#include "engine/assets/Asset.h"

#include <vector>

/// How tall everybody is, for what floats above their heads.
class CharacterSettings : public Asset {
public:
    struct CharacterData {
        CharacterIds characterId = CharacterIds::None;
        float height = 0; // in the world
    };

    bool Has(CharacterIds characterId) const;
    /// 2.5 for those who aren't listed.
    float GetCharacterHeight(CharacterIds characterId) const;

private:
    friend struct Description<CharacterSettings>;

    const CharacterData* Find(CharacterIds characterId) const;

    std::vector<CharacterData> _characterDatas;
};
