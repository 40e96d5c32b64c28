/*
 * Answers a flash message with a short burst of particles, spread over several frames by a
 * routine.
 */
#include "core/messages/WeatherMessages.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/run/Random.h"

/// Shows the lightning itself: one to five bolts for each flash.
struct LightningEventParticle : Component {
    void OnStart() override
    {
        Messenger::AddListener<NLightningBlink, &LightningEventParticle::OnLightningBlink>(this);
    }

    void OnLightningBlink()
    {
        // The upper end is left out, so 1 to 5.
        if (isActiveAndEnabled())
            Start(Strike(Random::Range(1, 6)));
    }

    Routine Strike(int count)
    {
        // One bolt a frame: a count of 3 emits now and in the next two frames.
        while (count-- > 0) {
            _lightningParticle->Emit(1);
            co_await NextFrame{};
        }
    }

    Ref<ParticleSystem> _lightningParticle;
};

COMPONENT(LightningEventParticle).needs("lightningParticle", &LightningEventParticle::_lightningParticle);
