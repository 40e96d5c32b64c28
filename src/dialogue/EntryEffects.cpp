/*
 * Carries out what a line of a dialogue does to the game besides being said: quests, items, camera
 * pans, popups, moods, sounds, animations and spawns. Each effect is a small struct whose fields
 * are filled through its RECORD and whose Trigger passes them on, either straight to a manager or
 * as a message to whoever listens. The function Trigger in DialogueSettings.cpp runs the effects
 * of a line in their order. At the end, GetId makes a text out of the kind and the values of an
 * effect.
 */
#include "core/messages/DialogueMessages.h"
#include "core/messages/StoryMessages.h"
#include "dialogue/DialogueSettings.h"
#include "engine/animation/AnimationNames.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/object/Describe.h"
#include "input/prompts/InstructionSet.h"
#include "presentation/pans/CameraPannerManager.h"
#include "presentation/pans/CameraPannerReference.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"

#include <sstream>

// Each kind of thing that a line can do to the game. Code never asks for them, so they have no header.

/// One that moves the story: a dialogue with it is never skipped.
struct ImportantEffect : DialogueEntryEffect {
    // HasAnyImportantEffects stops at the first effect that says so. A new kind that changes
    // quests or items should derive from this one, or a dialogue with it won't count as important.
    bool isImportant() const override { return true; }
};
// The link between the important kinds and DialogueEntryEffect, among whose kinds GetId looks them
// up.
RECORD(ImportantEffect).base<DialogueEntryEffect>();

// ---- Quests ----

struct UnlockQuestDialogueEntryEffect : ImportantEffect {
    void Trigger(DialogueSettings&) override { QuestSaveDataManager::UnlockQuest(_questToUnlock.questId); }

    QuestReference _questToUnlock;
};
// `called` gives the kind a short name, without the long ending of the struct's.
RECORD(UnlockQuestDialogueEntryEffect)
    .base<ImportantEffect>()
    .called("UnlockQuest")
    .field("questToUnlock", &UnlockQuestDialogueEntryEffect::_questToUnlock);

struct CompleteQuestTaskDialogueEntryEffect : ImportantEffect {
    void Trigger(DialogueSettings&) override
    {
        QuestSaveDataManager::SetQuestTaskStatus(
            _questTaskToComplete.questId, _questTaskToComplete.questTaskId, QuestTaskStatus::Completed);
    }

    QuestAndTaskReference _questTaskToComplete;
};
RECORD(CompleteQuestTaskDialogueEntryEffect)
    .base<ImportantEffect>()
    .called("CompleteQuestTask")
    .field("questTaskToComplete", &CompleteQuestTaskDialogueEntryEffect::_questTaskToComplete);

/// The hero hands over what the task asks for.
struct GiveQuestTaskItemsDialogueEntryEffect : ImportantEffect {
    void Trigger(DialogueSettings&) override { QuestManager::QuestTaskGiveItems(_questTask); }

    QuestAndTaskReference _questTask;
};
RECORD(GiveQuestTaskItemsDialogueEntryEffect)
    .base<ImportantEffect>()
    .called("GiveQuestTaskItems")
    .field("questTask", &GiveQuestTaskItemsDialogueEntryEffect::_questTask);

// ---- Items ----

/// Out of the hero's bag.
struct GiveItemDialogueEntryEffect : ImportantEffect {
    // A line may be shown again, and taking the items each time would cost the hero more than the
    // line asks for.
    bool isOnlyOnce() const override { return true; }
    void Trigger(DialogueSettings&) override
    {
        // `_all` wins: `_count` then plays no part. The receiver is passed on in both cases.
        if (_all)
            InventorySaveDataManager::TryRemoveAllItem(_item, _receiver);
        else
            InventorySaveDataManager::TryRemoveItem(_item, _count, _receiver);
    }

    Ref<ItemId> _item;
    bool _all = false;
    int _count = 1;
    std::string _receiver;
};
RECORD(GiveItemDialogueEntryEffect)
    .base<ImportantEffect>()
    .called("GiveItem")
    .needs("item", &GiveItemDialogueEntryEffect::_item)
    .field("all", &GiveItemDialogueEntryEffect::_all)
    .field("count", &GiveItemDialogueEntryEffect::_count)
    .field("receiver", &GiveItemDialogueEntryEffect::_receiver);

