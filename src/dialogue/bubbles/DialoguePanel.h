#pragma once

#include "core/utils/ObjectPool.h"
#include "dialogue/DialogueViews.h"
#include "movement/mover/MoverContracts.h"
#include "ui/panels/RootPanel.h"

#include <optional>

class DialogueUnit;

/// The speech bubbles over those who speak in the world, several at once. Its rectangle is where they have to stay. It
/// comes with the first one and goes with the last.
class DialoguePanel : public RootPanel, public IDialogueBubbles, public IMovementBlocker {
public:
    /// False when a speaker is too far outside the screen, or says something more important.
    bool TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) override;
    void StopDialogue(DialogueInstance& dialogue) override;
    void StopAllDialogues() override;

    void Initialise() override;
    /// Nobody else hides it.
    void Hide(float = 0) override {}

    /// Whoever it holds looks at it.
    Vector3 GetForward(Vector3 oldPosition, Vector3, Vector2) override
    {
        return Math::Normalize(transform().position() - oldPosition);
    }

protected:
    void ShowTween(float delay, float duration) override;
    void HideTween(float delay, float duration) override;
    void OnShowComplete() override;

private:
    friend struct Description<DialoguePanel>;

    void OnDialogueInstantiated(DialogueUnit& unit);
    void OnDialogueComplete(DialogueUnit& unit);
    DialogueUnit* FindUnitOf(const SceneObject* source) const;

    Ref<DialogueUnit> _dialogueUnitTemplate;
    std::optional<ObjectPool<DialogueUnit>> _dialoguesPool;
};
