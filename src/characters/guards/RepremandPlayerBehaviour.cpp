#include "ai/minds/MindPage.h"
#include "characters/guards/ParkGuardBehaviour.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "core/messages/ParkMessages.h"
#include "dialogue/DialogueReference.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/overriders/MovementHolds.h"

/// Has caught the hero, and tells him what he thinks of it; the park does the rest, and in the end lets all begin
/// anew. He says everything that he has to say once before he repeats himself.
class RepremandPlayerBehaviour : public ParkGuardBehaviour {
protected:
    void InternalOnEnterState(IAIBehaviour*, IAIEvent*) override
    {
        DialogueReference dialogue = ChooseDialogue();
        _pauseGuardOverrider.Start(&mover());
        if (IPark* park = guard().park())
            park->TriggerGuardCaughtPlayer(dialogue);
    }
    void InternalOnExitState() override { _pauseGuardOverrider.End(); }

private:
    friend struct Description<RepremandPlayerBehaviour>;

    DialogueReference ChooseDialogue()
    {
        if (_guardDialogues.empty())
            return {};
        if (_unsaid.empty())
            for (size_t i = 0; i < _guardDialogues.size(); ++i)
                _unsaid.push_back(i);
        size_t& chosen = Random::Pick(_unsaid);
        size_t index = std::exchange(chosen, _unsaid.back());
        _unsaid.pop_back();
        return _guardDialogues[index];
    }

    std::vector<DialogueReference> _guardDialogues;
    std::vector<size_t> _unsaid; // of those, in this round
    PauseMovementOverrider _pauseGuardOverrider;
};
COMPONENT(RepremandPlayerBehaviour)
    .base<ParkGuardBehaviour>()
    .field("guardDialogues", &RepremandPlayerBehaviour::_guardDialogues);

static const MindWords words[] = {{"scolds the hero", "RepremandPlayerBehaviour"}};
