/*
 * Turns values and pulses into something one can see: objects, animators, timelines, particles,
 * materials, another level or a line in the log. Those that follow values leave it to their base
 * to hear them and only fill in what each state looks like; the flag they get tells whether to
 * show the way there or to jump to its end. Those derived from SimpleOneStateReceiver do their own
 * work in Trigger() and call the base there, which passes the pulse on to the next in a row.
 */
#include "engine/animation/AnimationNames.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Material.h"
#include "engine/render/ShaderTweens.h"
#include "engine/run/Log.h"
#include "engine/sequence/Director.h"
#include "levels/doors/LevelLoader.h"
#include "scripting/signals/PulseElements.h"
#include "scripting/signals/ValueElements.h"

// What shows signals. Code knows them by their contracts only.

// ---- Objects ----

static void SetActive(const Ref<SceneObject>& object, bool active)
{
    // An unset reference is left alone, so the receivers below needn't look.
    if (object)
        object->SetActive(active);
}

/// An object is there while a value is on.
struct ToggleSceneObjectReceiver : ToggleTwoStateReceiver {
    // The flag goes unused, as an object is either there or not and has no way between.
    void SetOn(bool) override { SetActive(go, true); }
    void SetOff(bool) override { SetActive(go, false); }

    Ref<SceneObject> go;
};

COMPONENT(ToggleSceneObjectReceiver).base<BaseReceiver>().field("go", &ToggleSceneObjectReceiver::go);

/// An object comes with one pulse and goes with another.
struct SimpleToggleSceneObjectReceiver : SimpleTwoStateTriggeredReceiver {
    // Has no ResetOn() or ResetOff() of its own, so the base comes here for the start state, too.
    // An object that is active in the level is therefore switched off at the start unless
    // startState is true.
    void TriggerOn() override { SetActive(go, true); }
    void TriggerOff() override { SetActive(go, false); }

    Ref<SceneObject> go;
};

COMPONENT(SimpleToggleSceneObjectReceiver)
    .base<SimpleTwoStateTriggeredReceiver>()
    .field("go", &SimpleToggleSceneObjectReceiver::go);

// ---- Animators ----

/// Fires one trigger of each animator.
template <class Data>
static void Fire(const std::vector<Data>& elements, AnimationParameter Data::*trigger)
{
    // The member pointer picks which trigger of an element is fired, so one loop serves all the
    // states. An element without an animator is skipped and the others still fire.
    for (const Data& each : elements)
        if (each.animator)
            each.animator->SetTrigger(each.*trigger);
}

/// What brings an animator into a state: with the way there, or at once.
struct TriggerData {
    // Fired when the change is to be seen.
    AnimationParameter trigger;
    // Fired when the state has to be there at once.
    AnimationParameter triggerJumpTo;
};

RECORD(TriggerData)
    .field("trigger", &TriggerData::trigger)
    .field("triggerJumpTo", &TriggerData::triggerJumpTo);

template <class Data>
static void Enter(const std::vector<Data>& elements, TriggerData Data::*state, bool isAnimating)
{
    // Chooses twice for each element: the member pointer gives the state, and isAnimating one of
    // its two triggers. With onTrigger and false, for instance, it fires onTrigger.triggerJumpTo.
    for (const Data& each : elements)
        if (each.animator)
            each.animator->SetTrigger(isAnimating ? (each.*state).trigger : (each.*state).triggerJumpTo);
}

// Shows a pulse that has two resting states around it, before and after. Each of the three calls
// fires one trigger in all the animators.
struct AnimatorOneStateReceiver : OneStateReceiver {
    struct AnimatorData {
        Ref<Animator> animator;
        AnimationParameter triggerOn;
        AnimationParameter triggerResetOn;  // as before it
        AnimationParameter triggerResetOff; // as after it
    };

