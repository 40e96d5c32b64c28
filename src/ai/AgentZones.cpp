/*
 * Sends agents that enter a trigger to places where they stay, circle or vanish, and brings those
 * who stay back from a saved game. OnAgentEnter leads through SetTargetOverrider to Send, which
 * gives the agent's mover an errand; its arrival calls Stay or Vanish. The agent owns the errand
 * and the mover gets a bare pointer to it. Saving zones also count those who have vanished, so
 * that they stay satisfied without them.
 */
#include "ai/AgentZones.h"

#include "ai/AgentTargets.h"
#include "ai/TuneFollower.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "figures/BaseCharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(AgentZone)
    .field("agentCount", &AgentZone::_agentCount)
    .field("agentType", &AgentZone::_agentType)
    .field("agentEnterMode", &AgentZone::_agentEnterMode)
    .field("completeAgent", &AgentZone::_completeAgent)
    .field("keepAgentsOutsideTrigger", &AgentZone::_keepAgentsOutsideTrigger)
    .field("agentEnterSound", &AgentZone::_agentEnterSound)
    .field("agentReachedTargetSound", &AgentZone::_agentReachedTargetSound)
    .field("agentEnterAnimatorBool", &AgentZone::_agentEnterAnimatorBool)
    .field("agentReachedPositionAnimatorBool", &AgentZone::_agentReachedPositionAnimatorBool)
    .field("anim", &AgentZone::_anim)
    .field("animTrigger", &AgentZone::_animTrigger)
    .field("allowOnlyOneAgent", &AgentZone::_allowOnlyOneAgent)
    .field("positions", &AgentZone::_positions);

COMPONENT(SavingAgentZone)
    .base<AgentZone>()
    .field("spawnAgentTemplate", &SavingAgentZone::_spawnAgentTemplate)
    .check(&SavingAgentZone::Check);
COMPONENT(OneShotAgentZone).base<AgentZone>().saved("done", &OneShotAgentZone::_done);
COMPONENT(ButterflyChaseQuestZone).base<SavingAgentZone>();
COMPONENT(MouseQuestZone).base<SavingAgentZone>();

COMPONENT(CirclingPosition)
    .field("radius", &CirclingPosition::_radius)
    .field("direction", &CirclingPosition::_direction)
    .field("circlingSpeedModifier", &CirclingPosition::_circlingSpeedModifier);

static void SetState(const Agent& agent, const AnimationParameter& state)
{
    if (!state.empty() && agent.anim())
        agent.anim()->SetState(state, true);
}

// ---- Who comes and goes ----

Routine AgentZone::ManualAwake()
{
    // Until this is set, the add and remove hooks do nothing: no errand, no sound and no freed
    // spot.
    _isWatching = true;
    co_return;
}

/// Also the one that followed it under its id.
bool AgentZone::IsHolder(const Agent& agent) const
{
    // Empty ids don't match, or two agents without an id would pass for the same one.
    return _occupyingAgent == &agent ||
           (_occupyingAgent && !agent.id().empty() && _occupyingAgent->id() == agent.id());
}

bool AgentZone::IsTaken(const Agent& agent) const
{
    return _allowOnlyOneAgent && _occupyingAgent && !IsHolder(agent);
}

void AgentZone::OnAgentEnter(Agent& agent)
{
    if (IsTaken(agent))
        return;
    SetState(agent, _agentEnterAnimatorBool);
    AudioUtils::PlaySound(_agentEnterSound);
    // Without an errand the listeners are told at once, otherwise on arrival. The index takes the
    // newcomer as already counted: the first goes to place 0. In a saving zone the vanished count
    // too, so after two of them the next goes to place 2.
    if (_agentEnterMode == AgentEnterMode::None)
        _onChanged();
    else
        SetTargetOverrider(agent, count() - 1);
}

void AgentZone::OnAgentExit(Agent& agent)
{
    if (!_allowOnlyOneAgent || !IsHolder(agent))
        return;
    // Cleared on the stored holder, as the agent that leaves may be another object with the same
    // id.
    _occupyingAgent->isOccupyingZoneSpot = false;
    _occupyingAgent = nullptr;
}

