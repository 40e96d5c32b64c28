#pragma once

#include "dialogue/stage/CutsceneView.h"

class DialogueUnit;

/// Shows the other dialogues of a full-screen cutscene, in a speech bubble at a place on its picture. No line makes way
/// for the next by itself.
class CutsceneSpeechBubblePanel : public CutsceneView {
public:
    void TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) override;
    bool usesSpeechBubbles() const override { return true; }

    /// To suit the cutscene's picture.
    void SetBubbleScale(float scale);
    bool hasVisibleBubbles() const;

    void OnCreate() override;
    void OnDisable() override;

protected:
    void OnShowComplete() override;
    void OnHideComplete() override;

private:
    friend struct Description<CutsceneSpeechBubblePanel>;

    void OnClickNext();
    void OnShowTextComplete(DialogueUnit& unit);
    void OnDialogueComplete(DialogueUnit& unit);

    Ref<DialogueUnit> _dialogueUnit;
};
