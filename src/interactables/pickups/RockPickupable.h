#pragma once

#include "interactables/pickups/NavmeshPickupable.h"

class Animator;
class JumpDelayModifier;
class ParticleSystem;
class PhysicsMaterial;

enum class GroundType : int { Generic, Wood, Mud, Sand, Water, WaterMuddy, WaterJungle, Grass };

/// A rock to step on. It sounds like what it falls on, and stays in the water for good.
class RockPickupable : public NavmeshPickupable {
public:
    bool isInWater() const { return _inWater; }
    GroundType groundType() const { return _groundType; }

    bool CanInteract(IInteractor& interactor) override;
    void OnDrop(Vector3 forward) override;
    void Load(const Json& node) override;

protected:
    void PlayDropSound() override;

private:
    friend struct Description<RockPickupable>;
    struct Landing;

    void UpdateGround();
    GroundType FindGround();

    LayerMask _waterLayer{0};

    // What the ground is made of. Only the names count.
    Ref<PhysicsMaterial> _woodMaterial;
    Ref<PhysicsMaterial> _mudMaterial;
    Ref<PhysicsMaterial> _sandMaterial;
    Ref<PhysicsMaterial> _grassMaterial;
    Ref<PhysicsMaterial> _waterMuddyMaterial;
    Ref<PhysicsMaterial> _waterJungleMaterial;

    // What is seen and heard as it lands. The animators have "splash".
    Ref<Animator> _waterSplashAnimator;
    Ref<ParticleSystem> _waterSplashParticles;
    Ref<Animator> _waterJungleSplashAnimator;
    Ref<ParticleSystem> _waterJungleSplashParticles;
    Ref<Animator> _mudSplashAnimator;
    Ref<ParticleSystem> _mudSplashParticles;
    Ref<ParticleSystem> _grassSplashParticles;
    Ref<ParticleSystem> _sandSplashParticles;
    Ref<ParticleSystem> _genericParticles;
    Ref<SoundEventEmitter> _dropInWaterSound;
    Ref<SoundEventEmitter> _dropOnWoodSound;

    Ref<JumpDelayModifier> _jumpDelayModifier; // for as long as it isn't in water
    Ref<SceneObject> _rotationTransform;       // lies another way each time

    bool _inWater = false;
    GroundType _groundType = GroundType::Generic;
};
