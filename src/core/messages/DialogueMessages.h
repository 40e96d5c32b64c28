#pragma once

#include "core/bus/Messenger.h"

#include <string>

class DialogueInstance;
enum class CharacterIds : int;
enum class CharacterMoodsUi : int;

// What dialogues tell the rest of the game.

/// Sent for each character who has a line in it.
struct NDialogueStarted : IMessageTo<CharacterIds> {
    DialogueInstance* dialogue = nullptr;
    CharacterIds character{};
};

/// A character makes a sound of that name.
struct NDialoguePlayCharacterSound : IMessageTo<CharacterIds> {
    CharacterIds character{};
    std::string soundName;
};

struct NDialogueCharacterMoodSet : IMessageTo<CharacterIds> {
    CharacterIds characterId{};
    CharacterMoodsUi mood{};
};

/// The full screen of critical dialogues closes.
struct NCriticalDialogueHiding : IMessage {};

/// Letters of a character's line have appeared.
struct NDialogueSpeechCharactersRevealed : IMessage {
    CharacterIds characterId{};
    int textCharacterCount = 0;
};

/// Shows how something is done: "3" or, after 1.5 seconds, "3,1.5".
struct CTriggerOpenInstructionPopup : IMessage {
    std::string optionalValue;
    bool stopPlayerInput = false;
};

/// Whoever waits for a dialogue to appear, appears.
struct CTriggerSpawn : IMessage {
    std::string spawnId;
};

/// The companion runs to the park.
struct CTriggerQuellipRunToPark : IMessage {
    std::string speed; // a factor; its own speed when empty
};
