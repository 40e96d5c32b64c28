#pragma once

#include "core/events/BlockingEvents.h"
#include "core/messages/CharacterMessages.h"
#include "dialogue/DialogueEntryEffect.h"
#include "engine/math/Math.h"
#include "progress/quests/QuestReferences.h"
#include "text/localisation/LocalisationEntry.h"

#include <memory>
#include <string>
#include <vector>

ENUM_NAMES(DialogueImportance, {DialogueImportance::Insignificant, "Insignificant"},
           {DialogueImportance::Significant, "Significant"}, {DialogueImportance::Important, "Important"},
           {DialogueImportance::Critical, "Critical"})

/// On which side of the screen a line stands.
enum class DialogueEntrySide { Auto, Left, Right };
ENUM_NAMES(DialogueEntrySide, {DialogueEntrySide::Auto, "Auto"}, {DialogueEntrySide::Left, "Left"},
           {DialogueEntrySide::Right, "Right"})

enum class DialogueSpeechBubbleTypes {
    Basic,
    Blast,
    Cloud,
    DashedLine,
    InwardsPointing,
    Inverted,
    JaggedEdges,
    NoTail,
    Rectangular,
    Wavy
};
ENUM_NAMES(DialogueSpeechBubbleTypes, {DialogueSpeechBubbleTypes::Basic, "Basic"},
           {DialogueSpeechBubbleTypes::Blast, "Blast"}, {DialogueSpeechBubbleTypes::Cloud, "Cloud"},
           {DialogueSpeechBubbleTypes::DashedLine, "DashedLine"},
           {DialogueSpeechBubbleTypes::InwardsPointing, "InwardsPointing"},
           {DialogueSpeechBubbleTypes::Inverted, "Inverted"},
           {DialogueSpeechBubbleTypes::JaggedEdges, "JaggedEdges"},
           {DialogueSpeechBubbleTypes::NoTail, "NoTail"},
           {DialogueSpeechBubbleTypes::Rectangular, "Rectangular"}, {DialogueSpeechBubbleTypes::Wavy, "Wavy"})

/// What lines and answers have in common.
class IDialogueBaseData {
public:
    virtual ~IDialogueBaseData() = default;
    virtual const std::string& localisationStringId() const = 0;
    /// In the current language.
    virtual std::string GetText(const DialogueSettings& dialogue) const;
};

using DialogueEntryEffects = std::vector<std::unique_ptr<DialogueEntryEffect>>;
/// All of them, in their order.
void Trigger(const DialogueEntryEffects& effects, DialogueSettings& dialogue);

/// Something that somebody says.
class MigratedDialogueEntryData : public LocalisationEntry, public IDialogueBaseData {
public:
    DialogueSpeechBubbleTypes speechBubbleType = DialogueSpeechBubbleTypes::Basic;
    CharacterIds character = CharacterIds::None;

    DialogueEntrySide entrySide() const { return _entrySide; }
    const DialogueEntryEffects& entryEffects() const { return _entryEffects; }

    const std::string& localisationStringId() const override { return key(); }
    using IDialogueBaseData::GetText;
    std::string GetText(const DialogueSettings& dialogue, bool includeStatusColor) const;
    /// Once each time the line is shown.
    void TriggerEntryEffects(DialogueSettings& dialogue) const { Trigger(_entryEffects, dialogue); }

private:
    friend struct Description<MigratedDialogueEntryData>;

    DialogueEntrySide _entrySide = DialogueEntrySide::Auto;
    DialogueEntryEffects _entryEffects;
};

/// Something that the player can answer.
class MigratedDialogueOptionData : public LocalisationEntry, public IDialogueBaseData {
public:
    int sheetRowIndex = 0; // where writers keep it

    const std::string& localisationStringId() const override { return key(); }
};

/// A name that the tags of a dialogue's texts use for a quest's task.
struct DialogueQuestReference {
    std::string dialogueId;
    QuestAndTaskReference questReference;
};

/// What an answer leads to: a dialogue with a file of its own, or one that is written right below the answer.
struct DialogueReply {
    std::string dialogue;
    LocalisationEntries lines;
    LocalisationEntries answers;
    std::vector<DialogueReply> replies;
};

/// A dialogue. It is written as a play, see Play.h, and known by the name of its file. Its lines and answers are texts
/// of the game's table, with keys that begin alike: DIALOGUE_HELLO_1, DIALOGUE_HELLO_OPTION_1.
class DialogueSettings : public Asset, public ITextSource {
public:
    std::string dialogueName; // that of its file unless set
    DialogueImportance importance = DialogueImportance::Insignificant;
    /// How far outside of the screen, in parts of it, a speaker may be when a bubble begins.
    Vector2 maxOffScreenDistance{0.5f, 0.5f};
    std::string description;
    std::string localisationPrefixId;
    std::vector<DialogueQuestReference> questReferences;

    const std::string& guid() const;
    const std::string& chapter() const { return _chapter; }
    bool dontShowBackgroundTint() const { return _dontShowBackgroundTint; }

    /// In the order of the numbers in their keys. None before the table of texts is loaded.
    const std::vector<MigratedDialogueEntryData*>& entries() const;
    const std::vector<MigratedDialogueOptionData*>& options() const;

    /// The dialogue to which an answer leads; empty when that was all.
    std::string ReplyTo(int answer) const;
    /// Those that are written in the same file, with the replies to them.
    std::vector<DialogueSettings*> ownReplies() const;

    /// Who speaks, each once, in the order of their first lines.
    std::vector<CharacterIds> involvedCharacters() const;
    /// Who speaks first.
    CharacterIds instigator() const;
    bool HasAnyImportantEffects() const;

    const LocalisationEntries& texts() const override { return _texts; }
    void OnLoaded() override;
    const std::string& address() const override { return _asked ? _asked->address() : Asset::address(); }

private:
    friend struct Description<DialogueSettings>;

    void Check(FieldReader& reader) const;
    LocalisationEntries NamedTexts() const;
    void MakeReply(DialogueReply& reply, size_t number);

    std::string _chapter;
    bool _dontShowBackgroundTint = false;
    mutable std::string _guid;

    LocalisationEntries _lines;
    LocalisationEntries _answers;
    std::vector<DialogueReply> _replies; // to each answer
    LocalisationEntries _texts;          // all of them
    std::vector<std::unique_ptr<DialogueSettings>> _ownReplies;
    const DialogueSettings* _asked = nullptr; // to whose answer this is the reply
    mutable std::vector<MigratedDialogueEntryData*> _cachedEntries;
    mutable std::vector<MigratedDialogueOptionData*> _cachedOptions;
};
