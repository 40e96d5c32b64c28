/*
 * Puts one spoken line on the full-screen stage, or the answers. SetData fills in the text,
 * portrait and name and fits the bubble. A new speaker then passes through a chain of callbacks,
 * from the fade-in over the painted bubble to RevealLine, while one who goes on speaking gets
 * RevealLine at once. Next writes out the rest, Clear fades the line and the portrait, and
 * AbortDialogue stops the writing. The textfield's progress goes out as onShowTextComplete and as
 * a message with the speaker's id.
 */
#include "dialogue/stage/CriticalDialogue.h"

#include "core/messages/DialogueMessages.h"
#include "core/utils/ColourExtender.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/DialogueOptionList.h"
#include "dialogue/Person.h"
#include "dialogue/stage/Character.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "progress/quests/TaskCompletion.h"
#include "text/richer/RicherTextfield.h"
#include "ui/effects/RevealBgEffect.h"

using CriticalDialogue::DialogueEntry;
using CriticalDialogue::DialogueOptions;

COMPONENT(CriticalDialogue::DialogueEntry)
    .base<DialogueBase>()
    .needs("textfield", &DialogueEntry::_textfield)
    .needs("nameText", &DialogueEntry::_nameText)
    .needs("bubble", &DialogueEntry::_bubble)
    .field("nameQuestComplete", &DialogueEntry::_nameQuestComplete)
    .field("creatureName", &DialogueEntry::_creatureName);

COMPONENT(CriticalDialogue::DialogueOptions)
    .base<DialogueBase>()
    .needs("options", &DialogueOptions::_options);

void DialogueEntry::OnCreate()
{
    _textfield->onShowComplete.Add(this, [this] { onShowTextComplete(); });
    _textfield->onRevealedCharacters.Add(this, &DialogueEntry::OnRevealedCharacters);
}

void DialogueEntry::OnRevealedCharacters(int count)
{
    Messenger::Dispatch(
        NDialogueSpeechCharactersRevealed{.characterId = _speaker, .textCharacterCount = count});
}

// ---- A line ----

static void SetText(RicherTextfield& field, const std::string& text)
{
    Label& label = *field.textfield();
    // Clear fades this label over 0.3 seconds. If a new line comes sooner, that fade would go on
    // and hide it, so it is killed, and the alpha it has already lowered is put back to 1.
    Tween::KillAll(&label);
    ColourExtender::SetAlpha(label, 1);
    field.SetText(text); // which is hidden until it is written
}

void DialogueEntry::SetData(const MigratedDialogueEntryData& line, DialogueSettings& dialogue,
                            RevealBgEffect& bgEffect, bool doKeepBg)
{
    object().SetActive(true);
    // Set before the rest, because NameOfSpeaker and the message about revealed characters read
    // it.
    _speaker = line.character;
    _isTextVisible = false;
    SetText(*_textfield, line.GetText(dialogue));

    Character* portrait = SetCharacterData(_speaker, doKeepBg);
    line.TriggerEntryEffects(dialogue); // after the usual mood, as they may set another
    if (!doKeepBg)
        SetName(portrait);
    // Comes after SetText, since FitBubble searches the new text for pictures.
    FitBubble(doKeepBg);

    if (doKeepBg)
        return RevealLine(false);
    // The 0.5 second fade from Clear may still be running and would work against the one in
    // RevealLine.
    Tween::KillAll(&portraits());
    portraits().SetAlpha(0);
    // FadeIn gets this callback, and ShowBg in turn gets RevealLine, so nothing is written before
    // the bubble's effect calls back. The effect is tested when the callback runs, not when it is
    // made.
    auto paintBubble = [this, effect = Ref(&bgEffect)] {
        if (effect)
            effect->ShowBg(0, {this, [this] { RevealLine(true); }}, false, true);
    };
    FadeIn({}, {this, paintBubble});
}

void DialogueEntry::RevealLine(bool withPortrait)
{
    // From here on isTextVisible() is true, although the writing has only begun; SetData and Clear
    // reset it.
    _isTextVisible = true;
    if (withPortrait) {
        Tween::Fade(portraits(), 1, 0.4f);
        _nameText->Play();
    }
    _textfield->Play();
}

void DialogueEntry::Next()
{
    _nameText->RevealAllText();
    _textfield->RevealAllText();
}

void DialogueEntry::Clear()
{
    _isTextVisible = false;
    Tween::Fade(*_textfield->textfield(), 0, 0.3f);
    Tween::Fade(*_nameText->textfield(), 0, 0.3f);
    Tween::KillAll(&portraits());
    Tween::Fade(portraits(), 0, 0.5f);
}

void DialogueEntry::AbortDialogue()
{
    // Unlike Clear, this leaves the portraits and isTextVisible() as they are.
    Tween::KillAll(&canvasGroup());
    _textfield->Stop();
    _nameText->Stop();
}

// ---- The name ----

void DialogueEntry::SetName(const Character* portrait)
{
    Label& label = *_nameText->textfield();
    DialogueMasterSettings* settings = DialogueMasterSettings::instance();
    float added = settings ? float(settings->fontSizeToAddToName()) : 0;
    // The label keeps what was added last time, so only the difference is applied: 4 before and 6
    // now changes all three sizes by 2, and the same setting again by 0.
    float change = added - std::exchange(_nameSizeAdded, added);
    label.SetMinSize(label.minSize() + change);
    label.SetMaxSize(label.maxSize() + change);
    label.SetSize(label.size() + change);

    SetText(*_nameText, NameOfSpeaker());
    if (portrait)
        label.SetColor(portrait->titleColor());
}

std::string DialogueEntry::NameOfSpeaker() const
{
    // Asked before Person, which could otherwise give his name away while the quest is still open.
    if (_speaker == CharacterIds::Quellip && !IsDone(_nameQuestComplete))
        return _creatureName.text();
    if (const Person& person = Person::Of(_speaker); person.hasName())
        return person.displayName();
    // Without a name, the enum's own name is shown in a message, so that the gap is noticed on the
    // screen. A value that the enum doesn't list gives an empty name.
    for (const auto& [character, name] : EnumNames<CharacterIds>::all)
        if (character == _speaker)
            return std::string("Missing character data: ") + name;
    return {};
}

// ---- The bubble ----

void DialogueEntry::FitBubble(bool isAnimating)
{
    bool showsItems =
        _textfield->text().find("dialogueitems") != std::string::npos; // pictures above the line
    // The width stays as it is; only the height follows the line.
    Vector2 size(_bubble->sizeDelta().x, FitBackground(showsItems ? 50 : 0));
    // Both sides share the bubble, so a resize begun for the line before, by either of them, must
    // not go on over this one.
    Tween::KillAll(_bubble.get());
    if (isAnimating)
        Tween::Value(_bubble.get(), &RectTransform::sizeDelta, &RectTransform::SetSizeDelta, size, 0.4f)
            .SetEase(Ease::InOutCirc);
    else
        _bubble->SetSizeDelta(size);
    _bubble->transform().SetLocalScale({direction() == DialogueEntryDirections::Left ? 1 : -1, 1, 1});
}

// ---- The answers ----

void DialogueOptions::SetData(const DialogueSettings& dialogue)
{
    object().SetActive(true);
    _options->SetData(dialogue);
    SetCharacterData(CharacterIds::Orvanel, true);
    FitBackground();
    // Starts from nothing, so that answers shown earlier don't flash up before the fade.
    canvasGroup().SetAlpha(0);
    FadeIn({_options.get(), &DialogueOptionList::ResetArrow}, {});
}
