#include "dialogue/bubbles/DialogueRows.h"

#include "core/utils/RectTransformExtender.h"
#include "dialogue/DialogueSettings.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Describe.h"
#include "engine/object/NameOf.h"
#include "engine/text/Label.h"
#include "text/richer/RicherTextfield.h"
#include "ui/buttons/LabelledButtons.h"

COMPONENT(Dialogue::DialogueEntry)
    .needs("characterHolder", &Dialogue::DialogueEntry::_characterHolder)
    .needs("characterNameBubble", &Dialogue::DialogueEntry::_characterNameBubble)
    .needs("textfield", &Dialogue::DialogueEntry::_textfield);

COMPONENT(Dialogue::DialogueOptions)
    .needs("characterHolder", &Dialogue::DialogueOptions::_characterHolder)
    .needs("characterName", &Dialogue::DialogueOptions::_characterName)
    .field("btnOptions", &Dialogue::DialogueOptions::_btnOptions);

/// The portrait stands outside of the row, on the wider margin.
static void Turn(SceneObject& row, RectTransform& portrait, DialogueDirection direction)
{
    bool isRight = direction == DialogueDirection::Right;
    RectTransform& rect = RectTransform::Of(row);
    RectTransformExtender::SetLeft(rect, isRight ? 250 : 450);
    RectTransformExtender::SetRight(rect, isRight ? 450 : 250);
    Vector2 side(isRight ? 1 : 0, 0.5f);
    portrait.SetAnchors(side, side);
    portrait.SetPivot(side);
    portrait.SetAnchoredPosition({isRight ? 450 : -450, 0});
}

namespace Dialogue {

void DialogueEntry::OnCreate()
{
    _textfield->onShowComplete.Add(this, [this] { onShowTextComplete(); });
}

void DialogueEntry::SetData(const MigratedDialogueEntryData& data, DialogueSettings& dialogue)
{
    _characterNameBubble->SetText(NameOf(data.character) + "\n" + NameOf(data.speechBubbleType));
    _textfield->SetText(data.GetText(dialogue));
    data.TriggerEntryEffects(dialogue);
    _textfield->Play();
}

void DialogueEntry::SetDirection(DialogueDirection direction)
{
    Turn(object(), *_characterHolder, direction);
    _textfield->textfield()->SetAlign(direction == DialogueDirection::Right ? TextAlign::Right
                                                                            : TextAlign::Left);
    _textfield->textfield()->SetAnchor(TextAnchor::Middle);
}

void DialogueOptions::OnCreate()
{
    for (size_t i = 0; i < _btnOptions.size(); ++i) {
        _btnOptions[i]->index = int(i);
        _btnOptions[i]->onClickDirect.Add(this,
                                          [this](StandardButton& button) { onClickOption(button.index); });
    }
}

void DialogueOptions::SetData(CharacterIds character, const DialogueSettings& dialogue)
{
    _characterName->SetText(NameOf(character));
    const auto& options = dialogue.options();
    for (size_t i = 0; i < _btnOptions.size(); ++i) {
        _btnOptions[i]->object().SetActive(i < options.size());
        if (i >= options.size())
            continue;
        _btnOptions[i]->SetText(options[i]->GetText(dialogue));
        _btnOptions[i]->textfield()->RevealAllText();
    }
}

void DialogueOptions::SetDirection(DialogueDirection direction)
{
    Turn(object(), *_characterHolder, direction);
}

} // namespace Dialogue
