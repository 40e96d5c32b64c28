/*
 * Keeps a creature in hiding until a tune has been completed, and scales an indicator while it
 * peeks or the tune makes progress. Prepare is reached from both ManualAwake and OnEnable, and
 * does its work once the creature is ready, still hiding and has a tune effect. It ties the
 * animation events and the tune's two signals to handlers, which pass states to the animation.
 * Disabling ends the listening, and enabling starts it anew while the creature still hides.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "figures/BaseCharacterAnimation.h"
#include "tunes/TuneContracts.h"

/// A shy creature that hides until music has lured it out for good. When it peeks, one sees what it would like to hear.
struct CreepHideBehaviour : Saver, IOrvanelBehaviour {
    void Save(SaveData& data) override { data.SetBool("isHiding", _isHiding); }
    void Load(const SaveData& data) override { _isHiding = data.GetBool("isHiding"); }

    Routine ManualAwake() override
    {
        _isReady = true;
        Prepare();
        co_return;
    }

    void OnEnable() override { Prepare(); }
    void OnDisable() override { _whileHiding.End(); }

    // OnEnable may come before ManualAwake; it then finds _isReady false and leaves, and
    // ManualAwake calls again.
    void Prepare()
    {
        if (!_isReady || !_isHiding || !_tuneEffect)
            return;
        // Without this, a second call would hear each signal twice.
        _whileHiding.End();
        _whileHiding.To<NAnimationEvent, &CreepHideBehaviour::OnAnimationEvent>(this,
                                                                                _animationEventSource.get());
        _whileHiding.To(_tuneEffect->OnTuneComplete(), this, [this](ITuneEmitter*) { ComeOut(); });
        _whileHiding.To(_tuneEffect->OnProgressChanged(), this, &CreepHideBehaviour::OnProgressChanged);
        SetState("isHiding", true);
        ScaleIndicator(0);
    }

    void ComeOut()
    {
        _isHiding = false;
        SetState("isHiding", false);
    }

    void OnProgressChanged(float, float delta)
    {
        // Progress shows the indicator at full size at once. When delta is zero or negative its
        // size stays as it is, until PEEK_END shrinks it.
        if (delta > 0)
            ScaleIndicator(1);
        SetState("hidingBlocked", delta > 0);
    }

    void OnAnimationEvent(NAnimationEvent& message)
    {
        if (message.eventName == "PEEK_START")
            ScaleIndicator(1, 0.4f, Ease::OutBack);
        else if (message.eventName == "PEEK_END")
            ScaleIndicator(0, 0.25f, Ease::InCirc);
    }

    void SetState(const char* name, bool state)
    {
        if (_creepAnimation)
            _creepAnimation->SetState(name, state);
    }

    void ScaleIndicator(float scale, float seconds = 0, Ease ease = Ease::Linear)
    {
        if (!_tuneIndicatorTransform)
            return;
        Transform& indicator = _tuneIndicatorTransform->transform();
        // A tween still running from a peek would go on writing its own scale over the new one.
        Tween::KillAll(indicator);
        if (seconds > 0)
            Tween::Scale(indicator, scale, seconds).SetEase(ease);
        else
            indicator.SetLocalScale(Vector3(scale));
    }

    Ref<BaseCharacterAnimation> _creepAnimation;
    Ref<ITuneProgressEffect> _tuneEffect;
    Ref<SceneObject> _animationEventSource; // whose "PEEK_START" and "PEEK_END" are heard
    Ref<SceneObject> _tuneIndicatorTransform;
    bool _isHiding = true;
    bool _isReady = false;
    Listening _whileHiding;
};

COMPONENT(CreepHideBehaviour)
    .base<Saver>()
    .needs("creepAnimation", &CreepHideBehaviour::_creepAnimation)
    .needs("tuneEffect", &CreepHideBehaviour::_tuneEffect)
    .needs("animationEventSource", &CreepHideBehaviour::_animationEventSource)
    .field("tuneIndicatorTransform", &CreepHideBehaviour::_tuneIndicatorTransform)
    .field("isHiding", &CreepHideBehaviour::_isHiding);