// ---- To its place ----

SceneObject& AgentZone::GetPosition(int index)
{
    // With three places, index 5 gives the third and -1 the first. With none, or when the place is
    // gone, the zone's own object serves.
    int last = int(_positions.size()) - 1;
    SceneObject* place = last < 0 ? nullptr : _positions[size_t(std::clamp(index, 0, last))].get();
    return place ? *place : object();
}

void AgentZone::SetTargetOverrider(Agent& agent, int index)
{
    if (!CharacterMover::HasComponent(&agent.object()))
        return;
    bool stays = _agentEnterMode == AgentEnterMode::MoveToPositions;
    // Either may go before it arrives.
    auto arrive = [zone = Ref(this), stays](Agent* agent) {
        if (zone && agent)
            stays ? zone->Stay(agent) : zone->Vanish(agent);
    };
    Send(agent, GetPosition(index), _completeAgent, arrive);
}

void AgentZone::Send(Agent& agent, SceneObject& destination, bool completeAgent,
                     std::function<void(Agent*)> onReachTarget)
{
    CharacterMover* mover = CharacterMover::FetchComponent(&agent.object());
    if (!mover)
        return;
    bool stays = _agentEnterMode == AgentEnterMode::MoveToPositions;
    // The spot is taken on sending, not on arrival, so a second agent is turned away while the
    // first is still under way.
    if (stays && _allowOnlyOneAgent && !_occupyingAgent) {
        _occupyingAgent = &agent;
        agent.isOccupyingZoneSpot = true;
    }
    AgentArrival arrival{&agent, completeAgent, std::move(onReachTarget)};
    const CirclingPosition* circle = stays ? CirclingPosition::FetchComponent(&destination) : nullptr;
    auto go = [&](auto errand) {
        // The mover gets the new errand first. The assignment after it destroys the old one, to
        // which the mover would otherwise still point.
        mover->SetTargetOverrider(errand.get());
        agent.errand = std::move(errand);
    };
    if (circle)
        go(std::make_unique<AgentCircleTarget>(
            &destination,
            AgentCircleTarget::Way{.radius = circle->radius(),
                                   .circlingSpeedModifier = circle->circlingSpeedModifier(),
                                   .direction = circle->direction()},
            std::move(arrival)));
    else
        go(std::make_unique<AgentMoveToTarget>(&destination, std::move(arrival)));
}

void AgentZone::ShowArrival()
{
    if (_anim && !_animTrigger.empty())
        _anim->SetTrigger(_animTrigger);
    AudioUtils::PlaySound(_agentReachedTargetSound);
}

void AgentZone::Stay(Agent* agent)
{
    ShowArrival();
    SetState(*agent, _agentReachedPositionAnimatorBool);
    _onChanged();
}

void AgentZone::Vanish(Agent* agent)
{
    ShowArrival();
    OnAgentServed(*agent);
    // Without a farewell animation it goes at once. Otherwise it stays for 1.7 seconds of real
    // time; if it is destroyed meanwhile, the Ref is null and DestroyActor still tells the
    // listeners.
    if (_agentReachedPositionAnimatorBool.empty() || !agent->anim())
        return DestroyActor(agent);
    constexpr float farewell = 1.7f;
    SetState(*agent, _agentReachedPositionAnimatorBool);
    Tween::Call(this, farewell, [this, agent = Ref(agent)] { DestroyActor(agent); }).SetRealTime();
}

void AgentZone::DestroyActor(Agent* agent)
{
    // Held as a Ref because a listener of _onChanged may destroy the agent, which is why it is
    // tested again afterwards.
    Ref<Agent> going = agent;
    if (going)
        going->IsDestroying();
    _onChanged(); // as long as it counts
    if (!going)
        return;
    Exclude(*going);
    Destroy(&going->object());
}

// Sets together what an agent otherwise gets on entering and on arriving, without the sounds or
// the zone's own animation.
void AgentZone::ShowAtPlace(Agent& agent) const
{
    SetState(agent, _agentEnterAnimatorBool);
    SetState(agent, _agentReachedPositionAnimatorBool);
    agent.SetCompleteState();
    if (auto* follower = agent.Get<TuneFollower>())
        follower->DisableReactor(); // nobody leads it away, so nothing asks for music
}

