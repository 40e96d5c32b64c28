#include "ai/agents/Agent.h"
#include "ai/agents/AgentSpawner.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "interactables/pickups/SignPickup.h"

/// Burns the signs that the hero puts or drops into it. Out of each comes a little creature, which is there again when
/// the level is.
struct Bonfire : Saver, IDropTarget, Appearance {
    SceneObject& sceneObject() override { return object(); }

    bool IsAcceptingItem(IPickupable* item) const override { return dynamic_cast<BaseSignPickup*>(item); }

    void ReceiveItem(IPickupable& item) override
    {
        if (auto* sign = dynamic_cast<BaseSignPickup*>(&item))
            CompleteSign(*sign);
    }

    void OnTriggerEnter(Collider& other) override
    {
        if (auto* sign = other.object().Get<BaseSignPickup>())
            CompleteSign(*sign);
    }

    void CompleteSign(BaseSignPickup& sign)
    {
        if (sign.itemComplete())
            return; // it burns already, and is gone at the end of the frame
        sign.Complete();
        _spawnedAgents.push_back(NewGuid());
        SpawnOnce(_spawnAgentTemplate, _spawnedAgents.back(), transform());
        AudioUtils::PlaySound(_receivedItemSound);
        Messenger::Dispatch(NPlayerTutorialStepComplete{}, QuellipTutorialStates::Sign);
    }

    void Save(SaveData& data) override
    {
        Json spawned = Json::Array();
        for (const std::string& id : _spawnedAgents)
            spawned.Add(id);
        data.SetJsonNode("Spawned", spawned);
    }

    void Load(const SaveData& data) override
    {
        _spawnedAgents.clear();
        for (const Json& id : data.GetJsonNode("Spawned").items())
            _spawnedAgents.push_back(id.AsText());
        for (const std::string& id : _spawnedAgents)
            SpawnOnce(_spawnAgentTemplate, id, transform());
    }

    Ref<Agent> _spawnAgentTemplate;
    Ref<SoundEventEmitter> _receivedItemSound;
    std::vector<std::string> _spawnedAgents; // by their ids
};

COMPONENT(Bonfire)
    .with(Appearance::describe)
    .field("spawnAgentTemplate", &Bonfire::_spawnAgentTemplate)
    .field("receivedItemSound", &Bonfire::_receivedItemSound);
