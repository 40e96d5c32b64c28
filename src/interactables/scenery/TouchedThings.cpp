#include "core/utils/HeroVolume.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"

// Trigger volumes with one simple answer to who passes. Code never asks for them, so they have no header.

/// Its flower goes when something stands in everybody's way there.
struct Wheelbarrow : Component {
    void OnTriggerEnter(Collider& other) override
    {
        if (other.object().layer() == Layers::Named("Navigation Raycast Blocker"))
            flowerSprite->SetActive(false);
    }

    Ref<SceneObject> flowerSprite;
};

COMPONENT(Wheelbarrow).needs("flowerSprite", &Wheelbarrow::flowerSprite);

/// Leaves, dust or a splash when the hero comes.
struct TriggerVolumeParticleSpawner : HeroVolume<> {
    void OnHeroEnter() override
    {
        if (!particles->isPlaying())
            particles->Play();
    }

    Ref<ParticleSystem> particles;
};

COMPONENT(TriggerVolumeParticleSpawner).needs("particles", &TriggerVolumeParticleSpawner::particles);

/// Puts one thing in another's place behind the hero's back.
struct TriggerVolumeReplaceObject : HeroVolume<> {
    void OnCreate() override { Swap(false); }

    void OnHeroExit() override { Swap(true); }

    void Swap(bool isReplaced)
    {
        appearingObject->SetActive(isReplaced);
        removedObject->SetActive(!isReplaced);
    }

    Ref<SceneObject> appearingObject;
    Ref<SceneObject> removedObject;
};

COMPONENT(TriggerVolumeReplaceObject)
    .needs("appearingObject", &TriggerVolumeReplaceObject::appearingObject)
    .needs("removedObject", &TriggerVolumeReplaceObject::removedObject);
