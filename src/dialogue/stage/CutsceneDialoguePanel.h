#pragma once

#include "dialogue/stage/CutsceneView.h"
#include "engine/run/RoutineSlot.h"

class DialogueStage;
class Image;

/// Shows the critical dialogues of a full-screen cutscene.
class CutsceneDialoguePanel : public CutsceneView {
public:
    void TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) override;
    bool usesSpeechBubbles() const override { return false; }

    /// True without a dialogue.
    bool currentInstanceComplete() const;
    /// How much of the picture behind the speakers is seen.
    void SetBgAlpha(float alpha);

    void OnCreate() override;
    void OnDisable() override;

protected:
    void OnShowComplete() override;
    void OnHideStart() override;

private:
    friend struct Description<CutsceneDialoguePanel>;

    Routine DispatchEnd();

    Ref<DialogueStage> _stage;
    Ref<Image> _bgImage;

    RoutineSlot _endWaitRoutine;
};
