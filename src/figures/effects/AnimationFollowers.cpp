/*
 * Sets states and triggers of animations from what happens around them. Two components turn a list
 * of requirements into one named state, the first by asking in every frame, the second by
 * listening for changes, and both hand it on through SetState. The drum's followers subscribe to a
 * listener at their start and differ only in what they then do to the animator. The last two
 * answer to a visitor in a volume and to the direction of an object.
 */
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Requirements.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/animation/Animator.h"
#include "engine/assets/AuthoredNames.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "figures/BaseCharacterAnimation.h"
#include "tunes/TuneContracts.h"

// Animators that follow conditions, steps, blows and turns of the world. Nobody asks for them, so they have no header.

enum class Logic { Any, All };
ENUM_NAMES(Logic, {Logic::Any, "Any"}, {Logic::All, "All"})

using CharacterAnimations = std::vector<Ref<BaseCharacterAnimation>>;

// Empty places in the list are skipped, so one missing character does not keep the others from
// their state.
static void SetState(const CharacterAnimations& animators, const std::string& name, bool state)
{
    for (BaseCharacterAnimation* each : animators)
        if (each)
            each->SetState(name, state);
}

/// A state of characters that holds while conditions do, looked at in every frame.
struct AnimationBoolSetter : Component {
    void OnUpdate() override
    {
        bool state = _logic == Logic::All ? IsAllSatisfied(_requirements) : IsAnySatisfied(_requirements);
        // Only a change is passed on. As _state begins as false, conditions that fail from the
        // first frame send nothing, and the characters keep what they had until the conditions
        // first hold.
        if (std::exchange(_state, state) != state)
            SetState(_animators, _boolName, state);
    }

    std::vector<Ref<IInteractionRequirement>> _requirements;
    Logic _logic = Logic::Any;
    AnimationParameter _boolName;
    CharacterAnimations _animators;
    bool _state = false;
};

COMPONENT(AnimationBoolSetter)
    .field("requirements", &AnimationBoolSetter::_requirements)
    .field("logic", &AnimationBoolSetter::_logic)
    .needs("boolName", &AnimationBoolSetter::_boolName)
    .needs("animators", &AnimationBoolSetter::_animators);

/// The same for conditions that tell when they change.
struct NotifiedAnimationBoolSetter : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        for (INotifyingInteractionRequirement* each : _requirements)
            if (each)
                each->onChanged().Add(this, &NotifiedAnimationBoolSetter::UpdateState);
        // Sends the first value without comparing. _state is already false, so UpdateState would
        // take a false result for no change and the characters would never be told.
        ForceUpdateState();
        // Nothing here waits; the co_return is what makes this a coroutine, which it must be to
        // give back a Routine.
        co_return;
    }

    bool IsSatisfied() const
    {
        bool state = _logic == Logic::All ? IsAllSatisfied(_requirements) : IsAnySatisfied(_requirements);
        // Unequal to _invert means flipped when it is set: satisfied and inverted gives false,
        // unsatisfied and inverted gives true.
        return state != _invert;
    }

    void UpdateState()
    {
        bool state = IsSatisfied();
        if (state != _state)
            Show(state && _animBoolOnComplete);
    }

    // Sends the state even if it is the one last shown, for callers that cannot rely on the
    // animators still having it.
    void ForceUpdateState() { Show(IsSatisfied()); }

    void Show(bool state)
    {
        _state = state;
        SetState(_animators, _boolName, state);
    }

    std::vector<Ref<INotifyingInteractionRequirement>> _requirements;
    Logic _logic = Logic::Any;
    bool _invert = false;
    AnimationParameter _boolName;
    bool _animBoolOnComplete = true; // what the state becomes once they are satisfied
    CharacterAnimations _animators;
    bool _state = false;
};

COMPONENT(NotifiedAnimationBoolSetter)
    .field("requirements", &NotifiedAnimationBoolSetter::_requirements)
    .field("logic", &NotifiedAnimationBoolSetter::_logic)
    .field("invert", &NotifiedAnimationBoolSetter::_invert)
    .needs("boolName", &NotifiedAnimationBoolSetter::_boolName)
    .field("animBoolOnComplete", &NotifiedAnimationBoolSetter::_animBoolOnComplete)
    .needs("animators", &NotifiedAnimationBoolSetter::_animators)
    .call("ForceUpdateState", &NotifiedAnimationBoolSetter::ForceUpdateState);