// ---- What is saved ----

static std::string IdKey(int index)
{
    // Index 2 gives "Agent2Id". Save and Load share this key, so another format would no longer
    // find the ids in existing saves.
    return "Agent" + std::to_string(index) + "Id";
}

void SavingAgentZone::Check(FieldReader& reader) const
{
    // Without a template Load restores nobody in this mode, so its lack is reported.
    if (_agentEnterMode == AgentEnterMode::MoveToPositions && !_spawnAgentTemplate)
        reader.Problem("needs a spawnAgentTemplate for those who stay here in a saved game");
}

/// Saved at once, so that it is neither lost nor made again if the game is left before it has vanished.
void SavingAgentZone::OnAgentServed(Agent& agent)
{
    agent.IsDestroying();
    Exclude(agent);
    // Makes up for the Exclude, so count() stays the same: two in the set and one vanished make 3,
    // then one in the set and two vanished.
    ++_countedAgents;
}

void SavingAgentZone::Save(SaveData& data)
{
    // For those who vanish the number is enough; those who stay are saved with their ids, and mode
    // None saves nothing.
    if (_agentEnterMode == AgentEnterMode::MoveToPositionAndDestroy)
        data.SetInt("AgentCount", _countedAgents);
    if (_agentEnterMode != AgentEnterMode::MoveToPositions)
        return;
    std::vector<Agent*> agents = elements();
    data.SetInt("AgentCount", int(agents.size()));
    for (size_t i = 0; i < agents.size(); ++i)
        data.SetString(IdKey(int(i)), agents[i]->id());
}

void SavingAgentZone::Load(const SaveData& data)
{
    int count = data.GetInt("AgentCount");
    if (_agentEnterMode == AgentEnterMode::MoveToPositionAndDestroy)
        _countedAgents = count;
    if (_agentEnterMode != AgentEnterMode::MoveToPositions || !_spawnAgentTemplate)
        return;
    // Save numbers the ids from 0 without gaps, so the first missing key ends the list.
    for (int i = 0; i < count && data.HasKey(IdKey(i)); ++i)
        Restore(data.GetString(IdKey(i)), i);
}

void SavingAgentZone::Restore(const std::string& id, int index)
{
    SceneObject& place = GetPosition(index);
    Agent* living = Agent::TryGetAgent(id); // it may have stayed when this part of the level went
    Agent& agent = living && !living->destroyRequested()
                       ? *living
                       : Agent::Spawn(_spawnAgentTemplate, id, place.transform().position(), Math::identity,
                                      &object().root());
    // Asked before ShowAtPlace sets the complete state, so an agent that was complete already
    // isn't completed again on arrival. There is no callback, so arriving makes no sound and tells
    // no listener.
    Send(agent, place, !agent.isComplete(), {});
    ShowAtPlace(agent);
    // Where leaving the trigger doesn't remove agents, it is put into the set by hand; elsewhere
    // that is left to the trigger.
    if (_keepAgentsOutsideTrigger)
        Include(agent);
    OnLoadedAgent(agent);
}

// ---- Other kinds ----

void OneShotAgentZone::OnAgentEnter(Agent& agent)
{
    // The first agent uses this up even if the base turns it away because the spot is taken.
    if (!std::exchange(_done, true))
        AgentZone::OnAgentEnter(agent);
}

void ButterflyChaseQuestZone::Save(SaveData& data)
{
    // In the vanishing mode nothing is written, so the count of the vanished isn't carried over.
    if (_agentEnterMode == AgentEnterMode::MoveToPositions)
        SavingAgentZone::Save(data);
}

void MouseQuestZone::OnAgentEnter(Agent& agent)
{
    // The base runs first, then the newcomer alone is completed. With an agentCount of 3 the third
    // mouse is complete on entering, while the first two depend on their errands.
    SavingAgentZone::OnAgentEnter(agent);
    if (agent.agentType() == AgentType::Mouse && isSatisfied())
        agent.Complete();
}
