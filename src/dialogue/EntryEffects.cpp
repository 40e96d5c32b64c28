#include "core/messages/DialogueMessages.h"
#include "core/messages/StoryMessages.h"
#include "dialogue/DialogueSettings.h"
#include "engine/object/Describe.h"
#include "story/inventory/InventorySaveDataManager.h"

// Each kind of thing that a line can do to the game.

class ReceiveItemDialogueEntryEffect : public DialogueEntryEffect {
public:
    bool isImportant() const override { return true; }
    void Trigger(DialogueSettings&) override
    {
        NReceiveItem message;
        message.itemId = _item;
        Messenger::Dispatch(message);
        InventorySaveDataManager::AddItem(_item, _count);
    }

private:
    friend struct Description<ReceiveItemDialogueEntryEffect>;
    Ref<ItemId> _item;
    int _count = 1;
};
RECORD(ReceiveItemDialogueEntryEffect)
    .base<DialogueEntryEffect>()
    .called("ReceiveItem")
    .needs("item", &ReceiveItemDialogueEntryEffect::_item)
    .field("count", &ReceiveItemDialogueEntryEffect::_count);

class SetCharacterMoodEntryEffect : public DialogueEntryEffect {
public:
    void Trigger(DialogueSettings&) override
    {
        NDialogueCharacterMoodSet message;
        message.characterId = _character;
        message.mood = _mood;
        Messenger::Dispatch(message, _character);
    }

private:
    friend struct Description<SetCharacterMoodEntryEffect>;
    CharacterIds _character = CharacterIds::None;
    CharacterMoodsUi _mood = CharacterMoodsUi::None;
};
RECORD(SetCharacterMoodEntryEffect)
    .base<DialogueEntryEffect>()
    .called("SetCharacterMood")
    .field("character", &SetCharacterMoodEntryEffect::_character)
    .field("mood", &SetCharacterMoodEntryEffect::_mood);
