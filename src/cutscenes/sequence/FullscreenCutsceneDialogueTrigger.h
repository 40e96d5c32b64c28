#pragma once

#include "dialogue/DialogueReference.h"

/// The dialogues that a full-screen cutscene can start, beside its `FullscreenCutsceneSequence`.
class FullscreenCutsceneDialogueTrigger : public Component {
public:
    void TriggerDialogue(int index);
    void TriggerDialogue(const std::string& dialogueId);

private:
    friend struct Description<FullscreenCutsceneDialogueTrigger>;

    std::vector<DialogueReference> _dialogues;
};
