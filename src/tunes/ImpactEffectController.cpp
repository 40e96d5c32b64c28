/*
 * Subscribes on start to a listener of drum pulses and triggers a list of effects at each one.
 * Tune, level and emitter are ignored, and OnTrigger can also be called without a pulse.
 */
#include "engine/object/Describe.h"
#include "tunes/TuneContracts.h"

/// Runs effects at every beat of the drum that something hears.
struct ImpactEffectController : Component {
    void OnStart() override
    {
        _trigger->OnTriggerTuneImpact().Add(this, [this](Tune, int, TuneImpactEmitter&) { OnTrigger(); });
    }

    void OnTrigger() { TriggerAll(_effects); }

    Ref<ITuneImpactListener> _trigger;
    std::vector<Ref<ITriggerEffect>> _effects;
};

COMPONENT(ImpactEffectController)
    .needs("trigger", &ImpactEffectController::_trigger)
    .field("effects", &ImpactEffectController::_effects)
    .call("OnTrigger", &ImpactEffectController::OnTrigger);
