/*
 * Puts a creature at its place, at most one per id, and lets it glide away by a fixed offset.
 */
#include "story/RewardCreature.h"

#include "ai/agents/Agent.h"
#include "engine/tween/Tween.h"

void RewardCreature::Spawn(Agent* original, const std::string& id) const
{
    if (!original || AgentSaveManager::IsAgentComplete(id) || Agent::TryGetAgent(id))
        return;
    Agent& agent = Agent::Spawn(original, id, place.position(), place.rotation(), nullptr, true);
    // A zero glide starts no tween.
    if (!Math::Same(glide, Math::zero))
        Tween::Move(agent.transform(), agent.transform().position() + glide, glideTime);
}
