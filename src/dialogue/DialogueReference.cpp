/*
 * Tells how references to dialogues are read from a scene, together with the scene's objects that
 * go with them, and whether a dialogue of a given name exists.
 */
#include "dialogue/DialogueReference.h"

#include "dialogue/DialogueMasterSettings.h"
#include "engine/object/Describe.h"

RECORD(DialogueObjectReferences::CameraPanReference)
    .field("name", &DialogueObjectReferences::CameraPanReference::name)
    .field("cameraPanner", &DialogueObjectReferences::CameraPanReference::cameraPanner);

RECORD(DialogueObjectReferences::CharacterOverride)
    .field("character", &DialogueObjectReferences::CharacterOverride::character)
    .field("target", &DialogueObjectReferences::CharacterOverride::target)
    .field("useCharacterHeight", &DialogueObjectReferences::CharacterOverride::useCharacterHeight)
    .field("isForFullscreenCutscene", &DialogueObjectReferences::CharacterOverride::isForFullscreenCutscene);

RECORD(DialogueObjectReferences)
    .field("cameraPanners", &DialogueObjectReferences::cameraPanners)
    .field("characterOverrides", &DialogueObjectReferences::characterOverrides)
    .field("optionEffects", &DialogueObjectReferences::optionEffects)
    .field("onTriggerDialogueEffects", &DialogueObjectReferences::onTriggerDialogueEffects);

// With `alone`, a plain "Hello" is enough and stands for the dialogueId; the objectReferences then
// stay empty.
RECORD(DialogueReference)
    .field("dialogueId", &DialogueReference::_dialogueId)
    .alone()
    .field("objectReferences", &DialogueReference::_objectReferences);

// DialogueName takes this function as its test of a name.
bool HasDialogue(const std::string& guid)
{
    // Without master settings there is nothing to search, so each name counts as unknown.
    DialogueMasterSettings* all = DialogueMasterSettings::instance();
    return all && all->TryGetDialogue(guid);
}
