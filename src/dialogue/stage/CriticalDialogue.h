#pragma once

#include "dialogue/stage/DialogueBase.h"
#include "engine/event/Event.h"
#include "progress/quests/QuestReferences.h"
#include "text/localisation/LocalisedText.h"

class DialogueCharacterSettings;
class DialogueOptionList;
class DialogueSettings;
class MigratedDialogueEntryData;
class RevealBgEffect;
class RicherTextfield;

namespace CriticalDialogue {

/// One side of the stage: who stands there, his name, and what he says in the bubble that both sides share.
class DialogueEntry : public DialogueBase {
public:
    Event<> onShowTextComplete;

    RicherTextfield& textfield() const { return *_textfield; }
    /// His line is being written, or there.
    bool isTextVisible() const { return _isTextVisible; }

    /// `doKeepBg` is for one who goes on speaking: he and his bubble stay as they are.
    void SetData(const MigratedDialogueEntryData& line, DialogueSettings& dialogue, RevealBgEffect& bgEffect,
                 bool doKeepBg);
    /// The rest of the line at once.
    void Next();
    /// Takes off him and his line; the bubble is the caller's.
    void Clear();
    /// Nothing more happens by the line.
    void AbortDialogue();

    void OnCreate() override;

private:
    friend struct Description<DialogueEntry>;

    void SetName(const Character* portrait);
    std::string NameOfSpeaker() const;
    void FitBubble(bool isAnimating);
    void RevealLine(bool withPortrait);
    void OnRevealedCharacters(int count);

    Ref<RicherTextfield> _textfield;
    Ref<RicherTextfield> _nameText;
    Ref<RectTransform> _bubble; // as it is for the left side; mirrored about its pivot for the right one
    Ref<DialogueCharacterSettings> _dialogueCharacterSettings;
    QuestAndTaskReference _nameQuestComplete; // gives the companion his name
    LocalisedText _creatureName;              // what he is called before

    CharacterIds _speaker = CharacterIds::None;
    bool _isTextVisible = false;
    float _nameSizeAdded = 0;
};

/// The answers, beside the hero.
class DialogueOptions : public DialogueBase {
public:
    DialogueOptionList& list() const { return *_options; }

    void SetData(const DialogueSettings& dialogue);

private:
    friend struct Description<DialogueOptions>;

    Ref<DialogueOptionList> _options;
};

} // namespace CriticalDialogue
