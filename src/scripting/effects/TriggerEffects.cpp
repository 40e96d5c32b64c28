#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/animation/AnimationNames.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/tween/TweenSlot.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "progress/inventory/InventorySaveDataManager.h"

#include <optional>

// What designers put into lists of effects. Code knows them by their contracts only, so they have no header.

// ---- Things that appear, move and hop ----

/// Shows an object that is hidden until then.
struct ActivateObjectTriggerEffect : Component, IResettableTriggerEffect, ICriticalAwake {
    void Trigger() override { ResetToState(true); }
    void CriticalAwake() override { ResetToState(false); }
    void ResetToState(bool complete) override
    {
        if (_enableObject)
            _enableObject->SetActive(complete);
    }

    Ref<SceneObject> _enableObject;
};

COMPONENT(ActivateObjectTriggerEffect).field("enableObject", &ActivateObjectTriggerEffect::_enableObject);

/// Makes a copy of a template where it stands: a sound, a puff, something for the hero. Nothing comes of what was
/// complete in the saved game.
struct MakeObjectTriggerEffect : Component, ITriggerEffect {
    void Trigger() override
    {
        if (_original)
            Clone(*_original, transform().position(), transform().rotation(), &object());
    }

    Ref<SceneObject> _original;
};

COMPONENT(MakeObjectTriggerEffect).needs("original", &MakeObjectTriggerEffect::_original);

/// Puts an object elsewhere at once.
struct MoveObjectTriggerEffect : Component, IResettableTriggerEffect {
    void OnCreate() override { RememberOrigin(); }
    void Trigger() override { ResetToState(true); }

    void ResetToState(bool complete) override
    {
        RememberOrigin(); // nothing has woken it yet when a saved state comes early
        if (!_movingObject || !_targetPosition)
            return;
        Transform& target = _targetPosition->transform();
        if (complete)
            _movingObject->transform().SetPose(target.position(), target.rotation());
        else
            _movingObject->transform().SetPose(_orig->position, _orig->rotation);
    }

    void RememberOrigin()
    {
        if (!_orig && _movingObject)
            _orig = {_movingObject->transform().position(), _movingObject->transform().rotation()};
    }

    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };

    Ref<SceneObject> _movingObject;
    Ref<SceneObject> _targetPosition;
    std::optional<Pose> _orig;
};

COMPONENT(MoveObjectTriggerEffect)
    .needs("movingObject", &MoveObjectTriggerEffect::_movingObject)
    .needs("targetPosition", &MoveObjectTriggerEffect::_targetPosition);

/// Lets an object hop where it stands.
struct BounceObjectTriggerEffect : Component, IResettableTriggerEffect {
    void Trigger() override
    {
        if (!_movingObject)
            return;
        Transform& moved = _movingObject->transform();
        Tween::FinishAll(moved);
        Tween::Jump(moved, moved.position(), _power, _duration);
    }
    void ResetToState(bool) override {}

    Ref<SceneObject> _movingObject;
    float _power = 1; // height
    float _duration = 1;
};

COMPONENT(BounceObjectTriggerEffect)
    .needs("movingObject", &BounceObjectTriggerEffect::_movingObject)
    .field("power", &BounceObjectTriggerEffect::_power)
    .field("duration", &BounceObjectTriggerEffect::_duration);

/// A flower that opens, glows and throws sparks, once.
struct GuidingFlowerTriggerEffect : Component, IResettableTriggerEffect, ICriticalAwake {
    void Trigger() override
    {
        if (!_glowObject || std::exchange(_hasTriggered, true))
            return;
        _glowObject->SetActive(true);
        _opening = Tween::Value(
            this, [this] { return _renderer ? _renderer->overrides.Float("_Frame_Offset") : 0; },
            [this](float offset) { SetFrameOffset(offset); }, 1, 1);
        if (_burstEmitter)
            _burstEmitter->Emit(4);
        AudioUtils::PlaySound(_openSound);
    }

    void ResetToState(bool complete) override
    {
        SetOpen(complete);
        if (_burstEmitter)
            _burstEmitter->Clear();
    }

    void CriticalAwake() override { SetOpen(false); }

    void SetOpen(bool open)
    {
        _opening.Kill();
        if (_glowObject)
            _glowObject->SetActive(open);
        SetFrameOffset(open);
        _hasTriggered = open;
    }

    void SetFrameOffset(float offset)
    {
        if (_renderer)
            _renderer->overrides.SetFloat("_Frame_Offset", offset);
    }

    Ref<SceneObject> _glowObject;
    Ref<Renderer> _renderer; // its material opens with "_Frame_Offset", 0 to 1
    Ref<ParticleSystem> _burstEmitter;
    Ref<SoundEventEmitter> _openSound;
    bool _hasTriggered = false;
    TweenSlot _opening;
};