// ---- The drum ----

struct DrumImpactFollower : Component {
    void OnStart() override
    {
        // The tune, the number and the emitter are ignored, so one impact is as good as another.
        // _anim is tested here, at the moment of the blow, which is why the overrides of OnImpact
        // use it without a test of their own.
        _impactListener->OnTriggerTuneImpact().Add(this, [this](Tune, int, TuneImpactEmitter&) {
            if (_anim)
                OnImpact();
        });
    }
    virtual void OnImpact() = 0;

    Ref<Animator> _anim;
    Ref<ITuneImpactListener> _impactListener;

    // The base is not registered as a component itself. Its fields are described once here, for
    // whichever derived type is passed in, and each registration below takes them in with this.
    static constexpr auto describe = [](auto& type) {
        type.needs("anim", &DrumImpactFollower::_anim)
            .needs("impactListener", &DrumImpactFollower::_impactListener);
    };
};

struct AnimationBoolDrumImpact : DrumImpactFollower {
    void OnImpact() override { _anim->SetBool(_boolName, _state); }

    AnimationParameter _boolName = "trigger";
    // With false, a blow clears the state instead of setting it. Nothing here puts it back
    // afterwards.
    bool _state = true;
};

struct AnimationTriggerDrumImpact : DrumImpactFollower {
    void OnImpact() override { _anim->SetTrigger(_triggerName); }

    AnimationParameter _triggerName = "trigger";
};

COMPONENT(AnimationBoolDrumImpact)
    .with(DrumImpactFollower::describe)
    .field("boolName", &AnimationBoolDrumImpact::_boolName)
    .field("state", &AnimationBoolDrumImpact::_state);

COMPONENT(AnimationTriggerDrumImpact)
    .with(DrumImpactFollower::describe)
    .field("triggerName", &AnimationTriggerDrumImpact::_triggerName);

// ---- The world around ----

/// Fires a trigger of an animator when somebody comes into its volume.
struct SimpleAnimatorTrigger : Component {
    void OnTriggerEnter(Collider& other) override
    {
        const SceneObject& visitor = other.object();
        // An empty mask or an empty tag lets everybody pass. With both set, a visitor has to match
        // both, and the requirements are asked last, only for those who got that far.
        if (_triggered || (_triggerLayers.bits && !_triggerLayers.Has(visitor.layer())) ||
            (!_tag.empty() && visitor.tag() != _tag) || !_requirements.IsAllSatisfied())
            return;
        if (_anim)
            _anim->SetTrigger(_triggerName);
        // Outside the test for an animator, so a volume without one can still serve to play a
        // sound.
        AudioUtils::PlaySoundInstance(_sound);
        // Set only after a visitor has passed all the tests, so one who is turned away does not
        // use up the single shot. Without _oneshot it stays false and every entry counts.
        _triggered = _oneshot;
    }

    LayerMask _triggerLayers{0}; // of those who count; all without one
    TagName _tag;                // likewise
    Ref<Animator> _anim;
    AnimationParameter _triggerName = "trigger";
    Ref<SoundEventEmitter> _sound;
    RequirementsList _requirements;
    bool _oneshot = false;
    bool _triggered = false;
};

COMPONENT(SimpleAnimatorTrigger)
    .field("triggerLayers", &SimpleAnimatorTrigger::_triggerLayers)
    .field("tag", &SimpleAnimatorTrigger::_tag)
    .field("anim", &SimpleAnimatorTrigger::_anim)
    .field("triggerName", &SimpleAnimatorTrigger::_triggerName)
    .field("sound", &SimpleAnimatorTrigger::_sound)
    .field("requirements", &SimpleAnimatorTrigger::_requirements)
    .field("oneshot", &SimpleAnimatorTrigger::_oneshot);

/// Tells an animator as "angle" how far something is turned away from the north.
struct AnimatorAngleParameter : Component {
    void OnUpdate() override
    {
        // Two directions alone do not tell left from right: a quarter turn to either side gives
        // the same value.
        if (_animator && _rotating)
            _animator->SetFloat("angle", Math::Angle(Math::forward, _rotating->transform().forward()));
    }

    Ref<Animator> _animator;
    Ref<SceneObject> _rotating;
};

COMPONENT(AnimatorAngleParameter)
    .needs("animator", &AnimatorAngleParameter::_animator)
    .needs("rotating", &AnimatorAngleParameter::_rotating);
