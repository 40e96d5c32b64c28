/*
 * Ties the tags of a shown text to its dialogue, counts who has been talked to, and ends a
 * dialogue early while the needed effects of its unseen lines still get their turn.
 */
#include "dialogue/LineView.h"

#include "dialogue/DialogueInstance.h"
#include "progress/achievements/StatsManager.h"
#include "text/richer/RicherTextfield.h"

#include <algorithm>

void LineView::ForwardTags(Listening& listening, RicherTextfield& text, DialogueInstance& dialogue)
{
    listening.To(text.onRicherTriggerEvent, &dialogue, &DialogueInstance::TriggerRicherEvent);
    listening.To(text.onRicherTriggerCharacterAnimation, &dialogue,
                 &DialogueInstance::OnRicherTriggerCharacterAnim);
    listening.To(text.onRicherTriggerCharacterAnimationUI, &dialogue,
                 &DialogueInstance::OnRicherTriggerCharacterAnimUI);
}

void LineView::CountSpeaker(const DialogueInstance& dialogue, CharacterIds speaker, bool needsHero)
{
    if (dialogue.InvolvesCharacter(CharacterIds::Orvanel) ||
        (!needsHero && dialogue.involvedCharacters().size() == 1))
        StatsManager::TalkedToCharacter(speaker);
}

void LineView::SkipToEnd(DialogueInstance& dialogue, bool hasStarted)
{
    DialogueSettings& data = dialogue.dialogueData();
    int end = int(data.entries().size());
    // The first line that nobody saw: of 5 lines, left at 1 after that one had started, 2 to 4
    // remain. As currentEntry moves to the end before anything is triggered, a second call finds
    // no lines left.
    int unseen = std::exchange(dialogue.currentEntry, end) + (hasStarted ? 1 : 0);
    // With the last line already started, unseen is one past the end, hence the cap.
    bool isPutOff = dialogue.TryPutOff(std::min(unseen, end));
    // Once the dialogue is put off, important effects are held back here and the other needed ones
    // still happen.
    for (; unseen < end; ++unseen)
        for (const auto& effect : data.entries()[size_t(unseen)]->entryEffects())
            if (effect && effect->isNeeded() && !(isPutOff && effect->isImportant()))
                effect->Trigger(data);
}