/// Into it.
struct ReceiveItemDialogueEntryEffect : ImportantEffect {
    // Otherwise each showing of the line would add `_count` more.
    bool isOnlyOnce() const override { return true; }
    void Trigger(DialogueSettings&) override
    {
        // Sent before the item is added, and without the count: for three of an item there is one
        // message, and then AddItem gets the 3.
        Messenger::Dispatch(NReceiveItem{.itemId = _item});
        InventorySaveDataManager::AddItem(_item, _count);
    }

    Ref<ItemId> _item;
    int _count = 1;
};
RECORD(ReceiveItemDialogueEntryEffect)
    .base<ImportantEffect>()
    .called("ReceiveItem")
    .needs("item", &ReceiveItemDialogueEntryEffect::_item)
    .field("count", &ReceiveItemDialogueEntryEffect::_count);

// ---- What is seen ----

/// There, a while, and back.
struct CameraPanEntryEffect : DialogueEntryEffect {
    // One call for the whole way, so unlike CameraPanBegin it needs no second effect to end it.
    void Trigger(DialogueSettings&) override { CameraPannerManager::TriggerPann(_cameraPanner); }

    Ref<CameraPannerReference> _cameraPanner;
};
RECORD(CameraPanEntryEffect)
    .base<DialogueEntryEffect>()
    .called("CameraPan")
    .needs("cameraPanner", &CameraPanEntryEffect::_cameraPanner);

/// There, to stay.
struct CameraPanBeginEntryEffect : DialogueEntryEffect {
    // The pan lasts until EndPann, so a CameraPanEnd has to follow in the dialogue.
    void Trigger(DialogueSettings&) override { CameraPannerManager::StartPann(_cameraPanner); }

    Ref<CameraPannerReference> _cameraPanner;
};
RECORD(CameraPanBeginEntryEffect)
    .base<DialogueEntryEffect>()
    .called("CameraPanBegin")
    .needs("cameraPanner", &CameraPanBeginEntryEffect::_cameraPanner);

struct CameraPanEndEntryEffect : DialogueEntryEffect {
    bool isNeeded() const override { return true; } // else nobody would let the hero go
    void Trigger(DialogueSettings&) override { CameraPannerManager::EndPann(_cameraPanner); }

    Ref<CameraPannerReference> _cameraPanner;
};
RECORD(CameraPanEndEntryEffect)
    .base<DialogueEntryEffect>()
    .called("CameraPanEnd")
    .needs("cameraPanner", &CameraPanEndEntryEffect::_cameraPanner);

struct PopupInstructionEntryEffect : DialogueEntryEffect {
    void Trigger(DialogueSettings&) override
    {
        std::ostringstream value;
        // Index and delay travel as one text with a comma between them: a delay of 1.5 makes it
        // end in ",1.5", and the default in ",0". Whoever reads the message has to split it there.
        value << _instructionIndex << "," << _dellay;
        Messenger::Dispatch(CTriggerOpenInstructionPopup{.optionalValue = value.str()});
    }

    InstructionNumber _instructionIndex = {0};
    float _dellay = 0; // seconds
};
RECORD(PopupInstructionEntryEffect)
    .base<DialogueEntryEffect>()
    .called("PopupInstruction")
    .field("instructionIndex", &PopupInstructionEntryEffect::_instructionIndex)
    .field("dellay", &PopupInstructionEntryEffect::_dellay);

/// Items announce themselves by now. It is still here for lines that have it.
struct PopupReceiveItemEntryEffect : DialogueEntryEffect {
    // Does nothing, so that a line which still has it runs on to its next effect.
    void Trigger(DialogueSettings&) override {}

    std::string _status =
        "This entry effect is deprecated, all items added to inventory should automaticly trigger "
        "received item popups";
};
RECORD(PopupReceiveItemEntryEffect)
    .base<DialogueEntryEffect>()
    .called("PopupReceiveItem")
    .field("status", &PopupReceiveItemEntryEffect::_status);

// ---- Characters ----

struct SetCharacterMoodEntryEffect : DialogueEntryEffect {
    void Trigger(DialogueSettings&) override
    {
        // The character is given twice. As the second argument it is the address, for those who
        // listen to one character only; in the message it serves those who listen to all, like
        // DialogueSoundController, which picks the emote sound by it.
        Messenger::Dispatch(NDialogueCharacterMoodSet{.characterId = _character, .mood = _mood}, _character);
    }

