/*
 * Variants of one spawner that differ in the cause leading to AgentSpawner::Spawn(), such as a
 * visitor, the start of the level, a tune or a dialogue command. Since Spawn() refuses while
 * hasSpawned() holds, they may call it as often as they like. It also does nothing until the
 * base's ManualAwake() has run, so a cause that comes earlier has to be remembered and caught up
 * with in ManualStart(). AgentSpawnerRepeatable stands apart: it uses a fresh id for each call and
 * saves the ids. ContainsAgentShaker only watches a spawner and shakes an object until the agent
 * is there.
 */
#include "ai/agents/AgentSpawner.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/messages/DialogueMessages.h"
#include "core/utils/HeroVolume.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/Tween.h"
#include "tunes/TuneReactor.h"

// What makes agents appear. Code knows them as spawners, so they have no header.

/// As one of the `effects` of something else.
struct TriggerEffectAgentSpawner : AgentSpawner {};
COMPONENT(TriggerEffectAgentSpawner).base<AgentSpawner>();

/// When somebody comes, or is there already when a saved game goes on.
struct TriggerAgentSpawner : AgentSpawner {
    void OnTriggerEnter(Collider& other) override
    {
        if (!IsAwaited(other))
            return;
        // Counted before spawning is tried: if one visitor is here before the spawner is ready,
        // Spawn() does nothing, the count stays at 1 and ManualStart() spawns then.
        ++_visitors;
        Spawn();
    }
    void OnTriggerExit(Collider& other) override
    {
        if (IsAwaited(other))
            --_visitors;
    }
    Routine ManualStart() override
    {
        if (_visitors > 0)
            Spawn();
        co_return;
    }

    bool IsAwaited(const Collider& other) const
    {
        const SceneObject& object = other.object();
        // Enter and exit share this test, so the count goes up and down for the same objects, as
        // long as their layer and tag don't change in between.
        return _triggerLayers.Has(object.layer()) && (_tag.empty() || object.tag() == _tag);
    }

    LayerMask _triggerLayers;
    TagName _tag; // any unless set
    int _visitors = 0;
};
COMPONENT(TriggerAgentSpawner)
    .base<AgentSpawner>()
    .field("triggerLayers", &TriggerAgentSpawner::_triggerLayers)
    .field("tag", &TriggerAgentSpawner::_tag);

/// With the level, and whenever it is shown again.
struct StartAgentSpawner : AgentSpawner {
    Routine ManualStart() override
    {
        // Set even when the object is hidden now, so that the next OnEnable() spawns; an enabling
        // before this point is left to the check below.
        _started = true;
        if (object().activeInHierarchy())
            Spawn();
        co_return;
    }
    void OnEnable() override
    {
        if (_started)
            Spawn();
    }

    bool _started = false;
};
COMPONENT(StartAgentSpawner).base<AgentSpawner>();

/// Whenever there is none, until one is complete.
struct KeepSpawnedAgentSpawner : AgentSpawner {
    // While the agent lives, a frame costs only the check. After a loss the next frame makes it
    // again, unless it was complete.
    void OnUpdate() override { Spawn(); }
};
COMPONENT(KeepSpawnedAgentSpawner).base<AgentSpawner>();

/// By a tune.
struct TuneAgentSpawner : AgentSpawner {
    Routine ManualAwake() override
    {
        if (hasSpawned())
            _tuneRellay->SetComplete(false, nullptr);
        _tuneRellay->OnComplete().Add(this, &AgentSpawner::Spawn);
        // The base has to run too: it sets the readiness without which the listener added above
        // would spawn nothing.
        return AgentSpawner::ManualAwake();
    }

    Ref<TuneReactor> _tuneRellay;
};
COMPONENT(TuneAgentSpawner).base<AgentSpawner>().needs("tuneRellay", &TuneAgentSpawner::_tuneRellay);

/// By what a tune does to something.
struct TuneEffectAgentSpawner : AgentSpawner {
    Routine ManualStart() override
    {
        if (hasSpawned()) {
            _tuneEffect->SetComplete(true, nullptr);
            _tuneEffect->SetReacting(false);
        }
        _tuneEffect->OnComplete().Add(this, &AgentSpawner::Spawn);
        co_return;
    }

    Ref<IBaseTuneEffect> _tuneEffect;
};
COMPONENT(TuneEffectAgentSpawner)
    .base<AgentSpawner>()
    .needs("tuneEffect", &TuneEffectAgentSpawner::_tuneEffect);

/// When a dialogue says so; remembered, as the agent itself isn't saved.
struct DialogueAgentSpawner : AgentSpawner, ISaveable {
    Routine ManualStart() override
    {
        if (_activated)
            Spawn();
        else
            _waiting.To<CTriggerSpawn, &DialogueAgentSpawner::OnCommand>(this);
        co_return;
    }

    void OnCommand(CTriggerSpawn& command)
    {
        if (command.spawnId != _dialogueId)
            return;
        // Recorded before Spawn(), so the command stands even when nothing can be made right now:
        // in a saved game ManualStart() finds it and tries again without a second command.
        _activated = true;
        _waiting.End();
        Spawn();
    }

