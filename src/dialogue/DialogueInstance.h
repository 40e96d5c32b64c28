#pragma once

#include "dialogue/DialogueReference.h"
#include "dialogue/DialogueSettings.h"
#include "engine/event/Event.h"
#include "engine/run/Answer.h"
#include "figures/CharacterPlace.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct TagCharacterAnimationData;
struct TagEventData;

/// What became of a dialogue that somebody asked for.
struct DialogueEnding {
    enum class How {
        Heard,
        Skipped,   // the player wants no small talk
        Outranked, // the hero is about to say something that matters more
        Refused,   // there is no such dialogue, or it is being said
        Gone,      // it was dropped or left before its end, or nobody would have seen who speaks
    };

    How how = How::Refused;
    DialogueImportance importance = DialogueImportance::Insignificant;
    int answer = -1;         // that the player chose; -1 where there was none
    DialogueReference reply; // to that, still to be said; only in a cutscene

    /// It needn't be said again.
    bool isSettled() const { return how == How::Heard || how == How::Skipped; }
    /// It was never to be shown.
    bool wasRefused() const { return how != How::Heard && how != How::Gone; }
};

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
    ~DialogueInstance() override { End(DialogueEnding::How::Gone); }

    Event<DialogueInstance&> OnStart;
    Event<DialogueInstance&> OnComplete; // only once; the ending is known by then
    Event<DialogueInstance&> OnCancelled;
    Event<DialogueInstance&, int> OnCompleteWithChoice;
    const Answer<DialogueEnding> ending; // given once, however it ends

    int currentEntry = 0;      // the line that is shown
    bool isInCutscene = false; // nothing else has its turn before the end of that, not even a reply
    /// Whether the hero, who has spoken to somebody, would hear it if he did so now. Unset where something else began it.
    std::function<bool()> canBeAskedAgain;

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
    /// The player leaves the game after so many lines, before the talk has given or taken anything, and can begin it anew.
    /// What its other lines do for the story can wait until then.
    bool TryPutOff(int lines);
    /// It isn't complete by that.
    void Cancel();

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
    void OnOutranked() override;
    void WhenEnded(Delegate<> onComplete, Delegate<> onCancelled) override;
    bool hasCompleted() const override { return _hasCompleted; }

private:
    bool HasOnlyWords(int lines) const;
    void End(DialogueEnding::How how);

    DialogueSettings& _dialogueData;
    const DialogueObjectReferences _objectReferences;
    const CharacterOverrides _overrides;
    const Ref<SceneObject> _triggerSource;
    const bool _isForced;
    const std::vector<CharacterIds> _involvedCharacters;
    DialogueEnding _ending;
    bool _isPutOff = false;
    bool _isCompleting = false;
    bool _hasCompleted = false;
};

/// Whom a tag means: by his name, or by the number in his file. Portraits are found in any case.
std::optional<CharacterIds> FindCharacter(const std::string& target, bool isInAnyCase);

/// The values behind a tag, as in "walk,1.5,true". The last one of each kind counts.
struct RicherParameters {
    std::optional<bool> boolParameter;
    std::optional<float> floatParameter;
    std::string stringParameter;
};
RicherParameters RicherParseParameters(const std::string& parameters);