    void Trigger() override { Fire(_elements, &AnimatorData::triggerOn); }
    // The names cross here: to be on means that it has already happened, which the animator shows
    // by triggerResetOff, the state after it. ResetOff() goes back to the one before it in the
    // same way. Pairing them by name would show each state as the other.
    void ResetOn() override { Fire(_elements, &AnimatorData::triggerResetOff); }
    void ResetOff() override { Fire(_elements, &AnimatorData::triggerResetOn); }

    std::vector<AnimatorData> _elements;
};

RECORD(AnimatorOneStateReceiver::AnimatorData)
    .field("animator", &AnimatorOneStateReceiver::AnimatorData::animator)
    .field("triggerOn", &AnimatorOneStateReceiver::AnimatorData::triggerOn)
    .field("triggerResetOn", &AnimatorOneStateReceiver::AnimatorData::triggerResetOn)
    .field("triggerResetOff", &AnimatorOneStateReceiver::AnimatorData::triggerResetOff);
COMPONENT(AnimatorOneStateReceiver)
    .base<OneStateReceiver>()
    .field("elements", &AnimatorOneStateReceiver::_elements);

// Each state has a pair of triggers, and Enter() picks from it by the flag.
struct AnimatorToggleTwoStateReceiver : ToggleTwoStateReceiver {
    struct AnimatorData {
        Ref<Animator> animator;
        TriggerData onTrigger, offTrigger;
    };

    void SetOn(bool isAnimating) override { Enter(_elements, &AnimatorData::onTrigger, isAnimating); }
    void SetOff(bool isAnimating) override { Enter(_elements, &AnimatorData::offTrigger, isAnimating); }

    std::vector<AnimatorData> _elements;
};

RECORD(AnimatorToggleTwoStateReceiver::AnimatorData)
    .field("animator", &AnimatorToggleTwoStateReceiver::AnimatorData::animator)
    .field("onTrigger", &AnimatorToggleTwoStateReceiver::AnimatorData::onTrigger)
    .field("offTrigger", &AnimatorToggleTwoStateReceiver::AnimatorData::offTrigger);
COMPONENT(AnimatorToggleTwoStateReceiver)
    .base<BaseReceiver>()
    .field("elements", &AnimatorToggleTwoStateReceiver::_elements);

// Works as the one with two states does, with a third pair of triggers for zero.
struct AnimatorToggleThreeStateReceiver : ToggleThreeStateReceiver {
    struct AnimatorData {
        Ref<Animator> animator;
        TriggerData positiveTrigger, zeroTrigger, negativeTrigger;
    };

    void SetPositive(bool isAnimating) override
    {
        Enter(_elements, &AnimatorData::positiveTrigger, isAnimating);
    }
    void SetZero(bool isAnimating) override { Enter(_elements, &AnimatorData::zeroTrigger, isAnimating); }
    void SetNegative(bool isAnimating) override
    {
        Enter(_elements, &AnimatorData::negativeTrigger, isAnimating);
    }

    std::vector<AnimatorData> _elements;
};

RECORD(AnimatorToggleThreeStateReceiver::AnimatorData)
    .field("animator", &AnimatorToggleThreeStateReceiver::AnimatorData::animator)
    .field("positiveTrigger", &AnimatorToggleThreeStateReceiver::AnimatorData::positiveTrigger)
    .field("zeroTrigger", &AnimatorToggleThreeStateReceiver::AnimatorData::zeroTrigger)
    .field("negativeTrigger", &AnimatorToggleThreeStateReceiver::AnimatorData::negativeTrigger);
COMPONENT(AnimatorToggleThreeStateReceiver)
    .base<BaseReceiver>()
    .field("elements", &AnimatorToggleThreeStateReceiver::_elements);

/// Hands a value to animators.
struct AnimatorSliderReceiver : SliderReceiver {
    struct AnimatorData {
        Ref<Animator> animator;
        AnimationParameter paramId;
    };