COMPONENT(GuidingFlowerTriggerEffect)
    .field("glowObject", &GuidingFlowerTriggerEffect::_glowObject)
    .needs("renderer", &GuidingFlowerTriggerEffect::_renderer)
    .needs("burstEmitter", &GuidingFlowerTriggerEffect::_burstEmitter)
    .field("openSound", &GuidingFlowerTriggerEffect::_openSound);

// ---- Animations ----

static void SetState(Animator& animator, const std::string& name, bool state)
{
    animator.SetBool(name, state);
}

static void SetState(CharacterAnimation& animation, const std::string& name, bool state)
{
    animation.SetState(name, state);
}

/// Sets a state of an animation. A reset can also fire triggers that bring it there at once.
template <class Animation>
struct AnimationEffect : Component, IResettableTriggerEffect {
    void Trigger() override
    {
        if (_anim && !_animationTriggerBool.empty())
            SetState(*_anim, _animationTriggerBool, true);
    }

    void ResetToState(bool complete) override
    {
        const std::string& trigger = complete ? _animationResetOn : _animationResetOff;
        if (_anim && !trigger.empty())
            _anim->SetTrigger(trigger);
        if (_anim && !_animationTriggerBool.empty())
            SetState(*_anim, _animationTriggerBool, complete);
    }

    Ref<Animation> _anim;
    AnimationParameter _animationTriggerBool;
    AnimationParameter _animationResetOn;
    AnimationParameter _animationResetOff;

    static constexpr auto describe = [](auto& type) {
        type.needs("anim", &AnimationEffect::_anim)
            .field("animationTriggerBool", &AnimationEffect::_animationTriggerBool)
            .field("animationResetOn", &AnimationEffect::_animationResetOn)
            .field("animationResetOff", &AnimationEffect::_animationResetOff);
    };
};

using AnimationResettableTriggerEffect = AnimationEffect<Animator>;
using CharacterAnimationResettableTriggerEffect = AnimationEffect<CharacterAnimation>;
COMPONENT(AnimationResettableTriggerEffect).with(AnimationResettableTriggerEffect::describe);
COMPONENT(CharacterAnimationResettableTriggerEffect)
    .with(CharacterAnimationResettableTriggerEffect::describe);

// ---- Characters and the hero's bag ----

/// Sends a character somewhere.
struct SetMoverTargetTriggerEffect : Component, IResettableTriggerEffect {
    void Trigger() override
    {
        if (_mover && _flyToPos)
            _mover->SetTarget(_flyToPos->transform().position(), 0.1f);
    }
    void ResetToState(bool) override {}

    Ref<SceneObject> _flyToPos;
    Ref<CharacterMover> _mover;
};

COMPONENT(SetMoverTargetTriggerEffect)
    .needs("flyToPos", &SetMoverTargetTriggerEffect::_flyToPos)
    .needs("mover", &SetMoverTargetTriggerEffect::_mover);

/// Takes things out of the hero's bag, all or none. As a requirement it is satisfied while he has them.
struct RemoveFromInventoryTriggerEffect : Component, IResettableTriggerEffect, IInteractionRequirement {
    bool isSatisfied() const override { return InventorySaveDataManager::Count(_item) >= _count; }
    void Trigger() override { InventorySaveDataManager::TryRemoveItem(_item, _count); }
    void ResetToState(bool) override {}

    Ref<ItemId> _item;
    int _count = 1;
};

COMPONENT(RemoveFromInventoryTriggerEffect)
    .needs("item", &RemoveFromInventoryTriggerEffect::_item)
    .field("count", &RemoveFromInventoryTriggerEffect::_count);

// ---- Others ----

/// Runs other effects after a while; each time that it is triggered.
struct DelayTriggerEffect : Component, IResettableTriggerEffect {
    void Trigger() override { Start(TriggerLater()); }

    void ResetToState(bool complete) override
    {
        StopRoutines();
        ResetAllTo(_subEffects, complete);
    }

    Routine TriggerLater()
    {
        co_await Seconds{_delay};
        TriggerAll(_subEffects);
    }

    float _delay = 0;
    std::vector<Ref<ITriggerEffect>> _subEffects;
};

COMPONENT(DelayTriggerEffect)
    .field("delay", &DelayTriggerEffect::_delay)
    .field("subEffects", &DelayTriggerEffect::_subEffects);

/// A remark for those who read the scene. Nothing happens.
struct DebugLogTriggerEffect : Component, ITriggerEffect {
    void Trigger() override {}

    std::string _logMessage;
};

COMPONENT(DebugLogTriggerEffect).field("logMessage", &DebugLogTriggerEffect::_logMessage);
