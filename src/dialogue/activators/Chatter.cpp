/*
 * Lets the hero talk to himself from a list that places in the level can lengthen or shorten. A
 * ChatterManipulator sends its dialogues to a character when the hero enters; HeroChatter listens
 * for those meant for Orvanel and keeps the list. A timer then offers the first entry now and
 * then, and an entry leaves the list once its dialogue has started.
 */
#include "core/messages/PlayerMessages.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"

#include <algorithm>

// What characters say to themselves. Code never asks for these components, so they have no header.

/// From here on a character has more to say to himself, or less.
struct ChatterManipulator : HeroVolume<Saver> {
    void OnHeroEnter() override
    {
        if (_isTriggered)
            return;
        CCharacterChatterManipulation command;
        command.isAdding = _isAddingDialogues;
        // Only a pointer to its own list goes along, so a listener that wants to keep the
        // dialogues has to copy them, as HeroChatter does.
        command.dialogues = &_dialogues;
        Messenger::Dispatch(command, _characterId);
    }

    void Save(SaveData& data) override { data.SetBool("isTriggered", _isTriggered); }
    void Load(const SaveData& data) override { _isTriggered = data.GetBool("isTriggered"); }

    bool _isAddingDialogues = true;
    CharacterIds _characterId = CharacterIds::None;
    std::vector<DialogueReference> _dialogues;
    bool _isTriggered = false;
};

COMPONENT(ChatterManipulator)
    .base<Saver>()
    .field("isAddingDialogues", &ChatterManipulator::_isAddingDialogues)
    .field("characterId", &ChatterManipulator::_characterId)
    .field("dialogues", &ChatterManipulator::_dialogues)
    .field("isTriggered", &ChatterManipulator::_isTriggered);

/// The hero says the lines that he has, one now and then, each once.
struct HeroChatter : Component {
    // Means that no wait is running. It is compared exactly, which works because the countdown
    // never rests at or below zero: OnUpdate sets a new delay in the same call.
    static constexpr float off = -1;

    HeroChatter()
    {
        Messenger::AddPersistentListener<CCharacterChatterManipulation, &HeroChatter::OnManipulated>(
            this, CharacterIds::Orvanel);
    }

    void OnUpdate() override
    {
        // While the game is paused the wait stands still and goes on afterwards from where it was.
        if (chatterTimerDelay == off || chatterIdsCurrent.empty() || GameManager::ShuldBePaused())
            return;
        chatterTimerDelay -= Time::delta();
        if (chatterTimerDelay > 0)
            return;
        // Set before the dialogue is tried: if that starts at once and was the last, Drop turns
        // the timer off, and a delay set afterwards would turn it on again. If it doesn't start,
        // it stays first and is tried again after this delay.
        chatterTimerDelay = NextDelay();
        auto onStarted = [this](DialogueInstance& dialogue) { Drop(dialogue.guid()); };
        DialogueManager::TryTriggerDialogue(chatterIdsCurrent.front(), nullptr, {this, onStarted});
    }

    void OnManipulated(CCharacterChatterManipulation& command)
    {
        // Adding starts the wait anew, even when one was running or all the dialogues are known
        // already.
        if (command.isAdding)
            chatterTimerDelay = NextDelay();
        for (const DialogueReference& dialogue : *command.dialogues) {
            // Refers to the command's list and not to chatterIdsCurrent, so it stays valid while
            // Drop erases there.
            const std::string& id = dialogue.dialogueId();
            if (!command.isAdding)
                Drop(id);
            else if (std::none_of(chatterIdsCurrent.begin(), chatterIdsCurrent.end(),
                                  [&](const auto& each) { return each.dialogueId() == id; }))
                chatterIdsCurrent.push_back(dialogue);
        }
    }

    void Drop(const std::string& id)
    {
        std::erase_if(chatterIdsCurrent, [&](const auto& each) { return each.dialogueId() == id; });
        if (chatterIdsCurrent.empty())
            chatterTimerDelay = off;
    }

    // Whole seconds: fractions of the limits are cut off, so 10.5 counts as 10. With 10 and 30,
    // Range is given 10 and 31.
    float NextDelay() const { return float(Random::Range(int(chatterDelay.x), int(chatterDelay.y) + 1)); }

    Vector2 chatterDelay{10, 30}; // seconds, the least and the most
    float chatterTimerDelay = off;
    std::vector<DialogueReference> chatterIdsCurrent; // still to be said
};

COMPONENT(HeroChatter).field("chatterDelay", &HeroChatter::chatterDelay);
