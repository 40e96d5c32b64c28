#include "ai/minds/MindContracts.h"
#include "ai/minds/MindPage.h"
#include "core/save/SavedBoolReference.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"

/// A creature holds a dialogue, and ends its state with it. When that is refused, something else must end the state.
class DialogueBehaviour : public Component, public IAIBehaviour {
public:
    bool isComplete() const override { return _isComplete; }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent*) override
    {
        _isComplete = false;
        DialogueManager::TryTriggerDialogue(_dialogue, &object(), {this, &DialogueBehaviour::OnStarted}, {},
                                            _forceStartDialogue);
    }
    void OnExitState(AIController&) override {}

private:
    friend struct Description<DialogueBehaviour>;

    void OnStarted(DialogueInstance& dialogue)
    {
        dialogue.OnComplete.Add(this, [this](DialogueInstance&) {
            if (_dialogueCompleteTracker)
                _dialogueCompleteTracker->SetValue(true);
            _isComplete = true;
        });
        dialogue.OnCancelled.Add(this, [this](DialogueInstance&) { _isComplete = true; });
    }

    DialogueReference _dialogue;
    bool _forceStartDialogue = false;
    Ref<SavedBoolReference> _dialogueCompleteTracker;
    bool _isComplete = false;
};
COMPONENT(DialogueBehaviour)
    .field("dialogue", &DialogueBehaviour::_dialogue)
    .field("forceStartDialogue", &DialogueBehaviour::_forceStartDialogue)
    .field("dialogueCompleteTracker", &DialogueBehaviour::_dialogueCompleteTracker);

static const MindWords words[] = {{"says \"{dialogue}\"", "DialogueBehaviour"}};
