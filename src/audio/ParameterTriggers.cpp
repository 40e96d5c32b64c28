/*
 * Two components that send sound parameters when their chosen game event arrives, or when
 * TriggerParameters is called directly, as AudioUtils does. One sets a single global parameter
 * through SoundHandler, the other sets any number of them on particular emitters.
 */
#include "audio/ParameterTriggers.h"

#include "engine/object/Describe.h"

COMPONENT(SoundGlobalParameterTrigger)
    .base<SoundEventHandler>()
    .field("parameterName", &SoundGlobalParameterTrigger::_parameterName)
    .field("triggerEvent", &SoundGlobalParameterTrigger::_triggerEvent)
    .field("value", &SoundGlobalParameterTrigger::_value);
RECORD(SoundParameterTrigger::SoundEmitterRef)
    .needs("target", &SoundParameterTrigger::SoundEmitterRef::target)
    .field("params", &SoundParameterTrigger::SoundEmitterRef::params);
COMPONENT(SoundParameterTrigger)
    .base<SoundEventHandler>()
    .field("emitters", &SoundParameterTrigger::_emitters)
    .field("triggerEvent", &SoundParameterTrigger::_triggerEvent);

void SoundGlobalParameterTrigger::TriggerParameters()
{
    // Without a name, the trigger does nothing.
    if (!_parameterName.empty())
        SoundHandler::SetSoundParamGlobal(_parameterName, _value);
}

void SoundGlobalParameterTrigger::HandleGameEvent(SoundEmitterGameEvent gameEvent)
{
    if (gameEvent == _triggerEvent)
        TriggerParameters();
}

void SoundParameterTrigger::TriggerParameters()
{
    // Each emitter gets its own list, so two emitters with three parameters each make six calls.
    // An entry without a target is passed over, and the others still get theirs.
    for (const SoundEmitterRef& each : _emitters)
        for (const ParamHolder& param : each.params)
            if (each.target)
                each.target->SetParameter(param.name, param.value);
}

void SoundParameterTrigger::HandleGameEvent(SoundEmitterGameEvent gameEvent)
{
    if (gameEvent == _triggerEvent)
        TriggerParameters();
}
