#include "ai/minds/MindContracts.h"
#include "ai/minds/MindPage.h"
#include "core/save/SavedBoolReference.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"

/// A creature holds a dialogue, and ends its state with it, also when nobody could say it.
class DialogueBehaviour : public Component, public IAIBehaviour {
public:
    bool isComplete() const override { return _isComplete; }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent*) override
    {
        _isComplete = false;
        _talking.Start(this, Talk());
    }
    void OnExitState(AIController&) override {}

private:
    friend struct Description<DialogueBehaviour>;

    Routine Talk()
    {
        Answer<DialogueEnding> said = DialogueManager::Say(
            _dialogue, &object(), {.isForced = _forceStartDialogue, .isAnswer = _isAnswer});
        if ((co_await said).isSettled() && _dialogueCompleteTracker)
            _dialogueCompleteTracker->SetValue(true);
        _isComplete = true;
    }

    DialogueReference _dialogue;
    bool _forceStartDialogue = false;
    bool _isAnswer = false; // to the hero, who has spoken or played to it
    Ref<SavedBoolReference> _dialogueCompleteTracker;
    bool _isComplete = false;
    RoutineSlot _talking;
};
COMPONENT(DialogueBehaviour)
    .field("dialogue", &DialogueBehaviour::_dialogue)
    .field("forceStartDialogue", &DialogueBehaviour::_forceStartDialogue)
    .field("isAnswer", &DialogueBehaviour::_isAnswer)
    .field("dialogueCompleteTracker", &DialogueBehaviour::_dialogueCompleteTracker);

static const MindWords words[] = {{"says \"{dialogue}\"", "DialogueBehaviour"},
                                  {"answers \"{dialogue}\"", "DialogueBehaviour", {{"isAnswer", true}}}};
