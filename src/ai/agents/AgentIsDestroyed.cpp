#include "ai/agents/Agent.h"
#include "engine/object/Describe.h"
#include "scripting/DialogueRequirement.h"

/// Whether no live agent has an id. Asked in place, by its "type".
struct AgentIsDestroyed : DialogueRequirement {
    bool isSatisfied() const override { return !Agent::TryGetAgent(_agentId); }

    std::string _agentId;
};
RECORD(AgentIsDestroyed).base<DialogueRequirement>().field("agentId", &AgentIsDestroyed::_agentId);
