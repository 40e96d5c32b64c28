/*
 * Components that wait for one chosen event of their object and then set sound parameters, the
 * first for all sounds, the second for a list of emitters. Every event meets in `HandleGameEvent`,
 * whether it is raised here or by the handlers of the base class.
 */
#pragma once

#include "audio/SoundEventEmitter.h"

/// Sets a global parameter of all sounds when something happens to its object.
class SoundGlobalParameterTrigger : public SoundEventHandler {
public:
    void TriggerParameters();

    void HandleGameEvent(SoundEmitterGameEvent gameEvent) override;
    // The base class raises enabling, triggers, collisions and the pointer, but neither start nor
    // destruction, so these two overrides add them.
    void OnStart() override { HandleGameEvent(SoundEmitterGameEvent::ObjectStart); }
    void OnDestroy() override { HandleGameEvent(SoundEmitterGameEvent::ObjectDestroy); }

private:
    friend struct Description<SoundGlobalParameterTrigger>;

    std::string _parameterName;
    SoundEmitterGameEvent _triggerEvent = SoundEmitterGameEvent::None;
    float _value = 0;
};

/// The same for parameters of certain emitters.
class SoundParameterTrigger : public SoundEventHandler {
public:
    struct SoundEmitterRef {
        Ref<SoundEventEmitter> target;
        std::vector<ParamHolder> params;
    };

    void TriggerParameters();

    void HandleGameEvent(SoundEmitterGameEvent gameEvent) override;
    void OnStart() override { HandleGameEvent(SoundEmitterGameEvent::ObjectStart); }
    void OnDestroy() override { HandleGameEvent(SoundEmitterGameEvent::ObjectDestroy); }

private:
    friend struct Description<SoundParameterTrigger>;

    std::vector<SoundEmitterRef> _emitters;
    SoundEmitterGameEvent _triggerEvent = SoundEmitterGameEvent::None;
};
