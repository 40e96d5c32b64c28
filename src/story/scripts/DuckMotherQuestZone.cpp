/*
 * Moves a duck family from its nest to the water once a quest task is done. Everything turns on
 * _complete, which comes from the save, from the state of the task at awake or load, or from the
 * task message. It picks the mother's goal in SendMother and the places that GetPosition gives to
 * the ducklings, so it has to be right before either is used.
 */
#include "ai/AgentZones.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterMover.h"
#include "movement/overriders/MovementHolds.h"
#include "progress/quests/TaskCompletion.h"
#include "tunes/TuneEffect.h"
#include "tunes/TuneReactor.h"

/// The nest to which lost ducklings are brought. When the quest is done, their mother leads them all to the water.
struct DuckMotherQuestZone : SavingAgentZone {
    Routine ManualAwake() override
    {
        Messenger::AddListener<NQuestTaskStatusChanged, &DuckMotherQuestZone::OnQuestTaskStatusChanged>(this);
        // The task may have been finished while nobody listened here, so its state is asked as
        // well as the saved flag.
        _complete = _complete || IsDone(_questTask);
        // When all is over she is put at the water at once. SendMother then gives her the same
        // place as her goal, so there is no way left to walk.
        if (_complete)
            _duckMotherMover->SetPosition(_motherWaterPosition->transform().position(), Math::identity, true);
        SendMother();
        return SavingAgentZone::ManualAwake();
    }

    /// She walks there, and is held.
    void SendMother()
    {
        // The mover gets a plain pointer, while the zone stays the owner through _motherGoal. A
        // new goal must therefore be handed over right after the old one is replaced.
        _motherGoal = std::make_unique<TargetAndPositionOverrider>(_complete ? *_motherWaterPosition
                                                                             : *_motherNestPosition);
        _duckMotherMover->SetTargetOverrider(_motherGoal.get());
    }

    void OnQuestTaskStatusChanged(NQuestTaskStatusChanged& message)
    {
        if (_complete || !TellsCompletion(message, _questTask))
            return;
        OpenNest();
        // Set before SendMother, which would otherwise choose the nest again, and before the
        // ducklings get their new goals.
        _complete = true;
        _duckMotherMover->RemoveAllPositionOverriders();
        SendMother();
        int index = 0;
        for (Agent* duckling : elements())
            SetTargetOverrider(*duckling, index++);
    }

    void OpenNest()
    {
        constexpr float seconds = 2;
        if (!_nestBlocker)
            return;
        _nestBlocker->SetActive(false);
        Tween::Call(this, seconds, [this] {
            // Two seconds have passed, so the blocker is checked once more before it is used.
            if (_nestBlocker)
                _nestBlocker->SetActive(true);
        });
    }

    SceneObject& GetPosition(int index) override
    {
        if (!_complete || _waterPositions.empty())
            return SavingAgentZone::GetPosition(index);
        // Ducklings beyond the last place share it: with three places, index 5 becomes min(5, 2) =
        // 2. An empty entry gives the zone's own object.
        SceneObject* place = _waterPositions[std::min(size_t(index), _waterPositions.size() - 1)];
        return place ? *place : object();
    }

    void Save(SaveData& data) override
    {
        data.SetBool("complete", _complete);
        SavingAgentZone::Save(data);
    }

    void Load(const SaveData& data) override
    {
        _complete = data.GetBool("complete") || IsDone(_questTask); // it decides where the ducklings are
        SavingAgentZone::Load(data);
        if (_complete && _nestBlocker)
            _nestBlocker->SetActive(false);
    }

    /// They have found home, and follow no music any more.
    void OnLoadedAgent(Agent& agent) override
    {
        // Either component may be missing, so each is looked for by itself.
        if (auto* reactor = agent.GetInChildren<TuneReactor>(true))
            reactor->SetReacting(false);
        if (auto* effect = agent.GetInChildren<TuneEffect>(true))
            effect->SetReacting(false);
    }

    std::vector<Ref<SceneObject>> _waterPositions;
    Ref<SceneObject> _motherWaterPosition;
    Ref<SceneObject> _motherNestPosition;
    QuestAndTaskReference _questTask;
    Ref<CharacterMover> _duckMotherMover;
    Ref<SceneObject> _nestBlocker; // out of the way while they leave
    bool _complete = false;

    std::unique_ptr<TargetAndPositionOverrider> _motherGoal;
};

COMPONENT(DuckMotherQuestZone)
    .base<SavingAgentZone>()
    .field("waterPositions", &DuckMotherQuestZone::_waterPositions)
    .needs("motherWaterPosition", &DuckMotherQuestZone::_motherWaterPosition)
    .needs("motherNestPosition", &DuckMotherQuestZone::_motherNestPosition)
    .field("questTask", &DuckMotherQuestZone::_questTask)
    .needs("duckMotherMover", &DuckMotherQuestZone::_duckMotherMover)
    .field("nestBlocker", &DuckMotherQuestZone::_nestBlocker);
