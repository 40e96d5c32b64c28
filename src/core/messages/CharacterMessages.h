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

/// A moment that an animation marks, such as "JUMP_LIFTOFF". It goes to its target.
struct NAnimationEvent : IMessageTo<SceneObject*> {
    SceneObject* target = nullptr;
    std::string eventName;
    Transform* source = nullptr; // where it happened
};

/// A dialogue moves a character. Without a value it fires the trigger of that name.
struct CDialogueSetCharacterAnimation : IMessageTo<CharacterIds> {
    std::string animationName;
    std::optional<bool> animationBool;
    std::optional<float> animationFloat;
    std::string animationString;
};

/// Where the bodies of a character are.
struct QCharacterPosition : IMessageTo<CharacterIds> {
    std::vector<Transform*> transforms;
    bool hasActivatedInstance = false; // an active one has answered: inactive ones keep silent
    bool hasOverrider = false;         // somebody else answered for the character
};
