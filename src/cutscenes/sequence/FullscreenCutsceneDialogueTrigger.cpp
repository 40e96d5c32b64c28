/*
 * Starts one of the authored dialogues, by index or by id, and hands the running instance to the
 * sequence beside it. The sequence only notes it there, and waits for it when its TryPauseVideo is
 * called.
 */
#include "cutscenes/sequence/FullscreenCutsceneDialogueTrigger.h"

#include "cutscenes/sequence/FullscreenCutsceneSequence.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

COMPONENT(FullscreenCutsceneDialogueTrigger)
    .field("dialogues", &FullscreenCutsceneDialogueTrigger::_dialogues)
    .call<FullscreenCutsceneDialogueTrigger, void, int>("TriggerDialogue",
                                                        &FullscreenCutsceneDialogueTrigger::TriggerDialogue);

void FullscreenCutsceneDialogueTrigger::TriggerDialogue(int index)
{
    auto* cutscene = Get<FullscreenCutsceneSequence>();
    if (!cutscene || index < 0 || size_t(index) >= _dialogues.size())
        return;
    // A dialogue that didn't start leaves the sequence with the instance it had.
    if (auto shown = DialogueManager::TryTriggerCutsceneDialogue(_dialogues[size_t(index)]))
        cutscene->PauseForDialogue(shown.instance, shown.useSpeechBubbles);
}

void FullscreenCutsceneDialogueTrigger::TriggerDialogue(const std::string& dialogueId)
{
    // With equal ids the first one wins, and the index overload does the rest.
    for (size_t i = 0; i < _dialogues.size(); ++i)
        if (_dialogues[i].dialogueId() == dialogueId)
            return TriggerDialogue(int(i));
    Log::Error("Did not find the dialogue " + dialogueId +
               " inside asset. Needs to be added to FullScreenCutsceneDialogueTrigger");
}
