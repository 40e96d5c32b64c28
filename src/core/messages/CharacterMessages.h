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
    GrovletBugCollector = 7,
    GrovletPainter = 8,
    GrovletParkKeeper = 10,
    GrovletPolice = 11,
    GrovletPoliceCousin = 12,
    GrovletPlantCollector = 16,
    Hedgehog = 19,
    Tobrin = 51,
    Duck = 70,
    Bramwistle = 110,
    GrovletPolice02 = 153,
    IslandGhost = 170,
    Nettabo = 232,
    TalloweeMother = 251,
    TalloweeFather = 252,
    Talloweeson = 253,
    Pandrel = 255,
    Ellvy = 270,
    VelloriasHorse = 310,
    Durrow = 370,
    Kelbin = 371,
    Kelbinlass = 372,
    Rumbelow = 373,
    Spider = 375,
    SeaCreature = 376,
    Pimsey = 391,
    Brannock = 392,
    Quellip = 394,
    Wistrel = 395,
};

ENUM_NAMES(CharacterIds, {CharacterIds::None, "None"}, {CharacterIds::Orvanel, "Orvanel"},
           {CharacterIds::GrovletBugCollector, "GrovletBugCollector"},
           {CharacterIds::GrovletPainter, "GrovletPainter"},
           {CharacterIds::GrovletParkKeeper, "GrovletParkKeeper"},
           {CharacterIds::GrovletPolice, "GrovletPolice"},
           {CharacterIds::GrovletPoliceCousin, "GrovletPoliceCousin"},
           {CharacterIds::GrovletPlantCollector, "GrovletPlantCollector"},
           {CharacterIds::Hedgehog, "Hedgehog"}, {CharacterIds::Tobrin, "Tobrin"},
           {CharacterIds::Duck, "Duck"}, {CharacterIds::Bramwistle, "Bramwistle"},
           {CharacterIds::GrovletPolice02, "GrovletPolice02"}, {CharacterIds::IslandGhost, "IslandGhost"},
           {CharacterIds::Nettabo, "Nettabo"}, {CharacterIds::TalloweeMother, "TalloweeMother"},
           {CharacterIds::TalloweeFather, "TalloweeFather"}, {CharacterIds::Talloweeson, "Talloweeson"},
           {CharacterIds::Pandrel, "Pandrel"}, {CharacterIds::Ellvy, "Ellvy"},
           {CharacterIds::VelloriasHorse, "VelloriasHorse"}, {CharacterIds::Durrow, "Durrow"},
           {CharacterIds::Kelbin, "Kelbin"}, {CharacterIds::Kelbinlass, "Kelbinlass"},
           {CharacterIds::Rumbelow, "Rumbelow"}, {CharacterIds::Spider, "Spider"},
           {CharacterIds::SeaCreature, "SeaCreature"}, {CharacterIds::Pimsey, "Pimsey"},
           {CharacterIds::Brannock, "Brannock"}, {CharacterIds::Quellip, "Quellip"},
           {CharacterIds::Wistrel, "Wistrel"})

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
