#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Contracts.h"
#include "engine/animation/AnimationNames.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "figures/BaseCharacterAnimation.h"

// Animations and sounds for lists of effects. Code knows them by their contracts only, so they have no header.

/// Fires a trigger of an animator. A reset can fire others that bring it there at once.
struct AnimationTriggerEffect : Component, IResettableTriggerEffect {
    void Trigger() override { Fire(_triggerName); }
    void ResetToState(bool complete) override { Fire(complete ? _resetOnName : _resetOffName); }

    void Fire(const std::string& trigger)
    {
        if (_anim && !trigger.empty())
            _anim->SetTrigger(trigger);
    }

    Ref<Animator> _anim;
    AnimationParameter _triggerName = "trigger";
    AnimationParameter _resetOnName;
    AnimationParameter _resetOffName;
};

COMPONENT(AnimationTriggerEffect)
    .needs("anim", &AnimationTriggerEffect::_anim)
    .field("triggerName", &AnimationTriggerEffect::_triggerName)
    .field("resetOnName", &AnimationTriggerEffect::_resetOnName)
    .field("resetOffName", &AnimationTriggerEffect::_resetOffName);

/// Sets a state that lasts; a reset also fires the trigger that shows it at once.
struct AnimatorTriggerTriggerEffect : Component, IResettableTriggerEffect {
    void Trigger() override
    {
        if (_anim)
            _anim->SetBool(_stateBoolName, true);
    }

    void ResetToState(bool complete) override
    {
        if (!_anim)
            return;
        _anim->SetBool(_stateBoolName, complete);
        _anim->SetTrigger(_resetTriggerName);
    }

    Ref<Animator> _anim;
    AnimationParameter _stateBoolName = "trigger";
    AnimationParameter _resetTriggerName = "reset";
};

COMPONENT(AnimatorTriggerTriggerEffect)
    .needs("anim", &AnimatorTriggerTriggerEffect::_anim)
    .field("stateBoolName", &AnimatorTriggerTriggerEffect::_stateBoolName)
    .field("resetTriggerName", &AnimatorTriggerTriggerEffect::_resetTriggerName);

struct CharacterAnimationTriggerEffect : Component, ITriggerEffect {
    void Trigger() override
    {
        if (_anim)
            _anim->SetTrigger(_triggerName);
    }

    Ref<BaseCharacterAnimation> _anim;
    AnimationParameter _triggerName = "trigger";
};

COMPONENT(CharacterAnimationTriggerEffect)
    .needs("anim", &CharacterAnimationTriggerEffect::_anim)
    .field("triggerName", &CharacterAnimationTriggerEffect::_triggerName);

/// Plays a sound, over what its emitter plays already.
struct SoundTriggerEffect : Component, ITriggerEffect {
    void Trigger() override { AudioUtils::PlaySoundInstance(_sound); }

    Ref<SoundEventEmitter> _sound;
};

COMPONENT(SoundTriggerEffect).needs("sound", &SoundTriggerEffect::_sound);

/// Plays a sound from its beginning, or once more over itself.
struct PlaySoundTriggerEffect : Component, ITriggerEffect {
    void Trigger() override
    {
        if (_playInstanced)
            AudioUtils::PlaySoundInstance(_sound);
        else
            AudioUtils::PlaySound(_sound);
    }

    Ref<SoundEventEmitter> _sound;
    bool _playInstanced = false;
};

COMPONENT(PlaySoundTriggerEffect)
    .needs("sound", &PlaySoundTriggerEffect::_sound)
    .field("playInstanced", &PlaySoundTriggerEffect::_playInstanced);

/// Hands what a clip calls to an effect of particles: "Play", "Stop", "Clear".
struct AnimatorVFXTrigger : Component {
    void AnimationEvent(std::string eventName)
    {
        if (const Call* call = _vfx ? _vfx->type().FindCall(eventName) : nullptr)
            call->call(static_cast<Object*>(_vfx.get()), {});
    }

    Ref<ParticleSystem> _vfx;
};

COMPONENT(AnimatorVFXTrigger)
    .needs("vfx", &AnimatorVFXTrigger::_vfx)
    .call("AnimationEvent", &AnimatorVFXTrigger::AnimationEvent);
