/*
 * Steps that switch things in the world and are done at once. Each applies in Act what the
 * description below its struct binds to names. Toggle lists are worked through in order, and an
 * empty reference is skipped without holding up the rest. What a step has switched stays so: none
 * of them puts the old state back, so a cutscene that needs it back takes a second step with the
 * opposite value.
 */
#include "core/contracts/Contracts.h"
#include "cutscenes/IngameCutsceneController.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "interactables/pickups/KeyDoor.h"
#include "movement/mover/MoverContracts.h"
#include "player/PlayerCharacter.h"
#include "player/interaction/OrvanelInteractor3D.h"

// What cutscenes change in the world. Code never asks for these components, so they have no header.

// ---- Here or not ----

struct ObjectToggle {
    Ref<SceneObject> object;
    // Off unless told otherwise: an entry that names just its object switches it off.
    bool value = false;
};

/// Whoever a provider stands for then, such as the hero who began the cutscene.
struct ObjectProviderToggle {
    // Asked in Act and not when the cutscene is set up, so it may stand for another object each
    // time.
    Ref<ISceneObjectProvider> objectProvider;
    bool value = false;
};

RECORD(ObjectToggle).needs("object", &ObjectToggle::object).field("value", &ObjectToggle::value);
RECORD(ObjectProviderToggle)
    .needs("objectProvider", &ObjectProviderToggle::objectProvider)
    .field("value", &ObjectProviderToggle::value);

struct CutsceneObjectToggle : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        // In the order of the list, so the last entry for an object wins: true and then false
        // leaves it off.
        for (const ObjectToggle& each : _objects)
            if (each.object)
                each.object->SetActive(each.value);
        // After the plain objects, so a provider that stands for one of them overrules its entry.
        // A missing provider and one with nothing to give are both passed over.
        for (const ObjectProviderToggle& each : _objectProviders)
            if (SceneObject* provided =
                    each.objectProvider ? each.objectProvider->providedSceneObject() : nullptr)
                provided->SetActive(each.value);
    }

    std::vector<ObjectToggle> _objects;
    std::vector<ObjectProviderToggle> _objectProviders;
};

COMPONENT(CutsceneObjectToggle)
    .base<CutsceneStep>()
    .field("objects", &CutsceneObjectToggle::_objects)
    .field("objectProviders", &CutsceneObjectToggle::_objectProviders);

struct ComponentToggle {
    Ref<Component> component;
    bool value = false;
};

RECORD(ComponentToggle)
    .needs("component", &ComponentToggle::component)
    .field("value", &ComponentToggle::value);

// Switches single parts of an object, where CutsceneObjectToggle switches the whole of it.
struct CutsceneComponentToggle : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        for (const ComponentToggle& each : _components)
            if (each.component)
                each.component->SetEnabled(each.value);
    }

    std::vector<ComponentToggle> _components;
};

COMPONENT(CutsceneComponentToggle)
    .base<CutsceneStep>()
    .field("components", &CutsceneComponentToggle::_components);

struct ParticleToggle {
    Ref<ParticleSystem> particleSystem;
    // Off by default, so an entry with just a system stops its emission.
    bool emission = false;
};

RECORD(ParticleToggle)
    .needs("particleSystem", &ParticleToggle::particleSystem)
    .field("emission", &ParticleToggle::emission);

/// What already flies about lives on.
struct CutsceneParticleEmission : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        // Sets a flag on the system and leaves its object active, which is why particles in flight
        // can go on.
        for (const ParticleToggle& each : _particleToggles)
            if (each.particleSystem)
                each.particleSystem->emits = each.emission;
    }

    std::vector<ParticleToggle> _particleToggles;
};

COMPONENT(CutsceneParticleEmission)
    .base<CutsceneStep>()
    .field("particleToggles", &CutsceneParticleEmission::_particleToggles);

// ---- Whatever designers wire ----

struct CutsceneTriggerEffects : InstantCutsceneStep {
    // Passes on the whole list in one call. The step keeps no track of what the effects do
    // afterwards.
    void Act(IngameCutsceneController&) override { TriggerAll(_effects); }

    std::vector<Ref<ITriggerEffect>> _effects;
};

COMPONENT(CutsceneTriggerEffects).base<CutsceneStep>().field("effects", &CutsceneTriggerEffects::_effects);

struct CutsceneDesignerEvent : InstantCutsceneStep {
    // Calls whatever is wired and doesn't wait for anything that this starts.
    void Act(IngameCutsceneController&) override { _event(); }

    WiredEvent _event;
};

COMPONENT(CutsceneDesignerEvent).base<CutsceneStep>().field("event", &CutsceneDesignerEvent::_event);

// ---- Doors and things to carry ----

struct CutsceneOpenKeyDoor : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        // This step can't shut a door, as it has no value to choose with.
        if (_door)
            _door->SetOpen(true, true);
    }

    Ref<KeyDoor> _door;
};

COMPONENT(CutsceneOpenKeyDoor).base<CutsceneStep>().needs("door", &CutsceneOpenKeyDoor::_door);

/// The hero takes something, unless his hands are full. The next step doesn't wait until he has it.
struct CutscenePlayerPickupItem : InstantCutsceneStep {
    void Act(IngameCutsceneController& controller) override
    {
        // PickUpItem takes the item by reference, so there has to be one, and the player is needed
        // for his interactor. When either is missing the step does nothing.
        if (_pickupable && controller.player())
            controller.player()->interactor()->PickUpItem(*_pickupable, true);
    }

    Ref<IPickupable> _pickupable;
};

COMPONENT(CutscenePlayerPickupItem)
    .base<CutsceneStep>()
    .needs("pickupable", &CutscenePlayerPickupItem::_pickupable);
