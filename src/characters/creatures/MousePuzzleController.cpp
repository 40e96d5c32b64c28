#include "ai/agents/AgentSpawner.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"

/// A row of mice who go one after another as soon as there is a way. The last one brings a reward. Code never asks for
/// it, so it has no header.
struct MousePuzzleController : Saver, IOrvanelBehaviour, ITargetOverrider, Appearance {
    bool isCompleted() const { return _completeIndex >= int(_agents.size()) - 1; }

    Routine ManualStart() override
    {
        if (_oriPositions.empty())
            for (const Ref<CharacterMoverNavmesh>& each : _agents)
                _oriPositions.push_back(each ? each->position() : Math::zero);
        for (size_t i = 0; i < _agents.size(); ++i)
            if (_agents[i])
                _agents[i]->object().SetActive(int(i) > _completeIndex);
        SetNextAgent();
        if (isCompleted() && !_agents.empty())
            SpawnReward(); // the game may have been left before the hero had it
        co_return;
    }

    void SetNextAgent()
    {
        size_t next = size_t(_completeIndex + 1);
        _activeAgent = next < _agents.size() ? _agents[next] : nullptr;
        if (_activeAgent)
            _activeAgent->SetTargetOverrider(this);
    }

    // ---- Where the active one goes ----

    Vector3 goal() const { return _targetPos->transform().position(); }

    /// It waits at home until there is a way.
    Vector3 position() const override
    {
        float length;
        return !_activeAgent || _activeAgent->HasPathTo(goal(), length)
                   ? goal()
                   : _oriPositions[size_t(_completeIndex + 1)];
    }

    void OnHitTarget(CharacterMover& mover) override
    {
        if (&mover != _activeAgent || !Math::Same(position(), goal()))
            return;
        mover.RemoveTargetOverrider(this);
        mover.object().SetActive(false);
        ++_completeIndex;
        SetNextAgent();
        if (!isCompleted())
            return;
        if (!_dialogueOnComplete.dialogueId().empty())
            DialogueManager::TryTriggerDialogue(_dialogueOnComplete, &object());
        SpawnReward();
    }

    void SpawnReward()
    {
        if (!_rewardAgentTemplate)
            return;
        std::string id = _rewardAgentTemplate->id().empty() ? identifier() : _rewardAgentTemplate->id();
        SpawnOnce(_rewardAgentTemplate, id, transform());
    }

    // ---- What is saved ----

    void OnLoaded() override { _completeIndex = std::max(_completeIndex, -1); }

    std::vector<Ref<CharacterMoverNavmesh>> _agents; // in the order in which they go
    Ref<SceneObject> _targetPos;
    DialogueReference _dialogueOnComplete;
    Ref<Agent> _rewardAgentTemplate;

    int _completeIndex = -1; // the last that has arrived
    Ref<CharacterMoverNavmesh> _activeAgent;
    std::vector<Vector3> _oriPositions;
};

COMPONENT(MousePuzzleController)
    .base<Saver>()
    .with(Appearance::describe)
    .field("agents", &MousePuzzleController::_agents)
    .needs("targetPos", &MousePuzzleController::_targetPos)
    .field("dialogueOnComplete", &MousePuzzleController::_dialogueOnComplete)
    .field("rewardAgentTemplate", &MousePuzzleController::_rewardAgentTemplate)
    .saved("CompleteIndex", &MousePuzzleController::_completeIndex);