    // Writes the _value that the base keeps, as a plain number and without regard to the flag: on
    // the way or at the end, the animator gets what the value is now.
    void Follow(bool) override
    {
        for (const AnimatorData& each : _elements)
            if (each.animator)
                each.animator->SetFloat(each.paramId, _value);
    }

    std::vector<AnimatorData> _elements;
};

RECORD(AnimatorSliderReceiver::AnimatorData)
    .field("animator", &AnimatorSliderReceiver::AnimatorData::animator)
    .field("paramId", &AnimatorSliderReceiver::AnimatorData::paramId);
COMPONENT(AnimatorSliderReceiver).base<BaseReceiver>().field("elements", &AnimatorSliderReceiver::_elements);

/// Fires an animator's trigger at each pulse.
struct AnimatorSimpleOneStateReceiver : SimpleOneStateReceiver {
    void Trigger(ITriggerBase& trigger) override
    {
        // Passed on first and without condition, so a missing animator doesn't break the row.
        SimpleOneStateReceiver::Trigger(trigger);
        if (_animator)
            _animator->SetTrigger(_animationTrigger);
    }

    Ref<Animator> _animator;
    AnimationParameter _animationTrigger;
};

COMPONENT(AnimatorSimpleOneStateReceiver)
    .base<SimpleOneStateReceiver>()
    .needs("animator", &AnimatorSimpleOneStateReceiver::_animator)
    .field("animationTrigger", &AnimatorSimpleOneStateReceiver::_animationTrigger);

// ---- Timelines ----

/// Plays a timeline at a pulse. Before it, one sees its first moment.
struct SequencerOneStateReceiver : Component {
    void OnCreate() override
    {
        // Or the timeline could start by itself, without any pulse.
        if (_director)
            _director->playOnAwake = false;
    }

    void OnStart() override
    {
        // Comes before listening, since it clears _state and stops the timeline: a pulse that came
        // earlier would be lost.
        ResetState(false);
        _trigger.Init(this, &SequencerOneStateReceiver::SetState);
    }

    void SetState(ITriggerBase&)
    {
        // The exchange marks it as played and yields what it was before. The first pulse finds
        // false and plays; a second finds true and plays again only if _oneShot is off. After
        // ResetState(true) a one-shot counts as played and ignores pulses until ResetState(false).
        if (!(std::exchange(_state, true) && _oneShot) && _director)
            _director->Play();
    }

    /// Shows how it is after it, or before it.
    void ResetState(bool state)
    {
        _state = state;
        if (!_director)
            return;
        _director->Stop();
        // The end for true and the beginning for false: with a duration of 4, that is 4 or 0.
        // Evaluate() then has to show that moment, because nothing is playing that would.
        _director->SetTime(state ? _director->duration() : 0);
        _director->Evaluate();
    }

    ITriggerField _trigger;
    Ref<Director> _director;
    // Off, each pulse calls Play() again.
    bool _oneShot = true;
    bool _state = false;
};

COMPONENT(SequencerOneStateReceiver)
    .field("trigger", &SequencerOneStateReceiver::_trigger)
    .field("director", &SequencerOneStateReceiver::_director)
    .field("oneShot", &SequencerOneStateReceiver::_oneShot)
    .call("ResetState", &SequencerOneStateReceiver::ResetState);

// ---- Particles ----

struct ParticleTwoStateReceiver : ToggleTwoStateReceiver {
    // With continuous, only the emits flag is switched and neither Play() nor Stop() is called.
    // With burst, the system is played when the value comes on and stopped when it goes to 0.
    enum class ParticleReceiverType { continuous, burst };

    void SetOn(bool isAnimating) override { Set(true, isAnimating); }
    void SetOff(bool isAnimating) override { Set(false, isAnimating); }

