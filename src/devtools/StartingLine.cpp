#include "dialogue/DialogueManager.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/bubbles/DialogueUnit.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

/// Says one line of a dialogue as soon as its scene is there, and leaves it at that. For scenes that show how people talk.
struct StartingLine : Component {
    void OnStart() override
    {
        DialogueSettings* settings = DialogueMasterSettings::instance()->TryGetDialogue(dialogue);
        if (!settings || line < 1 || line > int(settings->entries().size()))
            return;
        DialogueObjectReferences::CharacterOverride speaker;
        speaker.character = settings->entries()[size_t(line - 1)]->character;
        speaker.target = &object();
        auto instance =
            std::make_shared<DialogueInstance>(*settings, DialogueObjectReferences(), &object(), true,
                                               DialogueInstance::CharacterOverrides{speaker});
        instance->currentEntry = line - 1;
        DialogueManager::StartDialogue(instance);
        for (DialogueUnit* unit : Scenes::GetAll<DialogueUnit>())
            unit->canContinue = false;
    }

    DialogueName dialogue;
    int line = 1; // counted from 1
};

COMPONENT(StartingLine).field("dialogue", &StartingLine::dialogue).field("line", &StartingLine::line);