    CharacterIds _character = CharacterIds::None;
    CharacterMoodsUi _mood = CharacterMoodsUi::None;
};
RECORD(SetCharacterMoodEntryEffect)
    .base<DialogueEntryEffect>()
    .called("SetCharacterMood")
    .field("character", &SetCharacterMoodEntryEffect::_character)
    .field("mood", &SetCharacterMoodEntryEffect::_mood);

using CharacterSoundName =
    Name<"sound of a character", IsAuthoredAt<"DialogueEventTagSoundTrigger.dialogueSoundId">>;

struct PlayCharacterSoundEntryEffect : DialogueEntryEffect {
    void Trigger(DialogueSettings&) override
    {
        // The address reaches each DialogueEventTagSoundTrigger that listens for this character.
        // Of those, only the ones with the same dialogueSoundId go on, and they still check that
        // theirs is the one who speaks.
        Messenger::Dispatch(NDialoguePlayCharacterSound{.character = _character, .soundName = _soundName},
                            _character);
    }

    CharacterIds _character = CharacterIds::None;
    // Has to be spelled exactly like the dialogueSoundId of a trigger in a scene, since the two
    // are compared as they are.
    CharacterSoundName _soundName;
};
RECORD(PlayCharacterSoundEntryEffect)
    .base<DialogueEntryEffect>()
    .called("PlayCharacterSound")
    .field("character", &PlayCharacterSoundEntryEffect::_character)
    .field("soundName", &PlayCharacterSoundEntryEffect::_soundName);

struct CharacterAnimationBoolEntryEffect : DialogueEntryEffect {
    void Trigger(DialogueSettings&) override
    {
        // The message is given no character here, so the address alone tells whose animation is
        // meant.
        Messenger::Dispatch(
            CDialogueSetCharacterAnimation{.animationName = _parameter, .animationBool = _value}, _character);
    }

    CharacterIds _character = CharacterIds::None;
    AnimationParameter _parameter;
    // Unless the line says otherwise, the parameter is switched off.
    bool _value = false;
};
RECORD(CharacterAnimationBoolEntryEffect)
    .base<DialogueEntryEffect>()
    .called("CharacterAnimationBool")
    .field("character", &CharacterAnimationBoolEntryEffect::_character)
    .field("parameter", &CharacterAnimationBoolEntryEffect::_parameter)
    .field("value", &CharacterAnimationBoolEntryEffect::_value);

using DialogueSpawnerName = Name<"waiting agent", IsAuthoredAt<"DialogueAgentSpawner.dialogueId">>;

/// Whoever waits for it in the scene appears.
struct TriggerAgentSpawnEntryEffect : ImportantEffect {
    // A second showing of the line must not call for the same agent again.
    bool isOnlyOnce() const override { return true; }
    void Trigger(DialogueSettings&) override
    {
        // Sent without an address: the spawnId alone tells which spawner is meant.
        Messenger::Dispatch(CTriggerSpawn{.spawnId = _dialogueAgentSpawnerId});
    }

    DialogueSpawnerName _dialogueAgentSpawnerId;
};
RECORD(TriggerAgentSpawnEntryEffect)
    .base<ImportantEffect>()
    .called("TriggerAgentSpawn")
    .field("dialogueAgentSpawnerId", &TriggerAgentSpawnEntryEffect::_dialogueAgentSpawnerId);

// ---- Telling them apart ----

static void AddValues(std::string& id, const Json& value)
{
    // Only the values count, while the names of the fields are dropped. An object adds nothing but
    // what its members add, however deep they lie: {"all": true, "receiver": "Duck"} becomes "
    // True Duck".
    for (const auto& [name, member] : value.members())
        AddValues(id, member);
    // Booleans are spelled with a capital letter. Changing that, or the spaces, would change the
    // ids of effects that have them.
    if (value.kind() == Json::Kind::Boolean)
        id += value.AsBool() ? " True" : " False";
    else if (!value.isObject())
        id += " " + (value.isText() ? value.AsText() : value.ToText(0));
}

std::string DialogueEntryEffect::GetId() const
{
    // typeid(*this) is the actual kind, not the base, so two kinds with equal values still differ.
    // Two effects of one kind with equal values get the same id.
    std::string id = Type::FullName(typeid(*this));
    // What FindKind returns is used at once, so each kind needs a RECORD whose bases lead to
    // DialogueEntryEffect. A field that is missing there has no part in the id either.
    AddValues(id, Value::WriteRecord(*Type::Of<DialogueEntryEffect>().FindKind(typeid(*this)), this));
    return id;
}
