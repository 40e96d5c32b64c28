#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"

// Trigger volumes with one simple answer to who passes. Code never asks for them, so they have no header.

static bool IsOn(const Collider& collider, const char* layer)
{
    return collider.object().layer() == Layers::Named(layer);
}

/// Its flower goes when something stands in everybody's way there.
struct Wheelbarrow : Component {
    void OnTriggerEnter(Collider& other) override
    {
        if (IsOn(other, "Navigation Raycast Blocker"))
            flowerSprite->SetActive(false);
    }

    Ref<SceneObject> flowerSprite;
};

COMPONENT(Wheelbarrow).needs("flowerSprite", &Wheelbarrow::flowerSprite);

/// Leaves, dust or a splash when the hero comes.
struct TriggerVolumeParticleSpawner : Component {
    void OnTriggerEnter(Collider& other) override
    {
        if (IsOn(other, "Player") && !particles->isPlaying())
            particles->Play();
    }

    Ref<ParticleSystem> particles;
};

COMPONENT(TriggerVolumeParticleSpawner).needs("particles", &TriggerVolumeParticleSpawner::particles);

/// Puts one thing in another's place behind the hero's back.
struct TriggerVolumeReplaceObject : Component {
    void OnCreate() override { Swap(false); }

    void OnTriggerExit(Collider& other) override
    {
        if (IsOn(other, "Player"))
            Swap(true);
    }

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
