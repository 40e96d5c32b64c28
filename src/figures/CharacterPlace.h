#pragma once

class Transform;
enum class CharacterIds : int;

/// Where a character is who speaks.
struct CharacterPlace {
    Transform* transform = nullptr; // none when nobody knows
    bool useCharacterHeight = false;
    bool isUiPosition = false; // a place on the screen

    explicit operator bool() const { return transform; }
};

/// A dialogue in which something else can stand in for a character.
class ICharacterOverrides {
public:
    virtual ~ICharacterOverrides() = default;
    virtual CharacterPlace TryGetCharacterOverrideTransform(CharacterIds character) const = 0;
};
