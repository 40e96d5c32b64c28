#pragma once

#include "dialogue/DialogueSettings.h"
#include "progress/quests/QuestReferences.h"
#include "text/localisation/LocalisedText.h"

/// Every dialogue of the game: all files that end in ".dialogue", unless it names some. And how long speech bubbles
/// stay.
class DialogueMasterSettings : public Asset {
public:
    static constexpr const char* assetPath = "settings/Dialogues";
    /// The game's own; none without content.
    static DialogueMasterSettings* instance();

    /// How much more a language needs than others. One without an entry needs nothing.
    struct BubbleDelayPerLanguage {
        float delay = 0; // seconds
        int languageIndex = 0;
    };
    struct NameFontSizePerLanguage {
        int fontSizeToAdd = 0;
        int languageIndex = 0;
    };

    const std::vector<Ref<DialogueSettings>>& dialogues() const { return _dialogues; }
    DialogueSettings* TryGetDialogue(const std::string& guid) const;

    float baseSpeechBubbleDelay() const;
    float delayPerExtraLine() const { return _delayPerExtraLine; }
    float extraDelay() const;        // of the current language
    int fontSizeToAddToName() const; // likewise

    void OnLoaded() override;

private:
    friend struct Description<DialogueMasterSettings>;

    std::vector<Ref<DialogueSettings>> _dialogues;
    float _baseSpeechBubbleDelay = 2; // seconds after the whole text is there
    float _delayPerExtraLine = 0.5f;  // for each line of text beyond the second
    float _xlDelayTime = 5;           // more for players who set longer speech
    std::vector<BubbleDelayPerLanguage> _extraDelayPerLanguage;
    std::vector<NameFontSizePerLanguage> _addToNameFontSizePerLanguage;
};

/// What the characters are called.
class DialogueCharacterSettings : public Asset {
public:
    struct DialogueCharacterData {
        LocalisedText characterLocId;
        CharacterIds characterId = CharacterIds::None;
        QuestAndTaskReference namedBy; // until that is done, bubbles don't tell who speaks
    };

    /// None for a character without a name.
    const DialogueCharacterData* GetCharacterData(CharacterIds characterId) const;

private:
    friend struct Description<DialogueCharacterSettings>;

    std::vector<DialogueCharacterData> _characterData;
};
