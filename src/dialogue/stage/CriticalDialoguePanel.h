#pragma once

#include "core/events/BlockingEvents.h"
#include "dialogue/DialogueViews.h"
#include "ui/panels/RootPanel.h"

class DialogueReference;
class DialogueStage;
class ContinuePrompt;
namespace CriticalDialogue {
class DialogueOptions;
}

/// The full screen of critical dialogues: the world grows dark, the speakers step forward, and at the end the player may
/// choose an answer. It stays open from one dialogue to the next.
class CriticalDialoguePanel : public RootPanel, public ICriticalDialogueView, public ICriticalDialogueScreen {
public:
    void TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) override;
    void Close(Delegate<> onHidden) override;
    /// For makers who want to see one.
    void PlayDialogue(const DialogueReference& dialogue);

    bool coversHud() const override { return true; }
    bool blocksMenus() const override { return true; }

    void Initialise() override;
    void Show(float delay = 0) override;
    void Hide(float delay = 0) override;

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideComplete() override;
    void OnClickClose(StandardButton&) override {} // a click goes on

private:
    friend struct Description<CriticalDialoguePanel>;

    void OnLastLineGone();
    void OnClickOption(int index);
    void OnLevelUnloading();
    void ShowBars();

    Ref<DialogueStage> _stage;
    Ref<ContinuePrompt> _prompt;
    Ref<CriticalDialogue::DialogueOptions> _dialogueOptions;
    Ref<SceneObject> _blackBars;

    bool _isOpen = false; // as everybody was told
};
