#include "core/save/Guid.h"
#include "dialogue/DialogueManager.h"
#include "dialogue/activators/PossibleDialogue.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"

/// A designer's trigger lets one of several dialogues begin, whichever chance picks. Code never asks for it, so it has
/// no header.
struct TriggerEffectRandomDialogueActivator : Saver, ITriggerEffect {
    void Trigger() override
    {
        if (_currentDialogueInstance)
            return;
        std::vector<PossibleDialogue*> possible;
        for (PossibleDialogue& entry : _entries)
            if (entry.CanStartDialogue())
                possible.push_back(&entry);
        if (!possible.empty())
            StartDialogue(*Random::Pick(possible));
    }

    void StartDialogue(PossibleDialogue& entry)
    {
        auto onStarted = [this, &entry](DialogueInstance& instance) {
            entry.SetTriggered(true);
            entry.Track(instance);
            _currentDialogueInstance = &instance;
            instance.OnComplete.Add(this, [this, &entry](DialogueInstance& dialogue) {
                entry.SetTriggered(dialogue.ending.value().isSettled());
                _currentDialogueInstance = nullptr;
            });
        };
        DialogueManager::TryTriggerDialogue(entry.dialogueReference(), &object(), {this, onStarted},
                                            {this, [&entry] { entry.PassOver(); }},
                                            entry.isForcingDialogueToPlay());
    }

    void Save(SaveData& data) override { SaveTriggered(data, _entries); }
    void Load(const SaveData& data) override { LoadTriggered(data, _entries); }

    std::vector<PossibleDialogue> _entries;
    Ref<DialogueInstance> _currentDialogueInstance;
};

COMPONENT(TriggerEffectRandomDialogueActivator)
    .base<Saver>()
    .field("entries", &TriggerEffectRandomDialogueActivator::_entries);
