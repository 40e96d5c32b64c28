#pragma once

#include "engine/object/Component.h"

class ParticleSystem;
class SoundEventEmitter;

/// Plays a sound whenever particles have come or gone, at most once in a frame.
class ParticleSoundTrigger : public Component {
public:
    int particleCount = 0; // when it last looked

    void OnEnable() override;
    void OnUpdate() override;

private:
    friend struct Description<ParticleSoundTrigger>;

    Ref<ParticleSystem> _particleSystem; // that of the same object when none
    Ref<SoundEventEmitter> _particleSound;
};