    std::string identifier() const override { return GuidOf(object()); }

    std::string _dialogueId;
    bool _activated = false;
    Listening _waiting;
};
COMPONENT(DialogueAgentSpawner)
    .base<AgentSpawner>()
    .field("dialogueId", &DialogueAgentSpawner::_dialogueId)
    .saved("Activated", &DialogueAgentSpawner::_activated);

/// Another one each time. Those that weren't complete come back here in a saved game.
struct AgentSpawnerRepeatable : Saver, IOrvanelBehaviour, Appearance {
    void Spawn()
    {
        _spawnedAgents.push_back(NewGuid());
        // A copy is passed, because a listener of onAgentSpawned may call Spawn() again; the
        // vector could then grow and leave a reference into it dangling.
        Spawn(std::string(_spawnedAgents.back()));
    }

    void Spawn(const std::string& agentId)
    {
        if (!_agentTemplate)
            return;
        Agent& agent = Agent::Spawn(_agentTemplate, agentId, transform().position(), transform().rotation(),
                                    &object().root());
        AudioUtils::PlaySoundInstance(_spawnSound);
        Show(agent.transform());
        onAgentSpawned(agent);
    }

    Routine ManualAwake() override
    {
        // Runs over a copy, since spawning tells listeners, and one that adds an id would
        // otherwise upset the loop.
        for (const std::string& id : std::vector(_spawnedAgents))
            if (!Agent::HasSpawned(id)) // a zone may have kept it
                Spawn(id);
        co_return;
    }

    void Save(SaveData& data) override
    {
        Json agents = Json::Array();
        for (const std::string& id : _spawnedAgents)
            agents.Add(id);
        data.SetJsonNode("Spawned agents", agents);
    }
    void Load(const SaveData& data) override
    {
        // Emptied first, so that loading replaces the list; otherwise ids that are already there
        // could stand in it twice.
        _spawnedAgents.clear();
        for (const Json& id : data.GetJsonNode("Spawned agents").items())
            _spawnedAgents.push_back(id.AsText());
    }

    Event<Agent&> onAgentSpawned;

    Ref<Agent> _agentTemplate;
    Ref<SoundEventEmitter> _spawnSound;
    std::vector<std::string> _spawnedAgents; // their ids
};
COMPONENT(AgentSpawnerRepeatable)
    .base<Saver>()
    .with(Appearance::describe)
    .field("agentTemplate", &AgentSpawnerRepeatable::_agentTemplate)
    .field("spawnSound", &AgentSpawnerRepeatable::_spawnSound)
    .call("Spawn", static_cast<void (AgentSpawnerRepeatable::*)()>(&AgentSpawnerRepeatable::Spawn));

/// Shakes what hides an agent while the hero is near.
struct ContainsAgentShaker : HeroVolume<> {
    void OnHeroEnter() override
    {
        if (!_triggerAgentSpawner->hasSpawned())
            _shaking.Start(this, Shake());
    }
    void OnHeroExit() override { _shaking.Stop(); }

    Routine Shake()
    {
        constexpr float firstDelay = 1;
        // Waits 1 second before the first shake and _shakeInterval before the others: with the
        // default of 3 they come about 1, 4 and 7 seconds after the hero.
        for (float delay = firstDelay;; delay = _shakeInterval) {
            co_await Seconds{delay};
            // The agent may have come during the wait. Then the routine ends, and OnHeroEnter()
            // starts no new one while hasSpawned() holds.
            if (_triggerAgentSpawner->hasSpawned())
                co_return;
            Tween::ShakeScale(_shakeObject->transform(), Vector3(strength), duration, vibrato, randomness,
                              fadeOut);
            AudioUtils::PlaySoundInstance(_shakeAudio);
        }
    }

    Ref<AgentSpawner> _triggerAgentSpawner;
    Ref<SceneObject> _shakeObject;
    float _shakeInterval = 3; // seconds
    Ref<SoundEventEmitter> _shakeAudio;
    float duration = 1;
    float strength = 0.2f;
    int vibrato = 8;
    float randomness = 90;
    bool fadeOut = false;

    bool _isTriggered = false;
    RoutineSlot _shaking;
};
COMPONENT(ContainsAgentShaker)
    .needs("triggerAgentSpawner", &ContainsAgentShaker::_triggerAgentSpawner)
    .needs("shakeObject", &ContainsAgentShaker::_shakeObject)
    .field("shakeInterval", &ContainsAgentShaker::_shakeInterval)
    .field("shakeAudio", &ContainsAgentShaker::_shakeAudio)
    .field("duration", &ContainsAgentShaker::duration)
    .field("strength", &ContainsAgentShaker::strength)
    .field("vibrato", &ContainsAgentShaker::vibrato)
    .field("randomness", &ContainsAgentShaker::randomness)
    .field("fadeOut", &ContainsAgentShaker::fadeOut);
