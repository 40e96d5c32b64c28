#include "dialogue/LineView.h"

#include "dialogue/DialogueInstance.h"
#include "text/richer/RicherTextfield.h"

void LineView::ForwardTags(Listening& listening, RicherTextfield& text, DialogueInstance& dialogue)
{
    listening.To(text.onRicherTriggerEvent, &dialogue, &DialogueInstance::TriggerRicherEvent);
    listening.To(text.onRicherTriggerCharacterAnimation, &dialogue,
                 &DialogueInstance::OnRicherTriggerCharacterAnim);
    listening.To(text.onRicherTriggerCharacterAnimationUI, &dialogue,
                 &DialogueInstance::OnRicherTriggerCharacterAnimUI);
}

void LineView::SkipToEnd(DialogueInstance& dialogue, bool hasStarted)
{
    DialogueSettings& data = dialogue.dialogueData();
    int end = int(data.entries().size());
    int unseen = std::exchange(dialogue.currentEntry, end) + (hasStarted ? 1 : 0);
    for (; unseen < end; ++unseen)
        for (const auto& effect : data.entries()[size_t(unseen)]->entryEffects())
            if (effect && effect->isNeeded())
                effect->Trigger(data);
}
