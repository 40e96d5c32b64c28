#pragma once

#include "core/messages/CharacterIds.h"

#include <string>
#include <vector>

class DialogueSettings;

/// Writes dialogues down like the screenplay of a film, as a Rich Text Format document.
class DialogueRtfSerialiser {
public:
    /// The whole document, with the dialogues in the order of their names.
    static std::string Serialise(std::vector<DialogueSettings*> dialogues);

    static void GenerateTitlePage(std::string& builder);
    static void GenerateDialogue(std::string& builder, const DialogueSettings& dialogue);
    /// With commas between.
    static std::string GetCharacterNames(const std::vector<CharacterIds>& characters);
    static void GetCharacterName(CharacterIds character, std::string& builder);
};