    void Set(bool isOn, bool isAnimating)
    {
        for (const Ref<ParticleSystem>& each : _particleSystems) {
            if (!each)
                continue;
            // The kind is the same for all systems of this receiver. The continuous one goes by
            // isOn, the burst by the _value of the base.
            if (_particleReceiverType == ParticleReceiverType::continuous)
                each->emits = isOn;
            else if (_value != 0)
                each->Play();
            else
                each->Stop();
            // Stopping alone is enough when the change may be seen. When it has to be there at
            // once, what is still in the air is cleared as well. A continuous one makes no such
            // difference.
            if (_particleReceiverType == ParticleReceiverType::burst && _value == 0 && !isAnimating)
                each->Clear();
        }
    }

    ParticleReceiverType _particleReceiverType = ParticleReceiverType::continuous;
    std::vector<Ref<ParticleSystem>> _particleSystems;
};

ENUM_NAMES(ParticleTwoStateReceiver::ParticleReceiverType,
           {ParticleTwoStateReceiver::ParticleReceiverType::continuous, "continuous"},
           {ParticleTwoStateReceiver::ParticleReceiverType::burst, "burst"})
COMPONENT(ParticleTwoStateReceiver)
    .base<BaseReceiver>()
    .field("particleReceiverType", &ParticleTwoStateReceiver::_particleReceiverType)
    .field("particleSystems", &ParticleTwoStateReceiver::_particleSystems);

// ---- Materials ----

/// Moves a number of the material beside it. Whatever else is painted with that material changes, too.
struct MaterialTween : ToggleTwoStateReceiver {
    void SetOn(bool isAnimating) override { MoveTo(_onValue, isAnimating); }
    void SetOff(bool isAnimating) override { MoveTo(_offValue, isAnimating); }

    // Both ways end in OnMoved(): the tween calls it at each update, the jump once. A derived type
    // that has to work something out from the number needs to override only that.
    void MoveTo(float value, bool isAnimating)
    {
        Material* material = mat();
        // Without a renderer, a material or a property of that name there is nothing to move, and
        // the material stays as it is.
        if (!material || property().empty() || !material->values.Has(property()))
            return;
        _tween.Kill(); // or it would go on after a value that is to be there at once
        if (isAnimating) {
            _tween = ShaderTweens::Float(material, material->values, property(), value, _tweenTime)
                         .SetEase(_ease)
                         .OnUpdate(this, &MaterialTween::OnMoved);
        } else {
            material->values.SetFloat(property(), value);
            OnMoved();
        }
    }

    // Gives the first material of the renderer, or null without a renderer, with an empty list or
    // with an unset entry. It is looked up anew at each call, because the list can be replaced in
    // the meantime; callers have to test the result each time.
    Material* mat()
    {
        auto* renderer = Get<Renderer>();
        return renderer && !renderer->materials.empty() ? renderer->materials[0].get() : nullptr;
    }

    // Names the number that is moved. An empty name switches the whole thing off.
    virtual std::string property() const = 0;
    virtual void OnMoved() {}

    float _offValue = 0;
    float _onValue = 1;
    // The time holds for any distance: turned back halfway between 0 and 1, it still takes the
    // full 2 seconds to return to 0.
    float _tweenTime = 2; // seconds
    Ease _ease = Ease::Linear;
    Tween _tween;
};

COMPONENT(MaterialTween)
    .base<BaseReceiver>()
    .field("offValue", &MaterialTween::_offValue)
    .field("onValue", &MaterialTween::_onValue)
    .field("tweenTime", &MaterialTween::_tweenTime)
    .field("ease", &MaterialTween::_ease);

struct MaterialPropertyTween : MaterialTween {
    std::string property() const override { return _property; }

    std::string _property; // such as "_Sway"
};

COMPONENT(MaterialPropertyTween).base<MaterialTween>().field("property", &MaterialPropertyTween::_property);

/// Lets a material shine by itself, in its "_EmissiveColorLDR".
struct MaterialEmissiveTween : MaterialTween {
    std::string property() const override { return "_EmissiveIntensity"; }
    // Keeps the colour in step with the intensity, for each step of the tween as well as for a
    // jump.
    void OnMoved() override { UpdateColor(); }

