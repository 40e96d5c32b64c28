/*
 * Switches particle effects by the volumes that the controller's object is in. Trigger events
 * change a count per type in `_volumes`, and the effect of that type emits while its count is
 * above 0.
 */
#include "presentation/weather/WorldParticle.h"

#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "presentation/effects/ChildMarkers.h"

COMPONENT(WorldParticle)
    .field("ParticleType", &WorldParticle::ParticleType)
    .field("particleSystems", &WorldParticle::_particleSystems);

COMPONENT(OrvanelWorldParticleController);

void WorldParticle::SetState(bool emits)
{
    for (ParticleSystem* each : _particleSystems)
        if (each)
            each->emits = emits;
}

void OrvanelWorldParticleController::OnStart()
{
    _particleObjectDictionary = ChildMarkers<WorldParticle>(object());
    // Volumes may have been entered before the effects were known; their counts are applied now. A
    // type not counted yet starts at 0.
    for (const auto& [type, effect] : _particleObjectDictionary)
        effect->SetState(_volumes[type] > 0);
}

void OrvanelWorldParticleController::SetParticle(WorldParticleType type, bool emits)
{
    auto found = _particleObjectDictionary.find(type);
    if (found != _particleObjectDictionary.end() && found->second)
        found->second->SetState(emits);
}

void OrvanelWorldParticleController::Count(const Collider& other, int change)
{
    if (const auto* volume = other.Get<WorldParticle>()) {
        int& count = _volumes[volume->ParticleType];
        count += change;
        // Leaving one of two overlapping volumes takes the count from 2 to 1, and the effect goes
        // on.
        SetParticle(volume->ParticleType, count > 0);
    }
}
