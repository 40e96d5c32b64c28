#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"

#include <vector>

class DialogueReference;
class IMovementBlocker;
class QuellipTutorialPointOfInterest;
class SceneObject;

// How levels lead the companion, and what he answers. What he has lived through is saved by these numbers.

enum class QuellipStates : int {
    Nothing = 0,
    Dialogue = 1 << 1, // near the hero while something important is said
    Disappear = 1 << 2,
    Disappeared = 1 << 3,
    FollowPlayer = 1 << 4,
    GetQuest = 1 << 5, // while he gets his name
    Hide = 1 << 6,
    Hidden = 1 << 7,
    InitialMeeting = 1 << 8,
    InitialFollow = 1 << 9,
    Idle = 1 << 10,
    PointOfInterest = 1 << 11,
    Tutorial = 1 << 12,
    RunAway = 1 << 13,
    RunToPark = 1 << 14,
    WaitAtPark = 1 << 15,
    Everything = -1,
};

ENUM_NAMES(QuellipStates, {QuellipStates::Nothing, "Nothing"}, {QuellipStates::Dialogue, "Dialogue"},
           {QuellipStates::Disappear, "Disappear"}, {QuellipStates::Disappeared, "Disappeared"},
           {QuellipStates::FollowPlayer, "FollowPlayer"}, {QuellipStates::GetQuest, "GetQuest"},
           {QuellipStates::Hide, "Hide"}, {QuellipStates::Hidden, "Hidden"},
           {QuellipStates::InitialMeeting, "InitialMeeting"}, {QuellipStates::InitialFollow, "InitialFollow"},
           {QuellipStates::Idle, "Idle"}, {QuellipStates::PointOfInterest, "PointOfInterest"},
           {QuellipStates::Tutorial, "Tutorial"}, {QuellipStates::RunAway, "RunAway"},
           {QuellipStates::RunToPark, "RunToPark"}, {QuellipStates::WaitAtPark, "WaitAtPark"})

struct CQuellipTriggerState : IMessage {
    QuellipStates state{};
    SceneObject* source = nullptr; // where it happens; may be none
    IMovementBlocker* sourceMovementBlocker = nullptr;
};

/// The hero has come to where something can be learnt.
struct CQuellipTutorialEnter : IMessage {
    QuellipTutorialPointOfInterest* source = nullptr;
    const std::vector<DialogueReference>* chatter = nullptr; // what can be said there meanwhile
};

struct CQuellipTutorialExit : IMessage {
    bool isCompleted = false;
    const std::vector<DialogueReference>* chatter = nullptr;
};

struct NQuellipIntroComplete : IMessage {
    bool isTutorialActive = false;
};

struct CQuellipSpawnPosition : IMessage {
    Vector3 position{0};
};

/// From now on he belongs to the hero.
struct CQuellipUnlock : IMessage {};

/// The hero talks to him. Goes to the state that he is in.
struct CQuellipInteract : IMessageTo<QuellipStates> {};

/// While he gets his name he is led from place to place.
struct CQuellipGetQuestMoveToPosition : IMessage {
    Vector3 position{0};
};
struct NQuellipGetQuestMoveToPositionComplete : IMessage {};
