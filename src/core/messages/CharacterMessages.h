#pragma once

#include "core/bus/Messenger.h"
#include "engine/object/EnumNames.h"

#include <optional>
#include <string>
#include <vector>

class SceneObject;
class Transform;

// What characters tell and are told.

/// Everybody who speaks or is spoken of. Texts and records use the names, so these never change.
enum class CharacterIds : int {
    None = 0,
    Orvanel = 1, // the hero
};

ENUM_NAMES(CharacterIds, {CharacterIds::None, "None"}, {CharacterIds::Orvanel, "Orvanel"})

/// A moment that an animation marks, such as "JUMP_LIFTOFF". The filter is its target.
struct NAnimationEvent : IMessage {
    SceneObject* target = nullptr;
    std::string eventName;
    Transform* source = nullptr; // where it happened
};

/// A dialogue moves a character, who is the filter. Without a value it fires the trigger of that name.
struct CDialogueSetCharacterAnimation : IMessage {
    std::string animationName;
    std::optional<bool> animationBool;
    std::optional<float> animationFloat;
    std::string animationString;
};

/// Where the bodies of a character are, who is the filter.
struct QCharacterPosition : IMessage {
    std::vector<Transform*> transforms;
    bool hasActivatedInstance = false; // an active one has answered: inactive ones keep silent
    bool hasOverrider = false;         // somebody else answered for the character
};
