#pragma once

#include "dialogue/bubbles/SpeechBubble.h"

class DialogueOptionList;

/// Answers to choose from, in a bubble. For panels on which the player can answer; world bubbles end without a choice.
class SpeechBubbleOptions : public SpeechBubbleBase {
public:
    Event<int> onClickOption;

    void SetData(const DialogueSettings& dialogue);

    void OnCreate() override;

private:
    friend struct Description<SpeechBubbleOptions>;

    Ref<DialogueOptionList> _options;
    Ref<CanvasGroup> _canvasGroup; // around all of it
};