    void UpdateColor()
    {
        Material* material = mat();
        if (!material) // taken off while it changed
            return;
        ShaderValues& values = material->values;
        // Reckoned from the unchanged base colour each time, so repeated calls don't add up: (0.5,
        // 0.2, 0) at an intensity of 3 gives (1.5, 0.6, 0). Whatever stood in "_EmissiveColor" is
        // overwritten.
        values.SetVector("_EmissiveColor",
                         values.Vector("_EmissiveColorLDR") * values.Float("_EmissiveIntensity"));
    }
};

COMPONENT(MaterialEmissiveTween).base<MaterialTween>();

/// Paints its object with one material or another.
struct MaterialToggleTwoStateReceiver : ToggleTwoStateReceiver {
    // The flag goes unused, since there is no blending: the paint changes at once.
    void SetOn(bool) override { Paint(_onMaterial); }
    void SetOff(bool) override { Paint(_offMaterial); }

    void Paint(const Ref<Material>& material)
    {
        // Replaces the whole list, so a renderer that had several materials is left with this one.
        // The materials themselves aren't touched, so other objects painted with them keep their
        // look, unlike with MaterialTween.
        if (auto* renderer = Get<Renderer>())
            renderer->materials = {material};
    }

    Ref<Material> _onMaterial;
    Ref<Material> _offMaterial;
};

COMPONENT(MaterialToggleTwoStateReceiver)
    .base<BaseReceiver>()
    .field("onMaterial", &MaterialToggleTwoStateReceiver::_onMaterial)
    .field("offMaterial", &MaterialToggleTwoStateReceiver::_offMaterial);

// ---- Levels ----

/// Goes through a door into another level.
struct LoadSceneReciever : SimpleOneStateReceiver {
    void Trigger(ITriggerBase& trigger) override
    {
        // Passed on before the door is used, so that listeners hear of it before the change of
        // level begins. Without a door, the pulse still goes on.
        SimpleOneStateReceiver::Trigger(trigger);
        if (_levelScene)
            _levelScene->Trigger();
    }

    Ref<LevelLoader> _levelScene;
};

COMPONENT(LoadSceneReciever)
    .base<SimpleOneStateReceiver>()
    .field("levelScene", &LoadSceneReciever::_levelScene);

// ---- For those who look for a fault in a network ----

/// Writes each pulse into the log.
struct DebugReceiver : SimpleOneStateReceiver {
    void Trigger(ITriggerBase& trigger) override
    {
        // Written before the pulse is passed on, so several of these in a row write their lines in
        // the order in which it reaches them. The path tells which object it was.
        Log::Info(object().path() + ": " + _message);
        SimpleOneStateReceiver::Trigger(trigger);
    }

    std::string _message = "Triggered";
};

COMPONENT(DebugReceiver).base<SimpleOneStateReceiver>().field("message", &DebugReceiver::_message);

// Behaves just as its base does; it only gives designers' data a second name for it.
struct DebugOneStateReceiver : DebugReceiver {};
COMPONENT(DebugOneStateReceiver).base<DebugReceiver>();

/// Writes each value in place of the "{0}" of its message.
struct DebugValueReceiver : SimpleBaseValueReceiver {
    // Writes at every call, whether or not the value is animating, so one that moves gradually can
    // fill many lines.
    void OnValueChanged(IValueTrigger&, float value, bool, bool) override
    {
        // A copy, because the "{0}" in the message is needed again for the next value.
        std::string text = _message;
        // Replaces only the first "{0}", whose length is the 3 below: 0.5 makes "Triggered value:
        // 0.5" of the default. A message without one is written as it stands.
        if (size_t place = text.find("{0}"); place != std::string::npos)
            text.replace(place, 3, Json(value).ToText());
        Log::Info(object().path() + ": " + text);
    }

    std::string _message = "Triggered value: {0}";
};

COMPONENT(DebugValueReceiver).base<SimpleBaseValueReceiver>().field("message", &DebugValueReceiver::_message);
