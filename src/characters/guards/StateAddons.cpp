#include "ai/minds/MindContracts.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Contracts.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "movement/vision/IMaterialOverridable.h"

// What can stand beside a state and go with it, whatever the state itself is about.

/// A condition that holds while the state lasts.
class InteractionRequirementStateAddon : public Component,
                                         public IAIStateCallbackReceiver,
                                         public INotifyingInteractionRequirement {
public:
    bool isSatisfied() const override { return _inState; }
    Event<>& onChanged() override { return _onChanged; }

    void OnEnterState() override { Set(true); }
    void OnExitState() override { Set(false); }

private:
    void Set(bool inState)
    {
        _inState = inState;
        _onChanged();
    }

    bool _inState = false;
    Event<> _onChanged;
};
COMPONENT(InteractionRequirementStateAddon);

class ResetProgressStateAddon : public Component, public IAIStateCallbackReceiver {
public:
    void OnEnterState() override
    {
        if (_progressProvider)
            _progressProvider->ResetProgress();
    }
    void OnExitState() override {}

private:
    friend struct Description<ResetProgressStateAddon>;
    Ref<IResetableProgressProvider> _progressProvider;
};
COMPONENT(ResetProgressStateAddon).field("progressProvider", &ResetProgressStateAddon::_progressProvider);

class SetMaterialOverrideStateAddon : public Component, public IAIStateCallbackReceiver {
public:
    void OnEnterState() override
    {
        if (_target)
            _target->SetMaterialOverride(_overrideMaterial);
    }
    void OnExitState() override
    {
        if (_target)
            _target->SetMaterialOverride(nullptr);
    }

private:
    friend struct Description<SetMaterialOverrideStateAddon>;
    Ref<IMaterialOverridable> _target;
    Ref<Material> _overrideMaterial;
};
COMPONENT(SetMaterialOverrideStateAddon)
    .field("target", &SetMaterialOverrideStateAddon::_target)
    .field("overrideMaterial", &SetMaterialOverrideStateAddon::_overrideMaterial);

/// Lets something respond to play, or stop responding, with the state.
class SetReactingStateAddon : public Component, public IAIStateCallbackReceiver {
public:
    void OnEnterState() override
    {
        if (_setValueOnEnterState)
            SetReacting(_completable, _onEnterStateValue);
    }
    void OnExitState() override
    {
        if (_setValueOnExitState)
            SetReacting(_completable, _onExitStateValue);
    }

private:
    friend struct Description<SetReactingStateAddon>;
    Ref<ICompletable> _completable;
    bool _setValueOnEnterState = true;
    bool _onEnterStateValue = false;
    bool _setValueOnExitState = false;
    bool _onExitStateValue = false;
};
COMPONENT(SetReactingStateAddon)
    .field("completable", &SetReactingStateAddon::_completable)
    .field("setValueOnEnterState", &SetReactingStateAddon::_setValueOnEnterState)
    .field("onEnterStateValue", &SetReactingStateAddon::_onEnterStateValue)
    .field("setValueOnExitState", &SetReactingStateAddon::_setValueOnExitState)
    .field("onExitStateValue", &SetReactingStateAddon::_onExitStateValue);

class SoundStateAddon : public Component, public IAIStateCallbackReceiver {
public:
    void OnEnterState() override { AudioUtils::SetPlayingState(_emitter, true); }
    void OnExitState() override { AudioUtils::SetPlayingState(_emitter, false); }

private:
    friend struct Description<SoundStateAddon>;
    Ref<SoundEventEmitter> _emitter;
};
COMPONENT(SoundStateAddon).field("emitter", &SoundStateAddon::_emitter);
