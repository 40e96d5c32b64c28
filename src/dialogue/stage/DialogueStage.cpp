/*
 * Leads a dialogue line by line over two entries, left and right, of which one at most is current.
 * SetDialogue resets both, Begin shows the line at the dialogue's currentEntry, and Continue
 * either shows the rest of the text or moves on through PopulateEntry. An index past the last line
 * leaves no current entry and raises onLastLineGone. Enter and Leave fade the world behind; Enter
 * reads the dialogue, so SetDialogue has to come first.
 */
#include "dialogue/stage/DialogueStage.h"

#include "core/messages/ScreenMessages.h"
#include "dialogue/DialogueInstance.h"
#include "dialogue/LineView.h"
#include "dialogue/stage/ContinuePrompt.h"
#include "dialogue/stage/CriticalDialogue.h"
#include "engine/object/Describe.h"
#include "ui/effects/FadeController.h"
#include "ui/effects/RevealBgEffect.h"

using CriticalDialogue::DialogueEntry;

COMPONENT(DialogueStage)
    .needs("dialogueEntryLeft", &DialogueStage::_dialogueEntryLeft)
    .needs("dialogueEntryRight", &DialogueStage::_dialogueEntryRight)
    .needs("bgEffect", &DialogueStage::_bgEffect)
    .needs("prompt", &DialogueStage::_prompt);

void DialogueStage::OnCreate()
{
    for (DialogueEntry* each : {_dialogueEntryLeft.get(), _dialogueEntryRight.get()}) {
        each->onShowTextComplete.Add(this, &DialogueStage::OnShowTextComplete);
        each->Reset();
    }
    Messenger::AddPersistentListener<CSetDialogueBGTransparency, &DialogueStage::OnSetTransparency>(this);
}

void DialogueStage::SetDialogue(std::shared_ptr<DialogueInstance> dialogue)
{
    _dialogue = dialogue;
    _hasBegun = false;
    _currentDialogueEntry = nullptr;
    _tags.End();
    for (DialogueEntry* each : {_dialogueEntryLeft.get(), _dialogueEntryRight.get()}) {
        each->Reset();
        LineView::ForwardTags(_tags, each->textfield(), *dialogue);
    }
    _bgEffect->Init();
    // Comes last, so that whatever the start of the dialogue sets off finds both entries reset and
    // the tags connected.
    dialogue->TriggerDialogue();
}

void DialogueStage::Begin()
{
    if (_dialogue && !std::exchange(_hasBegun, true))
        PopulateEntry(_dialogue->currentEntry);
}

void DialogueStage::Complete()
{
    // This copy keeps the dialogue alive to the end of the method, even if its completion makes
    // somebody set another one.
    std::shared_ptr<DialogueInstance> dialogue = _dialogue;
    if (!dialogue || dialogue->hasCompleted())
        return;
    LineView::SkipToEnd(*dialogue, _hasBegun);
    dialogue->SetComplete();
}

// ---- From line to line ----

const std::vector<MigratedDialogueEntryData*>& DialogueStage::lines() const
{
    return _dialogue->dialogueData().entries();
}

DialogueEntry& DialogueStage::EntryOf(const MigratedDialogueEntryData& line) const
{
    // A side given in the data wins. With Auto, Orvanel speaks on the left and everybody else on
    // the right.
    bool isLeft = line.entrySide() == DialogueEntrySide::Left ||
                  (line.entrySide() == DialogueEntrySide::Auto && line.character == CharacterIds::Orvanel);
    return isLeft ? *_dialogueEntryLeft : *_dialogueEntryRight;
}

bool DialogueStage::IsSameSpeaker(int index) const
{
    if (!_currentDialogueEntry || index >= int(lines().size()))
        return false;
    const MigratedDialogueEntryData &now = *lines()[_dialogue->currentEntry], &then = *lines()[index];
    return now.character == then.character && &EntryOf(now) == &EntryOf(then);
}

void DialogueStage::PopulateEntry(int index)
{
    // IsSameSpeaker compares with the present line and entry, so it has to be asked before both
    // are replaced below.
    bool isLine = index < int(lines().size()), doKeepBg = IsSameSpeaker(index);
    DialogueEntry* entry = isLine ? &EntryOf(*lines()[index]) : nullptr;
    if (_currentDialogueEntry && _currentDialogueEntry != entry)
        _currentDialogueEntry->Hide();
    _currentDialogueEntry = entry;
    _prompt->Dim();
    if (!isLine)
        return onLastLineGone();

    // The position is kept in the dialogue itself, which lets Begin take up an interrupted one
    // where it stopped.
    _dialogue->currentEntry = index;
    _isTextShowComplete = false;
    LineView::CountSpeaker(*_dialogue, lines()[index]->character, false);
    entry->SetData(*lines()[index], _dialogue->dialogueData(), *_bgEffect, doKeepBg);
}

void DialogueStage::OnShowTextComplete()
{
    // Leave may have dropped the entry before its text reports that it is complete.
    if (!_currentDialogueEntry)
        return;
    _isTextShowComplete = true;
    _prompt->Light();
    onLineShown();
}

void DialogueStage::Continue()
{
    if (!_currentDialogueEntry || !_currentDialogueEntry->isTextVisible() || _bgEffect->isFading())
        return;
    if (!_isTextShowComplete)
        return _currentDialogueEntry->Next();

    // The same speaker goes on in the bubble that is there; for another one it is hidden first,
    // and the next line waits for that. After the last of 5 lines `next` is 5, which IsSameSpeaker
    // denies, so the bubble goes and PopulateEntry(5) ends the dialogue.
    int next = _dialogue->currentEntry + 1;
    if (IsSameSpeaker(next))
        return PopulateEntry(next);
    _currentDialogueEntry->Clear();
    _bgEffect->HideBg(0, {this, [this, next] { PopulateEntry(next); }});
}

bool DialogueStage::isAtLastLine() const
{
    return _dialogue->currentEntry + 1 >= int(lines().size());
}

// ---- The world behind it ----

void DialogueStage::Enter(float delay)
{
    _isDark = true;
    _isTransparent = false;
    FadeWorld(FadeController::usualDuration, delay);
}

void DialogueStage::Leave(float delay, bool staysDark)
{
    // Cleared first, so that a later transparency command can't darken the world again.
    _isDark = false;
    _prompt->Dim();
    _bgEffect->KillBgTween();
    if (_currentDialogueEntry)
        _currentDialogueEntry->AbortDialogue();
    _currentDialogueEntry = nullptr;
    if (!staysDark)
        FadeController::FadeTo(0, {}, FadeController::usualDuration, delay);
}

void DialogueStage::OnSetTransparency(CSetDialogueBGTransparency& command)
{
    // The flag is exchanged only when the first two conditions hold, so a command before the first
    // line or after Leave isn't remembered. One that repeats the present state starts no new fade.
    if (_isDark && _hasBegun && command.transparent != std::exchange(_isTransparent, command.transparent))
        FadeWorld(command.duration);
}

void DialogueStage::FadeWorld(float duration, float delay)
{
    // About 0.65 as a rule and 0.3 while transparent; a dialogue without a tint gets 0 in either
    // case.
    float darkness = _isTransparent ? 0.3f : 166 / 255.0f;
    FadeController::FadeTo(_dialogue->dialogueData().dontShowBackgroundTint() ? 0 : darkness, {}, duration,
                           delay);
}
