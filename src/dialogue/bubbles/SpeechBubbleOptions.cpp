/*
 * Sizes the paper by the longest option, hands the options to a list and fades the whole bubble
 * in. A click goes from the list through onClickOption to whoever listens here.
 */
#include "dialogue/bubbles/SpeechBubbleOptions.h"

#include "dialogue/DialogueOptionList.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"
#include "engine/text/Utf8.h"
#include "engine/tween/Tween.h"
#include "input/navigation/CustomSelectable.h"
#include "input/navigation/InputDeviceDetector.h"

COMPONENT(SpeechBubbleOptions)
    .base<SpeechBubbleBase>()
    .needs("options", &SpeechBubbleOptions::_options)
    .needs("canvasGroup", &SpeechBubbleOptions::_canvasGroup);

void SpeechBubbleOptions::OnCreate()
{
    SpeechBubbleBase::OnCreate();
    _options->onClickOption.Add(this, [this](int option) { onClickOption(option); });
}

void SpeechBubbleOptions::SetData(const DialogueSettings& dialogue)
{
    size_t longest = 0;
    // Counts code points, not bytes, so accents don't widen the paper: "né" has 3 bytes in UTF-8
    // but counts as 2.
    for (const MigratedDialogueOptionData* option : dialogue.options())
        longest = std::max(longest, ToCodePoints(option->GetText(dialogue)).size());
    SpeechBubbleBase::SetData(int(longest));

    bool isByMouse = InputDeviceDetector::currentType() == ControllerType::Mouse;
    _options->SetData(dialogue, !isByMouse);
    if (_options->first() && !isByMouse)
        _options->first()->selectable().Select();

    // A fade still running from an earlier SetData would go on changing the alpha, so it is killed
    // before the alpha is set to 0.
    Tween::KillAll(_canvasGroup.get());
    _canvasGroup->SetAlpha(0);
    Tween::Fade(*_canvasGroup, 1, 0.1f).SetDelay(0.1f).SetEase(Ease::OutExpo);
}
