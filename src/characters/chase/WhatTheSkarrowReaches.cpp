/*
 * Lets scenery answer the Skarrow: wired calls, a light that flares up, a log that breaks, a tree
 * that bends and auras on the water. Things with a Trigger method are called by the zone around
 * the creature when they come into it; the tree and the aura disabler watch their own colliders
 * instead. Flags keep a second visit from repeating what happens once, while the tree bends and
 * straightens each time. Only the fire light saves its state.
 */
#include "characters/chase/ISkarrowZoneTriggeredObject.h"
#include "characters/chase/SkarrowCharacterController.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/animation/Animator.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/tween/TweenSlot.h"
#include "presentation/PainterlyLightSource.h"

// Things that feel the Skarrow coming. Code never asks for these components, so they have no header.

/// Calls what designers wire, once.
struct SkarrowTriggerObject : Component, ISkarrowZoneTriggeredObject, INotifyingInteractionRequirement {
    void Trigger() override
    {
        // Set before anybody is called, so wired code that leads back here stops at once, and
        // listeners to the change already find the requirement unsatisfied.
        if (std::exchange(_triggered, true))
            return;
        _onTrigger();
        _onChanged();
    }

    // True until the Skarrow has come and false from then on: its coming closes the interaction
    // and doesn't open it.
    bool isSatisfied() const override { return !_triggered; }
    Event<>& onChanged() override { return _onChanged; }

    WiredEvent _onTrigger;
    bool _triggered = false;
    Event<> _onChanged;
};

COMPONENT(SkarrowTriggerObject).field("onTrigger", &SkarrowTriggerObject::_onTrigger);

/// Flares up, and can be put out for good.
struct SkarrowFireLight : Saver, ISkarrowZoneTriggeredObject, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        // Load has then read the intensity and may have set the light to 0. Reading it again would
        // take that 0 for the original, and the light would later flare up to nothing.
        if (_hasLoaded)
            co_return;
        _originalIntensity = _light->GetIntensity();
        // A light that is on from the start counts as spawned: Trigger leaves it alone, and
        // Extinguish can put it out.
        if (_startEnabled)
            _hasSpawned = true;
        else
            _light->SetLightIntensity(0);
    }

    void Trigger() override
    {
        if (_hasSpawned || _hasDespawned)
            return;
        _hasSpawned = true;
        ChangeTo(0, _originalIntensity, 1.5f);
    }

    void Extinguish()
    {
        // The order matters: a light that hasn't flared up yet returns before it is marked as put
        // out, so it can still flare later.
        if (!_hasSpawned || std::exchange(_hasDespawned, true))
            return;
        ChangeTo(_originalIntensity, 0, 5);
    }

    // Starts from the value given and not from the light's present intensity, so callers have to
    // pass where the change begins.
    void ChangeTo(float from, float to, float duration)
    {
        _lightTween = Tween::Between(_light.get(), from, to, duration,
                                     [this](float value) { _light->SetLightIntensity(value); })
                          .SetEase(Ease::OutCirc)
                          .SetOwner(this);
    }

    void Save(SaveData& data) override
    {
        data.SetBool("hasSpawned", _hasSpawned);
        data.SetBool("hasDespawned", _hasDespawned);
    }

    void Load(const SaveData& data) override
    {
        _hasLoaded = true;
        // Has to be read before the light may be darkened below, since a later Trigger flares up
        // to this value.
        _originalIntensity = _light->GetIntensity();
        _hasSpawned = data.GetBool("hasSpawned");
        _hasDespawned = data.GetBool("hasDespawned");
        // Dark if it was put out, or if it never flared up and doesn't start lit. Otherwise it
        // keeps the intensity it has, and a flare seen before the save isn't played again.
        if (_hasDespawned || (!_hasSpawned && !_startEnabled))
            _light->SetLightIntensity(0);
    }

    Ref<PainterlyLightSource> _light;
    bool _startEnabled = false;

    bool _hasSpawned = false;
    bool _hasDespawned = false;
    bool _hasLoaded = false;
    float _originalIntensity = 0;
    TweenSlot _lightTween;
};

COMPONENT(SkarrowFireLight)
    .base<Saver>()
    .needs("light", &SkarrowFireLight::_light)
    .field("startEnabled", &SkarrowFireLight::_startEnabled)
    .call("Extinguish", &SkarrowFireLight::Extinguish);

/// Breaks.
struct BreakableLogSkarrow : Component, ISkarrowZoneTriggeredObject {
    void Trigger() override
    {
        // The trigger is set once, so a Skarrow that comes by again doesn't restart the breaking.
        if (!std::exchange(_hasBroken, true))
            _animator->SetTrigger("breakNoReturn");
    }

    Ref<Animator> _animator;
    bool _hasBroken = false;
};

COMPONENT(BreakableLogSkarrow).needs("animator", &BreakableLogSkarrow::_animator);

/// Bends while it walks through.
struct SkarrowBendyTree : Component {
    void OnTriggerEnter(Collider& other) override { Bend(other, true); }
    void OnTriggerExit(Collider& other) override { Bend(other, false); }

    void Bend(const Collider& other, bool isBent)
    {
        // Other colliders, the hero's among them, leave the tree as it is, both on entering and on
        // leaving.
        if (other.object().Get<SkarrowCharacterController>())
            _animator->SetBool("bent", isBent);
    }

    Ref<Animator> _animator;
};

COMPONENT(SkarrowBendyTree).needs("animator", &SkarrowBendyTree::_animator);

// ---- On water ----

/// Lies on the water below whatever carries it, until the Skarrow comes.
struct SkarrowWaterAura : Component, ISkarrowZoneTriggeredObject {
    // Done late in the frame, so that what the carrier moved in its update is already in the
    // position. Only the height is replaced: carried at (3, 7, 4) with a water height of 1, it
    // lies at (3, 1, 4).
    void OnLateUpdate() override
    {
        if (!_isActive)
            return;
        Vector3 position = transform().position();
        transform().SetPosition({position.x, _worldYPosition, position.z});
    }

    void Trigger() override
    {
        // Cleared as well as the object, so an aura that is switched on again is no longer held at
        // the water's height.
        _isActive = false;
        object().SetActive(false);
    }

    float _worldYPosition = 0;
    bool _isActive = true;
};

COMPONENT(SkarrowWaterAura).field("worldYPosition", &SkarrowWaterAura::_worldYPosition);

/// Lets the first aura that comes shrink away.
struct SkarrowWaterAuraDisabler : Component {
    void OnTriggerEnter(Collider& other) override
    {
        // Anything that isn't an aura returns before the flag is set and doesn't use the disabler
        // up. After the first aura, later ones keep their size.
        if (!other.object().Get<SkarrowWaterAura>() || std::exchange(_triggered, true))
            return;
        SceneObject* aura = &other.object();
        // Switched off only when the shrinking is over, or it wouldn't be seen. The aura's own
        // flag stays set, so it keeps to the water's height for these 1.5 seconds.
        Tween::Scale(aura->transform(), 0, 1.5f).SetEase(Ease::InOutSine).OnComplete(aura, [aura] {
            aura->SetActive(false);
        });
    }

    bool _triggered = false;
};

COMPONENT(SkarrowWaterAuraDisabler);
