#pragma once

#include "dialogue/DialogueReference.h"
#include "dialogue/DialogueSettings.h"
#include "engine/event/Event.h"
#include "figures/CharacterPlace.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct TagCharacterAnimationData;
struct TagEventData;

/// A dialogue that is held: everything it does to the game goes through here. Whoever shows it
///
/// - calls `TriggerDialogue` when it begins,
/// - for each line sets `currentEntry`, shows its text, calls its `TriggerEntryEffects`, and hands on the tags of the
///   text as they are reached,
/// - calls `TriggerDialogueOption` when the player has chosen an answer,
/// - and `SetComplete` at the end, however it comes.
///
/// One that was interrupted goes on at `currentEntry`.
class DialogueInstance : public Object,
                         public IBlockingDialogue,
                         public ICharacterOverrides,
                         public std::enable_shared_from_this<DialogueInstance> {
public:
    using CharacterOverrides = std::vector<DialogueObjectReferences::CharacterOverride>;

    /// `source` is what asked for it, or none. The `overrides` count before those of the `references`.
    explicit DialogueInstance(DialogueSettings& dialogue, DialogueObjectReferences references = {},
                              SceneObject* source = nullptr, bool isForced = false,
                              CharacterOverrides overrides = {});

    Event<DialogueInstance&> OnStart;
    Event<DialogueInstance&> OnComplete; // only once
    Event<DialogueInstance&> OnCancelled;
    Event<DialogueInstance&, int> OnCompleteWithChoice;

    int currentEntry = 0; // the line that is shown

    DialogueSettings& dialogueData() const { return _dialogueData; }
    const std::string& dialogueName() const { return _dialogueData.dialogueName; }
    const std::string& guid() const { return _dialogueData.guid(); }
    const DialogueObjectReferences& objectReferences() const { return _objectReferences; }
    SceneObject* triggerSource() const;
    bool isForced() const { return _isForced; }
    /// An important one may begin off the screen unless it is authored otherwise.
    Vector2 maxOffScreenDistance() const;
    bool InvolvesCharacter(CharacterIds character) const;
    CharacterPlace TryGetCharacterOverrideTransform(CharacterIds character) const override;

    void TriggerDialogue();
    void TriggerDialogueOption(int optionIndex);
    void SetComplete();
    /// It isn't complete by that.
    void Cancel() { OnCancelled(*this); }

    // The tags of a line, see RicherTags.h.
    void TriggerRicherEvent(const TagEventData& tag);
    void OnRicherTriggerCharacterAnim(const std::vector<TagCharacterAnimationData>& tags);
    void OnRicherTriggerCharacterAnimUI(const std::vector<TagCharacterAnimationData>& tags);

    // In a tag's value such as "song,2" the first part can be a name that the dialogue gives to something. They put in
    // what it stands for, or leave the value alone.
    bool FindQuestReference(std::string& value, bool includeTask) const;
    bool FindCameraReference(std::string& value) const;
    /// The task of that name; none when the dialogue names none so.
    const QuestAndTaskReference* FindQuestReference(const std::string& value) const;

    // For its turn among the blocking events.
    DialogueImportance importance() const override { return _dialogueData.importance; }
    const std::vector<CharacterIds>& involvedCharacters() const override { return _involvedCharacters; }
    void StartDialogue() override;
    void StopDialogue() override;
    void WhenEnded(Delegate<> onComplete, Delegate<> onCancelled) override;
    bool hasCompleted() const override { return _hasCompleted; }

private:
    DialogueSettings& _dialogueData;
    const DialogueObjectReferences _objectReferences;
    const CharacterOverrides _overrides;
    const Ref<SceneObject> _triggerSource;
    const bool _isForced;
    const std::vector<CharacterIds> _involvedCharacters;
    bool _isCompleting = false;
    bool _hasCompleted = false;
};

/// The values behind a tag, as in "walk,1.5,true". The last one of each kind counts.
struct RicherParameters {
    std::optional<bool> boolParameter;
    std::optional<float> floatParameter;
    std::string stringParameter;
};
RicherParameters RicherParseParameters(const std::string& parameters);
