#pragma once

#include "core/utils/DateUtils.h"
#include "dialogue/DialogueSettings.h"
#include "text/localisation/LocalisationData.h"

// Lines and answers as they were kept before they became entries of the game's table of texts. The game itself reads
// none of them.

/// A line with its place in the older table.
class DialogueEntryData : public LocalisationData::EntryData, public IDialogueBaseData {
public:
    explicit DialogueEntryData(std::string key = {}) { this->key = std::move(key); }

    DialogueSpeechBubbleTypes speechBubbleType = DialogueSpeechBubbleTypes::Basic;
    CharacterIds character = CharacterIds::None;
    DialogueEntrySide entrySide = DialogueEntrySide::Auto;
    DialogueEntryEffects entryEffects;

    const std::string& localisationStringId() const override { return key; }
    void TriggerEntryEffects(DialogueSettings& dialogue) const { Trigger(entryEffects, dialogue); }
};

/// An answer, likewise.
class DialogueOptionData : public LocalisationData::EntryData, public IDialogueBaseData {
public:
    int sheetRowIndex = 0;

    const std::string& localisationStringId() const override { return key; }
};

/// A line that has its text with it, in one language.
class LocalDialogueEntryData : public IDialogueBaseData {
public:
    LocalDialogueEntryData() = default;
    LocalDialogueEntryData(std::string text, CharacterIds character,
                           DialogueSpeechBubbleTypes speechBubbleType, std::string localisationStringId);

    std::vector<CharacterIds> characters{CharacterIds::None}; // the first one speaks
    DialogueSpeechBubbleTypes speechBubbleType = DialogueSpeechBubbleTypes::Basic;
    DialogueEntrySide entrySide = DialogueEntrySide::Auto;

    CharacterIds character() const { return characters.empty() ? CharacterIds::None : characters.front(); }
    void SetCharacter(CharacterIds character);
    /// Who speaks and who is with him.
    std::string description() const;

    const std::string& localisationStringId() const override { return _localisationStringId; }
    std::string GetText(const DialogueSettings&) const override { return _text; }

    void UpdateLastChangeData() { _lastChange = std::chrono::system_clock::now(); }
    void UpdateLastChangeDateInSheet(std::string date) { _lastChangeDateInSheet = std::move(date); }
    /// When it was changed here, or else in the writers' sheet.
    std::string lastChangeDate() const;

private:
    friend struct Description<LocalDialogueEntryData>;

    std::string _text;
    std::string _localisationStringId;
    std::chrono::system_clock::time_point _lastChange = DateUtils::EPOCH; // never
    std::string _lastChangeDateInSheet;
};
