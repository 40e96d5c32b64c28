/*
 * Applies a list of authored changes (triggers, bools, floats) to an animation, and the same
 * changes to a saver, all within one call of Act. Each change is an object with a single virtual
 * method; the variant lets that method take an animator, a character's animation or a saver alike.
 * The step template holds the list and both targets, and the concrete steps only choose the kind
 * of animation. The last of them finds its animation anew on each run and then hands over to the
 * shared Act.
 */
#include "cutscenes/CutsceneStep.h"
#include "engine/animation/AnimationNames.h"
#include "engine/object/Describe.h"
#include "figures/AnimationStateSaver.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

#include <memory>
#include <variant>

// Steps that tell animations what to do. Code never asks for these components, so they have no header.

// ---- What they are told ----

using Animated = std::variant<Animator*, CharacterAnimation*, AnimationStateSaver*>;

struct AnimationChange {
    // The list owns its changes through pointers to this base, so deleting them needs a virtual
    // destructor.
    virtual ~AnimationChange() = default;
    // The pointer inside is never null when it comes from AnimationStep, which checks its targets
    // first; the changes use it unchecked.
    virtual void Trigger(Animated animated) const = 0;
};

RECORD(AnimationChange);

struct AnimationTriggerChange : AnimationChange {
    void Trigger(Animated animated) const override
    {
        std::visit([this](auto* each) { each->SetTrigger(_triggerName); }, animated);
    }

    AnimationParameter _triggerName;
};

RECORD(AnimationTriggerChange)
    .base<AnimationChange>()
    .called("Trigger")
    .field("triggerName", &AnimationTriggerChange::_triggerName);

struct AnimationBoolChange : AnimationChange {
    void Trigger(Animated animated) const override
    {
        // No single visit here, because a character's animation takes its bools through SetState.
        // The last branch assumes a saver: a fourth kind in Animated would still compile, but
        // std::get would throw.
        if (auto* character = std::get_if<CharacterAnimation*>(&animated))
            (*character)->SetState(_boolName, _value);
        else if (auto* animator = std::get_if<Animator*>(&animated))
            (*animator)->SetBool(_boolName, _value);
        else
            std::get<AnimationStateSaver*>(animated)->SetBool(_boolName, _value);
    }

    AnimationParameter _boolName;
    bool _value = false;
};

RECORD(AnimationBoolChange)
    .base<AnimationChange>()
    .called("Bool")
    .field("boolName", &AnimationBoolChange::_boolName)
    .field("value", &AnimationBoolChange::_value);

struct AnimationFloatChange : AnimationChange {
    void Trigger(Animated animated) const override
    {
        std::visit([this](auto* each) { each->SetFloat(_floatName, _value); }, animated);
    }

    AnimationParameter _floatName;
    float _value = 0;
};

RECORD(AnimationFloatChange)
    .base<AnimationChange>()
    .called("Float")
    .field("floatName", &AnimationFloatChange::_floatName)
    .field("value", &AnimationFloatChange::_value);

// ---- Who is told ----

/// An animation, and a saver for what has to stay so after a load; either may be missing.
template <class Animation>
struct AnimationStep : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        // Goes change by change, not target by target: with two changes and both targets, the
        // animation and the saver get the first before either gets the second. Empty entries are
        // passed over.
        for (const std::unique_ptr<AnimationChange>& each : _parameters) {
            if (!each)
                continue;
            if (_anim)
                each->Trigger(_anim.get());
            if (_savedAnim)
                each->Trigger(_savedAnim.get());
        }
    }

    Ref<Animation> _anim;
    Ref<AnimationStateSaver> _savedAnim;
    std::vector<std::unique_ptr<AnimationChange>> _parameters;

    static constexpr auto describe = [](auto& type) {
        type.field("anim", &AnimationStep::_anim)
            .field("savedAnim", &AnimationStep::_savedAnim)
            .field("parameters", &AnimationStep::_parameters);
    };
};

struct CutsceneTriggerAnimation : AnimationStep<Animator> {};
COMPONENT(CutsceneTriggerAnimation).base<CutsceneStep>().with(CutsceneTriggerAnimation::describe);

struct CutsceneTriggerCharacterAnimation : AnimationStep<CharacterAnimation> {};
COMPONENT(CutsceneTriggerCharacterAnimation)
    .base<CutsceneStep>()
    .with(CutsceneTriggerCharacterAnimation::describe);

/// The same for whoever a provider stands for, such as the hero who began the cutscene.
struct CutsceneTriggerCharacterAnimationFromMoverProvider : AnimationStep<CharacterAnimation> {
    void Act(IngameCutsceneController& controller) override
    {
        CharacterMover* mover = _moverProvider ? _moverProvider->mover() : nullptr;
        // Set on every run, also to null, so that a character from an earlier run is not told
        // again when the provider has none now.
        _anim = mover ? mover->anim() : nullptr;
        AnimationStep::Act(controller);
    }

    Ref<ICharacterMoverProvider> _moverProvider;
};

COMPONENT(CutsceneTriggerCharacterAnimationFromMoverProvider)
    .base<CutsceneStep>()
    .needs("moverProvider", &CutsceneTriggerCharacterAnimationFromMoverProvider::_moverProvider)
    .field("parameters", &CutsceneTriggerCharacterAnimationFromMoverProvider::_parameters);
