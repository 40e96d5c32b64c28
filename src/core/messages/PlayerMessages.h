#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Ref.h"

#include <optional>
#include <vector>

class DialogueReference;
class IMovementBlocker;
class IPickupable;
class ITargetOverrider;
class MovingPlatform;
class PlayerCharacter;
enum class CharacterIds : int;
enum class MobileInteractTypes : int;

// What is said of and to the hero.

struct QGetPlayer : IMessage {
    PlayerCharacter* player = nullptr;
};

struct QPlayerPosition : IMessage {
    Vector3 position{0};
    Vector3 safeSavePosition{0}; // where it can be put when the game is loaded
};

/// How long the hero has stood still, in seconds.
struct QPlayerIdleTime : IMessage {
    float idleTime = 0;
};

/// Sent late in every frame in which the hero moved, and when it was teleported.
struct NPlayerPositionChange : IMessage {
    Vector3 position{0};
};

/// After a level has loaded: the hero first reads its saved record, then moves there.
struct CPlayerLoadPosition : IMessage {
    Vector3 position{0};
    Quaternion rotation = Math::identity;
};

struct CTeleportPlayer : IMessage {
    Vector3 position{0};
    std::optional<Quaternion> rotation; // kept when absent
};

/// The hero has come out of a door.
struct NPlayerArrival : IMessage {};

struct QPlayerOnMovingObject : IMessage {
    MovingPlatform* currentPlatform = nullptr;
};

struct NPlayerJumped : IMessage {
    MovingPlatform* movingPlatform = nullptr;
};

struct CPlayerSetMovementBlocker : IMessage {
    IMovementBlocker* movementBlocker = nullptr;
};

struct CPlayerRemoveMovementBlocker : IMessage {
    IMovementBlocker* movementBlocker = nullptr;
};

struct CPlayerToggleTargetOverrider : IMessage {
    bool isSetting = false;
    ITargetOverrider* targetOverrider = nullptr;
};

/// The camera leaves the hero to show something, or is back.
struct NCameraPanner : IMessage {
    bool isStarting = false;
    IMovementBlocker* blocker = nullptr;
};

struct CPlayerAllowJump : IMessage {
    bool canJump = false;
};

/// Sent late in every frame.
struct NPlayerUpdateInteractablesNearby : IMessage {
    bool hasInteractable = false;
    MobileInteractTypes iconType{};
};

struct NPlayerIsPickingUp : IMessage {
    IPickupable* pickup = nullptr;
};

struct NPlayerIsPuttingDown : IMessage {
    IPickupable* pickup = nullptr;
};

struct QPlayerCurrentPickup : IMessage {
    IPickupable* pickup = nullptr;
};

/// What climbing sounds like: values of the parameter "ClimbSurface".
enum class OrvanelClimbSurface : int { Stone = 0, Wood = 1, Character = 2, WoodLadder = 3, Root = 4 };

ENUM_NAMES(OrvanelClimbSurface, {OrvanelClimbSurface::Stone, "Stone"}, {OrvanelClimbSurface::Wood, "Wood"},
           {OrvanelClimbSurface::Character, "Character"}, {OrvanelClimbSurface::WoodLadder, "WoodLadder"},
           {OrvanelClimbSurface::Root, "Root"})

/// The hero begins to climb.
struct NClimbSurfaceSet : IMessage {
    OrvanelClimbSurface surface{};
};

/// He jumps off a ladder or ledge. Sent in every frame of the jump.
struct NClimbEnd : IMessage {};

/// Adds or takes away chatter of a character.
struct CCharacterChatterManipulation : IMessageTo<CharacterIds> {
    bool isAdding = false;
    const std::vector<DialogueReference>* dialogues = nullptr;
};

/// What the companion teaches.
enum class QuellipTutorialStates : int {
    None = 0,
    BeeHive = 1,
    Bush = 2,
    Climb = 3,
    Helpers = 4,
    Inspiration = 5,
    Jump = 6,
    Lift = 7,
    Logs = 8,
    PlaceObject = 9,
    PlayMusic = 10,
    StandOnObject = 11,
    Sign = 12,
};

ENUM_NAMES(QuellipTutorialStates, {QuellipTutorialStates::None, "None"},
           {QuellipTutorialStates::BeeHive, "BeeHive"}, {QuellipTutorialStates::Bush, "Bush"},
           {QuellipTutorialStates::Climb, "Climb"}, {QuellipTutorialStates::Helpers, "Helpers"},
           {QuellipTutorialStates::Inspiration, "Inspiration"}, {QuellipTutorialStates::Jump, "Jump"},
           {QuellipTutorialStates::Lift, "Lift"}, {QuellipTutorialStates::Logs, "Logs"},
           {QuellipTutorialStates::PlaceObject, "PlaceObject"},
           {QuellipTutorialStates::PlayMusic, "PlayMusic"},
           {QuellipTutorialStates::StandOnObject, "StandOnObject"}, {QuellipTutorialStates::Sign, "Sign"})

struct NPlayerTutorialStepStart : IMessageTo<QuellipTutorialStates> {};
struct NPlayerTutorialStepComplete : IMessageTo<QuellipTutorialStates> {};
