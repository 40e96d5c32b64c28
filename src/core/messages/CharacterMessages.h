#pragma once

#include "core/bus/Messenger.h"
#include "core/messages/CharacterIds.h"

#include <optional>
#include <string>
#include <vector>

class SceneObject;
class Transform;

// What characters tell and are told.

/// How a face in a dialogue looks. Texts name them, in any case.
enum class CharacterMoodsUi : int {
    None,
    Annoyed,
    Determined,
    Explanatory,
    Happy,
    Naughty,
    Neutral,
    Sad,
    Timid,
    Specialone,
    Specialtwo,
    Wondering,
    Worried,
    Thinking,
    SadClosedEyes,
    SadOpenEyes,
    Angry,
    Scared,
    Surprised,
    Dotdotdot,
    Questioning,
    Dramatic,
    LookDown,
    ClosedEyes,
    Accusing,
    Cheeky,
    InvisibleNeutral,
    Inspired,
    Suspish,
    LargeHappy,
    LargeNeutral,
    LargeSad,
    MediumHappy,
    MediumNeutral,
    MediumSad,
    SmallHappy,
    SmallNeutral,
    SmallSad,
    InvisibleHappy,
    Uncertain,
    HappySuper,
    AngrySuper,
    WorriedSuper,
    Energized,
};

ENUM_NAMES(CharacterMoodsUi, {CharacterMoodsUi::None, "None"}, {CharacterMoodsUi::Annoyed, "Annoyed"},
           {CharacterMoodsUi::Determined, "Determined"}, {CharacterMoodsUi::Explanatory, "Explanatory"},
           {CharacterMoodsUi::Happy, "Happy"}, {CharacterMoodsUi::Naughty, "Naughty"},
           {CharacterMoodsUi::Neutral, "Neutral"}, {CharacterMoodsUi::Sad, "Sad"},
           {CharacterMoodsUi::Timid, "Timid"}, {CharacterMoodsUi::Specialone, "Specialone"},
           {CharacterMoodsUi::Specialtwo, "Specialtwo"}, {CharacterMoodsUi::Wondering, "Wondering"},
           {CharacterMoodsUi::Worried, "Worried"}, {CharacterMoodsUi::Thinking, "Thinking"},
           {CharacterMoodsUi::SadClosedEyes, "SadClosedEyes"}, {CharacterMoodsUi::SadOpenEyes, "SadOpenEyes"},
           {CharacterMoodsUi::Angry, "Angry"}, {CharacterMoodsUi::Scared, "Scared"},
           {CharacterMoodsUi::Surprised, "Surprised"}, {CharacterMoodsUi::Dotdotdot, "Dotdotdot"},
           {CharacterMoodsUi::Questioning, "Questioning"}, {CharacterMoodsUi::Dramatic, "Dramatic"},
           {CharacterMoodsUi::LookDown, "LookDown"}, {CharacterMoodsUi::ClosedEyes, "ClosedEyes"},
           {CharacterMoodsUi::Accusing, "Accusing"}, {CharacterMoodsUi::Cheeky, "Cheeky"},
           {CharacterMoodsUi::InvisibleNeutral, "InvisibleNeutral"}, {CharacterMoodsUi::Inspired, "Inspired"},
           {CharacterMoodsUi::Suspish, "Suspish"}, {CharacterMoodsUi::LargeHappy, "LargeHappy"},
           {CharacterMoodsUi::LargeNeutral, "LargeNeutral"}, {CharacterMoodsUi::LargeSad, "LargeSad"},
           {CharacterMoodsUi::MediumHappy, "MediumHappy"}, {CharacterMoodsUi::MediumNeutral, "MediumNeutral"},
           {CharacterMoodsUi::MediumSad, "MediumSad"}, {CharacterMoodsUi::SmallHappy, "SmallHappy"},
           {CharacterMoodsUi::SmallNeutral, "SmallNeutral"}, {CharacterMoodsUi::SmallSad, "SmallSad"},
           {CharacterMoodsUi::InvisibleHappy, "InvisibleHappy"}, {CharacterMoodsUi::Uncertain, "Uncertain"},
           {CharacterMoodsUi::HappySuper, "HappySuper"}, {CharacterMoodsUi::AngrySuper, "AngrySuper"},
           {CharacterMoodsUi::WorriedSuper, "WorriedSuper"}, {CharacterMoodsUi::Energized, "Energized"})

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
