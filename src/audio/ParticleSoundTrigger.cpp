/*
 * Watches the count of a particle system from frame to frame and plays an emitter when it differs
 * from the one last seen.
 */
#include "audio/ParticleSoundTrigger.h"

#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"

COMPONENT(ParticleSoundTrigger)
    .field("particleSystem", &ParticleSoundTrigger::_particleSystem)
    .needs("particleSound", &ParticleSoundTrigger::_particleSound);

void ParticleSoundTrigger::OnEnable()
{
    if (!_particleSystem)
        _particleSystem = Get<ParticleSystem>();
}

void ParticleSoundTrigger::OnUpdate()
{
    // While nothing is emitted the old count stays, and the next comparison is with that.
    if (!_particleSystem || !_particleSystem->isEmitting())
        return;
    int count = _particleSystem->count();
    if (count != particleCount)
        _particleSound->Play();
    particleCount = count;
}
