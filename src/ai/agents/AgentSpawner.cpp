/*
 * Brings a template agent into the level and shows by sounds and an indicator whether it is still
 * to come. hasSpawned() decides nearly everything: Spawn() refuses when it is true, and enabling
 * and disabling ask it before they touch the waiting sound. ManualAwake() has to run before
 * Spawn() has any effect, since it sets the readiness flag; it also ties the trigger, if there is
 * one, to Spawn().
 */
#include "ai/agents/AgentSpawner.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"

COMPONENT(AgentSpawner)
    .with(Appearance::describe)
    .field("agentTemplate", &AgentSpawner::_agentTemplate)
    .field("canSpawnSound", &AgentSpawner::_canSpawnSound)
    .field("completeSound", &AgentSpawner::_completeSound)
    .field("canSpawnIndicator", &AgentSpawner::_canSpawnIndicator)
    .field("trigger", &AgentSpawner::_trigger)
    .call("Spawn", &AgentSpawner::Spawn);

void Appearance::Show(Transform& made) const
{
    if (!Math::Same(_enableTweenVector, Math::zero))
        Tween::Move(made, made.position() + _enableTweenVector, _enableTweenTime);
}

void Appearance::SpawnOnce(Agent* original, const std::string& id, const Transform& place) const
{
    if (original && !Agent::HasSpawned(id))
        Show(Agent::Spawn(original, id, place.position(), place.rotation(), nullptr, true).transform());
}

bool AgentSpawner::hasSpawned() const
{
    std::string id = AgentId();
    if (id.empty())
        return bool(_spawned);
    // A complete agent blocks a new one only under the plain id; with an extra id only a living
    // one does.
    return Agent::TryGetAgent(id) || (_extraId.empty() && AgentSaveManager::IsAgentComplete(id));
}

void AgentSpawner::Spawn()
{
    if (!_isReady || !_agentTemplate || hasSpawned())
        return;
    Agent& agent = Agent::Spawn(_agentTemplate, AgentId(), transform().position(), transform().rotation(),
                                &object().root());
    // Noted before the events below, so that a listener asking hasSpawned() gets true even where
    // the object has no id.
    _spawned = &agent;
    if (_canSpawnIndicator)
        _canSpawnIndicator->SetActive(false);
    AudioUtils::StopSound(_canSpawnSound);
    AudioUtils::StartSound(_completeSound);
    Show(agent.transform());
    OnSpawnedAgent(agent);
    onAgentSpawned(agent);
    _onChanged();
}

void AgentSpawner::SpawnMulti(Agent* agentTemplate, const std::string& extraId)
{
    if (!agentTemplate)
        return;
    _agentTemplate = agentTemplate;
    if (extraId.empty())
        return;
    _extraId = extraId;
    Spawn();
}

Routine AgentSpawner::ManualAwake()
{
    bool isDone = hasSpawned();
    if (_canSpawnIndicator)
        _canSpawnIndicator->SetActive(!isDone);
    if (isDone)
        AudioUtils::StartSound(_completeSound);
    if (_trigger)
        _trigger->OnComplete().Add(this, &AgentSpawner::Spawn);
    _isReady = true;
    co_return;
}

void AgentSpawner::OnEnable()
{
    if (!hasSpawned())
        Start(SoundAtEndOfFrame());
}

Routine AgentSpawner::SoundAtEndOfFrame()
{
    co_await EndOfFrame{};
    // Asked again, as the agent may have spawned between the enabling and the end of the frame.
    if (!hasSpawned())
        AudioUtils::StartSound(_canSpawnSound);
}

void AgentSpawner::OnDisable()
{
    if (!hasSpawned())
        AudioUtils::StopSound(_canSpawnSound);
}
