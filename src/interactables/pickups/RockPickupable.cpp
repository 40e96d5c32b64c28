/*
 * Finds out what a rock lies on and lets that choose its sound, splash and particles. UpdateGround
 * casts rays downwards at each drop and after each load, and stores the ground type and whether it
 * is water. The type later picks a row of the table in PlayDropSound; the water flag keeps the
 * rock from being taken and switches its jump delay modifier off.
 */
#include "interactables/pickups/RockPickupable.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/run/Random.h"
#include "movement/mover/JumpSpots.h"

#include <array>

using enum GroundType;

COMPONENT(RockPickupable)
    .base<NavmeshPickupable>()
    .field("waterLayer", &RockPickupable::_waterLayer)
    .field("woodMaterial", &RockPickupable::_woodMaterial)
    .field("mudMaterial", &RockPickupable::_mudMaterial)
    .field("sandMaterial", &RockPickupable::_sandMaterial)
    .field("grassMaterial", &RockPickupable::_grassMaterial)
    .field("waterMuddyMaterial", &RockPickupable::_waterMuddyMaterial)
    .field("waterJungleMaterial", &RockPickupable::_waterJungleMaterial)
    .field("waterSplashAnimator", &RockPickupable::_waterSplashAnimator)
    .field("waterSplashParticles", &RockPickupable::_waterSplashParticles)
    .field("waterJungleSplashAnimator", &RockPickupable::_waterJungleSplashAnimator)
    .field("waterJungleSplashParticles", &RockPickupable::_waterJungleSplashParticles)
    .field("mudSplashAnimator", &RockPickupable::_mudSplashAnimator)
    .field("mudSplashParticles", &RockPickupable::_mudSplashParticles)
    .field("grassSplashParticles", &RockPickupable::_grassSplashParticles)
    .field("sandSplashParticles", &RockPickupable::_sandSplashParticles)
    .field("genericParticles", &RockPickupable::_genericParticles)
    .field("dropInWaterSound", &RockPickupable::_dropInWaterSound)
    .field("dropOnWoodSound", &RockPickupable::_dropOnWoodSound)
    .field("jumpDelayModifier", &RockPickupable::_jumpDelayModifier)
    .field("rotationTransform", &RockPickupable::_rotationTransform);

bool RockPickupable::CanInteract(IInteractor& interactor)
{
    // This can't undo itself in play: the flag changes only in OnDrop and Load, and a rock that
    // can't be taken isn't dropped again.
    return !_inWater && NavmeshPickupable::CanInteract(interactor);
}

void RockPickupable::OnDrop(Vector3 forward)
{
    // Comes before the base's OnDrop, so that a drop sound played from there uses the new ground
    // and not that of the last place.
    UpdateGround();
    if (_rotationTransform) {
        Transform& look = _rotationTransform->transform();
        // The random turn is added on the right, about the look's own up axis, so any tilt it has
        // stays.
        look.SetLocalRotation(look.localRotation() * Math::AngleAxis(Random::Range(0.0f, 360.0f), Math::up));
    }
    NavmeshPickupable::OnDrop(forward);
}

void RockPickupable::Load(const Json& node)
{
    NavmeshPickupable::Load(node);
    // The ground isn't saved but looked for again, which must wait until the base has loaded the
    // rock.
    UpdateGround();
}

// ---- What it lies on ----

void RockPickupable::UpdateGround()
{
    _groundType = FindGround();
    _inWater = _groundType == Water || _groundType == WaterMuddy || _groundType == WaterJungle;
    if (_jumpDelayModifier)
        _jumpDelayModifier->active = !_inWater;
}

static bool IsMadeOf(const Hit& hit, const PhysicsMaterial* material)
{
    const PhysicsMaterial* own = hit.collider->material();
    // Comparing names lets another material object of the same name match. A collider without a
    // material, or a field left unset, matches nothing.
    return own && material && own->name() == material->name();
}

GroundType RockPickupable::FindGround()
{
    // The ray starts 0.1 above the rock's origin and is 0.3 long, so it reaches 0.2 below it.
    // Starting above keeps it from missing ground that is level with the origin.
    constexpr float above = 0.1f, depth = 0.3f;
    Ray down{transform().position() + Math::up * above, -Math::up};
    // Water is looked for first and on its own layer, so it wins over whatever lies beneath. Any
    // material other than the two special ones makes it plain Water.
    if (std::optional<Hit> water = Physics::RayCast(down, depth, _waterLayer))
        return IsMadeOf(*water, _waterJungleMaterial)  ? WaterJungle
               : IsMadeOf(*water, _waterMuddyMaterial) ? WaterMuddy
                                                       : Water;
    GroundType ground = Generic;
    std::array<Hit, 16> hits;
    int count = Physics::RayCastAll(hits, down, depth);
    // Sand, wood and mud end the search, while grass is only remembered: grass followed by mud
    // gives Mud, grass alone gives Grass, and nothing known gives Generic.
    for (const Hit& hit : std::span(hits).first(size_t(count))) {
        if (IsMadeOf(hit, _sandMaterial))
            return Sand;
        if (IsMadeOf(hit, _woodMaterial))
            return Wood;
        if (IsMadeOf(hit, _mudMaterial))
            return Mud;
        if (IsMadeOf(hit, _grassMaterial)) // it grows on the others
            ground = Grass;
    }
    return ground;
}

// ---- How that sounds ----

struct RockPickupable::Landing {
    // These point to fields of the class, not to objects, so one static table serves every rock
    // and each plays its own emitters and animators through it.
    Ref<SoundEventEmitter> RockPickupable::*sound; // none for the usual one
    Ref<Animator> RockPickupable::*splash;
    Ref<ParticleSystem> RockPickupable::*particles;
    int count;
};

void RockPickupable::PlayDropSound()
{
    using Rock = RockPickupable;
    // Used for two rows, Mud and WaterMuddy.
    static const Landing mud{&Rock::_dropInWaterSound, &Rock::_mudSplashAnimator, &Rock::_mudSplashParticles,
                             12};
    // The type is used as the index, so the rows must keep the order of the enum: Sand is 3, and
    // row 3 emits 25 sand particles. A new ground type needs its row at the same position.
    static const std::array<Landing, 8> landings{{
        {nullptr, nullptr, &Rock::_genericParticles, 10},
        {&Rock::_dropOnWoodSound, nullptr, &Rock::_genericParticles, 10},
        mud,
        {nullptr, nullptr, &Rock::_sandSplashParticles, 25},
        {&Rock::_dropInWaterSound, &Rock::_waterSplashAnimator, &Rock::_waterSplashParticles, 12},
        mud,
        {&Rock::_dropInWaterSound, &Rock::_waterJungleSplashAnimator, &Rock::_waterJungleSplashParticles, 10},
        {nullptr, nullptr, &Rock::_grassSplashParticles, 25},
    }}; // by GroundType

    const Landing& landing = landings[size_t(_groundType)];
    if (landing.sound)
        AudioUtils::PlaySound(this->*landing.sound);
    else
        NavmeshPickupable::PlayDropSound();
    // The first test asks whether this ground has a splash at all, the second whether this rock
    // has the animator set. Every row names particles, so there the second test is enough.
    if (landing.splash && this->*landing.splash)
        (this->*landing.splash)->SetTrigger("splash");
    if (this->*landing.particles)
        (this->*landing.particles)->Emit(landing.count);
}
